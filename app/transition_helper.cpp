#include "app/transition_helper.h"

#include "app/camera_controller.h"
#include "app/data/difficulty_helper.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/loading_mgr.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "city/light_ctrl.h"
#include "combat/effects/magic_circle.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_ctrl.h"
#include "dungeon/room_generator.h"
#include "enemies/bosses/tank_war_ctrl.h"
#include "enemies/enemy_manager.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/input_ctrl.h"
#include "foundation/player_prefs_util.h"
#include "foundation/time_util.h"
#include "guide/boss_scene.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "hall/hall.h"
#include "net/proto/records_generated.h"
#include "services/analytics_sdk.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "ui/ui_main_func.h"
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
using platform::Vector3;

namespace {

// ---- small steps that many ways share

// Does something with a panel, if it has been made.
template <class Panel, class F> void With(const char* name, F&& change) {
    if (auto panel = UI::GetBehaviour<Panel>(name)) change(*panel);
}

void OpenPanels(std::initializer_list<const char*> names) {
    for (auto* name : names) UI::Open(name);
}

void UpdateQuitButton() {
    if (UI::IsOpened(UI::MainFunc)) With<UIMainFunc>(UI::MainFunc, [](auto& menu) { menu.UpdateQuitBtn(); });
}

void UseNormalView() {
    if (!GameContext::hero) return;
    GameContext::hero->cameraFieldView = GameContext::game->config.camearView.Normal;
    if (GameContext::cameraCtrl) GameContext::cameraCtrl->SetFile(GameContext::hero->cameraFieldView);
}

void NeedHero() {
    GameContext::game->TryToCreateHero(Vector3(0));
    GameContext::game->InitCamera();
}

// He stands there, unseen until the mask opens.
void PutHiddenHero(Vector3 place) {
    if (!GameContext::hero) return;
    GameContext::hero->HidePlayer(false);
    UseNormalView();
    GameContext::hero->transform()->SetPosition(place);
}

void OpenBlackMask(platform::Action whenCovered) {
    UI::OpenMask(std::move(whenCovered));
    With<UIMask>(UI::UIMASK, [](auto& mask) { mask.ShowDirecMask(true); });
}

void ShowHero() {
    if (GameContext::hero) GameContext::hero->ShowPlayer(true);
}

// Until the next scene brings him, he does nothing and nobody sees him.
void TakeHeroAway() {
    auto hero = GameContext::hero;
    if (!hero) return;
    hero->gameObject()->SetActive(true); // the city may not have shown him yet
    hero->BreakOff();
    hero->HidePlayer(false);
}

void LeaveDungeon() {
    auto& dungeon = SceneMain::Instance().Dungeon;
    if (!dungeon) return;
    dungeon->affixConfigs.clear();
    if (dungeon->CurrentLayer) dungeon->CurrentLayer->OnExit();
}

// The loading scene comes in a later frame, so what happens after the load may be said here.
void Load(LoadingTarget target, platform::Action whenLoaded, LoadingParam param = {}) {
    TakeHeroAway();
    With<UIMask>(UI::UIMASK, [](auto& mask) { mask.ForgetActions(); });
    LoadingMgr::Instance().LoadToTarget(target, std::move(param));
    GameContext::game->SceneLoadedAction = std::move(whenLoaded);
}

// ---- the drill that carries the hero

void StepOutOfDrill() {
    if (GameContext::hero) {
        GameContext::hero->transform()->SetEulerAngles({0, 180, 0});
        GameContext::hero->ShowPlayer(false);
        GameContext::hero->SetEnableInput(true);
    }
    InputCtrl::Instance().FixDirection = false;
    With<UIMain>(UI::MAIN, [](auto& main) { main.EnableTouchMask(false); });
}

// Once a day, until the player has it.
void TellOfGift() {
    if (PlayerPrefsUtil::GetInt(GamePlayerPrefs::GETGIFT) != 0) return;
    auto last = PlayerPrefsUtil::GetString(GamePlayerPrefs::GIFTTIPTIME);
    if (!last.empty() && TimeUtil::CheckIsToday(std::strtoll(last.c_str(), nullptr, 10))) return;
    With<UIMain>(UI::MAIN, [](auto& main) { main.ShowGiftPanel(); });
}

platform::Routine ArriveByDrill(Ref<platform::Animator> drill) {
    co_await Seconds{2.7f};
    StepOutOfDrill();
    co_await Seconds{0.6f};
    drill->Play("Close");
    co_await Seconds{1.7f};
    TellOfGift();
    drill->gameObject()->Destroy();
}

void GoHome() {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
    TransitionHelper::ToHall();
}

platform::Routine LeaveByDrill(Ref<platform::Animator> drill) {
    int changes = LoadingMgr::Instance().Count;
    co_await Seconds{2};
    TakeHeroAway();
    drill->Play("Close");
    co_await Seconds{1.7f};
    if (LoadingMgr::Instance().Count == changes) GoHome(); // else he is on his way elsewhere
    drill->gameObject()->Destroy();
}

// ---- in the loaded scenes

void AppearInHall() {
    auto place = SceneMain::Instance().Hall->BirthPosition;
    if (GameContext::hero) GameContext::hero->SetEnableInput(false);
    With<UIMain>(UI::MAIN, [](auto& main) { main.EnableTouchMask(true); });
    With<UIMask>(UI::UIMASK, [](auto& mask) { mask.bringsHero = false; });
    if (auto drill = PlaceDrill(place)) drill->StartRoutine(ArriveByDrill(drill));
    else StepOutOfDrill();
}

// The tutorial ends here.
void ReturnFromGuide() {
    GuideManager::Instance().TosUpdateGuide("Finish", "True");
    if (auto hero = GameContext::hero) {
        hero->transform()->SetPosition({1.37f, 2.5f, 14.33f});
        hero->transform()->SetEulerAngles({0, -99, 0});
    }
    TimeLineManager::Instance().PlayTimeLine(1021);
    if (auto hero = GameContext::hero) {
        hero->FullHp();
        hero->FullEnergy();
        hero->FullShield();
    }
    AnalyticsSdk::FinishLevel("guide_5");
}

void ArriveInHall() {
    // The tutorial may have been left in its middle.
    if (TimeLineManager::Exist()) TimeLineManager::Instance().CutDownTimeLine();
    SceneMain::Instance().ClearGuideScene();
    NeedHero();
    With<UIMain>(UI::MAIN, [](auto& main) { main.ShowBossHp(false, 0, 0); });
    OpenPanels({UI::MAIN, UI::HUD});
    UI::Close(UI::MINI_MAP);
    With<UIMain>(UI::MAIN, [](auto& main) {
        main.EnableTouchMask(false);
        main.SetCoinBtnState(true);
    });
    UpdateQuitButton();

    auto& hall = Hall::Enter();
    NavHelper::ToHall();
    if (auto city = CityAreaBlockManager::CurrentCity()) city->ReliveTimes = 0;
    PutHiddenHero(hall.BirthPosition);

    bool guided = GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0 &&
                  !GuideManager::Instance().GetGuideStepState(GuideStep::BackToHall);
    OpenBlackMask(guided ? &ReturnFromGuide : &AppearInHall);
}

void ArriveInCity() {
    auto previous = GameContext::curScene;
    LeaveDungeon();
    TransitionHelper::ClearAll();
    SceneMain::Instance().ClearDungeon();
    NeedHero();
    OpenPanels({UI::MINI_MAP, UI::MAIN, UI::HUD});
    With<UIMain>(UI::MAIN, [](auto& main) { main.ShowHomeBtn(true); });
    UpdateQuitButton();

    auto hero = GameContext::hero;
    auto& city = CityAreaBlockManager::Instance();
    if (hero) hero->gameObject()->SetActive(false);
    OpenCity::LightCtrl::Instance().Switch();
    if (hero && city.Data) hero->transform()->SetPosition(city.Data->position);
    city.GenInitialAreaBlockEntity();
    OpenCity::CityHelper::ShowWorldProgress(true);
    GameContext::SetCurState(SceneType::City);

    if (UI::IsOpened(UI::UIMASK)) {
        With<UIMask>(UI::UIMASK, [](auto& mask) { mask.CloseMask(&ShowHero); });
    } else if (previous > SceneType::Hall) {
        ShowHero();
    } else if (hero) {
        hero->HidePlayer(false);
        hero->CityBornPlayer();
    }
    city.SetCityEnvLight();
}

void ArriveInArena(int bossId, const std::string& sceneName) {
    GameContext::curScene = SceneType::Boss;
    GameContext::game->InitCamera();
    auto& arena = SceneMain::Instance().BossScene;
    if (!arena) {
        arena = platform::Make<BossScene>();
        arena->SetGameObject(platform::scenes::Current().GetRootObject(sceneName));
        arena->BossId = bossId;
        arena->Init();
    }
    NavHelper::ToBoss();
    UpdateQuitButton();
    PutHiddenHero(arena->BirthPosition);
    OpenBlackMask([] {
        ShowHero();
        if (auto& scene = SceneMain::Instance().BossScene) scene->Start();
    });
}

void ArriveInBossTrain() {
    GameContext::curScene = SceneType::BossTrain;
    GameContext::game->TryToCreateHero(Vector3(0));
    UI::Open(UI::MAIN);
    UI::Close(UI::MINI_MAP);
    OpenPanels({UI::HUD, UI::HUD_TIP});
    UpdateQuitButton();
    GameContext::game->InitCamera();
    auto& training = SceneMain::Instance().BossTrainScene;
    if (!training) {
        training = platform::Make<BossTrainScene>();
        training->SetGameObject(platform::scenes::Current().GetRootObject("BossPlay"));
        training->Init();
    }
    NavHelper::ToBoss();
    PutHiddenHero(training->curRoom->GetHeroBornPosition());
    OpenBlackMask(&ShowHero);
}

} // namespace

void TransitionHelper::ClearAll() {
    auto hero = GameContext::hero;
    Carrier::CarrierCtrl::Instance().ClearAllCarrier(); // first, as he appears when he leaves his
    if (hero) {
        TakeHeroAway();
        hero->PlayerGuideCtrl->ShowGuideArrow(false);
        hero->HidePlayerLight();
        hero->Physics->TurnTo(TurnType::FollowMoving, 0);
    }
    GameContext::curScene = SceneType::None;
    EnemyManager::Instance().ClearAllEnemies();
    DropManager::Instance().ClearAll();
    TrapManager::Instance().ClearAll();
    auto& scene = SceneMain::Instance();
    if (scene.Dungeon && scene.Dungeon->CurrentLayer) scene.Dungeon->CurrentLayer->ClearAll();
    MagicCircleManager::Instance().ClearAll();
    With<UIHUD>(UI::HUD, [](auto& hud) {
        hud.HideAllEnemyArrow();
        hud.ClearAllMonsterEs();
    });
    With<UIMain>(UI::MAIN, [](auto& main) {
        main.ShowBossHp(false, 0, 0);
        main.ShowHomeBtn(false);
    });
    if (scene.Hall) scene.Hall->Clear();
    CityAreaBlockManager::Instance().ClearAllEntity();
    scene.SceneDecorates.clear();
    UseNormalView();
    if (GameContext::NavPlane) GameContext::NavPlane->SetActive(true); // the tank battle does without
}

// ---- hall, city, globe, login

void TransitionHelper::ToHall() {
    LeaveDungeon();
    ClearAll();
    SceneMain::Instance().ClearDungeon();
    OpenCity::LightCtrl::Instance().Switch(true);
    OpenCity::CityHelper::ShowWorldProgress(false);
    Load(LoadingTarget::Base, &ArriveInHall);
    GameContext::curScene = SceneType::Hall;
}

void TransitionHelper::ToHallByDrill() {
    auto hero = GameContext::hero;
    if (!hero) return GoHome();
    hero->SetEnableInput(false);
    hero->HurtProtect(false);
    With<UIMain>(UI::MAIN, [](auto& main) { main.EnableTouchMask(true); });
    int difficulty = GameContext::curScene == SceneType::City ? DifficultyHelper::GetCurCityDifficulty() : 0;
    if (auto drill = PlaceDrill(hero->transform()->position())) drill->StartRoutine(LeaveByDrill(drill));
    else GoHome();
    if (difficulty > 0) AnalyticsSdk::eventCustom("go_home_from_city_" + std::to_string(difficulty), true);
}

void TransitionHelper::ToCity() { Load(LoadingTarget::Fight, &ArriveInCity); }

void TransitionHelper::ToNewCity(int cityId) {
    if (auto old = CityAreaBlockManager::CurrentCity()) AnalyticsSdk::FailLevel("diff_" + std::to_string(old->Difficulty));
    auto& manager = CityAreaBlockManager::Instance();
    manager.Init(GameContext::game->config.openCityConfig, cityId);
    manager.InitialAreaBlockData();

    ToCity();
    GameContext::game->SceneLoadedAction = [] {
        ArriveInCity();
        if (GameContext::game->config.networkMode) OpenCity::CityCtrl::Instance().TosUpdateCity();
    };
    if (auto city = CityAreaBlockManager::CurrentCity()) {
        AnalyticsSdk::StartLevel("diff_" + std::to_string(city->Difficulty));
        AnalyticsSdk::EnterCity(city->Difficulty);
    }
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
    UI::ClearHideFlag();
    UI::HideAll();
    OpenCity::LightCtrl::Instance().Switch(true);
    Load(LoadingTarget::Start, [] { GameContext::game->ShowLogin(); });
}

void TransitionHelper::ToGuideScene(platform::Action loadExAction) {
    LeaveDungeon();
    ClearAll();
    SceneMain::Instance().ClearDungeon();
    Load(LoadingTarget::GuideScene, [loadExAction] {
        UI::Close(UI::MINI_MAP);
        GameContext::curScene = SceneType::Guide;
        auto& stage = SceneMain::Instance().GuideCityScene;
        if (stage && stage->gameObject()) stage->gameObject()->SetActive(true);
        if (GameContext::hero) GameContext::hero->transform()->SetPosition(GuideManager::Instance().PlayerPosition);
        if (loadExAction) loadExAction();
    });
}

// ---- dungeon

void TransitionHelper::ToNextBattle() {
    auto run = RoomCtrl::Instance().Data;
    size_t next = run && run->curLayer ? run->curLayer->index + 1 : 0;
    if (next == 0 || next >= run->layerStyles.size()) return utils::Debugger::LogError("the dungeon has no further layer");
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
    LeaveDungeon();
    ClearAll();
    Load(LoadingTarget::Fight, &CheckToBattle);
}

void TransitionHelper::ToNewBattle(std::shared_ptr<Model::DungeonVo> dungeonVo) {
    LeaveDungeon();
    ClearAll();
    SceneMain::Instance().ClearDungeon();
    RoomCtrl::Instance().Data = std::move(dungeonVo);
    SceneMain::Instance().CreateDungeon();
    Load(LoadingTarget::Fight, &CheckToBattle);
}

void TransitionHelper::CheckToBattle() {
    NeedHero();
    OpenCity::LightCtrl::Instance().Switch(true);
    OpenPanels({UI::MINI_MAP, UI::MAIN, UI::HUD, UI::HUD_TIP, UI::UIMASK});
    With<UIMask>(UI::UIMASK, [](auto& mask) { mask.ShowDirecMask(true); });
    OpenCity::CityHelper::ShowWorldProgress(false);
    UpdateQuitButton();
    TeleportToBattleScene();
    ShowHero();
}

void TransitionHelper::TeleportToBattleScene() {
    GameContext::curScene = SceneType::Copy;
    SceneMain::Instance().EnterNextLayer();
    if (UI::IsOpened(UI::UIMASK)) With<UIMask>(UI::UIMASK, [](auto& mask) { mask.CloseMask(); });
    else ShowHero();
    SceneMain::Instance().Dungeon->CurrentLayer->OnEnter();
}

// ---- bosses and tanks

void TransitionHelper::ToBossScene(int bossId) {
    ClearAll();
    auto arena = BossScene::BossIdToSceneName(bossId);
    std::string name = EnumNamesOf(arena)[static_cast<size_t>(arena)].name;
    Load(LoadingTarget::BossScene, [=] { ArriveInArena(bossId, name); }, {name});
}

void TransitionHelper::ToBossTrain() {
    ClearAll();
    Load(LoadingTarget::BossTrain, &ArriveInBossTrain);
}

void TransitionHelper::ToTankWar(int) {
    ClearAll();
    if (GameContext::NavPlane) GameContext::NavPlane->SetActive(false);
    Load(LoadingTarget::Tank, &CheckToTankScene);
}

void TransitionHelper::CheckToTankScene() { TankWar::TankWarCtrl::Instance().InitTankWar(); }

} // namespace Tessar
