/*
 * Runs the tutorial from a set of finished steps, one current hint and a table of stages.
 * BuildStage has the scene created and passes along the function that begins the stage there.
 * ShowGuide ends the hint before it, then installs its own; ExitGuide marks the step as done and
 * runs the callback. Server calls come in pairs: Tos sends the request and Toc handles the reply,
 * which is where online changes to weapons and pack are made.
 */
#include "guide/guide_manager.h"

#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "combat/weapons/weapon_ctrl.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_factory.h"
#include "guide/time_line_manager.h"
#include "net/net_proxy.h"
#include "net/proto/common_generated.h"
#include "services/analytics_sdk.h"
#include "services/item_proto_converter.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/player_vo.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

// ---- steps

void GuideManager::SetFinishStep(GuideStep last) {
    // Counts from None, which is 0, up to and including `last`: ChangeWeapon marks 0 to 7. Steps
    // are only added, so a later one that was already done stays done.
    for (int step = 0; step <= static_cast<int>(last); ++step) SetGuideState(static_cast<GuideStep>(step));
}

void GuideManager::TestInit() { SetFinishStep(GameContext::game->config.GuideStep); }

void GuideManager::Clear() {
    // The hint's own ExitGuide is called, not the manager's, so that no step is marked and no
    // callback runs while everything is being reset.
    if (CurGuide) CurGuide->ExitGuide();
    CurGuide = nullptr;
    guideCallBack = nullptr;
    CurBattleGuid = GuideStep::None;
    guideMap.clear();
}

// The scene index doesn't follow the stage number: stage 3 plays in scene 5 and stage 5 in scene
// 3. The last steps have to grow from stage to stage, because StageAfter stops at the first one
// not reached.
GuideStepInfo GuideManager::GetGuideStepInfo(int stage) {
    switch (stage) {
    case 1: return {1, GuideStep::None, 10001};
    case 2: return {2, GuideStep::InlayPart1, 10002};
    case 3: return {5, GuideStep::DefendEenmy5, 10003};
    case 4: return {4, GuideStep::OutSpace, 10004};
    case 5: return {3, GuideStep::DefendEenmy8, 10005};
    default: return {};
    }
}

// Climbs while the next stage's last step is reached. For DefendEenmy5, stages 2 (InlayPart1) and
// 3 (DefendEenmy5) pass and stage 4 (OutSpace) doesn't, so the result is 3. Whatever comes before
// InlayPart1 gives 1, and nothing gives more than 5.
int GuideManager::StageAfter(GuideStep step) {
    constexpr int LastStage = 5;
    int stage = 1;
    while (stage < LastStage && GetGuideStepInfo(stage + 1).lastGuideStep <= step) ++stage;
    return stage;
}

void GuideManager::InvokeGuideAction(int index) {
    auto found = guideActionMap.find(index);
    if (found != guideActionMap.end()) found->second();
}

void GuideManager::PlaceHero(platform::Vector3 position, platform::Vector3 eulerAngles) {
    if (!GameContext::hero) return;
    GameContext::hero->transform()->SetPosition(position);
    GameContext::hero->transform()->SetEulerAngles(eulerAngles);
}

// ---- stages

namespace {

using Cutscene = TimeLineAudioCtrl;

void BeginFirstStage() {
    auto& guide = GuideManager::Instance();
    guide.TosChangeNoviceStep(1);
    SceneMain::Instance().GuideCityScene->SetAirWall(1);
    // Who has already won the first battle gets no opening cutscene; the hero is put straight into
    // his place.
    if (guide.GetGuideStepState(GuideStep::DefendEenmy1)) {
        GuideManager::PlaceHero({0.5f, 0, 18.5f}, {0, 0, 0});
        if (GameContext::hero) GameContext::hero->ShowPlayer(false);
        return;
    }
    TimeLineManager::Instance().PlayTimeLine(
        1001, true, true,
        [] {
            if (auto main = UI::Panel<UIMain>()) main->HideAllMainProps();
        },
        true, Cutscene::Stop);
}

void BeginSecondStage() {
    auto meetLeader = [] { GuideManager::PlaceHero({-8.94f, 0, -10.22f}, {0, -62, 0}); };
    TimeLineManager::Instance().PlayTimeLine(1005, true, true, meetLeader, true, Cutscene::Stop);
}

void BeginThirdStage() {
    TimeLineManager::Instance().PlayTimeLine(1011, true, true, nullptr, false, Cutscene::Stop);
    // The weapons are removed when the server replies, so this is asked for in network mode only.
    if (GameContext::game->config.networkMode) GuideManager::Instance().TosCleanWeaponPack();
}

void BeginFourthStage() {
    UI::RecoverAllUI();
    GuideManager::PlaceHero({0, 0, 0}, {0, 0, 0});
    if (auto hero = GameContext::hero) {
        hero->ShowPlayer(false);
        GameContext::game->SetMainCameraTarget(hero->transform());
    }
    SceneMain::Instance().GuideCityScene->SetEnemyTrigger(1);
}

void BeginFifthStage() {
    GuideManager::PlaceHero({0.28f, 0, -0.77f}, {0, -1.92f, 0});
    TimeLineManager::Instance().PlayTimeLine(1015, true, true, [] {
        auto door = SceneMain::Instance().GuideCityScene->transform()->Find("Door");
        if (door) door->gameObject()->SetActive(false);
    });
}

// Each places the hero when the ground is there: who holds a walking key would fall before.
struct Stage {
    // A plain function, run from the callback that BuildStage gives to the scene.
    void (*begin)();
    std::vector<int> enemies, cutscenes; // to have at hand
    bool actors = false;                 // likewise
};
// In the order of the stages: entry 0 is stage 1. The constructor registers as many stages as
// there are entries, so a new one also needs its case in GetGuideStepInfo and a higher LastStage
// in StageAfter.
const Stage Stages[] = {
    {&BeginFirstStage, {2049, 2041}, {1001, 1002, 1003}},
    {&BeginSecondStage, {9001, 9002, 9003, 9004, 9005, 9006, 2041}, {1005, 1006, 1007, 1008, 1009, 1010, 1020}},
    {&BeginThirdStage, {}, {1011, 1012}},
    {&BeginFourthStage, {2041}, {1013, 1014, 1018, 1019}},
    {&BeginFifthStage, {2021}, {1015, 1016, 1017}, true},
};

} // namespace

void GuideManager::BuildStage(int stage, bool resumed, platform::Action first) {
    // `stage` must be 1 to 5, since it indexes the table without a check.
    auto& needs = Stages[stage - 1];
    Instance().GuideSceneIndex = GetGuideStepInfo(stage).guideSceneIndex;
    // Holds its own copies of `first` and of the function pointer, so it can run after this call
    // has returned. `first` comes before the stage's own beginning and may be empty.
    auto begin = [first, begin = needs.begin] {
        if (first) first();
        begin();
    };
    SceneMain::Instance().CreateGuideScene(begin, resumed, needs.actors, needs.enemies, needs.cutscenes);
}

GuideManager::GuideManager() {
    // The keys are the action indexes, so InvokeGuideAction(10004) builds stage 4. Stages started
    // this way count as resumed.
    for (int stage = 1; stage <= static_cast<int>(std::size(Stages)); ++stage)
        guideActionMap[GetGuideStepInfo(stage).guideActionIndex] = [stage] { BuildStage(stage, true); };
}

GuideManager::~GuideManager() = default;

// ---- hints

void GuideManager::ShowGuide(GuideStep guideStep, platform::Ref<platform::SceneObject> worldProps,
                             platform::Action callBack) {
    if (!GameContext::game->config.needGuide) return;
    // Made before the current hint is touched: a step without a hint, or one whose target is gone,
    // leaves the hint on the screen as it is.
    auto guide = GuideFactory::CreateGuideCtrl(guideStep, worldProps);
    if (!guide) return;
    if (!guide->HasTarget()) { // taken before the hint came
        // This hint never becomes CurGuide, so no ExitGuide will follow for it and the camera has
        // to be put back here.
        if (guide->HasCamera()) GameContext::game->ResSetSublens();
        return;
    }
    while (CurGuide) Follow();
    // The loop above leaves CurGuide null, so no hint is overwritten before it has ended. One
    // Follow might not do, because a callback run on the way can show another hint.
    CurGuide = std::move(guide);
    CurGuide->StartGuide();
    // Stored only after the earlier hints have ended, so that they still run their own callback
    // and not this one.
    guideCallBack = std::move(callBack);
    AnalyticsSdk::BegintToGuide(static_cast<int>(guideStep));
}

void GuideManager::ExitGuide() {
    // CurGuide is emptied first and the step marked before the callback runs. The callback
    // therefore finds the step done and the place free, and can show the next hint itself.
    if (auto ended = std::move(CurGuide)) {
        ended->ExitGuide();
        SetGuideState(ended->GuideStep);
        AnalyticsSdk::FinishGuideStep(static_cast<int>(ended->GuideStep));
    }
    if (guideCallBack) guideCallBack();
}

// Needs a current hint; both callers test for one first.
void GuideManager::Follow() {
    CurGuide->canHandle = true;
    CurGuide->OverrideGuideAction();
}

void GuideManager::Update() {
    if (!CurGuide) return;
    CurGuide->StayGuide();
    // Nobody could click a hint that isn't to be seen, and who has closed the panel that it is about has done with it.
    auto panel = CurGuide->GuidePropInfo.propPanel;
    // Counts only for a hint without a mask that names a panel. A masked hint, or one about no
    // panel, stays for as long as UIGuide is open.
    bool closed = !CurGuide->NeedMask && !panel.empty() && !UI::IsOpened(panel);
    if (UI::IsOpened(UI::UIGuide) && !closed) return;
    // Read before Follow, which can destroy the hint. `panel` is a copy for the same reason.
    bool goesOnThere = CurGuide->GuideStep == GuideStep::EquipPet; // the story does, when the pack is closed after it
    Follow();
    if (closed && goesOnThere) UI::Open(panel);
}

// ---- battles

void GuideManager::CreateGuideEnemy(GuideStep guideStep, const std::vector<GuideEnemyCreateArgs>& args) {
    CurBattleGuid = guideStep;
    for (auto& arg : args) {
        auto enemy =
            EnemyManager::Instance().SyncSpwanEnemyById(arg.enemyId, arg.enemyPosition, nullptr, arg.enemyBorthType);
        if (!enemy) continue; // told by the manager
        // The spawn call isn't given the facing, so it is set afterwards.
        enemy->transform()->SetEulerAngles(arg.enemyEularAngel);
        if (guideStep == GuideStep::DefendEenmy1) enemy->ForceBanAtk = true; // the hero can't evade them yet
    }
}

// ---- the server's record

void GuideManager::TosChangeNoviceStep(int noviceStep) {
    utils::Debugger::Log("更新新手阶段数据 : {0}", noviceStep);
    GameContext::NetClient->Request<Proto::ChangeNoviceStepTos>({this, &GuideManager::TocChangeNoviceStep}, noviceStep);

    // Stage 1 has none before it to finish. For 3, guide_2 is finished, guide_3 started and
    // change_guide_step_3 sent, all without waiting for the server's reply.
    if (noviceStep > 1) AnalyticsSdk::FinishLevel("guide_" + std::to_string(noviceStep - 1));
    AnalyticsSdk::StartLevel("guide_" + std::to_string(noviceStep));
    AnalyticsSdk::eventCustom("change_guide_step_" + std::to_string(noviceStep), true);
}

// A refusal is only logged; the stage that has begun goes on.
void GuideManager::TocChangeNoviceStep(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::ChangeNoviceStepToc>();
    if (toc.result() != Proto::ChangeNoviceStepResultPo::Success)
        utils::Debugger::LogError("新手期更新阶段错误：{0}", toc.result());
}

void GuideManager::TosUpdateGuide(const std::string& key, const std::string& value) {
    // Offline there is no record to update, so `key` and `value` go unused and the local flag is
    // set at once. Online it waits for the reply.
    if (!GameContext::game->config.networkMode) return PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
    GameContext::NetClient->Request<Proto::UpdateGuideTos>({this, &GuideManager::TocUpdateGuide}, [&](auto& builder) {
        return Proto::CreateKeyValuePairPoDirect(builder, key.c_str(), value.c_str());
    });
}

void GuideManager::TocUpdateGuide(const Network::ProtoWrapper& wrapper) {
    // NoData is the only result that keeps the flag from being set.
    if (wrapper.As<Proto::UpdateGuideToc>().result() == Proto::UpdateGuideResultPo::NoData)
        return utils::Debugger::LogError("系统未初始化引导数据");
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
}

void GuideManager::TosCleanWeaponPack() {
    GameContext::NetClient->Request<Proto::CleanWeaponPackTos>({this, &GuideManager::TocCleanWeaponPack});
}

void GuideManager::TocCleanWeaponPack(const Network::ProtoWrapper& wrapper) {
    auto result = wrapper.As<Proto::CleanWeaponPackToc>().result();
    // After a refusal nothing is removed. Otherwise the weapons in hand go first, then those in
    // the pack; the package is emptied even when there is no hero.
    if (result != Proto::CleanWeaponPackResultPo::Success)
        return utils::Debugger::LogError("新手期清理装备道具错误：{0}", result);
    if (auto hero = GameContext::hero) {
        auto& weapons = *hero->WeaponCtrl;
        for (int i = 0; i < WeaponCtrl::WeaponNum; ++i)
            if (weapons.HasWeapon(i)) weapons.UninstallWeapon(i, true);
        for (int i = 0; i < WeaponCtrl::PackWeaponNum; ++i)
            if (weapons.GetPackWeapons()[i]) weapons.PackWeaponUninstall(i);
    }
    PackageMgr::Instance().RemoveAll();
}

// Who skips the tutorial is shown the keys by the first training that he enters.
static void TeachInTraining() { PlayerPrefsUtil::SetInt(GamePlayerPrefs::TECH, 2); }

// Offline everything is done here. Online nothing changes until the server agrees, and the reply
// does the same work with the weapons and pack it brings.
void GuideManager::TosSkipAllNoviceStep() {
    if (!GameContext::game->config.networkMode) {
        SetFinishStep(GuideStep::BackToHall);
        TosUpdateGuide("Finish", "True");
        TeachInTraining();
        return TransitionHelper::ToHall();
    }
    GameContext::NetClient->Request<Proto::SkipAllNoviceStepTos>({this, &GuideManager::TocSkipAllNoviceStep});
}

void GuideManager::TocSkipAllNoviceStep(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::SkipAllNoviceStepToc>();
    // On failure the player gets a dialog and stays in the tutorial, with steps, weapons and pack
    // untouched.
    if (toc.result() != Proto::SkipAllNoviceStepResultPo::Success) {
        bool noData = toc.result() == Proto::SkipAllNoviceStepResultPo::NoData;
        return UIDialog::Show(std::string("跳过新手引导出错，错误原因为") + (noData ? "数据不存在" : "引导不存在"));
    }
    SetFinishStep(GuideStep::BackToHall);
    // There may be no player data yet, and the weapons need a place to be stored.
    if (!GameContext::playerData) GameContext::playerData = std::make_shared<PlayerVo>();
    auto& weapons = GameContext::playerData->weapons;
    weapons.clear();
    // FlatBuffers gives null for a vector that wasn't sent; the list then stays empty, and so do
    // the hero's weapons.
    if (toc.weapons())
        for (auto* weapon : *toc.weapons()) weapons.push_back(ItemProtoConverter::ToItemVo(*weapon));
    if (GameContext::hero && GameContext::hero->WeaponCtrl) GameContext::hero->WeaponCtrl->InitialWeapon(weapons);
    PackageMgr::Instance().RemoveAll(); // what comes is the whole pack
    if (toc.pack()) PackCtrl::Instance().UpdatePack(*toc.pack());
    // Set here as well, because online TosUpdateGuide sets it only when its own reply arrives, and
    // the way to the hall doesn't wait for that.
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 1);
    TosUpdateGuide("Finish", "True");
    TeachInTraining();
    TransitionHelper::ToHall();
}

} // namespace Tessar
