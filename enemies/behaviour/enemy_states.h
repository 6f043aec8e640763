#pragma once
// What an enemy does, but for its entrance and the attack itself.

#include "platform/core/math.h"
#include "units/unit_fsm.h"

namespace platform {
class SceneObject;
}
namespace Tessar {
class Enemy;
struct SingleAction;
namespace Skill::Enemy {
class EnemySkill;
}
} // namespace Tessar

namespace Tessar::FSM::Enemy {

using EnemyState = UnitState<Tessar::Enemy>;

// Backs off while the target is nearer than `closest`; answers whether it does. `safeCheckState` remembers it for the
// state that asks, and is false at first.
bool BackOff(Tessar::Enemy& enemy, float closest, bool& safeCheckState);

// Waits for the fight to begin.
struct Idle : EnemyState {
    void OnEnter() override;
};

// Looks for somebody to attack.
struct Search : EnemyState {
    void OnEnter() override;
    void OnUpdate() override;
};

// Chooses the plan of the next attack, by distance, hit points and weight.
struct PreDecision : EnemyState {
    void OnEnter() override;
    static void ChoosePlan(Tessar::Enemy& enemy);
};

// Gets into position until it may attack.
class WaitAttack : public EnemyState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    void Move();
    bool IsStuck();
    bool safeCheckState = false; // backs off, as the target is too close
    platform::Vector3 cameTo{0}; // where it last got further
    float stuckTime = 0;         // seconds since then that it would have walked
};

// Announces the attack.
class PreAttack : public EnemyState {
public:
    ~PreAttack() override;
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    void TellSkills(void (Skill::Enemy::EnemySkill::*moment)());
    platform::Ref<platform::SceneObject> preAttackObject; // the warning that its plan shows; made once
};

// Staggers back.
class Hurt : public EnemyState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    float hurtTime = 0.3f; // seconds of being pushed
};

class Die : public EnemyState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    void KillOthers();
    bool isBoss = false; // its followers die with it
    float dieTimer = 0;  // seconds
    bool invokeDeathEnd = false;
};

} // namespace Tessar::FSM::Enemy
