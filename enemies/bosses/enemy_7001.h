#pragma once

#include "app/holds.h"
#include "enemies/bosses/boss_common.h"

namespace Tessar {

// The boss with two lives. First he is a fortress that stays where it is, and only its upper part turns. When that is
// shot down he changes before the hero's eyes, and goes on as what the configuration 7002 says: on legs.
class Enemy7001 : public Boss_Common {
public:
    using Boss_Common::Boss_Common;

    void InitComponents() override;
    void InitFSM() override;
    void OnDespwan() override;
    int GetEnemyConfigId() const override { return _step == 1 ? id : 7002; }

    bool IsStepAlive() const override;
    bool CanWalk() const override { return _step == 2; }
    bool CanTurn() const override { return true; }
    float FaceAngle() const override;
    void SetFaceAngle(float degrees) override;
    void RotateToTarget(platform::Vector3 position, float t) override;
    void OnAttackReady() override;

    void OnHpChange(float, float) override {} // he has no route to leave
    void OnDieStateEnter() override;
    void DeathEnd() override;
    void OnDeathEnd() override {} // his clips say when

protected:
    void ReadConfig() override;
    int LeastHp() const override;
    int EnergyHp() const override { return StepHp(); }
    platform::Ref<platform::Transform> Place() const override;

private:
    bool OnlyUpperPartTurns() const { return _animControllerStep == 1; } // also back, when the light is over before
    void BeginSwitch();
    platform::Routine RotateBack();
    void CheckNextStep(); // once both the light and the turn back are over
    void FreeHero();

    platform::Ref<platform::Transform> _upperTransform;
    Hold _controls{Holds::controls}, _panels{Holds::panels}; // during the change
    int _step = 1;                                           // the present life
    int _animControllerStep = 1;                             // whose clips he moves by
    platform::Ref<platform::SceneObject> _animSwitch;        // what hides the change; null before and after it
    std::shared_ptr<const platform::AnimatorController> _step2AnimatorController;
};

// Pieces that a blast has left: they dissolve, and those in or behind a wall are gone at once.
class Enemy7001DieCheck : public platform::Component {
public:
    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(Enemy7001DieCheck, platform::Component)

private:
    static bool IsInWall(platform::Vector3 position);

    std::vector<platform::Ref<platform::SceneObject>> enemyRenders;
    float v = 0; // how far they have dissolved, 0 to 1
};

} // namespace Tessar
