#include "app/game.h"

#include "app/audio_manager.h"
#include "app/camera_controller.h"
#include "app/game_context.h"
#include "app/quality_manager.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "app/test_code.h"
#include "foundation/debugger.h"
#include "foundation/fsm.h"
#include "foundation/input_ctrl.h"
#include "foundation/profiler_sample.h"
#include "foundation/random_mananger.h"
#include "foundation/shader_util.h"
#include "foundation/time_util.h"
#include "foundation/timer.h"
#include "foundation/update_manager.h"
#include "net/encryption.h"
#include "net/net_proxy.h"
#include "platform/assets/template.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/prefs/prefs.h"
#include "platform/scene/frame_lists.h"
#include "platform/ui/sprite_atlas.h"
#include "services/sdk_manager.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;

// ---- start

Game::Game() = default;
Game::~Game() = default;

void Game::AwakeInit() {
    GameContext::game = this;
    platform::FrameLists::SetFirst(*this);
    platform::time::SetTargetFrameRate(30);
    utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ERROR);
    utils::Debugger::logCollectEnabled = true;
    lastRealTime_ = platform::time::Real();
    SDK::SDKManager::Init();
}

void Game::OnEnable() { platform::scenes::AddLoadedHandler({this, &Game::OnSceneLoaded}); }
void Game::OnDisable() { platform::scenes::RemoveLoadedHandler({this, &Game::OnSceneLoaded}); }

void Game::OnDestroy() {
    SceneSingleton::OnDestroy();
    if (GameContext::game == this) GameContext::game = nullptr;
}

void Game::OnStart() {
    GlobalInit();
    if (config.testMode) TestCode::Init();
    else if (platform::prefs::GetInt(GamePlayerPrefs::SHOWOP) != 0) StartInit();
    else UI::Open(UI::UIOP); // the opening story, which goes on with StartInit
}

// Atlases are loaded when a sprite first needs them.
static std::shared_ptr<const platform::SpriteAtlas> OnAtlasRequested(const std::string& tag) {
    return ResourceManager::Instance().SyncLoad<platform::SpriteAtlas>("SpriteAtlas/" + tag + ".spriteatlas", 0, true);
}

void Game::GlobalInit() {
    platform::atlases::SetProvider(&OnAtlasRequested);
    AudioManager::Instance().ResetAudioManager();
    ShaderUtil::Init();
    UI::Init();
    EncryptionFactory::Instance().Init();
    GameContext::NetClient = std::make_shared<Network::NetProxy>();
    FSM::StateBase::GLog = config.LogFSM;
    RandomMananger::Instance().Init(static_cast<int>(TimeUtil::GetTimeStamp(true)));

    auto navPlane = ResourceManager::Instance().SyncLoad<platform::Template>("Prefabs/scenes/NavPlane.prefab");
    if (navPlane) {
        GameContext::NavPlane = navPlane->Instantiate();
        GameContext::NavPlane->KeepAcrossScenes();
    }
    TipHelper::Init();
}

void Game::StartInit() {
    auto& scene = platform::scenes::Current().name();
    if (scene == "Start") {
        SceneLoadedAction = {this, &Game::ShowLogin};
        ResourceManager::Instance().LoadScene("Assets/Scenes/BackGround.scene");
        platform::scenes::Load("BackGround");
    } else if (scene == "BackGround") {
        ShowLogin();
    }
}

void Game::ShowLogin() {
    UI::Open(UI::START);
    UI::GetCreate(UI::MAIN);
}

// ---- each frame

void Game::OnFrame() {
    if (InputCtrl::Exists()) InputCtrl::Instance().DoUpdate();

    float now = platform::time::Real();
    float realDelta = now - lastRealTime_;
    lastRealTime_ = now;
    platform::Guarded("timers", [&] { Util::TimerManager::Instance().Update(platform::time::Delta(), realDelta); });
    platform::Guarded("update handlers", [] { UpdateManager::Instance().Update(); });
    platform::Guarded("play world", [] { SceneMain::Instance().DoUpdate(); });
    platform::Guarded("network", [] {
        if (GameContext::NetClient) GameContext::NetClient->DoUpdate();
    });
}

void Game::OnSceneLoaded(platform::Scene& scene) {
    if (scene.name() == "loading") return;
    SceneMain::Instance().OnSceneLoaded();
    if (SceneLoadedAction) SceneLoadedAction();
}


// ---- hero and camera

void Game::TryToCreateHero(platform::Vector3 startPos) {
    if (GameContext::hero) return;
    auto model = ResourceManager::Instance().SyncLoad<platform::Template>("Prefabs/Char/Char_01.prefab");
    if (!model) return;
    InitHero(model->Instantiate());
    if (!GameContext::hero) return;
    GameContext::hero->transform()->SetPosition(startPos);
    GameContext::hero->DoStart();
}

void Game::InitHero(Ref<platform::SceneObject> model) {
    auto body = ResourceManager::Instance().SyncLoad<platform::Template>("Prefabs/Char/Hero.prefab");
    if (!body) return;
    auto object = body->Instantiate();
    model->transform()->SetParent(object->transform(), false);
    model->transform()->SetLocalPosition({0, 0, 0});
    model->transform()->SetLocalScale({1, 1, 1});
    hero_ = platform::Make<Player>();
    hero_->SetUnitModel(model);
    hero_->SetGameObject(object);
    hero_->Init(Unit::TYPE_HERO);
    GameContext::hero = hero_.get();
    object->KeepAcrossScenes();
}

Ref<platform::VirtualCamera> Game::Camera(const char* name) const {
    auto child = transform()->FindDeep(name);
    return child ? child->gameObject()->GetComponent<platform::VirtualCamera>() : nullptr;
}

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

void Game::SetMainCameraTarget(Ref<platform::Transform> target) {
    if (auto camera = Camera("CM_vcam1")) camera->follow = target;
}

} // namespace Tessar

RECORD(Tessar::Game)
