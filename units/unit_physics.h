#pragma once

#include <deque>
#include <limits>
#include <optional>

#include "platform/core/delegate.h"
#include "platform/scene/component.h"

namespace platform {
class CharacterController;
struct ControllerHit;
} // namespace platform

namespace Tessar {

class Unit;

enum class TurnType {
    Immediately,  // faces where it was told to, once
    Fixed,        // keeps facing its living target
    FollowMoving, // faces where it goes
};

// Moves a unit, along a direction or else along a way on the navigation plane, and turns it. The unit's DoFixedUpdate
// drives it.
class UnitPhysics : public platform::Component {
public:
    void Init(platform::Ref<Unit> owner);
    platform::Ref<Unit> Owner() const { return _owner; }
    void DoUpdate();

    platform::Vector3 movingDir() const { return _movingDir; } // length 1 or 0
    void SetMovingDir(platform::Vector3 direction);            // goes before the way
    bool Moving() const { return _moving; }                    // wanted to move in the last step
    // Null for units that never move.
    platform::Ref<platform::CharacterController> CharCtrl() const { return _charCtrl; }

    void TurnTo(TurnType type, float angle); // nothing when it is the present type already
    void TurnTo(platform::Vector3 dir);      // at once, whether the unit can turn or not

    void AutoPath(platform::Vector3 targetPos); // finds the way; it is walked while AutoPathEnable is on
    bool AutoPathEnable() const { return _autoPathEnabled; }
    void SetAutoPathEnable(bool on);
    void StopPath();
    platform::Vector3 WayEnd(platform::Vector3 goal) const; // the goal, or the nearest place that it can walk to

    // These replace the one before. Null for none. Only the last is in use yet.
    using ColliderHandler = platform::Delegate<void(const platform::Collision&)>;
    using TriggerHandler = platform::Delegate<void(platform::Ref<platform::Collider>)>;
    using ControllerHandler = platform::Delegate<void(const platform::ControllerHit&)>;
    void SetEnterColliderAction(ColliderHandler action) { onColliderEnterAction = std::move(action); }
    void SetTriggerEnterAction(TriggerHandler action) { onTriggerEnterAction = std::move(action); }
    void SetOnControllerAction(ControllerHandler action) { onControllerHitAction = std::move(action); }

    bool Fly = false; // isn't kept on the ground

    void OnCollisionEnter(const platform::Collision& collision) override;
    void OnTriggerEnter(platform::Ref<platform::Collider> other) override;
    FIELDS_OF(UnitPhysics, platform::Component)

private:
    void OnControllerHit(const platform::ControllerHit& hit);
    static float calcMovingAngle(platform::Vector3 dir);
    void turnDelta(float toAngle);
    void moveOffset(platform::Vector3 offset);
    void FindWay();                                  // from where it is now
    std::optional<float> goPath(float moveDistance); // answers the heading of the last piece

    platform::Ref<platform::CharacterController> _charCtrl;
    platform::Ref<Unit> _owner;
    bool _moving = false;
    platform::Vector3 _movingDir{0};
    TurnType _turnType = TurnType::Immediately;
    float _fixedAngle = 0;                                                // degrees; nothing reads it yet
    platform::Vector3 _targetPos{std::numeric_limits<float>::infinity()}; // of the latest way; nowhere at first
    std::deque<platform::Vector3> _pathPos;                               // corners still to be reached
    platform::Vector3 _cameTo{0};                                         // by its last step on the way
    bool _autoPathEnabled = false;
    ColliderHandler onColliderEnterAction;
    TriggerHandler onTriggerEnterAction;
    ControllerHandler onControllerHitAction;
};

// Brings the ground that units find their way on to where it is needed.
struct NavHelper {
    static void ToHall();
    static void ToBoss();
};

} // namespace Tessar
