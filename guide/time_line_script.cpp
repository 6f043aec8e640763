// The story of the tutorial between its cutscenes. An entry runs when the cutscene of its number ends, when a clip in
// the middle of one calls it, or after a skip.

#include "app/audio_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "dungeon/crate.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "guide/guide_battle.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_ctrl.h"
#include "guide/time_line_manager.h"
#include "hall/hall.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar {

using platform::Action;
using platform::Ref;
using platform::Vector3;

namespace {

TimeLineManager& Cutscenes() { return TimeLineManager::Instance(); }
GuideManager& Guide() { return GuideManager::Instance(); }
Ref<GuideCityScene> Stage() { return SceneMain::Instance().GuideCityScene.get(); } // null for a cutscene tried alone

void ShowHero() {
    if (GameContext::hero) GameContext::hero->ShowPlayer(false);
}

void PlayBossMusic() {
    auto& audio = AudioManager::Instance();
    audio.PlayBGM(audio.BGMConfig->BossRoomId);
}

struct Play {
    int id;
    bool hidePanels = true;
    void operator()() const { Cutscenes().PlayTimeLine(id, true, true, nullptr, hidePanels); }
};

GuideEnemyCreateArgs Foe(int id, Vector3 position, Vector3 eulerAngles = {0, 180, 0}) {
    return {position, eulerAngles, id, OpenCity::EnemyBorthType::Direct};
}

// The camera shows it before the hint does.
void ShowAndHint(Ref<platform::SceneObject> object, Ref<platform::SceneObject> target, GuideStep step) {
    if (!object) return;
    GameContext::game->SetSublens(object->transform(), [target, step] { Guide().ShowGuide(step, target); });
}

Ref<platform::SceneObject> StageChild(const char* name) {
    auto child = Stage() && Stage()->gameObject() ? Stage()->transform()->Find(name) : nullptr;
    return child ? child->gameObject() : nullptr;
}

// ---- first stage

void FirstFight() {
    ShowHero();
    GuideManager::PlaceHero({0.5f, 0, 18.5f}, {0, 0, 0});
    if (auto hero = GameContext::hero) {
        hero->SetEnableInput(false);
        hero->IsPringSkill = true; // he learns to shoot first,
        hero->FullEnergy();        // and can't look for energy meanwhile
    }
    Guide().CreateGuideEnemy(GuideStep::DefendEenmy1,
                             {Foe(2049, {2, 0, 25.5f}), Foe(2049, {-2, 0, 25.5f}), Foe(2049, {0.5f, 0, 25.5f})});
    UI::RecoverAllUI();
}

void FirstBoss() {
    Guide().CreateGuideEnemy(GuideStep::DefendEenmy3, {Foe(7161, {0, 0, 70})});
    UI::RecoverAllUI();
    WarnOfBoss(7161, false);
}

// ---- second stage

void FightBesideLeader() {
    ShowHero();
    Cutscenes().CreateTimeLineNpc("Leader", {-10.53f, 0, -10}, {0, -50, 0});
    Cutscenes().HandleTimelineAuido(TimeLineAudioCtrl::Play);
    std::vector<GuideEnemyCreateArgs> enemies;
    auto points = Stage()->GetEnemyPoints(1);
    for (size_t i = 1; i < points.size(); ++i) // the first is the group itself
        enemies.push_back(Foe(9000 + static_cast<int>(i), points[i]->position(), points[i]->eulerAngles()));
    Guide().CreateGuideEnemy(GuideStep::DefendEenmy4, enemies);
    UI::RecoverAllUI();
}

void OfferTank() {
    GuideManager::PlaceHero({-16.554f, 0, -3.162f}, {0, 127.7f, 0});
    ShowHero();
    Stage()->SetEnemyTrigger(2);
    Cutscenes().HandleTimelineAuido(TimeLineAudioCtrl::Play);
    UI::RecoverAllUI();
    if (auto tank = Carrier::CarrierCtrl::Instance().Find(1001, 0))
        ShowAndHint(tank->CarrierVO.gameObject, tank->CarrierVO.gameObject, GuideStep::JumpToTank);
}

void Bombard() {
    Play{1009, false}();
    auto current = Cutscenes().CurTimelineCtrl;
    auto root = current ? current->transform->Find("TimeLine/BombPoints") : nullptr;
    if (root) Cutscenes().StartBombEffect(root->gameObject()->GetComponentsInChildren<platform::Transform>(true));
}

// ---- third stage

void LeaveTheCity() {
    Guide().TosChangeNoviceStep(3);
    Carrier::CarrierCtrl::Instance().ClearAllCarrier();
}

void OfferCrate() {
    GuideManager::PlaceHero({12.13f, 2.2f, 18.85f}, {0, -86, 0});
    ShowHero();
    UI::RecoverAllUI();
    Cutscenes().HandleTimelineAuido(TimeLineAudioCtrl::Play);
    auto crate = StageChild("Crate");
    if (!crate) return;
    crate->GetOrAddComponent<Crate>()->Init();
    auto point = crate->transform()->Find("GuidePoint");
    ShowAndHint(crate, point ? point->gameObject() : crate, GuideStep::OpenCrate);
}

// ---- fourth stage

void SecondWind() { // of the city's boss
    ShowHero();
    UI::RecoverAllUI();
    Guide().CreateGuideEnemy(GuideStep::DefendEenmy8, {Foe(7222, {-1.85f, 0, 60})});
    if (auto boss = EnemyManager::Instance().GetEnemyById(7222)) boss->EnterSearchState();
    PlayBossMusic();
}

// ---- fifth stage

void LastFight() {
    Cutscenes().ClearSceneChars();
    GuideManager::PlaceHero({-2.53f, 0, 41.16f}, {0, -30, 0});
    ShowHero();
    UI::RecoverAllUI();
    Guide().CreateGuideEnemy(GuideStep::DefendEenmy10, {Foe(7231, {-7.4f, 0, 54.06f}), Foe(2005, {-6.2f, 0, 54.06f})});
    WarnOfBoss(7231, true);
}

void GoHome() {
    Cutscenes().ClearGuideScene();
    Cutscenes().AddTempTimeLineAsset(1021);
    if (GameContext::hero) GameContext::hero->HidePlayer(false);
    UI::ClearHideFlag(); // the hall opens its panels anew, and the last cutscene hides those
    TransitionHelper::ToHall();
}

void FinishGuide() {
    Cutscenes().StopTimeLine();
    Cutscenes().ClearTempTimeLine();
    auto& hall = SceneMain::Instance().Hall;
    if (hall) GuideManager::PlaceHero(hall->BirthPosition, {0, 0, 0}); // within its walls
    ShowHero();
    Guide().SetGuideState(GuideStep::BackToHall);
    if (auto main = UI::Panel<UIMain>()) main->ShowGiftPanel();
}

} // namespace

void TimeLineManager::InitTimeLineCallBack() {
    auto entry = [&](int id, Action action) { timeLineCallBackMap[id] = std::move(action); };
    // Most entries first take away the characters of the scene before.
    auto scene = [&](int id, Action action) {
        entry(id, [action] {
            Cutscenes().ClearSceneChars();
            action();
        });
    };
    auto next = [&](int id, Action action) { // behind the mask
        scene(id, [action] { UI::OpenMask(action); });
    };

    scene(1000, &FirstFight);
    scene(1003, &FirstBoss);

    for (int tried : {9001, 9002}) entry(tried, [] { GuideManager::BuildStage(2); });
    scene(1005, &FightBesideLeader);
    scene(1006, &OfferTank);
    next(1020, [] {
        Play{1007}();
        PlayBossMusic();
    });
    next(1007, Play{1008});
    next(1008, &Bombard);
    next(1009, Play{1010, false});

    scene(1010, [] { GuideManager::BuildStage(3, false, &LeaveTheCity); });
    next(1011, Play{1012});
    scene(1012, &OfferCrate);

    entry(9003, [] {
        if (GameContext::hero) GameContext::hero->SetAniFloat("Speed", 0);
        Guide().SetGuideState(GuideStep::OutSpace);
        GuideManager::BuildStage(4);
    });
    scene(9000, [] {
        ShowHero();
        Guide().CreateGuideEnemy(GuideStep::DefendEenmy7, {Foe(7221, {-1.85f, 0, 60})});
        Stage()->SetEnemyTrigger(3);
        UI::RecoverAllUI();
    });
    scene(1018, &SecondWind);
    next(1019, Play{1014});

    scene(1014, [] { GuideManager::BuildStage(5, false, [] { Guide().TosChangeNoviceStep(5); }); });
    scene(1015, [] {
        if (auto door = StageChild("Door")) door->SetActive(true);
        ShowHero();
        UI::RecoverAllUI();
        Stage()->SetEnemyTrigger(1);
    });
    entry(1016, [] { UI::OpenMask(&LastFight); });
    entry(1017, [] { UI::OpenMask(&GoHome); });
    entry(8001, [] { UI::OpenMask(&FinishGuide); });
}

} // namespace Tessar
