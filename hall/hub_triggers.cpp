/*
 * Turns zones that the hero walks into into offers on the main screen's button. Each zone sets its
 * HandleType and, in most cases, its HandleAction in OnCreate; the base class puts them on the
 * button on entry and takes them off on exit. Subclasses add to that by refreshing a trial,
 * changing the label or opening a panel around the base call. The actions themselves open a panel,
 * start a walk or pass on to TransitionHelper.
 */
#include "hall/hub_triggers.h"

#include <utility>

#include "app/data/city_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "combat/weapons/weapon_ctrl.h"
#include "guide/boss_train_helper.h"
#include "guide/guide_manager.h"
#include "net/proto/records_generated.h"
#include "platform/tween/tween.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/trial.h"
#include "ui/ui.h"
#include "ui/ui_copy.h"
#include "ui/ui_dialog.h"
#include "units/player.h"

namespace Tessar {

// Without the main panel nothing is offered, and _offers is set only once the button really has
// the action.
void TriggerUIHandle::OnPlayerEnter() {
    auto main = UI::Panel<UIMain>();
    if (!main) return;
    main->SetHandleAction(HandleType, HandleAction);
    _offers = true;
}

void TriggerUIHandle::OnPlayerExit() {
    // Reads and clears the flag in one go, so a second exit does nothing. If zone A is switched
    // off while the hero stands in B, A's flag is false and B's button stays.
    if (!std::exchange(_offers, false)) return;
    if (auto main = UI::Panel<UIMain>()) main->SetHandleAction(HandleType, nullptr);
}

void EnterLevelMode::OnCreate() {
    HandleType = HandleType::LevelEnter;
    HandleAction = [] { Trial::Stage.Enter([] { UI::Open(UI::Difficulty_Select); }); };
}

// The trial is refreshed before the button offers it.
void EnterLevelMode::OnPlayerEnter() {
    Trial::Stage.Refresh();
    TriggerUIHandle::OnPlayerEnter();
}

void BossTrainMode::OnCreate() {
    HandleType = HandleType::BossTrain;
    HandleAction = &BossTrainHelper::OpenEntry;
}

void BossTrainMode::OnPlayerEnter() {
    Trial::Boss.Refresh();
    TriggerUIHandle::OnPlayerEnter();
}

void HallShop::OnCreate() {
    HandleType = HandleType::HallShop;
    HandleAction = [] { UI::Open(UI::Shop); };
}

// ---- city

void EnterCityMode::OnCreate() {
    // EntranceType has to be set before this runs, because the action is bound here once and a
    // later change would not rebind it.
    switch (EntranceType) {
    case EntranceType::Guide:
        HandleType = HandleType::GuideCity;
        HandleAction = {this, &EnterCityMode::EnterGuideCity};
        CheckAction = nullptr;
        break;
    case EntranceType::CurentCity:
        HandleType = HandleType::CityEnter;
        HandleAction = {this, &EnterCityMode::EnterCurCity};
        CheckAction = {this, &EnterCityMode::CheckCurCity};
        break;
    case EntranceType::NewCity:
        HandleType = HandleType::CityEnter;
        HandleAction = {this, &EnterCityMode::EnterNewCity};
        CheckAction = nullptr;
        break;
    }
}

namespace {

void WalkOutOfGuide() {
    // Called when the walk's tween ends, by which time the hero may be gone. The speed set to 1
    // for the walk goes back to 0 here.
    if (GameContext::hero) GameContext::hero->SetAniFloat("Speed", 0);
    GuideManager::Instance().SetGuideState(GuideStep::OutSpace);
    constexpr int CityStage = 4;
    GuideManager::BuildStage(CityStage, false, [] { GuideManager::Instance().TosChangeNoviceStep(CityStage); });
}

} // namespace

void EnterCityMode::EnterGuideCity() {
    auto hero = GameContext::hero;
    // Checked before anything is changed, so a refusal leaves the hero, the camera and the button
    // as they were.
    if (!hero->WeaponCtrl->GetCurWeapon()) return UIDialog::Show("请装备武器后再前往开放城市");
    // Takes the button away during the one-second walk, so the trip can't be started twice. When
    // he then leaves the zone, the exit finds _offers already false.
    TriggerUIHandle::OnPlayerExit(); // he is on his way, once
    // Keeps the hero's own height, so that he walks level and LookAt doesn't tilt him.
    platform::Vector3 target(-0.1f, hero->transform()->position().y, 35);
    hero->SetEnableInput(false);
    GameContext::game->SetMainCameraTarget(nullptr);
    hero->transform()->LookAt(target);
    hero->SetAniFloat("Speed", 1);
    platform::tween::Move(hero->transform(), target, 1).OnComplete(&WalkOutOfGuide);
}

void EnterCityMode::EnterCurCity() {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::City);
    if (OpenCity::CityAreaBlockManager::CurrentCity()) TransitionHelper::ToCity();
    else UIDialog::Show("请在右侧小地球选择进入关卡");
}

// Where there is no city to go back to, the key only tells where one is chosen.
void EnterCityMode::OnPlayerEnter() {
    TriggerUIHandle::OnPlayerEnter();
    // Only the CurentCity entrance can lead nowhere. With no current city its label changes, while
    // the Guide and NewCity entrances keep theirs.
    bool leads = EntranceType != EntranceType::CurentCity || OpenCity::CityAreaBlockManager::CurrentCity();
    auto main = UI::Panel<UIMain>();
    if (main && main->handleName && !leads) main->handleName->text = "查看";
}

void EnterCityMode::EnterNewCity() {
    UI::Open(UI::UIPlayEntrancePanel);
    AnalyticsSdk::eventCustom("open_entrance_panel", true);
}

void EnterCityCopy::OnCreate() { HandleType = HandleType::CityBuildEnter; }

void EnterCityCopy::OnPlayerEnter() {
    TriggerUIHandle::OnPlayerEnter();
    // Remembers whether this zone opened the panel, since a copy without affixes opens none.
    // OnPlayerExit relies on it to close only what was opened here.
    onCopyOpen = !copyConfig.affixIds.empty();
    if (!onCopyOpen) return;
    UI::Open(UI::Copy);
    // The panel can be looked up only once it is open. Without a buildConfig it stays open but is
    // not filled.
    if (auto panel = UI::Panel<UICopy>(); panel && buildConfig)
        panel->UpdateView(buildConfig->copyStyle, copyConfig.affixIds);
}

void EnterCityCopy::OnPlayerExit() {
    TriggerUIHandle::OnPlayerExit();
    if (std::exchange(onCopyOpen, false)) UI::Close(UI::Copy);
}

// ---- bosses and the way back

void EnterBossMode::OnCreate() {
    HandleType = HandleType::BossEnter;
    HandleAction = {this, &EnterBossMode::EnterBoss};
}

void EnterBossMode::EnterBoss() {
    // The zone's own id wins: 5 stays 5 whatever is configured, while 0 with 12 configured becomes
    // 12. The result is written back to bossId and so holds for later entries.
    if (int configured = GameContext::game->config.bossId; bossId <= 0 && configured > 0) bossId = configured;
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Boss);
    TransitionHelper::ToBossScene(bossId);
}

void BackToHallMode::OnCreate() {
    HandleType = HandleType::BackToHall;
    HandleAction = {this, &BackToHallMode::BackToHall};
}

void BackToHallMode::BackToHall() {
    // The city's final fight is closed before the transition leaves for the hall.
    if (cityFinalBoss) OpenCity::CityAreaBlockManager::Instance().ExitFinalBoss();
    TransitionHelper::ToHall();
}

// A direct zone never touches the button and runs its action on contact. That is BackToHall unless
// someone has replaced HandleAction since OnCreate.
void BackToHallMode::OnPlayerEnter() {
    if (!direct) TriggerUIHandle::OnPlayerEnter();
    else if (HandleAction) HandleAction();
}

void BackToHallMode::OnPlayerExit() {
    if (!direct) TriggerUIHandle::OnPlayerExit();
}

} // namespace Tessar

RECORD(Tessar::TriggerUIHandle)
RECORD(Tessar::EnterLevelMode)
RECORD(Tessar::EnterCityMode)
RECORD(Tessar::EnterCityCopy)
RECORD(Tessar::EnterBossMode)
RECORD(Tessar::BackToHallMode)
RECORD(Tessar::BossTrainMode)
RECORD(Tessar::HallShop)
