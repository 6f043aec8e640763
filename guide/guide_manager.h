#pragma once

#include <map>
#include <set>
#include <string>

#include "foundation/singleton.h"
#include "guide/guide_step.h"
#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// A stage of the tutorial: where it plays, what counts as done when it starts, and what starts it.
struct GuideStepInfo {
    int guideSceneIndex = 0;
    GuideStep lastGuideStep = GuideStep::None;
    int guideActionIndex = 0;
};

// The tutorial.
class GuideManager : public Singleton<GuideManager> {
public:
    int GuideSceneIndex = 0;             // of the scene template that the next stage is built from
    platform::Vector3 PlayerPosition{0}; // of the hero when he comes back from the tutorial's dungeon

    bool GetGuideStepState(GuideStep step) const { return done_.contains(step); } // whether it is done
    void SetGuideState(GuideStep step) { done_.insert(step); }
    void SetFinishStep(GuideStep step);  // it and all before it are done
    void TestInit();                     // likewise, as far as configured
    void Clear();                        // from the beginning

    static GuideStepInfo GetGuideStepInfo(int stage); // 1 to 5; others are empty
    void InvokeGuideAction(int index);   // nothing where there is none

    // Shows the player what to do next; `callBack` runs when it is done. No step has anything to show yet.
    void ShowGuide(GuideStep, platform::Ref<platform::SceneObject> /*worldProps*/ = nullptr,
                   platform::Action /*callBack*/ = {}) {}
    void Update() {}

    // ---- the server's record

    void TosChangeNoviceStep(int noviceStep); // a stage has begun
    void TocChangeNoviceStep(const Network::ProtoWrapper& wrapper);
    void TosUpdateGuide(const std::string& key, const std::string& value);
    void TocUpdateGuide(const Network::ProtoWrapper& wrapper);

private:
    std::set<GuideStep> done_;
    std::map<int, platform::Action> guideActionMap; // what starts each stage
};

} // namespace Tessar
