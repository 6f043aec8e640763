#pragma once

#include <string>

#include "foundation/singleton.h"
#include "platform/core/fields.h"

namespace Tessar {

// Where a scene change leads.
enum class LoadingTarget { None, Start, Earth, Fight, Base, Tank, GuideScene, BossScene, BossTrain };
ENUM_NAMES(LoadingTarget, None, Start, Earth, Fight, Base, Tank, GuideScene, BossScene, BossTrain)

struct LoadingParam {
    std::string RealSceneName; // of the boss arena
};

// The scene change in progress. The loading screen reads it and loads what it says.
class LoadingMgr : public Singleton<LoadingMgr> {
public:
    LoadingTarget Target = LoadingTarget::None;
    LoadingParam Param;
    int Count = 0; // of scene changes so far

    // The loading scene comes at the start of the next frame, so what is to happen after it may still be set.
    void LoadToTarget(LoadingTarget target, LoadingParam extraParam = {});

    std::string SceneName() const; // of the target; empty when there is none
};

} // namespace Tessar
