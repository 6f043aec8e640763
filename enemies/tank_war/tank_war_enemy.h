#pragma once

#include <map>

#include "dungeon/point.h"
#include "enemies/enemy.h"
#include "units/unit_fsm.h"

namespace Tessar::Carrier {
class CarrierVO;
struct CarrierCo;
} // namespace Tessar::Carrier

namespace Tessar::TankWar {

// A tank that roams the arena. To weapons and pets it is an enemy like any other, which EnemyManager owns and drives;
// only its states and figures are its own.
class TankWarEnemy : public Enemy {
public:
    explicit TankWarEnemy(int id);
    ~TankWarEnemy() override;

    std::shared_ptr<const Carrier::CarrierCo> CarrierCO; // never null
    std::unique_ptr<Carrier::CarrierVO> CarrierVO;       // its model

    int Id() const { return id; }               // of its vehicle configuration
    bool IsActive() const { return bIsActive; } // it is in the arena, maybe as a wreck

    using Unit::Init;
    void Init() override { Init(TYPE_TANK); }
    void InitComponents() override;
    void InitFSM() override;
    int GetEnemyConfigId() const override; // for what it has in common with other enemies
    void OnSpwan() override;
    void CheckMoveAnim() override;

    bool SeesHero() const;
    bool Aim(); // turns its turret; true once it points at the hero
    void Fire();
    void TakeDamage(Battle::Damage& damage) override;
    void OnDieStateEnter() override; // its wreck stays, and leaves nothing else

protected:
    void ReadConfig() override;
};

// All of them, by configuration. Some of it has no caller yet.
class TankEnemyMngr {
public:
    std::map<int, std::vector<platform::Ref<TankWarEnemy>>> enemyTankMap;

    void CreateEnemyTank(int id, platform::Vector3 position, platform::Vector3 eulerAngles);
    std::vector<platform::Ref<TankWarEnemy>> GetActiveEnemyTank() const;
    // Whose body that is, or null.
    platform::Ref<TankWarEnemy> GetTankWarEnemy(platform::Ref<platform::SceneObject> obj) const;
};

enum class TankBehaveType { FREEMOVE, NAVIMOVE, STAND, ATTACK, STOPATTACK, LOCATETARGET, STOPLOCATE };
enum class TankFSMParam { None, Die, GetTarget, LostTarget, Fire, LockOn, LockOff };

// Drives about, and stops for each shot at the hero.
class TankEnemyMoveFSM : public FSM::UnitFSM<TankWarEnemy> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSM::FSMCtrl* ctrl) override;
};

// Drives along the four directions of the grid, and turns where something is in the way, or from time to time.
class FreeMove : public FSM::UnitState<TankWarEnemy> {
public:
    void OnEnter() override;
    void OnUpdate() override;

private:
    Direction NearestDirection();
    void Drive();
    void TurnTo(Direction direction);
    void ChangeDirection();
    bool IsBlocked(platform::Vector3 way) const;

    float _turnCheckTime = 0, _turnCheckTimer = 0; // seconds between turns, and since the last
    Direction _curDirection = {}, _targetDirection = {};
    float _nearestAngelOffset = 0; // degrees to the nearest direction
    bool _isRotating = false;
};

// Stands, aims and fires.
class NaviMove : public FSM::UnitState<TankWarEnemy> {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

// Destroyed.
class StopMove : public FSM::UnitState<TankWarEnemy> {
public:
    void OnEnter() override;
};

} // namespace Tessar::TankWar
