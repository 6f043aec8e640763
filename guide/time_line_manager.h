#pragma once

#include <map>
#include <memory>
#include <vector>

#include "app/holds.h"
#include "foundation/cd_timer.h"
#include "foundation/scene_singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

class TimeLineCtrl;
namespace Util {
class Timer;
}

// What a cutscene does to the music.
enum class TimeLineAudioCtrl { None, Stop, Play };

// Plays cutscenes, one at a time, and what the story goes on with after each (time_line_script.cpp).
// A cutscene is a template "TimeLine/<id>.prefab". It moves on with game time, in steps. Some of it has no caller yet.
class TimeLineManager : public SceneSingleton<TimeLineManager> {
public:
    std::shared_ptr<TimeLineCtrl> CurTimelineCtrl;                    // the one that plays, or null
    bool CanTouchResume = false;                                      // a touch anywhere ends the present pause
    Hold PauseHold{Holds::time};                                      // which may stop game time, too
    platform::Action playTimelineCallBack;                            // of the latest cutscene; kept after it has run
    std::map<int, platform::Action> timeLineCallBackMap;              // the script
    std::map<int, std::shared_ptr<TimeLineCtrl>> timelineTempAsset;   // made in advance, by id
    std::vector<platform::Ref<platform::SceneObject>> sceneCharaters; // whom the script has placed
    std::map<uint64_t, int> TimelineTalkMap; // speech bubble of each speaker by his transform's id; -1 for none
    CDTimer cdTimer{1};

    // Cuts a running one short only when forced. `playeAction` runs as soon as it has begun.
    void PlayTimeLine(int id, bool forcePlay = false, bool hidePlayer = false, platform::Action playeAction = nullptr,
                      bool hideUI = true, TimeLineAudioCtrl timeLineAudio = TimeLineAudioCtrl::None);
    // At a place of its own, such as where a boss has fallen.
    void PlayTimeLine(int id, platform::Vector3 position, platform::Vector3 eulurangels,
                      platform::Action action = nullptr, TimeLineAudioCtrl timeLineAudio = TimeLineAudioCtrl::None);
    void StopTimeLine();    // the story goes on; without a script entry the panels come back
    void CutDownTimeLine(); // nothing follows
    void SkipTimeLine();    // to where the story would be after it

    void InvokeCallBackFunction(int index); // an entry of the script; nothing where there is none
    void AddTempTimeLineAsset(int index);   // makes one in advance
    void ClearTempTimeLine();
    void ClearSceneChars();
    void ClearGuideScene(); // the tutorial is over
    void Clear();           // on the way back to the login

    void HandleTimelineAuido(TimeLineAudioCtrl lineAudioCtrl);
    void StartBombEffect(std::vector<platform::Ref<platform::Transform>> bombPoints); // blasts at random ones of them
    void HideTalk(platform::Ref<platform::Transform> speaker);

    platform::Ref<platform::SceneObject> CreateTimeLineNpc(const std::string& npcName, platform::Vector3 posistion,
                                                           platform::Vector3 eulerAngles);
    void GuideToAttack(); // after a moment

    bool Global() const override { return true; }
    void AwakeInit() override { InitTimeLineCallBack(); }
    void OnFrame() override;
    FIELDS_OF(TimeLineManager, platform::Component)

private:
    void InitTimeLineCallBack();
    std::shared_ptr<TimeLineCtrl> MakeTimeLine(int id);
    void DropCallBack() { playTimelineCallBack = nullptr; }
    void FollowUp(int skippedId, bool hasCalledScript); // what takes the place of the skipped cutscene's end
    void Later(std::shared_ptr<Util::Timer>& timer, float seconds, platform::Action action);

    std::shared_ptr<Util::Timer> _skipPanel; // brings the skip button
    std::shared_ptr<Util::Timer> _followUp;  // after a skip
};

} // namespace Tessar
