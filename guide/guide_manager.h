#pragma once

#include <set>

#include "foundation/singleton.h"
#include "guide/guide_step.h"
#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace Tessar {

// The tutorial.
class GuideManager : public Singleton<GuideManager> {
public:
    bool GetGuideStepState(GuideStep step) const { return done_.contains(step); }
    void SetGuideState(GuideStep step) { done_.insert(step); }
    // Shows the player what to do next; `callBack` runs when it is done. No step has anything to show yet.
    void ShowGuide(GuideStep, platform::Ref<platform::SceneObject> /*worldProps*/ = nullptr, platform::Action /*callBack*/ = {}) {}

private:
    std::set<GuideStep> done_;
};

} // namespace Tessar
