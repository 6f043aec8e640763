#include "app/transition_helper.h"

#include "app/audio_manager.h"
#include "app/camera_controller.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/hall.h"
#include "app/loading_mgr.h"
#include "app/scene_main.h"
#include "units/player.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "ui/ui_mask.h"

namespace Tessar {
namespace {

void UseNormalView() {
    if (!GameContext::hero) return;
    GameContext::hero->cameraFieldView = GameContext::game->config.camearView.Normal;
    if (GameContext::cameraCtrl) GameContext::cameraCtrl->SetFile(GameContext::hero->cameraFieldView);
}

// Once the hall has loaded.
void ArriveInHall() {
    auto& game = *GameContext::game;
    game.TryToCreateHero({0, 0, 0});
    game.InitCamera();

    UI::Open(UI::MAIN);
    UI::Close(UI::MINI_MAP);
    if (auto main = UI::GetBehaviour<UIMain>(UI::MAIN)) {
        main->ShowBossHp(false, 0, 0);
        main->EnableTouchMask(false);
        main->SetCoinBtnState(true);
    }

    auto& hall = SceneMain::Instance().Hall;
    if (!hall) {
        hall = platform::Make<Hall>();
        hall->SetGameObject(platform::scenes::Current().GetRootObject("home"));
        hall->Init();
    }
    hall->gameObject()->SetActive(true);
    AudioManager::Instance().PlayBGM(AudioManager::Instance().BGMConfig->SpaceId);
    if (GameContext::NavPlane) GameContext::NavPlane->transform()->SetPosition({0, 0, 0});

    if (!GameContext::hero) return;
    GameContext::hero->HidePlayer(false);
    UseNormalView();
    GameContext::hero->transform()->SetPosition(hall->BirthPosition);
    UI::OpenMask([] {
        if (!GameContext::hero) return;
        GameContext::hero->transform()->SetEulerAngles({0, 180, 0});
        GameContext::hero->ShowPlayer(false);
        GameContext::hero->SetEnableInput(true);
    });
    if (auto mask = UI::GetBehaviour<UIMask>(UI::UIMASK)) mask->ShowDirecMask(true);
}

} // namespace

void TransitionHelper::ClearAll() {
    if (GameContext::hero) {
        GameContext::hero->HidePlayer(false);
        GameContext::hero->HidePlayerLight();
    }
    GameContext::curScene = SceneType::None;
    if (auto main = UI::GetBehaviour<UIMain>(UI::MAIN)) {
        main->ShowBossHp(false, 0, 0);
        main->ShowHomeBtn(false);
    }
    UseNormalView();
}

void TransitionHelper::ToHall() {
    ClearAll();
    LoadingMgr::Instance().LoadToTarget(LoadingTarget::Base);
    GameContext::game->SceneLoadedAction = &ArriveInHall;
    GameContext::curScene = SceneType::Hall;
}

void TransitionHelper::ToStart() {
    ClearAll();
    UI::ClearHideFlag();
    UI::HideAll();
    LoadingMgr::Instance().LoadToTarget(LoadingTarget::Start);
    GameContext::game->SceneLoadedAction = [] { GameContext::game->ShowLogin(); };
}

} // namespace Tessar
