/*
 * Leads from one scene to the next. A way usually ends the dungeon layer, clears the play world
 * and hands Load a target with an action, which Game keeps until the new scene is there. The steps
 * share GameContext::curScene and SceneMain's Dungeon, so their order counts: whatever asks about
 * the old place has to run before ClearAll resets the scene type, and before ClearDungeon. Lines
 * after Load still run in the old scene.
 */
#include "app/transition_helper.h"

#include "app/arrival.h"
#include "app/data/difficulty_helper.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/loading_mgr.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/venue.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "city/light_ctrl.h"
#include "combat/effects/magic_circle.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_ctrl.h"
#include "dungeon/room_generator.h"
#include "enemies/enemy_manager.h"
#include "enemies/tank_war/tank_war_ctrl.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/debugger.h"
#include "guide/boss_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "hall/hall.h"
#include "net/proto/records_generated.h"
#include "services/analytics_sdk.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "ui/ui_mask.h"
#include "units/carrier_ctrl.h"
#include "units/drill.h"
#include "units/player.h"
#include "units/player_guide_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {

using OpenCity::CityAreaBlockManager;
using platform::Ref;
using platform::Seconds;

namespace {

// Until the next scene brings him, he does nothing and nobody sees him.
void TakeHeroAway() {
    auto hero = GameContext::hero;
    if (!hero) return;
    hero->gameObject()->SetActive(true); // the city may not have shown him yet
    hero->BreakOff();
    hero->HidePlayer(false);
}

// The loading scene comes in a later frame, so what happens after the load may be said here.
void Load(LoadingTarget target, platform::Action whenLoaded, LoadingParam param = {}) {
    // Taken away here as well, since ToCity and ToNewCity come without ClearAll.
    TakeHeroAway();
    if (CityAreaBlockManager::Exists()) CityAreaBlockManager::Instance().ClearAllEntity(); // its fights too
    Arrival::With<UIMask>([](auto& mask) { mask.ForgetActions(); });
    Arrival::With<UIMain>([](auto& main) { main.HideGiftPanel(); }); // the hall told of it
    LoadingMgr::Instance().LoadToTarget(target, std::move(param));
    GameContext::game->EndShots();
    // Replaces the action of an earlier load. It may be null, as for the globe.
    GameContext::game->SceneLoadedAction = std::move(whenLoaded);
}

void GoHome() {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
    TransitionHelper::ToHall();
}

platform::Routine LeaveByDrill(Ref<platform::Animator> drill) {
    // Remembered to notice whether another load begins during the 3.7 seconds of waiting. If one
    // does, going home is left out and just the drill is removed.
    int changes = LoadingMgr::Instance().Count;
    co_await Seconds{2};
    TakeHeroAway();
    drill->Play("Close");
    co_await Seconds{1.7f};
    if (LoadingMgr::Instance().Count == changes) GoHome(); // else he is on his way elsewhere
    drill->gameObject()->Destroy();
}

} // namespace

void TransitionHelper::LeaveDungeon() {
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (!dungeon) return;
    // The Dungeon object itself stays, since the next layer of the same run still needs it;
    // ClearDungeon is a step of its own.
    dungeon->affixConfigs.clear();
    if (dungeon->CurrentLayer) dungeon->CurrentLayer->OnExit();
}

void TransitionHelper::ClearAll() {
    auto hero = GameContext::hero;
    Carrier::CarrierCtrl::Instance().ClearAllCarrier(); // first, as he appears when he leaves his
    if (hero) {
        TakeHeroAway();
        hero->PlayerGuideCtrl->ShowGuideArrow(false);
        hero->HidePlayerLight();
        hero->Physics->TurnTo(TurnType::FollowMoving, 0);
    }
    // Here() chooses by curScene, so this must come before the next line. After it the city, arena
    // or dungeon would no longer be found and the default venue would be left instead.
    Venue::Here().Leave();
    GameContext::curScene = SceneType::None;
    EnemyManager::Instance().ClearAllEnemies();
    DropManager::Instance().ClearAll();
    TrapManager::Instance().ClearAll();
    auto& scene = SceneMain::Instance();
    // Clears the layer's contents but keeps the dungeon, so that ToNextBattle can go on with it.
    if (scene.Dungeon && scene.Dungeon->CurrentLayer) scene.Dungeon->CurrentLayer->ClearAll();
    MagicCircleManager::Instance().ClearAll();
    Arrival::With<UIHUD>([](auto& hud) {
        hud.HideAllEnemyArrow();
        hud.ClearAllMonsterEs();
    });
    Arrival::With<UIMain>([](auto& main) {
        main.ShowBossHp(false, 0, 0);
        main.ShowHomeBtn(false);
        main.CloseWays(false);
    });
    for (auto* banner : {UI::BOSS_WARNING, UI::BattleResult}) UI::Close(banner); // they spoke of this place
    if (scene.Hall) scene.Hall->Clear();
    CityAreaBlockManager::Instance().ClearAllEntity();
    scene.SceneDecorates.clear();
    Arrival::UseNormalView();
    if (GameContext::NavPlane) GameContext::NavPlane->SetActive(true); // the tank battle does without
}

// ---- hall, city, globe, login

void TransitionHelper::ToHall() {
    LeaveDungeon();
    ClearAll();
    // After the two calls above, which still reach into the dungeon and its layer.
    SceneMain::Instance().ClearDungeon();
    OpenCity::LightCtrl::Instance().Switch(true);
    OpenCity::CityHelper::ShowWorldProgress(false);
    Load(LoadingTarget::Base, &Arrival::AtHall);
    // ClearAll has set None, so the hall is named anew, before its scene has loaded.
    GameContext::curScene = SceneType::Hall;
}

void TransitionHelper::ToHallByDrill() {
    auto hero = GameContext::hero;
    if (!hero) return GoHome();
    hero->SetEnableInput(false);
    hero->HurtProtect(false);
    Arrival::With<UIMain>([](auto& main) { main.EnableTouchMask(true); });
    // Read now, because GoHome resets curScene and the city could no longer be told. Outside a
    // city it stays 0 and no event is sent.
    int difficulty = GameContext::curScene == SceneType::City ? DifficultyHelper::GetCurCityDifficulty() : 0;
    // Without a drill he goes home at once.
    if (auto drill = PlaceDrill(hero->transform()->position())) drill->StartRoutine(LeaveByDrill(drill));
    else GoHome();
    if (difficulty > 0) AnalyticsSdk::eventCustom("go_home_from_city_" + std::to_string(difficulty), true);
}

void TransitionHelper::ToCity() {
    // Loads the city that is already set up, without Init, so its data is kept.
    if (CityAreaBlockManager::CurrentCity()) Load(LoadingTarget::Fight, &Arrival::AtCity);
    else ToHall();
}

void TransitionHelper::ToNewCity(int cityId) {
    // Before Init, which puts the new city in place of the old one. A city of difficulty 3 is
    // reported as "diff_3".
    if (auto old = CityAreaBlockManager::CurrentCity())
        AnalyticsSdk::FailLevel("diff_" + std::to_string(old->Difficulty));
    auto& manager = CityAreaBlockManager::Instance();
    manager.Init(GameContext::game->config.openCityConfig, cityId);
    manager.InitialAreaBlockData();
    auto city = CityAreaBlockManager::CurrentCity();
    if (!city) return ToHall(); // there is no such city, which has been told

    // The update is sent after the arrival, once the city's scene is there.
    Load(LoadingTarget::Fight, [] {
        Arrival::AtCity();
        OpenCity::CityCtrl::Instance().TosUpdateCity();
    });
    AnalyticsSdk::StartLevel("diff_" + std::to_string(city->Difficulty));
    AnalyticsSdk::EnterCity(city->Difficulty);
}

void TransitionHelper::ToEarth() {
    ClearAll();
    for (auto* panel : {UI::UIPACK, UI::HUD, UI::MAIN}) UI::Close(panel);
    Load(LoadingTarget::Earth, nullptr); // the globe sets itself up
    AnalyticsSdk::OpenEarth();
}

void TransitionHelper::ToStart() {
    LeaveDungeon();
    ClearAll();
    if (TimeLineManager::Exist()) TimeLineManager::Instance().Clear();
    if (GuideManager::Exists()) GuideManager::Instance().Clear();
    SceneMain::Instance().ClearDungeon();
    UI::CloseAll();
    OpenCity::LightCtrl::Instance().Switch(true);
    Load(LoadingTarget::Start, [] { GameContext::game->ShowLogin(); });
}

void TransitionHelper::ToGuideScene(platform::Action loadExAction) {
    LeaveDungeon();
    ClearAll();
    SceneMain::Instance().ClearDungeon();
    // Held by value, because it runs after this method has returned. The extra action may be null
    // and comes after the arrival.
    Load(LoadingTarget::GuideScene, [loadExAction] {
        Arrival::AtGuideScene();
        if (loadExAction) loadExAction();
    });
}

// ---- dungeon

void TransitionHelper::ToNextBattle() {
    auto run = RoomCtrl::Instance().Data;
    // 0 stands for no run or no layer, since a further layer is at least 1. With three styles,
    // index 1 leads to 2, while index 2 gives 3 and is refused with the present scene untouched.
    size_t next = run && run->curLayer ? run->curLayer->index + 1 : 0;
    if (next == 0 || next >= run->layerStyles.size())
        return utils::Debugger::LogError("the dungeon has no further layer");
    // A copy of the layer, as the lines below change it in place. Filling may throw, so it is done
    // before anything is left or cleared; then restoring the copy is enough.
    auto present = *run->curLayer;
    run->curLayer->index = static_cast<int>(next);
    run->curLayer->curRoomIndex = 0;
    run->curLayer->rooms.clear();
    try {
        RoomGenerator::Instance().FillLayer(run);
    } catch (...) {
        *run->curLayer = present; // the hero stays where he is
        throw;
    }
    RoomCtrl::Instance().TosUpdateCopy(*run);
    // No ClearDungeon here: the run and its Dungeon go on, and just the layer changes.
    LeaveDungeon();
    ClearAll();
    Load(LoadingTarget::Fight, &CheckToBattle);
}

void TransitionHelper::ToNewBattle(std::shared_ptr<Model::DungeonVo> dungeonVo) {
    LeaveDungeon();
    ClearAll();
    SceneMain::Instance().ClearDungeon();
    // Set after the old dungeon is cleared and before CreateDungeon, which reads it.
    RoomCtrl::Instance().Data = std::move(dungeonVo);
    SceneMain::Instance().CreateDungeon();
    Load(LoadingTarget::Fight, &CheckToBattle);
}

// ---- bosses and tanks

void TransitionHelper::ToBossScene(int bossId) {
    // Read before ClearAll, which sets curScene to None.
    bool endsCity = GameContext::curScene == SceneType::City; // from the hall he only practises
    ClearAll();
    auto arena = BossScene::BossIdToSceneName(bossId);
    // The enum's value is the index into its names, so the values must run from 0 without gaps, in
    // the order of the table.
    std::string name = EnumNamesOf(arena)[static_cast<size_t>(arena)].name;
    Load(LoadingTarget::BossScene, [=] { Arrival::AtArena(bossId, name, endsCity); }, {name});
}

void TransitionHelper::ToBossTrain() {
    ClearAll();
    Load(LoadingTarget::BossTrain, &Arrival::AtBossTrain);
}

void TransitionHelper::ToTankWar(int) {
    ClearAll();
    // After ClearAll, which switches the plane on again.
    if (GameContext::NavPlane) GameContext::NavPlane->SetActive(false);
    Load(LoadingTarget::Tank, &CheckToTankScene);
}

void TransitionHelper::CheckToTankScene() { TankWar::TankWarCtrl::Instance().InitTankWar(); }

} // namespace Tessar
