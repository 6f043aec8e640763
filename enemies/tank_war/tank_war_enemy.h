#pragma once

#include <map>

#include "dungeon/point.h"
#include "units/unit.h"
#include "units/unit_fsm.h"

namespace Tessar::Carrier {
class CarrierVO;
struct CarrierCo;
}

namespace Tessar::TankWar {

// A tank that roams the arena.
class TankWarEnemy : public Unit {
public:
    explicit TankWarEnemy(int id);
    ~TankWarEnemy() override;

    int Id;                                                  // of its vehicle configuration
    bool IsActive = false;                                   // it is in the arena
    std::shared_ptr<const Carrier::CarrierCo> CarrierCO;     // never null
    std::unique_ptr<Carrier::CarrierVO> CarrierVO;           // its model

    void Create(platform::Ref<platform::Transform> parent);  // its body, hidden
    using Unit::Init;
    void Init() override;
    void InitFSM() override;
    void OnSpwan();
    void OnDespwan();
};

// All of them, in a pool for each configuration.
class TankEnemyMngr {
public:
    std::map<int, std::vector<platform::Own<TankWarEnemy>>> enemyTankMap;

    void CreateEnemyTank(int id, platform::Vector3 position, platform::Vector3 eulerAngles);
    std::vector<platform::Ref<TankWarEnemy>> GetActiveEnemyTank() const;
    // Whose body that is, or null.
    platform::Ref<TankWarEnemy> GetTankWarEnemy(platform::Ref<platform::SceneObject> obj) const;
    void DoUpdate();
    void DoFixUpdate();
};

enum class TankBehaveType { FREEMOVE, NAVIMOVE, STAND, ATTACK, STOPATTACK, LOCATETARGET, STOPLOCATE };
enum class TankFSMParam { None, Die, GetTarget, LostTarget, Fire, LockOn, LockOff };

// How a tank gets about. Once it has seen the hero it holds its course.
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
    float _nearestAngelOffset = 0;                 // degrees to the nearest direction
    bool _isRotating = false;
};

} // namespace Tessar::TankWar
