/*
 * Starts the game up, drives it every frame, and looks after the hero and the camera shots.
 * AwakeInit settles the configuration; OnStart then prepares the shared services and goes on to
 * the test mode, the opening story or the login. Work that has to wait for a scene is put into
 * SceneLoadedAction, which OnSceneLoaded runs once that scene is there. The shots share shot_,
 * lookBack_ and shots_: a shot takes the hold on the controls first, and gives it back a second
 * after the camera has been sent home.
 */
#include "app/game.h"

#include <nlohmann/json.hpp>

#include "app/arrival.h"
#include "app/audio_manager.h"
#include "app/camera_controller.h"
#include "app/game_context.h"
#include "app/loading_mgr.h"
#include "app/quality_manager.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "app/test_code.h"
#include "city/light_ctrl.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "foundation/frame_step.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "foundation/input_ctrl.h"
#include "foundation/random_mananger.h"
#include "foundation/shader_util.h"
#include "foundation/time_util.h"
#include "foundation/timer.h"
#include "foundation/update_manager.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "hall/hall.h"
#include "net/encryption.h"
#include "net/net_proxy.h"
#include "platform/cameras/camera_driver.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/core/time.h"
#include "platform/prefs/prefs.h"
#include "platform/scene/frame_lists.h"
#include "platform/tween/tween.h"
#include "platform/ui/sprite_atlas.h"
#include "platform/window/window.h"
#include "services/game_ctrl.h"
#include "services/pack_ctrl.h"
#include "services/sdk_manager.h"
#include "services/training_vo.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "ui/ui_start.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;

// ---- start

Game::Game() = default;
Game::~Game() = default;

void Game::AwakeInit() {
    GameContext::game = this;
    // This comes before anything here reads config, and before OnStart chooses its way by it. Text
    // that isn't valid JSON makes parse throw, and then nothing below runs.
    if (!ConfigChanges.empty()) {
        platform::ReadContext context("the changes of the configuration");
        ConfigData::RecordFields().Read(&config, nlohmann::ordered_json::parse(ConfigChanges), context);
    }
    platform::FrameLists::SetFirst(*this);
    platform::time::SetTargetFrameRate(30);
    platform::time::SetPhysicsStep(16'666); // 1/60 s: two in each frame, so that bullets fly evenly
    utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ERROR);
    utils::Debugger::logCollectEnabled = true;
    // The first frame measures its real delta from here, not from zero.
    lastRealTime_ = platform::time::Real();
    SDK::SDKManager::Init();
}

void Game::OnEnable() { platform::scenes::AddLoadedHandler({this, &Game::OnSceneLoaded}); }
void Game::OnDisable() { platform::scenes::RemoveLoadedHandler({this, &Game::OnSceneLoaded}); }

void Game::OnDestroy() {
    SceneSingleton::OnDestroy();
    // Only its own entry is cleared, so a Game that goes after another has taken its place leaves
    // that one alone.
    if (GameContext::game == this) GameContext::game = nullptr;
}

void Game::OnQuit() {
    // Others may share the client, so dropping the pointer alone might not end the connection.
    // OnFrame checks for null and does without it afterwards.
    if (GameContext::NetClient) GameContext::NetClient->Disconnect();
    GameContext::NetClient = nullptr;
}

void Game::OnStart() {
    GlobalInit();
    // The test mode comes first. Else a SHOWOP other than 0 leads straight to StartInit, and so
    // does a story panel that can't be opened; the story is tried only while SHOWOP is 0.
    if (config.testMode) TestInit();
    else if (platform::prefs::GetInt(GamePlayerPrefs::SHOWOP) != 0 || !UI::Open(UI::UIOP)) StartInit();
    // The opening story goes on with StartInit by itself.
}

void Game::TestInit() { TestCode::Init(); }

// Atlases are loaded when a sprite first needs them.
static std::shared_ptr<const platform::SpriteAtlas> OnAtlasRequested(const std::string& tag) {
    // The tag is the file's name: "Icons" would load "SpriteAtlas/Icons.spriteatlas".
    return ResourceManager::Instance().SyncLoad<platform::SpriteAtlas>("SpriteAtlas/" + tag + ".spriteatlas", 0, true);
}

void Game::GlobalInit() {
    platform::atlases::SetProvider(&OnAtlasRequested);
    AudioManager::Instance().ResetAudioManager();
    ShaderUtil::Init();
    OpenCity::LightCtrl::Instance().Init();
    UI::Init();
    EncryptionFactory::Instance().Init();
    // The client is made in either mode; networkMode only decides on the two controllers further
    // down.
    GameContext::NetClient = std::make_shared<Network::NetProxy>();
    FSM::StateBase::GLog = config.LogFSM;
    if (config.openAllDifficulty) { // until a login brings the player's own record
        GameContext::training = std::make_shared<TrainingVo>();
        GameContext::training->completeDifficulty = GameConst::Total_Difficulty;
    }
    RandomMananger::Instance().Init(static_cast<int>(TimeUtil::GetTimeStamp(true)));

    GameContext::NavPlane = ResourceManager::Instance().Instantiate("Prefabs/scenes/NavPlane.prefab");
    // The plane is made just once, here, so it has to outlive the scene changes.
    if (GameContext::NavPlane) GameContext::NavPlane->KeepAcrossScenes();
    if (config.networkMode) {
        PackCtrl::Instance().Init();
        GameCtrl::Instance().Init();
    }
    TipHelper::Init();
}

// From "Start" the login waits for "BackGround" to be loaded, with OnSceneLoaded calling
// BeginLogin; in "BackGround" it begins at once. In another scene nothing happens.
void Game::StartInit() {
    auto& scene = platform::scenes::Current().name();
    if (scene == "Start") {
        SceneLoadedAction = {this, &Game::BeginLogin};
        ResourceManager::Instance().LoadScene("Assets/Scenes/BackGround.scene");
        platform::scenes::Load("BackGround");
    } else if (scene == "BackGround") {
        BeginLogin();
    }
}

void Game::BeginLogin() {
    ShowLogin();
    // ShowLogin has to come first, since it opens the panel that is asked for here.
    if (auto start = UI::Panel<UIStart>()) start->Begin();
}

void Game::ShowLogin() {
    UI::Open(UI::START);
    UI::GetCreate(UI::MAIN);
}

// ---- each frame

void Game::OnFrame() {
    // Without the focus, this hold sets the scale of game time to 0. It is set afresh each frame,
    // so it ends in the first frame that has the focus again.
    background_.Set(!platform::window::HasFocus());
    if (InputCtrl::Exists()) InputCtrl::Instance().DoUpdate();

    float now = platform::time::Real();
    // Real time is measured by hand and given to the timers beside the scaled delta, as it goes on
    // while a hold stops game time.
    float realDelta = now - lastRealTime_;
    lastRealTime_ = now;
    FrameStep("TimerManager DoUpdate",
              [&] { Util::TimerManager::Instance().Update(platform::time::Delta(), realDelta); });
    FrameStep("UpdateManager DoUpdate", [] { UpdateManager::Instance().Update(); });
    FrameStep("SceneMain DoUpdate", [] { SceneMain::Instance().DoUpdate(); });
    // The network comes last, so what its answers change is seen by the three steps above in the
    // next frame.
    FrameStep("NetClient DoUpdate", [] {
        // The copy keeps the client alive through the call, even if an answer leads to
        // GameContext::NetClient being cleared.
        if (auto net = GameContext::NetClient) net->DoUpdate();
    });
}

void Game::OnSceneLoaded(platform::Scene& scene) {
    // A change to the tutorial loads "loading" and then "newgame". Only the second may run
    // SceneLoadedAction, which would else act on the loading screen.
    if (scene.name() == "loading") return;
    SceneMain::Instance().OnSceneLoaded();
    Arrival::BeginAfresh();
    platform::prefs::Flush(); // whatever ends the game, no more than a scene's changes are lost
    // The action runs last, when SceneMain and Arrival have already dealt with the new scene.
    if (SceneLoadedAction) SceneLoadedAction();
}

// ---- hero and camera

void Game::TryToCreateHero(platform::Vector3 startPos) {
    if (GameContext::hero) return;
    auto model = ResourceManager::Instance().Instantiate("Prefabs/Char/Char_01.prefab");
    if (!model) return;
    InitHero(model);
    // InitHero gives up without a body, so having a model doesn't yet mean having a hero.
    if (!GameContext::hero) return;
    GameContext::hero->transform()->SetPosition(startPos);
    GameContext::hero->DoStart();
    // The choice holds for one hero: with 3 in the configuration he becomes character 3, and the
    // field is back at 1 for the next one.
    int character = std::exchange(config.curPlayerIndex, 1);
    GameContext::hero->ChangeCharModel(character); // he stays the first one when there is no such character
}

void Game::InitHero(Ref<platform::SceneObject> model) {
    auto object = ResourceManager::Instance().Instantiate("Prefabs/Char/Hero.prefab");
    if (!object) return;
    // The model's place and scale are reset after it has its parent, so they count from the hero's
    // body. Its rotation stays that of the prefab.
    model->transform()->SetParent(object->transform(), false);
    model->transform()->SetLocalPosition({0, 0, 0});
    model->transform()->SetLocalScale({1, 1, 1});
    hero_ = platform::Make<Player>();
    hero_->SetUnitModel(model);
    hero_->SetGameObject(object);
    hero_->Init(Unit::TYPE_HERO);
    // hero_ owns the player; the context only refers to him.
    GameContext::hero = hero_.get();
    object->KeepAcrossScenes();
}

void Game::ForgetHero() {
    config.curPlayerIndex = 1;
    if (!hero_) return;
    // This needs the player, so it comes before he is dropped below.
    hero_->WeaponCtrl->InitialWeapon({}); // pets leave with their weapons
    // The body is fetched while there is still a player to ask for it, and destroyed after him.
    auto object = hero_->gameObject();
    hero_ = nullptr;
    object->Destroy();
}

// Looks below the root object, so these cameras outlive the scenes. The result is null when there
// is no such child or it has no camera, and callers have to check.
Ref<platform::VirtualCamera> Game::Camera(const char* name) const {
    auto child = transform()->FindDeep(name);
    return child ? child->gameObject()->GetComponent<platform::VirtualCamera>() : nullptr;
}

// May be called for each new scene: the controller is made once, but its Init and its focus on the
// hero are renewed each time.
void Game::InitCamera() {
    if (!GameContext::cameraCtrl)
        if (auto mainCamera = Camera("CM_vcam1")) {
            GameContext::cameraCtrl = mainCamera->gameObject()->GetOrAddComponent<CameraController>();
            GameContext::cameraCtrl->MainVirtualCamera = mainCamera;
        }
    if (GameContext::cameraCtrl) {
        GameContext::cameraCtrl->Init();
        if (GameContext::hero) GameContext::cameraCtrl->SetFocus(GameContext::hero->transform());
    }
    QualityManager::Instance().UpdatePostProcessing();
}

void Game::InitSpace() {
    for (auto* panel : {UI::MAIN, UI::HUD, UI::HUD_TIP}) UI::Open(panel);
    auto& hall = Hall::Enter();
    // The hall has to come first, as it knows the place, and the camera last, as it needs the hero
    // for its focus. A hero who is already there isn't moved by this call.
    TryToCreateHero(hall.BirthPosition);
    InitCamera();
}

platform::Routine Game::DelayShowPlayer() {
    co_await platform::Seconds{1};
    // He is looked up after the wait, since he may have gone during that second.
    if (GameContext::hero) GameContext::hero->ShowPlayer(true);
}

// ---- tutorial

namespace {

void StartGuideStage(int stage) {
    UI::Open(UI::MAIN);
    UI::Open(UI::HUD);
    UI::HideAll();
    if (auto main = UI::Panel<UIMain>()) main->SetCoinBtnState(false);
    auto& guide = GuideManager::Instance();
    // Stage 0 counts as the first: 0 and 1 both give step 1, while 3 gives step 3.
    auto info = GuideManager::GetGuideStepInfo(stage == 0 ? 1 : stage);
    guide.GuideSceneIndex = info.guideSceneIndex;
    guide.SetFinishStep(info.lastGuideStep);
    guide.InvokeGuideAction(info.guideActionIndex);
}

} // namespace

void Game::InitGuide(int guideStep) {
    if (GameContext::hero) GameContext::hero->ShowPlayer(false);
    else TryToCreateHero({0, 0, 0});
    // This places a hero from before as well as a new one; he may still be missing if his prefabs
    // couldn't be loaded.
    if (auto hero = GameContext::hero) {
        hero->SetEnableInput(true);
        hero->transform()->SetPosition({0.5f, 0, 18.5f});
        hero->transform()->SetEulerAngles({0, 0, 0});
    }
    if (!TimeLineManager::Exist()) ResourceManager::Instance().Instantiate("Prefabs/Game/TimeLineManager.prefab");
    InitCamera();
    GuideManager::Instance().TestInit();

    // Three ways go on from here. A TestGuideCBIndex above 0 replaces the stage with that callback
    // and wins over TestTimelineIndex; the latter plays its timeline at once and returns without a
    // scene change. With neither, the given stage starts in the guide scene.
    platform::Action start = [guideStep] { StartGuideStage(guideStep); };
    if (int index = config.TestGuideCBIndex; index > 0)
        start = [index] { TimeLineManager::Instance().InvokeCallBackFunction(index); };
    else if (config.TestTimelineIndex > 0) return TimeLineManager::Instance().PlayTimeLine(config.TestTimelineIndex);
    LoadingMgr::Instance().LoadToTarget(LoadingTarget::GuideScene);
    SceneLoadedAction = start;
}

// ---- shots. The camera with the highest priority is shown; the main one has 1.

namespace {

// The other cameras go to 2 or -1, on either side of the main one's 1. So lowering them is enough
// to give the picture back to it.
constexpr int Shown = 2, NotShown = -1;

void Aim(Ref<platform::VirtualCamera> camera, int priority, Ref<platform::Transform> target) {
    if (!camera) return;
    camera->priority = priority;
    camera->follow = target;
}

} // namespace

void Game::SetMainCameraTarget(Ref<platform::Transform> target) {
    if (auto camera = Camera("CM_vcam1")) camera->follow = target;
}

void Game::SetSublens(Ref<platform::Transform> target, platform::Action CameraAction) {
    HoldShot();
    Aim(Camera("vcam2"), Shown, target);
    // The id is kept so that EndShots can stop an action that is still waiting. Without an action
    // nothing is started, and the shot lasts until ResSetSublens.
    if (CameraAction) shots_.push_back(StartRoutine(RunSoon(std::move(CameraAction))));
}

platform::Routine Game::RunSoon(platform::Action cameraAction) {
    co_await platform::Seconds{1.5f};
    if (auto driver = platform::CameraDriver::Main()) driver->Cut(); // long frames may have kept it on its way
    Aim(Camera("vcam2"), Shown, nullptr);                            // a hint takes the thing out of the world
    cameraAction();
}

void Game::ResSetSublens() {
    Aim(Camera("vcam2"), NotShown, nullptr);
    EndShotSoon();
}

// Also stops a countdown left by the shot before. If that one ended at 10 s, it would free the
// hero at 11 s; a new shot at 10.4 s must not lose its hold to it.
void Game::HoldShot() {
    if (auto id = std::exchange(lookBack_, 0)) StopRoutine(id);
    shot_.Take();
}

void Game::EndShotSoon() {
    // Called twice, this starts the second afresh instead of leaving two countdowns.
    HoldShot();
    lookBack_ = StartRoutine(LookBack());
}

platform::Routine Game::LookBack() { // the camera is on its way
    co_await platform::Seconds{1};
    // The id is forgotten before the routine ends, so that HoldShot doesn't try to stop one that
    // is over.
    lookBack_ = 0;
    shot_.Release();
}

void Game::SetSublens(std::vector<Ref<platform::Transform>> targets) {
    HoldShot();
    // The routine takes the list by value, because it goes on long after this call has returned.
    shots_.push_back(StartRoutine(SetNextLookTarget(Camera("vcam2"), Camera("vcam3"), std::move(targets))));
}

void Game::EndShots() {
    // The hold ends here at once, since the countdown that would have released it is stopped
    // below.
    shot_.Release();
    // The countdown joins the list so that one loop stops everything; it may be 0, which the loop
    // skips.
    shots_.push_back(std::exchange(lookBack_, 0));
    for (auto id : std::exchange(shots_, {}))
        if (id) StopRoutine(id); // else it was over at once
    for (auto* camera : {"vcam2", "vcam3"}) Aim(Camera(camera), NotShown, nullptr);
}

// Two cameras take turns, so the picture moves from one target to the next. With targets A, B and
// C, vcam2 shows A at 0 s, vcam3 shows B at 3 s, vcam2 shows C at 6 s, and both are lowered at 9
// s. An empty list goes straight to the end.
platform::Routine Game::SetNextLookTarget(Ref<platform::VirtualCamera> first, Ref<platform::VirtualCamera> second,
                                          std::vector<Ref<platform::Transform>> targets) {
    for (auto& camera : {first, second})
        if (camera) camera->priority = NotShown;
    for (auto& target : targets) {
        Aim(first, Shown, target);
        Aim(second, NotShown, nullptr);
        // After the swap, first is the camera that isn't shown, ready for the next target.
        std::swap(first, second);
        UI::OpenMask(nullptr);
        co_await platform::Seconds{3};
    }
    for (auto& camera : {first, second})
        if (camera) camera->priority = NotShown;
    // The hold from SetSublens stays until the mask has called EndShotSoon, and for a second more.
    UI::OpenMask({this, &Game::EndShotSoon});
}

} // namespace Tessar

RECORD(Tessar::Game)
