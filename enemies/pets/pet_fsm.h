#pragma once
// The two layers of states that drive every pet. The first one decides what it does:
//
//     Search -> attack cycle: PreDecision -> WaitAttack -> Attack -> PostAttack -> Search ...
//     Hurt and Recover interrupt it
//
// Bombers and tanks don't shoot, and have a state of their own in its place. The second layer moves the pet in the way
// that the first one asks for.

#include <vector>

#include "enemies/enemy_types.h"
#include "units/unit_fsm.h"

namespace Tessar {

class Pet;

// The states, of both layers.
struct PetBehaveType {
    enum Id {
        None,
        Idle,
        Search,
        AttackSub,
        PreDecision,
        WaitAttack,
        Attack,
        PostAttack,
        Hurt,
        Recover,
        Bomb,
        Tank,
        PetStand,
        PetMoveSub,
        MoveNone,
        NavMove,
        FreeMove,
        BackToPlayer,
    };
};

namespace FSM {
namespace Pet {

// Their triggers and parameters, which both layers share.
struct PetFSMParam {
    enum Id {
        None,
        Search, // it looks for enemies (again)
        Damage, // it was hit
        AttackEnd,
        BombEnd,
        MoveType,        // int: an EnemyMoveType
        MoveTypeTrigger, // which was asked for anew
    };
};

// What plans call SpecifyMove takes a pet back to the hero.
constexpr EnemyMoveType BackToPlayerMove = EnemyMoveType::SpecifyMove;

} // namespace Pet

struct PetFSMHelper {
    // Asks the second layer for another way to move. With `force` also the present one begins anew.
    static void ChangeMoveType(FSMCtrl& fsmCtrl, EnemyMoveType moveType, bool force = false);
};

// What the decisions of all pets have in common: hits interrupt them.
class PetDecisionFSM : public UnitFSM<Tessar::Pet> {
public:
    using UnitFSM::UnitFSM;

protected:
    // Without hit points it goes to the state `fallen`. In `steady` ones it isn't shaken by a hit.
    void Build(FSMCtrl* ctrl, int fallen, std::vector<int> steady);
    bool SeesEnemyNearHero() const;
};

// Of those that shoot.
class PetFSM : public PetDecisionFSM {
public:
    using PetDecisionFSM::PetDecisionFSM;
    void Init(FSMCtrl* ctrl) override;

private:
    bool CanFire() const;
    bool GivesUp() const;
};

// Knocked out, it runs at an enemy and blows up.
class PetFSMBomber : public PetDecisionFSM {
public:
    using PetDecisionFSM::PetDecisionFSM;
    void Init(FSMCtrl* ctrl) override;
};

// Becomes a tank when it sees an enemy.
class PetTankFSM : public PetDecisionFSM {
public:
    using PetDecisionFSM::PetDecisionFSM;
    void Init(FSMCtrl* ctrl) override;
};

class PetMoveFSM : public UnitFSM<Tessar::Pet> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSMCtrl* ctrl) override;
};

} // namespace FSM
} // namespace Tessar
