#pragma once

#include "platform/scene/component.h"

namespace Tessar {

class Unit;

// Stands on the animator's object, where the model's clips call these methods, and passes each on to the unit.
class UnitAnimEvents : public platform::Component {
public:
    void SetOwner(platform::Ref<Unit> owner) { owner_ = owner; }

    void ShootReady();
    void Shoot();
    void OnShootEnd();
    void OnAttackReady();
    void OnAttack();
    void AttackEnd();
    void OnHurtReady();
    void OnHurtCheck();
    void DeathReady();
    void DeathEnd();
    void FallOver();
    void JumpEnd();
    void RollEnd();
    void SkillBulletEnd();
    void SkillEnd();
    void ShowSmoke();
    void HideSmoke();
    void PlayRunClip();

    METHODS(UnitAnimEvents, ShootReady, Shoot, OnShootEnd, OnAttackReady, OnAttack, AttackEnd, OnHurtReady, OnHurtCheck,
            DeathReady, DeathEnd, FallOver, JumpEnd, RollEnd, SkillBulletEnd, SkillEnd, ShowSmoke, HideSmoke,
            PlayRunClip)
    FIELDS_OF(UnitAnimEvents, platform::Component)

private:
    void Tell(void (Unit::*hook)());
    platform::Ref<Unit> owner_;
};

} // namespace Tessar
