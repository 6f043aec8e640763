// Where an enemy goes, whom it goes for, and how it paces its attacks.

#include <algorithm>

#include "app/data/enemy_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/venue.h"
#include "city/battle_grid.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "dungeon/room.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/behaviour/plans.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "platform/core/time.h"
#include "platform/physics/character_controller.h"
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
    // Either buff stops walking, turning and path finding. CanAttack does not go through here: it
    // asks for the freeze alone, so a lightning stun by itself does not forbid an attack.
    return buffMgr->HasBuffType(BuffType::ST_IceFreeze) || buffMgr->HasBuffType(BuffType::ST_LightningStun);
}

bool Enemy::CanWalk() const { return !IsHeldByElement(); }
bool Enemy::CanTurn() const { return Unit::CanTurn() && !IsHeldByElement() && !Physics->Fly; }

bool Enemy::CanAttack() const {
    return !ForceBanAtk && !_atkCdTimer.IsCD() && !FSM->IsInState(EnemyBehaveType::ATTACK) &&
           !buffMgr->HasBuffType(BuffType::ST_IceFreeze);
}

void Enemy::SetCanBeFreezed(bool on) {
    // A hold that is already running is lifted too; otherwise an enemy made immune while frozen
    // would stay held until the buff ended.
    if (!on) {
        buffMgr->RemoveBuffByType(BuffType::ST_IceFreeze);
        buffMgr->RemoveBuffByType(BuffType::ST_LightningStun);
    }
    Unit::SetCanBeFreezed(on);
}

// ---- target

float Enemy::ViewRange() const {
    bool looksOut = enemyData_->enemyProperty.enemyViewRange > 0; // some never fight
    // In a closed venue INFINITY lets CheckTarget accept a hero or pet at any distance. A
    // configured view range of 0 or less leaves the enemy with the unit property even there.
    return looksOut && Venue::Here().IsClosed(*this) ? INFINITY : propertyMgr->UnitProperty.viewRg;
}

// Goes through the pets, then the hero, and keeps the nearest living one; `nearest` starts as the
// view range and shrinks with each winner. If nobody qualifies the old target stays, and
// ResetTarget is what drops it.
void Enemy::CheckTarget() {
    float nearest = ViewRange();
    Ref<Unit> winner;
    auto consider = [&](Ref<Unit> candidate) {
        if (!candidate || !candidate->gameObject() || !candidate->IsAlive()) return;
        float distance = platform::Distance(candidate->transform()->position(), transform()->position());
        // The first candidate may stand exactly on the edge of the view, later ones must be
        // strictly nearer. With a range of 8, a pet at 8 is taken, a hero at 8 loses the tie, and
        // a hero at 7.9 wins.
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
    // The cast is unchecked, so propertyMgr must hold an EnemyPropertyMgr. MoveAt writes to
    // UnitProperty while this reads EnemyProperty, so factors such as 0.8 apply to the base speed
    // and do not pile up.
    return static_cast<const Property::EnemyPropertyMgr&>(*propertyMgr).EnemyProperty.mvSpd;
}

void Enemy::RestoreMoveSpeed() { MoveAt(BaseMoveSpeed(), Vector3(0)); }

void Enemy::MoveAt(float speed, Vector3 direction) {
    propertyMgr->UnitProperty.mvSpd = speed;
    MoveInDirection(direction);
}

std::optional<std::pair<Vector3, Vector3>> Enemy::FightBounds() const {
    // A room goes before the open area; with neither there are no bounds, and InFight and
    // StayInFight change nothing. The room's position is its low corner, and its size has no
    // height, so low.y is the floor.
    if (!room || !room->gameObject()) return enemyArea ? enemyArea->Bounds() : std::nullopt;
    Vector3 corner = room->transform()->position(), size(room->SizeX, 0, room->SizeY);
    return std::pair(corner, corner + size * RoomConst::RoomSize);
}

Vector3 Enemy::InFight(Vector3 place) const {
    constexpr float Wall = 0.7f, Boss = 2; // half its thickness; from its middle
    auto bounds = FightBounds();
    if (!bounds) return place;
    auto body = Physics->CharCtrl();
    // With bounds from 0 to 20 and a body radius of 0.5, an ordinary enemy is kept between 1.2 and
    // 18.8, a boss between 2 and 18. std::clamp needs the area to be at least twice this wide.
    float inwards = enemyData_->enemyGrade == EnemyGrade::Boss ? Boss : Wall + (body ? body->radius : 0);
    auto& [low, high] = *bounds;
    return {std::clamp(place.x, low.x + inwards, high.x - inwards), place.y,
            std::clamp(place.z, low.z + inwards, high.z - inwards)};
}

void Enemy::StayInFight() {
    constexpr float Deepest = 1;    // below the ground
    constexpr float Barrier = 0.5f; // half its thickness
    auto bounds = FightBounds();
    auto body = Physics->CharCtrl();
    if (!bounds || !body || !body->Enabled()) return; // who walks through walls is still on its way in
    auto& [low, high] = *bounds;
    Vector3 at = transform()->position();
    bool fallen = at.y < low.y - Deepest;
    // This margin is smaller than InFight's, so an enemy walking along a wall is not put back at
    // every step. With a wall at 0 and a radius of 0.5, it may stand at 0.6, but from 0.4 it is
    // moved to 1.2.
    auto isWithin = [](float place, float from, float to) { return place >= from + Barrier && place <= to - Barrier; };
    if (!fallen && isWithin(at.x, low.x, high.x) && isWithin(at.z, low.z, high.z)) return;
    transform()->SetPosition(InFight({at.x, fallen ? low.y : at.y, at.z}));
}

void Enemy::BackAway() {
    Vector3 ahead = transform()->forward(), way = _target->transform()->position() - transform()->position();
    // Walking forward leads away from a target behind, walking backwards from one ahead: a base
    // speed of 5 becomes 4 or -4 along the same vector. _target must be set.
    bool isBehind = glm::dot(ahead, way) < 0; // of a tank, as only its turret turns to him
    MoveAt(BaseMoveSpeed() * (isBehind ? 0.8f : -0.8f), ahead);
}

void Enemy::KeepApart(const std::vector<Ref<Enemy>>& others) {
    constexpr float Gap = 0.35f, Share = 10, Negligible = 0.02f; // units; of an overlap, in a second; units
    auto body = Physics->CharCtrl();
    bool stays = enemyData_->enemyGrade == EnemyGrade::Boss || Physics->Fly || !IsAlive() || !CanWalk();
    if (stays || !body || !body->Enabled()) return;
    Vector3 at = transform()->position(), push(0);
    auto leave = [&](const Unit& other, Vector3 side) {
        Vector3 away = at - other.transform()->position();
        away.y = 0;
        auto itsBody = other.Physics->CharCtrl();
        float distance = platform::Length(away);
        // Two bodies of radius 0.5 whose middles are 1 apart overlap by 0.35, as the gap counts
        // too. Closer than 0.01 there is no usable direction, so `side` decides.
        float overlap = body->radius + (itsBody ? itsBody->radius : 0) + Gap - distance;
        if (overlap > 0) push += (distance > 0.01f ? away / distance : side) * overlap;
    };
    for (auto& other : others) // two on the same spot part to opposite sides
        if (other != this) leave(*other, {_mapIndex < other->_mapIndex ? -1 : 1, 0, 0});
    bool touches = enemyData_->colliderDamage; // that is how it attacks
    if (auto hero = GameContext::hero; hero && hero->gameObject() && !touches) leave(*hero, {0, 0, 1});
    // A frame of 0.02 seconds closes a fifth of the overlap; from 0.1 seconds on the cap of 1
    // keeps the push from overshooting. Tiny sums are dropped, so that enemies at rest do not
    // tremble.
    if (platform::Length(push) > Negligible) body->Move(push * std::min(1.0f, Share * platform::time::Delta()));
}

// ---- hunting

void Enemy::StartNav() { Physics->SetAutoPathEnable(true); }
void Enemy::StopNav() { Physics->SetAutoPathEnable(false); }

void Enemy::SetNavTarget() {
    if (IsHeldByElement()) return StopNav();
    if (!Physics->AutoPathEnable()) StartNav();

    if (!FixedMovePoints.empty()) {
        auto count = static_cast<int>(FixedMovePoints.size());
        Vector3 at = transform()->position(), goal = FixedMovePoints[FixedMovePointsIndex % count];
        // Fixed points go before a target and are walked in a loop: with three of them, index 2 is
        // followed by 0. Heights are levelled first, so a point above the ground can be reached.
        if (platform::Distance({at.x, goal.y, at.z}, goal) <= Reached)
            FixedMovePointsIndex = (FixedMovePointsIndex + 1) % count;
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
    Vector3 at = transform()->position();
    moveTarget = at + RandomStep(config.freeMoveMin, config.freeMoveMax);
    // This may shift the target, so it comes before moveDir is taken; otherwise the enemy would
    // head for the point as it was first drawn.
    CheckFreeMoveTarget(freeMoveRoomOffset);
    moveDir = moveTarget - at;
    moveDir.y = 0;
    WatchTarget(true);
    SetAniFloat("Speed", 1);
}

void Enemy::CheckFreeMoveTarget(float offset) { moveTarget = InsideRoom(room, moveTarget, offset); }

void Enemy::UpdateFreeMove() {
    if (IsHeldByElement()) {
        MoveInDirection(Vector3(0));
        return WatchTarget(false);
    }
    WatchTarget(true);
    if (StepIsOver(*this, moveTarget, moveDir)) return EnterFreeMove();
    MoveAt(enemyData_->enemyProperty.freeMoveSpeedRate * BaseMoveSpeed(), moveDir);
}

void Enemy::ExitFreeMove() {
    SetAniFloat("Speed", 0);
    bool wanders = propertyMgr->UnitProperty.mvSpd > 0; // else a hit pushes it already, or it backs off
    if (wanders) propertyMgr->UnitProperty.mvSpd = BaseMoveSpeed();
    WatchTarget(false);
}

void Enemy::WatchTarget(bool on) { Physics->TurnTo(on ? TurnType::Fixed : TurnType::FollowMoving, 0); }

void Enemy::RotateToTarget(Vector3 position, float t) {
    Vector3 direction = position - transform()->position();
    direction.y = 0;
    TurnBy(*this, direction, t);
}

// ---- attacks

const std::vector<ActionGroupWrapper>& Enemy::ActionGroups() const { return enemyData_->allActionGroups; }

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
    // An attack speed of 0.5 with 25 percent more gives a rate of 0.625, a wait of 1.6 seconds
    // instead of 2. From -100 percent down the rate would be zero or negative, so such a value is
    // ignored.
    if (faster >= -99) rate *= 1 + static_cast<float>(faster) / 100;
    _atkCdTimer.Start(1 / rate);
}

void Enemy::OnAttackReady() {
    SetAniBool("BIsAttacking", false);
    StartAttackCd();
}

void Enemy::OnAttackEnd() {
    // Without a plan the end of the animation ends the attack. With one it does not, as actions of
    // the plan may still be due.
    if (!ActionGroupPlan) FSM->SetTrigger(FSM::Enemy::EnemyFSMParam::AttackAnimFinish, true);
}

} // namespace Tessar
