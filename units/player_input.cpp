// What the player's input makes of the hero, and how he finds his targets.

#include <algorithm>
#include <cmath>

#include "app/data/enemy_config.h"
#include "app/data/player_config.h"
#include "app/data/weapon_data.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/holds.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "combat/effects/buff.h"
#include "combat/skills/char_skill.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/debugger.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "foundation/input_ctrl.h"
#include "platform/physics/physics.h"
#include "platform/ui/touch_point.h"
#include "services/item_vo.h"
#include "ui/ui.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_main.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"
#include "units/player_state.h"
#include "units/unit_physics.h"
#include "units/unit_skill_manager.h"

namespace Tessar {

using FSM::Player::PlayerFSMParam;
using platform::Ref;
using platform::Vector3;

namespace {

// The main screen; null while it is hidden, and nothing can cover its buttons.
Ref<UIMain> Screen() {
    auto main = UI::Panel<UIMain>();
    return main && main->IsOpen() ? main : nullptr;
}

// A press below a window isn't meant for him: it would come when that closes, perhaps among enemies.
bool IsPressed(InputKeyEnum key, Ref<platform::SceneObject> button) {
    if (!InputCtrl::Instance().GetButton(key).down) return false;
    // With no button on show nothing can cover it, so the key alone decides.
    return !button || !button->activeInHierarchy() || platform::ui::TouchPoint(button->transform());
}

} // namespace

bool Player::EnableInput() const { return _enableInput && IsAlive() && !Holds::controls.Any(); }

void Player::SetEnableInput(bool on) {
    // Input can't be switched on while his model is hidden, unless he is in a carrier.
    bool isSeen = UnitModel->activeSelf() || PlayerCarrier;
    _enableInput = on && isSeen;
    ListenAnew();
}

void Player::HeedControls() {
    // Remembers an attack under way, so that CheckAttackCommand can start it again if the button
    // is still held when control returns.
    _shootsOn |= FSM->IsInState(PlayerState::CommandAttack);
    ListenAnew();
}

void Player::ListenAnew() {
    FSM->SetTrigger(PlayerFSMParam::CommandDown, false); // a press while nobody listened means nothing
    if (!EnableInput()) {
        // Ends a command in progress, since no release is going to be awaited while input is off.
        FSM->SetTrigger(PlayerFSMParam::CommandUp, true);
        SetAniFloat("Speed", 0);
    } else if (FSM->IsInState(PlayerState::CommandNone)) { // else a command has yet to end
        // Clears the release raised while input was off, lest it end the next command at once.
        FSM->SetTrigger(PlayerFSMParam::CommandUp, false);
    }
}

bool Player::IsSwept() const { return IsRolling || FSM->IsInState(PlayerState::SHIFT); }

// Tells HandleInput whether to read the other buttons in this frame. Without input he is stopped;
// while swept along, his moving direction is left as it is.
bool Player::Steer() {
    // A roll begun by a living hero runs on when input goes off, so its direction must not be
    // zeroed here.
    if (!EnableInput() && !(IsRolling && IsAlive())) {
        Physics->SetMovingDir(Vector3(0));
        return false;
    }
    if (IsSwept()) return false;

    Vector3 direction = InputCtrl::Instance().direction;
    auto main = Screen();
    // A screen that covers him stops his walk, yet the result is still true, so skills and
    // switching are read.
    bool walks = platform::Length(direction) > 0 && CanWalk() && !(main && main->coversHero);
    Physics->SetMovingDir(walks ? direction : Vector3(0));
    if (walks && CanTurnImmdiately()) Physics->TurnTo(direction);
    return true;
}

void Player::HandleInput() {
    // Comes before Steer, whose early return would otherwise hide the release of the attack button
    // during a roll or a push.
    CheckAttackCommand();
    if (!Steer()) return;
    auto main = Screen();
    auto skillButton = [&](size_t i) { return main ? main->skillBtns.at(i).sceneObject : nullptr; };
    if (IsPressed(InputKeyEnum::Skill1, skillButton(0))) InputSkill(0);
    if (IsPressed(InputKeyEnum::Skill2, skillButton(1))) InputSkill(1);
    if (IsPressed(InputKeyEnum::SwitchWeapon, main ? main->switchBtn : nullptr)) {
        if (PlayerCarrier) Carrier::CarrierCtrl::Instance().ExitCarrier(false);
        else InputSwitch();
    }
}

// Turns the button's raw state into CommandDown and CommandUp. While a command runs only a release
// counts; with none running, a new press, a late release or an attack remembered in _shootsOn is
// considered, in that order.
void Player::CheckAttackCommand() {
    auto key = InputCtrl::Instance().GetButton(InputKeyEnum::Attack);
    bool up = std::exchange(_releaseKept, false) || key.up;
    up &= !key.stay; // let go and pressed again at once is still held
    // The remembered attack lasts no longer than the hold on the button.
    _shootsOn &= key.stay;
    if (!FSM->IsInState(PlayerState::CommandNone)) {
        if (up) FSM->SetTrigger(PlayerFSMParam::CommandUp, true);
    } else if (auto main = Screen(); key.down && !(main && main->attackKeyIsTaken)) {
        FSM->SetTrigger(PlayerFSMParam::CommandDown, true);
        // ListenAnew drops a press made while the controls are held; this keeps it, so that it can
        // be raised again afterwards if the button is still down.
        _shootsOn = Holds::controls.Any();
        _releaseKept = up; // a quick tap: the command begins first, and ends in the next frame
    } else if (up) {
        FSM->SetTrigger(PlayerFSMParam::CommandDown, false);                        // nothing came of that press
    } else if (_shootsOn && EnableInput() && !(main && main->HaveHandleAction())) { // it takes nothing by itself
        // Used up at once, so one hold restarts the attack once and not in every frame.
        _shootsOn = false;
        FSM->SetTrigger(PlayerFSMParam::CommandDown, true);
    }
}

void Player::InputAttackDown() { FSM->SetTrigger(PlayerFSMParam::AttackDown, true); }
void Player::InputStoreForce() { FSM->SetTrigger(PlayerFSMParam::AttackDown, true); }

void Player::InputAttackRelase() {
    ResetPlayerMoveAniRate();
    FSM->SetTrigger(PlayerFSMParam::AttackDown, false);
    // AttackUp is raised only while he winds up or charges; from other states a release just
    // clears AttackDown.
    if (FSM->IsInState(PlayerState::PREATTACK) || FSM->IsInState(PlayerState::STOREFORCE))
        FSM->SetTrigger(PlayerFSMParam::AttackUp, true);
}

void Player::InputSkill(int index) {
    if (!CanUseSkill(index)) return;
    // The button's index picks an id from the config, and a skill that he doesn't have is passed
    // over.
    if (auto skill = unitSkillMngr->GetSkillByIndex(playerConfig->skillId[index])) skill->UseSkill();
}

void Player::InputSwitch() {
    if (auto& dungeon = SceneMain::Instance().Dungeon; dungeon && dungeon->HasFixedWeapon()) return;
    if (!CanSwitch()) return;
    // Looks at the pet of the weapon in place 1. The switch is refused only if that pet exists and
    // is recovering; a missing pet doesn't block it.
    if (int petId = WeaponCtrl->GetWeaponList()[1]->PetId(); petId > 0) {
        constexpr int Recovering = 9;
        auto pet = PetManager::Instance().GetPetByIndex(petId, 1);
        if (pet && pet->FSM->IsInState(Recovering)) return UIHUDTip::Show("副手召唤的僚机恢复中，无法切换", {}, 20);
    }
    FSM->SetTrigger(PlayerFSMParam::ChangeWeapon, true);
}

// ---- targets

float Player::GetViewRange() const {
    // The current weapon's range replaces the hero's own. Buff rates are combined by multiplying,
    // so 1.5 and 2 together triple it.
    auto weapon = WeaponCtrl->GetCurWeapon();
    auto data = weapon ? weapon->GetWeaponData() : nullptr;
    float range = data ? data->viewRange : playerConfig->viewRange;
    auto multiply = [](float a, float b) { return a * b; };
    return range * buffMgr->GetFloatValueByType(Buff::BuffType::ST_ViewRgRate, 1, multiply, 1);
}

// Picks the living enemy with the best score that is in range and not behind a wall, marks it and
// turns the hero to it. If none qualifies the target stays null and he faces where he moves.
// Without an enemy manager the old target is kept.
void Player::SearchTarget() {
    if (!EnemyManager::Exist()) return;
    if (auto enemy = platform::RefCast<Enemy>(GetTarget())) enemy->SetSelected(false);
    _target = nullptr;

    constexpr float EyeHeight = 0.5f, DistanceWeight = 2, AngleWeight = 0.3f;
    Vector3 at = transform()->position(), forward = transform()->forward();
    auto room = RoomManager::Exists() ? RoomManager::Instance().curRoom : nullptr;
    // Outside boss rooms the bullet distance is a further limit, even for an enemy with its own
    // fixed range. With no current room it doesn't apply.
    bool nearOnly = room && room->RoomStyle != RoomStyle::Boss;
    float viewRange = GetViewRange(), best = 0;
    Ref<Enemy> candidate;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
        Vector3 way = enemy->transform()->position() - at;
        float distance = platform::Length(way);
        if (nearOnly && distance >= GameContext::game->config.bulletMaxDisFromPlayer) continue;

        // The ray runs level at eye height, so a difference in height between the two doesn't tilt
        // it into the floor.
        Vector3 direction = platform::Normalize(Vector3(way.x, 0, way.z));
        if (platform::physics::Raycast(at + platform::Up * EyeHeight, direction, distance,
                                       {.layers = 1u << GameLayer::Wall}))
            continue;

        // A positive range of the enemy's own replaces the hero's view range, whether longer or
        // shorter.
        float fixedRange = enemy->GetEnemyData()->fixedPlayerViewRange;
        if (distance > (fixedRange > 0 ? fixedRange : viewRange)) continue;
        // Straight ahead beats all.
        float score = DistanceWeight / distance + AngleWeight / platform::Angle(forward, direction);
        // Distance 4 with angle 30 scores 0.5 + 0.01 = 0.51; distance 5 with angle 1 scores 0.4 +
        // 0.3 = 0.7 and wins although farther. On a tie the earlier one stays.
        if (candidate && score <= best) continue;
        candidate = enemy;
        best = score;
    }

    if (!candidate) return Physics->TurnTo(TurnType::FollowMoving, 0);
    candidate->SetSelected(true);
    _target = candidate;
    Vector3 point = candidate->transform()->position();
    // Keeps his own height in the point, so that he turns without leaning up or down.
    transform()->LookAt({point.x, at.y, point.z});
    Physics->TurnTo(TurnType::Immediately, FaceAngle());
}

// ---- places to attack him from

std::optional<PlayerHurtPoint> Player::GetPlayerHurtPoint(Vector3 pos, int id) {
    // Each id has its own list of places, built on its first request. The nearest free one is
    // marked used and returned as a copy, so the caller must hand its index to ResetPointState to
    // free it.
    auto [entry, isNew] = hurtPointDic.try_emplace(id);
    auto& points = entry->second;
    // An angle of 45 gives 8 places, from 0 to 315. An angle of 0 or less leaves the list empty,
    // and each request then ends in nullopt.
    if (int apart = playerConfig->hurtAngel; isNew && apart > 0)
        for (int i = 0; i < 360 / apart; ++i) points.emplace_back(i, static_cast<float>(i * apart));

    PlayerHurtPoint* nearest = nullptr;
    // Also a limit: a place 100 or more away from pos is not given out, even if free.
    float least = 100;
    for (auto& point : points) {
        float distance = platform::Distance(transform()->position() + Vector3(point.xOffset, 0, point.zOffset), pos);
        if (point.bIsUsed || distance >= least) continue;
        nearest = &point;
        least = distance;
    }
    if (!nearest) {
        utils::Debugger::LogError("have no more hurt point for " + std::to_string(id));
        return std::nullopt;
    }
    nearest->bIsUsed = true;
    return *nearest;
}

void Player::ResetPointState(int id, int index) {
    // Uses find because inserting an empty list here would make GetPlayerHurtPoint take the id as
    // known and never fill it. An unknown id or an index out of range is ignored.
    auto found = hurtPointDic.find(id);
    if (found != hurtPointDic.end() && index >= 0 && index < static_cast<int>(found->second.size()))
        found->second[index].bIsUsed = false;
}

} // namespace Tessar
