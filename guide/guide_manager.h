#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "foundation/singleton.h"
#include "guide/guide_battle.h"
#include "guide/guide_ctrl.h"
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
    GuideManager();
    ~GuideManager() override;

    platform::Own<GuideCtrl> CurGuide;         // the hint on the screen, or null
    GuideStep CurBattleGuid = GuideStep::None; // the scripted battle being fought
    int GuideSceneIndex = 0;                   // of the scene template that the next stage is built from
    platform::Vector3 PlayerPosition{0};       // of the hero when he comes back from the tutorial's dungeon
    platform::Vector3 SpecialPostion{0};       // where the last battle's reward falls

    // ---- steps

    bool GetGuideStepState(GuideStep step) const { return guideMap.contains(step); } // whether it is done
    void SetGuideState(GuideStep step) { guideMap.insert(step); }
    void SetFinishStep(GuideStep step); // it and all before it are done
    void TestInit();                    // likewise, as far as configured
    void Clear();                       // from the beginning

    static GuideStepInfo GetGuideStepInfo(int stage); // 1 to 5; others are empty
    static int StageAfter(GuideStep step);            // where a player goes on who has done that much
    void InvokeGuideAction(int index);                // nothing where there is none
    static void PlaceHero(platform::Vector3 position, platform::Vector3 eulerAngles); // on the stage
    // Builds a stage's place behind the mask, and begins it there with `first`. The screen is black at once for who
    // resumes the tutorial; others come from the stage before.
    static void BuildStage(int stage, bool resumed = false, platform::Action first = {});

    // ---- hints

    // Shows the player what to do next; `worldProps` is the thing in the world that it is about, if any. `callBack`
    // runs when he has clicked. A hint that is still there counts as followed. Nothing while the tutorial is off, for a
    // step without a hint, and for a thing that has vanished.
    void ShowGuide(GuideStep guideStep, platform::Ref<platform::SceneObject> worldProps = nullptr,
                   platform::Action callBack = {});
    void ExitGuide(); // its step is done
    void Update();    // each frame

    // ---- battles

    void CreateGuideEnemy(GuideStep guideStep, const std::vector<GuideEnemyCreateArgs>& args);

    // ---- the server's record

    void TosChangeNoviceStep(int noviceStep); // a stage has begun
    void TocChangeNoviceStep(const Network::ProtoWrapper& wrapper);
    void TosUpdateGuide(const std::string& key, const std::string& value);
    void TocUpdateGuide(const Network::ProtoWrapper& wrapper);
    void TosCleanWeaponPack(); // the third stage begins without weapons
    void TocCleanWeaponPack(const Network::ProtoWrapper& wrapper);
    void TosSkipAllNoviceStep(); // to the hall, with what the tutorial would have given
    void TocSkipAllNoviceStep(const Network::ProtoWrapper& wrapper);

private:
    void Follow(); // as if the player had clicked the hint

    std::set<GuideStep> guideMap;                   // the steps that are done
    std::map<int, platform::Action> guideActionMap; // what starts each stage
    platform::Action guideCallBack;                 // after the latest hint; kept after it has run
};

} // namespace Tessar
