#include "guide/time_line_manager.h"

#include "app/audio_manager.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "dungeon/drop_manager.h"
#include "foundation/debugger.h"
#include "foundation/timer.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_ctrl.h"
#include "platform/cameras/camera_driver.h"
#include "platform/core/random.h"
#include "platform/input/input.h"
#include "platform/sequence/director.h"
#include "services/analytics_sdk.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::Vector3;
using utils::Debugger;

namespace {

// A held attack is released.
void LetHeroListenAnew() {
    if (auto hero = GameContext::hero) {
        hero->SetEnableInput(false);
        hero->SetEnableInput(true);
    }
}

// Straight to the game's view. A hint may stop time in this very frame, and has to show what it speaks of.
void CutToGame() {
    if (auto driver = platform::CameraDriver::Main()) driver->Cut();
}

} // namespace

// ---- playing

std::shared_ptr<TimeLineCtrl> TimeLineManager::MakeTimeLine(int id) {
    auto instance = ResourceManager::Instance().Instantiate(fmt::format("TimeLine/{}.prefab", id), transform());
    return instance ? std::make_shared<TimeLineCtrl>(id, instance) : nullptr;
}

void TimeLineManager::PlayTimeLine(int id, bool forcePlay, bool hidePlayer, platform::Action playeAction, bool hideUI,
                                   TimeLineAudioCtrl timeLineAudio) {
    HandleTimelineAuido(timeLineAudio);
    LetHeroListenAnew();
    if (hidePlayer && GameContext::hero) GameContext::hero->HidePlayer(false);
    if (CurTimelineCtrl && !forcePlay) return Debugger::LogError("TimeLine_{0}正在播放", CurTimelineCtrl->Id);
    constexpr int AmongDrops = 1002; // the first drops of the tutorial are to be taken after it
    if (id != AmongDrops) DropManager::Instance().ClearAll();
    if (CurTimelineCtrl && CurTimelineCtrl->Id == id) return;
    CutDownTimeLine();

    CanTouchResume = false;
    auto made = timelineTempAsset.find(id);
    if (made != timelineTempAsset.end()) {
        CurTimelineCtrl = made->second;
    } else {
        Debugger::LogError("TimeLine_{0}没有缓存，正在即时生成", id);
        CurTimelineCtrl = MakeTimeLine(id);
    }
    auto callBack = timeLineCallBackMap.find(id);
    playTimelineCallBack = callBack == timeLineCallBackMap.end() ? nullptr : callBack->second;
    if (!CurTimelineCtrl) { // told by the loader; the story goes on without it
        if (playeAction) playeAction();
        return StopTimeLine();
    }
    CurTimelineCtrl->sceneObject->SetActive(true);
    CurTimelineCtrl->PlayTimeLine();
    CurTimelineCtrl->Controls.Set(!hidePlayer);

    if (hideUI) UI::HideAll();
    if (playeAction) playeAction();
    AnalyticsSdk::PlayTimeline(id);
    Later(_skipPanel, 0.2f, [] { UI::Open(UI::UITimeLine); });
}

void TimeLineManager::PlayTimeLine(int id, Vector3 position, Vector3 eulurangels, platform::Action action,
                                   TimeLineAudioCtrl timeLineAudio) {
    PlayTimeLine(id, true, true, nullptr, true, timeLineAudio);
    if (CurTimelineCtrl) {
        CurTimelineCtrl->transform->SetPosition(position);
        CurTimelineCtrl->transform->SetEulerAngles(eulurangels);
    }
    if (action) action();
}

void TimeLineManager::StopTimeLine() {
    CutDownTimeLine();
    if (playTimelineCallBack) playTimelineCallBack();
    else UI::RecoverAllUI();
}

void TimeLineManager::CutDownTimeLine() {
    auto ended = std::exchange(CurTimelineCtrl, nullptr);
    if (!ended) return;
    PauseHold.Release();
    ended->StopTimeLine();
    if (ended->sceneObject) {
        ended->sceneObject->SetActive(false);
        if (!timelineTempAsset.contains(ended->Id)) ended->sceneObject->Destroy(); // nobody can play it again
    }
    if (auto hud = UI::Panel<UIHUD>())
        for (auto& [speaker, bubble] : TimelineTalkMap)
            if (bubble != -1) hud->HideTalkHud(bubble);
    TimelineTalkMap.clear();
    StopAllRoutines();
    if (_skipPanel) _skipPanel->Stop();
    UI::Close(UI::UITimeLine);
}

void TimeLineManager::OnFrame() {
    cdTimer.DoUpdate();
    if (auto current = CurTimelineCtrl) current->UpdateTimeLine();
    if (platform::input::PointerDown() && CanTouchResume && CurTimelineCtrl && CurTimelineCtrl->Director->IsPaused())
        CurTimelineCtrl->ResumeTimeLine();
}

void TimeLineManager::InvokeCallBackFunction(int index) {
    auto found = timeLineCallBackMap.find(index);
    if (found != timeLineCallBackMap.end()) found->second();
}

void TimeLineManager::Later(std::shared_ptr<Util::Timer>& timer, float seconds, platform::Action action) {
    if (timer) timer->Stop();
    timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, seconds, gameObject(), false);
    timer->EndHandler = std::move(action);
}

// ---- skipping

void TimeLineManager::SkipTimeLine() {
    if (!CurTimelineCtrl) return;
    Holds::time.EndAll(); // a hint within it, too
    bool hasCalledScript = CurTimelineCtrl->HasCalledScript;
    int id = CurTimelineCtrl->Id;
    CutDownTimeLine();
    CutToGame();
    FollowUp(id, hasCalledScript);
}

namespace {

void SkipOpening(bool hasCalledScript) {
    auto& guide = GuideManager::Instance();
    if (auto main = UI::Panel<UIMain>()) main->ShowAllProps();
    guide.SetFinishStep(GuideStep::Skill);
    if (!hasCalledScript) TimeLineManager::Instance().InvokeCallBackFunction(1000);
    guide.ShowGuide(GuideStep::Attack);
}

struct SkipRule {
    int id;              // of the skipped cutscene
    int entry;           // of the script, where the story goes on; 0 for none
    bool later;          // after a moment
    bool listen = false; // the hero's input starts anew
};
constexpr SkipRule SkipRules[] = {
    {1002, 0, true, true}, {1003, 1003, true, true}, {1005, 1005, true},  {1006, 1006, true},  {1007, 1010, true},
    {1008, 1010, true},    {1009, 1010, true},       {1010, 1010, true},  {1020, 1010, true},  {1011, 1012, true},
    {1012, 1012, true},    {1013, 9000, false},      {1014, 1014, false}, {1019, 1014, false}, {1015, 1015, false},
    {1016, 1016, false},   {1017, 1017, true},       {1018, 1018, false}, {1021, 8001, true},
};

} // namespace

void TimeLineManager::FollowUp(int skippedId, bool hasCalledScript) {
    constexpr float Moment = 0.1f; // seconds
    constexpr int Opening = 1001;
    if (skippedId == Opening)
        return Later(_followUp, Moment, [hasCalledScript] {
            SkipOpening(hasCalledScript);
            CutToGame();
        });
    auto rule = std::ranges::find(SkipRules, skippedId, &SkipRule::id);
    if (rule == std::end(SkipRules)) return;
    auto goOn = [rule = *rule, hasCalledScript] {
        if (!hasCalledScript) TimeLineManager::Instance().InvokeCallBackFunction(rule.entry);
        if (rule.listen) LetHeroListenAnew();
        CutToGame();
    };
    if (rule->later) Later(_followUp, Moment, goOn);
    else goOn();
}

// ---- what cutscenes need around them

void TimeLineManager::AddTempTimeLineAsset(int index) {
    if (timelineTempAsset.contains(index)) return Debugger::Log("Id为{0}的Timeline已经缓存过", index);
    auto made = MakeTimeLine(index);
    if (!made) return;
    made->sceneObject->SetActive(false);
    timelineTempAsset[index] = made;
}

void TimeLineManager::ClearTempTimeLine() {
    if (CurTimelineCtrl && timelineTempAsset.contains(CurTimelineCtrl->Id)) CutDownTimeLine();
    for (auto& [id, made] : timelineTempAsset)
        if (made->sceneObject) made->sceneObject->Destroy();
    timelineTempAsset.clear();
}

void TimeLineManager::ClearSceneChars() {
    for (auto& character : sceneCharaters)
        if (character) character->Destroy();
    sceneCharaters.clear();
}

// The script's last entry does this: it mustn't run once more.
void TimeLineManager::ClearGuideScene() {
    CutDownTimeLine();
    DropCallBack();
    ClearTempTimeLine();
    SceneMain::Instance().ClearGuideScene();
}

void TimeLineManager::Clear() {
    if (_followUp) _followUp->Stop();
    DropCallBack();
    StopTimeLine();
    ClearTempTimeLine();
    ClearSceneChars();
    cdTimer.Reset();
    SceneMain::Instance().ClearGuideScene();
}

void TimeLineManager::HandleTimelineAuido(TimeLineAudioCtrl lineAudioCtrl) {
    auto& audio = AudioManager::Instance();
    if (lineAudioCtrl == TimeLineAudioCtrl::Stop) audio.StopBGM();
    if (lineAudioCtrl != TimeLineAudioCtrl::Play) return;
    auto& list = audio.BGMConfig->guideSceneBGMList;
    size_t scene = static_cast<size_t>(GuideManager::Instance().GuideSceneIndex - 1);
    if (scene < list.size()) audio.PlayBGM(list[scene]);
}

namespace {

platform::Routine Bomb(std::vector<Ref<platform::Transform>> points) {
    constexpr int Blasts = 15, Effect = 2002, Sound = 6010;
    for (int i = 0; i < Blasts; ++i) {
        auto point = platform::random::Any(points);
        if (point) EffectManager::Instance().SpwanEffect(Effect, 1, point->position(), nullptr);
        AudioManager::Instance().PlaySE(Sound, false);
        co_await platform::Seconds{0.3f};
    }
}

} // namespace

void TimeLineManager::StartBombEffect(std::vector<Ref<platform::Transform>> bombPoints) {
    if (!bombPoints.empty()) StartRoutine(Bomb(std::move(bombPoints)));
}

void TimeLineManager::HideTalk(Ref<platform::Transform> speaker) {
    auto& bubble = TimelineTalkMap.try_emplace(speaker->Id(), -1).first->second;
    auto hud = UI::Panel<UIHUD>();
    if (bubble != -1 && hud) hud->HideTalkHud(bubble);
    bubble = -1;
}

// ---- characters that the script places

Ref<platform::SceneObject> TimeLineManager::CreateTimeLineNpc(const std::string&, Vector3 posistion,
                                                              Vector3 eulerAngles) {
    auto npc = ResourceManager::Instance().Instantiate("TimeLine/Models/Leader.prefab", transform());
    if (!npc) return nullptr;
    sceneCharaters.push_back(npc);
    npc->transform()->SetPosition(posistion);
    npc->transform()->SetEulerAngles(eulerAngles);
    return npc;
}

void TimeLineManager::GuideToAttack() {
    if (GameContext::hero) GameContext::hero->SetEnableInput(false);
    cdTimer.Start(3.5f, [] { GuideManager::Instance().ShowGuide(GuideStep::Attack); });
}

} // namespace Tessar

RECORD(Tessar::TimeLineManager)
