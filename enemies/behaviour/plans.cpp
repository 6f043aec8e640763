/*
 * Small helpers for units that follow a plan of attack: finding muzzles and emitters, aiming,
 * turning, hitting and strolling. For a stroll, RandomStep proposes an offset, InsideRoom brings
 * the goal back between the walls, and StepIsOver says when to choose the next one.
 * MoveLayer::Link wires the states that carry out the move types. The functions keep nothing
 * between calls; what lasts is held by the units, emitters and states they are given.
 */
#include "enemies/behaviour/plans.h"

#include "app/data/action_group_config.h"
#include "combat/bullets/bullet_curve_ctrl.h"
#include "combat/damage.h"
#include "combat/property.h"
#include "dungeon/room.h"
#include "foundation/game_const.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "units/unit.h"

namespace Tessar {

using platform::Ref;
using platform::Vector3;

Ref<platform::Transform> PointOf(const Unit& unit, const std::string& name) {
    return name.empty() ? nullptr : unit.transform()->FindDeep(name);
}

// An emitter is looked up by its point and curve id, so shots that share both share one emitter. A
// fire point that is empty or not found falls back to the unit's own transform. After adding, the
// lookup runs again to fetch the new one.
Ref<BulletCurveBase> EmitterOf(BulletCurveCtrl& curves, const SingleAction& shot, bool isPlayer) {
    auto point = PointOf(*curves.Owner, shot.firePoint);
    if (!point) point = curves.Owner->transform();
    if (auto curve = curves.GetBulletCurve(point, shot.bulletCurveId)) return curve;
    curves.AddBulletCurve(shot.bulletCurveId, point, point, isPlayer);
    return curves.GetBulletCurve(point, shot.bulletCurveId);
}

void TakeAim(const Unit& unit, BulletCurveBase& curve) {
    if (auto flash = PointOf(unit, "FireEffect"))
        if (auto particles = flash->gameObject()->GetComponent<platform::ParticleSystem>()) particles->Play();
    auto target = unit.GetTarget();
    curve.target = target;
    // Without a target the emitter keeps its last position to aim at, while its target becomes
    // null.
    if (target) curve.targetPos = target->transform()->position();
}

void TurnBy(Unit& unit, Vector3 direction, float share) {
    constexpr float Smoothly = 5; // share of the way in a second
    // A frame of 0.02 seconds turns a tenth of the remaining way, so the turn slows towards its
    // end. From 0.2 seconds on, the share would exceed 1 and is capped below, which keeps it from
    // turning too far.
    if (share < 0) share = platform::time::Delta() * Smoothly;
    // So short a direction gives no dependable rotation; the unit keeps the one it has.
    if (platform::Length(direction) < 0.01f) return;
    auto goal = platform::LookRotation(direction);
    unit.transform()->SetRotation(platform::SlerpRotation(unit.transform()->rotation(), goal, std::min(share, 1.0f)));
}

void Hit(Unit& unit, Unit& target, std::optional<Vector3> push) {
    Battle::Damage damage;
    damage.AddOne(unit.propertyMgr->UnitProperty.atk, Battle::DamageAttr::None).SetSource(&unit);
    damage.hurtDir = push;
    target.TakeDamage(damage);
}

// Both axes get a length of their own and then a random sign, so with a positive `shortest`
// neither is near 0. From 1 to 3, the whole step is between about 1.4 and 4.2 long.
Vector3 RandomStep(float shortest, float longest) {
    auto step = [&] {
        float length = platform::random::Range(shortest, longest);
        return platform::random::Value() >= 0.5f ? length : -length;
    };
    float x = step(), z = step();
    return {x, 0, z};
}

Vector3 InsideRoom(Ref<Room> room, Vector3 point, float offset) {
    if (!room || !room->gameObject()) return point;
    // Reflects at a line `offset` inside the wall: with the wall at 10 and an offset of 2, the
    // line is at 12 and a value of 9 becomes 15. It reflects once, so a point must not overshoot
    // by more than the width between the two lines.
    auto mirrored = [&](float value, float lowest, int cells) {
        float lo = lowest + offset, hi = lowest + static_cast<float>(cells) * RoomConst::RoomSize - offset;
        if (value < lo) return 2 * lo - value;
        return value > hi ? 2 * hi - value : value;
    };
    Vector3 corner = room->transform()->position();
    return {mirrored(point.x, corner.x, room->SizeX), point.y, mirrored(point.z, corner.z, room->SizeY)};
}

bool StepIsOver(const Unit& unit, Vector3 goal, Vector3 way) {
    constexpr float LookAhead = 1.5f, Reached = 0.1f;
    // The exclusive or takes enemies and bullets out of the full mask, so they don't end a step.
    constexpr uint32_t obstacles = platform::layers::All ^ platform::layers::Set({GameLayer::Enemy, GameLayer::Bullet});
    Vector3 at = unit.transform()->position(), left = goal - at;
    // A negative product means that the goal now lies behind, which catches a fast unit that
    // jumped over the last 0.1 units between two frames.
    if (platform::Length(left) <= Reached || glm::dot(way, left) < 0) return true;
    return platform::physics::Raycast(at + platform::Up * 0.5f, way, LookAhead, {.layers = obstacles}).has_value();
}

// The pointers of the layer must be set before this. `stand` and `moves` change over by the
// parameter alone, but a way within `moves` also needs the trigger: without it the condition would
// stay true and its state would be entered again and again.
void MoveLayer::Link(std::initializer_list<Way> ways) const {
    auto is = [this](EnemyMoveType type, FSM::Compare compare = FSM::Compare::Equals) {
        return FSM::ConditionParam<int>(moveType, static_cast<int>(type), compare);
    };
    FSM::ConditionPtr anew = FSM::ConditionTrigger(asked);
    for (auto& way : ways) any->MakeTransition(way.state)->Condition = FSM::ConditionAnd{anew, is(way.type)};
    stand->MakeTransition(moves->Id)->Condition = is(EnemyMoveType::Stand, FSM::Compare::NotEquals);
    moves->MakeTransition(stand->Id)->Condition = is(EnemyMoveType::Stand);
}

} // namespace Tessar
