#pragma once
// What a pet does, and the ways in which it gets about.

#include "platform/core/math.h"
#include "units/unit_fsm.h"

namespace Tessar {
class Pet;
struct SingleAction;
} // namespace Tessar

namespace Tessar::FSM::Pet {

using PetState = UnitState<Tessar::Pet>;

// ---- decisions

struct Idle : PetState {
    void OnEnter() override;
};

// Looks for enemies now and then, and keeps near the hero.
class Search : public PetState {
public:
    void OnEnter() override;
    void OnUpdate() override;

private:
    float searchTime = 0; // seconds since it last looked
};

// Chooses its target and the plan of the next attack.
struct PreDecision : PetState {
    void OnEnter() override;
};

// Gets into position until it may attack.
struct WaitAttack : PetState {
    void OnEnter() override;
    void OnUpdate() override;
};

// Plays the timed actions of its plan.
class Attack : public PetState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    void PlayPlan(float oldTime);
    bool Begin(const SingleAction& action); // false: those that follow it in this frame are left out
    void Shoot(const SingleAction& action);
};

struct PostAttack : PetState {
    void OnEnter() override;
};

// Staggers back.
struct Hurt : PetState {
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

// Lies knocked out, and gains one hit point after the other.
class Recover : public PetState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    float recoverTimer = 0; // seconds since the last one
};

// Runs at an enemy and blows up.
class Bomb : public PetState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    float bomberTimer = 0; // seconds that the run lasts at most
};

// Is a tank for a while.
struct Tank : PetState {
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

// ---- movement

// Wanders about.
class FreeMove : public PetState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    void ChooseStep();
    platform::Vector3 moveTarget{0}, moveDir{0}; // of the present step
};

// Follows its target until that is in range.
struct NavMove : PetState {
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

class BackToPlayer : public PetState {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    float followMinDis = 0; // from the hero, where it stops
};

} // namespace Tessar::FSM::Pet
