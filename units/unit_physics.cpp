/*
 * Moves and turns a unit, one step for each DoUpdate. The way comes from a direction given to
 * SetMovingDir or from corners that AutoPath has found, and a direction wins over a path. PathTo
 * finds the corners, _pathPos holds those still ahead, and goPath uses them up. _cameTo keeps
 * where the last path step ended, so that a push from outside is noticed. Init must come first, as
 * the rest relies on the owner.
 */
#include "units/unit_physics.h"

#include <cfloat>
#include <cmath>

#include "app/game_context.h"
#include "combat/property.h"
#include "foundation/math_utils.h"
#include "platform/core/time.h"
#include "platform/navigation/navigation.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/contacts.h"
#include "units/player.h"

namespace Tessar {

using platform::Vector3;

namespace {

constexpr float LongestFrame = 0.1f; // seconds; a hitch throws nobody through a wall
constexpr float SameCorner = 0.01f;

// Finds the corners from the unit to the goal, trying a roomy way first and a tight one if that
// falls short. Empty if neither search finds any.
std::deque<Vector3> PathTo(Vector3 goal, const Unit& unit) {
    constexpr float Room = 0.3f;                // beside it, as ways are rough and it must reach their corners
    constexpr float AtStart = 0.6f, AtGoal = 1; // may be missing of a way, as wide ones keep away from walls
    Vector3 at = unit.transform()->position();
    auto body = unit.Physics->CharCtrl();
    float radius = body ? body->radius : 0;
    // Rates how badly a way misses its ends; up to 1 is good enough. Starting 0.3 off and ending
    // 0.5 off gives 0.5, but starting 0.9 off gives 1.5 and calls for the tight search.
    auto gap = [&](const std::vector<Vector3>& way) {
        // Infinitely bad, so that any way the second search finds beats it.
        if (way.empty()) return INFINITY;
        float before = platform::Length(MathUtils::Flat(way.front() - at));
        return std::max(before / AtStart, platform::Length(MathUtils::Flat(way.back() - goal)) / AtGoal);
    };
    // With a radius of 0.2 this asks for 0.5 of room.
    auto way = platform::navigation::FindPath(at, goal, body ? radius + Room : 0);
    if (gap(way) > 1) { // it may still fit through where there is less room
        auto narrow = platform::navigation::FindPath(at, goal, radius);
        if (gap(narrow) < gap(way)) way = narrow;
    }
    // It needn't step aside to where the wide way begins, as there is room enough.
    if (way.size() > 1 && platform::Length(MathUtils::Flat(way.front() - at)) < Room) way.erase(way.begin());
    // Compared on the ground plane, as goPath walks it: corners that differ only in height become
    // one.
    std::deque<Vector3> path;
    for (Vector3 corner : way)
        if (path.empty() || platform::Length(MathUtils::Flat(corner - path.back())) > SameCorner)
            path.push_back(corner);
    return path;
}

} // namespace

void UnitPhysics::Init(platform::Ref<Unit> owner) {
    _owner = owner;
    if (owner->NeedCharacterController()) {
        _charCtrl = gameObject()->GetComponent<platform::CharacterController>();
        // A controller already on the object keeps its own size, unless the unit is a tank.
        if (!_charCtrl) {
            _charCtrl = gameObject()->AddComponent<platform::CharacterController>();
            _charCtrl->height = 2;
            _charCtrl->radius = 0.2f;
            _charCtrl->center.y = 1;
            _charCtrl->skin = 0.02f;
        }
        _charCtrl->detectCollisions = false;
        _charCtrl->onHit = {this, &UnitPhysics::OnControllerHit};
        // The step height is also how far moveOffset presses the unit down with each move.
        if (owner->Type == Unit::TYPE_HERO) {
            _charCtrl->stepOffset = 0.5f;
            _charCtrl->slopeLimit = 60;
        } else {
            _charCtrl->stepOffset = 0.1f;
            _charCtrl->slopeLimit = 0;
        }
        if (owner->Type == Unit::TYPE_TANK) {
            _charCtrl->height = 4;
            _charCtrl->radius = 1.5f;
            _charCtrl->center = {0, 2, 0};
        }
        // Lets enemies pass through the hero, for the colliders the hero has at this moment.
        if (owner->Type == Unit::TYPE_ENEMY && GameContext::hero && GameContext::hero->gameObject())
            for (auto& collider : GameContext::hero->gameObject()->GetComponents<platform::Collider>())
                _charCtrl->Ignore(collider);
    }
    _moving = false;
    _movingDir = Vector3(0);
    _autoPathEnabled = false;
    Fly = false;
    _pathPos.clear();
}

void UnitPhysics::SetMovingDir(Vector3 direction) { _movingDir = platform::Normalize(direction); }

void UnitPhysics::DoUpdate() {
    if (!Enabled()) return;
    bool hasPath = _autoPathEnabled && !_pathPos.empty(), hasDirection = platform::Length(_movingDir) > FLT_MIN;
    // Set before CanWalk is asked: Moving() tells that the unit is meant to move, not that it did.
    _moving = hasPath || hasDirection || _owner->ForceMoving;

    // Stays empty if nothing gives a direction; the unit then keeps its facing.
    std::optional<float> finalMovingAngle;
    if (_moving && _owner->CanWalk()) {
        // At speed 4 a hitch of 0.5 seconds moves it 0.4, not 2.
        float moveDistance = _owner->MvSpd() * std::min(LongestFrame, platform::time::Delta());
        if (hasDirection) {
            moveOffset(_movingDir * moveDistance);
            finalMovingAngle = calcMovingAngle(_movingDir);
        } else if (hasPath) {
            // Whoever was pushed doesn't struggle back to a corner that others want to reach, too.
            if (platform::Distance(transform()->position(), _cameTo) > moveDistance / 2) FindWay();
            finalMovingAngle = goPath(moveDistance);
            _cameTo = transform()->position();
        }
    }

    if (!_owner->CanTurn()) return;
    // Such a unit was turned when TurnTo was called and isn't steered here.
    if (_turnType == TurnType::Immediately) return;
    // Faces a living target even while walking elsewhere. Once that is gone or dead, the unit
    // follows its movement again, from this very step.
    if (_turnType == TurnType::Fixed) {
        auto target = _owner->GetTarget();
        if (target && target->IsAlive())
            finalMovingAngle =
                calcMovingAngle(platform::Normalize(target->transform()->position() - transform()->position()));
        else TurnTo(TurnType::FollowMoving, 0);
    }
    if (finalMovingAngle) turnDelta(*finalMovingAngle);
}

float UnitPhysics::calcMovingAngle(Vector3 dir) {
    // Degrees from the z axis, for a direction of length 1: (1, 0, 0) gives 90, (-1, 0, 0) gives
    // 360 - 90 = 270. Rounding can push z just past 1, where acos has no result, hence the clamp.
    float angle = glm::degrees(std::acos(std::clamp(dir.z, -1.0f, 1.0f)));
    return dir.x < 0 ? 360 - angle : angle;
}

void UnitPhysics::turnDelta(float toAngle) {
    float cur = _owner->FaceAngle();
    float turn = platform::DeltaAngle(cur, toAngle);
    if (turn == 0) return;
    float step = _owner->propertyMgr->UnitProperty.tnSpd * platform::time::Delta();
    // Aims at cur + turn to go the short way round: from 350 to 10 the turn is 20, so it heads for
    // 370 and not back through 180.
    _owner->SetFaceAngle(platform::MoveTowards(cur, cur + turn, step));
}

void UnitPhysics::moveOffset(Vector3 offset) {
    // Without an active controller the unit stays where it is, though it can still turn.
    if (!_charCtrl || !_charCtrl->Enabled()) return;
    if (!Fly) offset.y -= _charCtrl->stepOffset; // down to the ground
    _charCtrl->Move(offset);
}

std::optional<float> UnitPhysics::goPath(float moveDistance) {
    Vector3 at = _owner->transform()->position();
    float remaining = moveDistance;
    while (!_pathPos.empty()) {
        Vector3 flat = MathUtils::Flat(_pathPos.front() - at);
        float length = platform::Length(flat);
        // Already there; a length of zero can't be divided by.
        if (length < FLT_MIN) {
            _pathPos.pop_front();
            continue;
        }
        Vector3 dir = flat / length;
        if (remaining < length) {
            moveOffset(dir * remaining);
            // Pushed off its way it may run into something. From there another way leads on.
            if (platform::Length(MathUtils::Flat(_owner->transform()->position() - at)) < remaining / 2) FindWay();
            return calcMovingAngle(dir);
        }
        moveOffset(flat);
        _pathPos.pop_front();
        // Counts on the leg having been walked in full, without asking where the controller really
        // stopped.
        at += flat;
        remaining -= length;
        if (remaining <= 0 || _pathPos.empty()) return calcMovingAngle(dir);
    }
    return std::nullopt;
}

void UnitPhysics::AutoPath(Vector3 targetPos) {
    // Otherwise the old direction would win over the path in DoUpdate.
    _movingDir = Vector3(0);
    // Repeating the same goal starts no new search, so callers may do it each frame.
    if (platform::Distance(targetPos, _targetPos) < FLT_MIN) return;
    _targetPos = targetPos;
    FindWay();
}

void UnitPhysics::FindWay() {
    _pathPos = PathTo(_targetPos, *_owner);
    // Otherwise the distance covered since the last path step would look like a push and start
    // another search.
    _cameTo = transform()->position();
}

// Only asks where a way to the goal would end, at the goal's height, and leaves the current path
// alone. Without a way the answer is the goal itself.
Vector3 UnitPhysics::WayEnd(Vector3 goal) const {
    auto way = PathTo(goal, *_owner);
    return way.empty() ? goal : Vector3(way.back().x, goal.y, way.back().z);
}

void UnitPhysics::SetAutoPathEnable(bool on) {
    if (!on) StopPath();
    _autoPathEnabled = on;
}

void UnitPhysics::StopPath() {
    _pathPos.clear();
    // With the old goal still stored, AutoPath would take the same order for a repeated one and
    // not search.
    _targetPos = _owner->transform()->position();
}

void UnitPhysics::TurnTo(TurnType type, float angle) {
    if (type == _turnType) return;
    _turnType = type;
    _fixedAngle = angle;
    if (type == TurnType::Immediately && _owner->CanTurn()) _owner->SetFaceAngle(angle);
}

// Turns at once, whatever the turn type and without asking CanTurn.
void UnitPhysics::TurnTo(Vector3 dir) { _owner->SetFaceAngle(calcMovingAngle(platform::Normalize(dir))); }

// This and the next two pass contacts on to whoever has set an action; without one they are
// ignored.
void UnitPhysics::OnCollisionEnter(const platform::Collision& collision) {
    if (onColliderEnterAction) onColliderEnterAction(collision);
}

void UnitPhysics::OnTriggerEnter(platform::Ref<platform::Collider> other) {
    if (onTriggerEnterAction) onTriggerEnterAction(other);
}

void UnitPhysics::OnControllerHit(const platform::ControllerHit& hit) {
    if (onControllerHitAction) onControllerHitAction(hit);
}

void NavHelper::ToHall() { ToBoss(); } // both lie around the origin

void NavHelper::ToBoss() {
    if (GameContext::NavPlane) GameContext::NavPlane->transform()->SetPosition(Vector3(0));
}

} // namespace Tessar

RECORD(Tessar::UnitPhysics)
