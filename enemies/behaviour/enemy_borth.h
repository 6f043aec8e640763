#pragma once
// How enemies enter a fight. Each kind of entrance is a class of its own; the spawner chooses it by EnemyBorthType.

#include <memory>

#include "enemies/enemy_types.h"
#include "units/unit_fsm.h"

namespace Tessar {
class Enemy;
}

namespace Tessar::FSM::Enemy {

class IBorthLogic {
public:
    explicit IBorthLogic(platform::Ref<Tessar::Enemy> enemy) : Enemy(enemy) {}
    virtual ~IBorthLogic() = default;

    platform::Ref<Tessar::Enemy> Enemy;
    virtual void SetBorthState() = 0; // it begins
    virtual void UpdateBorth() {}     // each frame; sets the trigger Search once it is over
    virtual void ExitBorth() {}       // also when death cuts it short

protected:
    void Appear(bool solid);                      // is shown and heard; a solid one can be run into and hit
    void PlayClip(OpenCity::EnemyBorthType type); // the one that its configuration has for this entrance
    void Finish();                                // the fight begins
};

struct BorthFactory {
    // Null, which is logged, for BurroweToPoint. Such an enemy stays hidden until somebody else begins the fight.
    static std::unique_ptr<IBorthLogic> CreateBorthLogic(platform::Ref<Tessar::Enemy> enemy,
                                                         OpenCity::EnemyBorthType type);
};

class Borth : public UnitState<Tessar::Enemy> {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    std::unique_ptr<IBorthLogic> _borthLogic;
};

} // namespace Tessar::FSM::Enemy
