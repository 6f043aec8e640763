/*
 * Sets up the tank battle and watches for its end. InitTankWar builds the arena with its crates,
 * seats the hero in a tank, pulls the camera back and creates the enemy tank. From then on OnFrame
 * waits until EnemyManager has no living enemy, and Win opens the way home. The arena and the
 * enemy manager stay null until InitTankWar has run, and the other methods use that as the sign
 * that the battle is on.
 */
#include "enemies/tank_war/tank_war_ctrl.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/camera_controller.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "dungeon/decorate.h"
#include "enemies/enemy_manager.h"
#include "enemies/tank_war/tank_war_enemy.h"
#include "foundation/random_mananger.h"
#include "platform/core/random.h"
#include "ui/ui.h"
#include "ui/ui_battle_result.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar::TankWar {

using platform::Ref;
using platform::Transform;

// ---- arena

TankWarVO::TankWarVO(Ref<platform::SceneObject> sceneObj)
    : transform(sceneObj->transform()), playerBorthPoint(transform->Find("Points/Player/PlayerBorth")),
      boxRoot(transform->Find("BoxRoot")), enemyRoot(transform->Find("EnemyRoot")),
      wayHome(transform->Find("WayHome")->gameObject()) {
    for (auto* point : transform->Find("Points/Box")->Children()) boxPointList.push_back(point);
    for (auto* point : transform->Find("Points/Enemy")->Children()) enemyPointList.push_back(point);
}

void TankWarVO::CreateBoxDocrates() {
    constexpr int MostCrates = 15;
    ClearDecorates();
    int total = static_cast<int>(boxPointList.size());
    // Asks for no more crates than there are points: 20 points give 15 crates, 8 points give 8.
    auto drawn = RandomMananger::Instance().RandomSelectIndex(std::min(MostCrates, total), total);
    if (!drawn) return;
    for (int index : *drawn) {
        auto crate = ResourceManager::Instance().Instantiate("Prefabs/TankWar/Build/TankwarBox.prefab", boxRoot);
        if (!crate) return;
        auto decorate = crate->GetOrAddComponent<Decorate>();
        decorate->id = "1001";
        crate->transform()->SetPosition(boxPointList[index]->position());
        boxDecoroteList.push_back(decorate);
    }
}

void TankWarVO::ClearDecorates() {
    // A crate may be gone already, which leaves an empty reference here. The list is cleared in
    // any case, so a new set starts from nothing.
    for (auto& crate : boxDecoroteList)
        if (crate) crate->gameObject()->Destroy();
    boxDecoroteList.clear();
}

// ---- battle

TankWarCtrl::TankWarCtrl() = default;
// Defined here, where TankEnemyMngr is a complete type, as the unique_ptr needs it to delete the
// object. The header only declares it.
TankWarCtrl::~TankWarCtrl() = default;

void TankWarCtrl::InitTankWar() {
    auto hero = GameContext::hero;
    if (!hero || !sceneObj) return;
    tankWarVO = std::make_unique<TankWarVO>(sceneObj);
    tankWarVO->CreateBoxDocrates();
    auto& audio = AudioManager::Instance();
    audio.PlayBGM(audio.BGMConfig->BossRoomId);

    constexpr int HeroTank = 1001, EnemyTank = 2001, Places = 6;
    hero->transform()->SetPosition(tankWarVO->playerBorthPoint->position());
    hero->transform()->SetEulerAngles({0, 0, 0});
    hero->ShowPlayer(true);
    Carrier::CarrierCtrl::Instance().EquipCarrier(HeroTank, -1);
    if (auto camera = GameContext::cameraCtrl) {
        // Kept before it is overwritten, since OnDestroy restores it.
        usualView_ = camera->MainVirtualCamera->followOffset;
        camera->MainVirtualCamera->followOffset = {0, 22.3f, -20};
    }

    tankEnemyMngr = std::make_unique<TankEnemyMngr>();
    // `at` throws if the index is beyond the list, so the arena must have at least six points
    // under Points/Enemy.
    auto place = tankWarVO->enemyPointList.at(platform::random::Range(0, Places));
    float heading = platform::random::Range(0.0f, 180.0f);
    // Comes after the arena is built, because the new tank is hung under tankWarVO's enemyRoot.
    tankEnemyMngr->CreateEnemyTank(EnemyTank, place->position(), {0, heading, 0});
}

void TankWarCtrl::OnFrame() {
    // The way home doubles as the mark of victory: Win switches it on, so this holds only once. It
    // must therefore be inactive in the scene when the battle starts.
    if (tankEnemyMngr && !tankWarVO->wayHome->activeSelf() && EnemyManager::Instance().GetAliveEnemyList().empty())
        Win();
}

void TankWarCtrl::Win() {
    tankWarVO->wayHome->SetActive(true);
    if (auto banner = UI::Open<UIBattleResult>()) banner->ShowComplete(true);
    StartRoutine(ShowWayHome());
}

platform::Routine TankWarCtrl::ShowWayHome() {
    co_await platform::Seconds{2}; // the banner first
    GameContext::game->SetSublens({tankWarVO->wayHome->transform()});
}

void TankWarCtrl::OnDestroy() {
    SceneSingleton::OnDestroy();
    // Without tankEnemyMngr the battle never began and usualView_ is still zero, which must not
    // reach the camera.
    if (tankEnemyMngr && GameContext::cameraCtrl) GameContext::cameraCtrl->MainVirtualCamera->followOffset = usualView_;
}

} // namespace Tessar::TankWar

RECORD(Tessar::TankWar::TankWarCtrl)
