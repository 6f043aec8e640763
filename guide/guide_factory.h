#pragma once

#include "guide/guide_ctrl.h"

namespace Tessar {

// Knows what each hint of the tutorial points at and says.
struct GuideFactory {
    // Null for a step without a hint. `worldProps` is what the hints about things in the world point at.
    static platform::Own<GuideCtrl> CreateGuideCtrl(GuideStep guideStep,
                                                    platform::Ref<platform::SceneObject> worldProps);
    static TipTextCfg GetTipTextCfg(TipTextStyle style);
};

} // namespace Tessar
