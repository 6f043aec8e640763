#pragma once
// The two layers of states that drive every enemy. The behaviour layer decides what it does:
//
//     Idle -> Borth (entrance) -> Search -> attack cycle: PreDecision -> WaitAttack -> PostDecision
//     -> PreAttack (warning) -> Attack -> PostAttack -> PreDecision ...; Hurt and Die interrupt it
//
// The movement layer decides how it gets about, as the states of the first layer ask it to with ChangeMoveType.
// What a state does stands in enemy_states.h and enemy_attack.h, how an enemy enters in enemy_borth.h.

#include "enemies/enemy_types.h"
#include "units/unit_fsm.h"

namespace Tessar {

class Enemy;

// The states, of both layers.
struct EnemyBehaveType {
    enum Id {
        NONE,
        Borth,
        IDLE,
        SEARCH,
        PreDecision,
        NAVMOVE,
        WAITEATTACK,
        PostDecision,
        PREATTACK,
        ATTACK,
        PostAttack,
        FREEMOVE,
        SpecifyMove,
        HURT,
        DIE,
        Stand,
        MoveSubSM,
        AttackSubSM,
        EnemyMoveNone,
        BackMove,
    };
};

namespace FSM {
namespace Enemy {

// Their triggers and parameters, which both layers share.
struct EnemyFSMParam {
    enum Id {
        None,
        Damage,           // it was hit
        Search,           // the fight begins
        Borth,            // it enters
        AttackAnimFinish, // the attack is over
        MoveType,         // int: an EnemyMoveType
        MoveTypeTrigger,  // which was asked for anew
        AttackAnim,       // nothing sets it yet
        PreAttackTime,    // float: seconds of warning
    };
};

struct EnemyFSMHelper {
    // Asks the movement layer for another way to move. With `force` also the present one begins anew, and a boss that
    // backs off or walks a fixed route obeys, too.
    static void ChangeMoveType(Tessar::Enemy& enemy, EnemyMoveType moveType, bool force = false);
};

} // namespace Enemy

// What all behaviour layers have in common.
class EnemyBehaviourFSM : public UnitFSM<Tessar::Enemy> {
public:
    using UnitFSM::UnitFSM;

protected:
    // The entrance is there for those that have one; a boss is simply shown.
    void Build(FSMCtrl* ctrl, bool hasEntrance);

private:
    bool AnyTransition(int to) const;
    bool SearchTransition() const;
    bool AttackSubSMTransition() const;
    bool WaitAttackTransition() const;
};

class EnemyTestFSM : public EnemyBehaviourFSM {
public:
    using EnemyBehaviourFSM::EnemyBehaviourFSM;
    void Init(FSMCtrl* ctrl) override { Build(ctrl, true); }
};

class BossNormalFSM : public EnemyBehaviourFSM {
public:
    using EnemyBehaviourFSM::EnemyBehaviourFSM;
    void Init(FSMCtrl* ctrl) override { Build(ctrl, false); }
};

class EnemyMoveFSM : public UnitFSM<Tessar::Enemy> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSMCtrl* ctrl) override;
};

// For those that never leave their place: they may be asked to move, and don't.
class EnemyNoMoveFSM : public UnitFSM<Tessar::Enemy> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSMCtrl* ctrl) override;
};

} // namespace FSM
} // namespace Tessar
