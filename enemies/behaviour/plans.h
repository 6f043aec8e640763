#pragma once
// What enemies and pets have in common when they follow a plan of attack.

#include <initializer_list>
#include <optional>
#include <string>

#include "enemies/enemy_types.h"
#include "foundation/fsm.h"
#include "platform/scene/transform.h"

namespace Tessar {

class BulletCurveBase;
class BulletCurveCtrl;
class Room;
class Unit;
struct SingleAction;

// The child of that name, at any depth; null when there is none, and for an empty name.
platform::Ref<platform::Transform> PointOf(const Unit& unit, const std::string& name);
// The emitter of a shot, made on first use. `isPlayer`: of the hero's side.
platform::Ref<BulletCurveBase> EmitterOf(BulletCurveCtrl& curves, const SingleAction& shot, bool isPlayer);
// Points it at its unit's target, with a flash at the muzzle.
void TakeAim(const Unit& unit, BulletCurveBase& curve);

// A share of the way towards that direction; below 0: smoothly.
void TurnBy(Unit& unit, platform::Vector3 direction, float share);

// A blow with the unit's own attack, and where to it pushes.
void Hit(Unit& unit, Unit& target, std::optional<platform::Vector3> push = {});

// ---- strolling about, step by step

platform::Vector3 RandomStep(float shortest, float longest); // along x and z
// Mirrored back into the room, so far from its walls. Without a room it stays.
platform::Vector3 InsideRoom(platform::Ref<Room> room, platform::Vector3 point, float offset);
// It is there, past it, or something is in the way.
bool StepIsOver(const Unit& unit, platform::Vector3 goal, platform::Vector3 way);

// ---- the layer of states that moves a unit

// `stand` and `moves` follow the parameter; within `moves`, `any` leads to the state of the way that was asked for.
struct MoveLayer {
    FSM::StateBase *stand, *moves, *any;
    FSM::FSMParam<int>* moveType; // an EnemyMoveType
    FSM::Trigger* asked;
    struct Way {
        EnemyMoveType type;
        int state;
    };
    void Link(std::initializer_list<Way> ways) const;
};

} // namespace Tessar
