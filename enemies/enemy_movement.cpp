// Where an enemy goes, whom it goes for, and how it paces its attacks.

#include "app/game.h"
#include "app/game_context.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "dungeon/room.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/enemy.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar {

using Buff::BuffType;
using platform::Ref;
using platform::Vector3;

namespace {

constexpr float Reached = 0.1f;

} // namespace

// ---- what it can do now

bool Enemy::IsHeldByElement() const {
    return buffMgr->HasBuffType(BuffType::ST_IceFreeze) || buffMgr->HasBuffType(BuffType::ST_LightningStun);
}

bool Enemy::CanWalk() const { return !IsHeldByElement(); }
bool Enemy::CanTurn() const { return Unit::CanTurn() && !IsHeldByElement() && !Physics->Fly; }

bool Enemy::CanAttack() const {
    return !ForceBanAtk && !_atkCdTimer.IsCD() && !FSM->IsInState(EnemyBehaveType::ATTACK) &&
           !buffMgr->HasBuffType(BuffType::ST_IceFreeze);
}

void Enemy::SetCanBeFreezed(bool on) {
    if (!on) {
        buffMgr->RemoveBuffByType(BuffType::ST_IceFreeze);
        buffMgr->RemoveBuffByType(BuffType::ST_LightningStun);
    }
    Unit::SetCanBeFreezed(on);
}

// ---- target

void Enemy::CheckTarget() {
    float nearest = propertyMgr->UnitProperty.viewRg;
    Ref<Unit> winner;
    auto consider = [&](Ref<Unit> candidate) {
        if (!candidate || !candidate->gameObject() || !candidate->IsAlive()) return;
        float distance = platform::Distance(candidate->transform()->position(), transform()->position());
        if (winner ? distance >= nearest : distance > nearest) return;
        winner = candidate;
        nearest = distance;
    };
    for (auto& pet : PetManager::Instance().GetPetList()) consider(pet);
    consider(GameContext::hero);
    if (winner) _target = winner;
}

void Enemy::ResetTarget() {
    ReleaseHurtPoint();
    _target = nullptr;
}

void Enemy::ReleaseHurtPoint() {
    if (targetPos && GameContext::hero) GameContext::hero->ResetPointState(enemyData_->enemyId, targetPos->index);
    targetPos.reset();
}

void Enemy::SetSelected(bool flag) {
    if (selected) selected->SetActive(flag);
}

// ---- speed

float Enemy::BaseMoveSpeed() const {
    return static_cast<const Property::EnemyPropertyMgr&>(*propertyMgr).EnemyProperty.mvSpd;
}

void Enemy::RestoreMoveSpeed() { MoveAt(BaseMoveSpeed(), Vector3(0)); }

void Enemy::MoveAt(float speed, Vector3 direction) {
    propertyMgr->UnitProperty.mvSpd = speed;
    MoveInDirection(direction);
}

void Enemy::BackAway() { MoveAt(BaseMoveSpeed() * -0.8f, transform()->forward()); }

// ---- hunting

void Enemy::StartNav() { Physics->SetAutoPathEnable(true); }
void Enemy::StopNav() { Physics->SetAutoPathEnable(false); }

void Enemy::SetNavTarget() {
    if (IsHeldByElement()) return StopNav();
    if (!Physics->AutoPathEnable()) StartNav();

    if (!FixedMovePoints.empty()) {
        auto count = static_cast<int>(FixedMovePoints.size());
        Vector3 at = transform()->position(), goal = FixedMovePoints[FixedMovePointsIndex % count];
        if (platform::Distance({at.x, goal.y, at.z}, goal) <= Reached) FixedMovePointsIndex = (FixedMovePointsIndex + 1) % count;
        return Physics->AutoPath(FixedMovePoints[FixedMovePointsIndex % count]);
    }

    auto target = GetTarget();
    if (!target) return;
    Vector3 offset(0);
    if (!targetPos && target == GameContext::hero) {
        targetPos = GameContext::hero->GetPlayerHurtPoint(transform()->position(), enemyData_->enemyId);
        if (!targetPos) return; // all places are taken: it asks again
        offset = {targetPos->xOffset, 0, targetPos->zOffset};
    }
    Physics->AutoPath(target->transform()->position() + offset);
}

// ---- wandering

void Enemy::EnterFreeMove() {
    auto& config = enemyData_->enemyProperty;
    auto step = [&] {
        float length = platform::random::Range(config.freeMoveMin, config.freeMoveMax);
        return platform::random::Value() >= 0.5f ? length : -length;
    };
    Vector3 at = transform()->position();
    float x = step(), z = step();
    moveTarget = at + Vector3(x, 0, z);
    CheckFreeMoveTarget(freeMoveRoomOffset);
    moveDir = moveTarget - at;
    moveDir.y = 0;
    Physics->TurnTo(TurnType::Fixed, 0);
    SetAniFloat("Speed", 1);
}

void Enemy::CheckFreeMoveTarget(float offset) {
    if (!room || !room->gameObject()) return;
    auto mirrored = [&](float value, float lowest, int cells) {
        float lo = lowest + offset, hi = lowest + static_cast<float>(cells) * RoomConst::RoomSize - offset;
        if (value < lo) return 2 * lo - value;
        return value > hi ? 2 * hi - value : value;
    };
    Vector3 corner = room->transform()->position();
    moveTarget.x = mirrored(moveTarget.x, corner.x, room->SizeX);
    moveTarget.z = mirrored(moveTarget.z, corner.z, room->SizeY);
}

void Enemy::UpdateFreeMove() {
    if (IsHeldByElement()) {
        MoveInDirection(Vector3(0));
        return Physics->TurnTo(TurnType::FollowMoving, 0);
    }
    Physics->TurnTo(TurnType::Fixed, 0);
    Vector3 at = transform()->position();
    constexpr float LookAhead = 1.5f;
    constexpr uint32_t obstacles = platform::layers::All ^ platform::layers::Set({GameLayer::Enemy, GameLayer::Bullet});
    bool blocked = platform::physics::Raycast(at + platform::Up * 0.5f, moveDir, LookAhead, {.layers = obstacles}).has_value();
    Vector3 left = moveTarget - at;
    if (blocked || platform::Length(left) <= Reached || glm::dot(moveDir, left) < 0) return EnterFreeMove();
    MoveAt(enemyData_->enemyProperty.freeMoveSpeedRate * BaseMoveSpeed(), moveDir);
}

void Enemy::ExitFreeMove() {
    SetAniFloat("Speed", 0);
    propertyMgr->UnitProperty.mvSpd = BaseMoveSpeed();
    Physics->TurnTo(TurnType::FollowMoving, 0);
}

void Enemy::RotateToTarget(Vector3 position, float t) {
    constexpr float Smoothly = 5; // share of the way in a second
    if (t < 0) t = platform::time::Delta() * Smoothly;
    Vector3 direction = position - transform()->position();
    direction.y = 0;
    if (platform::Length(direction) < 0.01f) return;
    auto goal = platform::LookRotation(direction);
    transform()->SetRotation(platform::SlerpRotation(transform()->rotation(), goal, std::min(t, 1.0f)));
}

// ---- attacks

float Enemy::GetAttackRange() const { return propertyMgr->UnitProperty.atkRg; }
float Enemy::GetEnemyPreAttackTime() const { return enemyData_->enemyProperty.enemyPreTime; }

void Enemy::SetAttackSignFlag(bool flag) {
    if (attackSign) attackSign->SetActive(flag);
}

void Enemy::TryToAttack() {
    auto target = GetTarget();
    if (GameContext::game->config.enemiesTurnInTime && target && CanTurn()) {
        Vector3 point = target->transform()->position();
        transform()->LookAt({point.x, transform()->position().y, point.z});
    }
    SetAniBool("BIsAttacking", true);
}

void Enemy::StartAttackCd() {
    int faster = buffMgr->GetIntValueByType(BuffType::ST_AtkSpd); // percent
    float rate = propertyMgr->UnitProperty.atkSpd;
    if (faster >= -99) rate *= 1 + static_cast<float>(faster) / 100;
    _atkCdTimer.Start(1 / rate);
}

void Enemy::OnAttackReady() {
    SetAniBool("BIsAttacking", false);
    StartAttackCd();
}

void Enemy::OnAttackEnd() {
    if (!ActionGroupPlan) FSM->SetTrigger(FSM::Enemy::EnemyFSMParam::AttackAnimFinish, true);
}

} // namespace Tessar
