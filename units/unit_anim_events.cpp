/*
 * Turns events of the animation clips into calls on the unit. Each method hands Tell a pointer to
 * one hook of Unit; as the hooks are virtual, the unit's actual kind answers, and one it doesn't
 * override does nothing.
 */
#include "units/unit_anim_events.h"

#include "units/unit.h"

namespace Tessar {

// Without an owner, as before SetOwner, the event is dropped.
void UnitAnimEvents::Tell(void (Unit::*hook)()) {
    if (auto* owner = owner_.get()) (owner->*hook)();
}

// Clips call the names on the left, which can differ from the hook's: AttackEnd leads to
// OnAttackEnd.
void UnitAnimEvents::ShootReady() { Tell(&Unit::OnShootReady); }
void UnitAnimEvents::Shoot() { Tell(&Unit::OnShoot); }
void UnitAnimEvents::OnShootEnd() { Tell(&Unit::OnShootEnd); }
void UnitAnimEvents::OnAttackReady() { Tell(&Unit::OnAttackReady); }
void UnitAnimEvents::OnAttack() { Tell(&Unit::OnAttack); }
void UnitAnimEvents::AttackEnd() { Tell(&Unit::OnAttackEnd); }
void UnitAnimEvents::OnHurtReady() { Tell(&Unit::OnHurtReady); }
void UnitAnimEvents::OnHurtCheck() { Tell(&Unit::OnHurtCheck); }
void UnitAnimEvents::DeathReady() { Tell(&Unit::DeathReady); }
void UnitAnimEvents::DeathEnd() { Tell(&Unit::DeathEnd); }
void UnitAnimEvents::FallOver() { Tell(&Unit::OnFallOver); }
void UnitAnimEvents::JumpEnd() { Tell(&Unit::OnJumpEnd); }
void UnitAnimEvents::RollEnd() { Tell(&Unit::OnRollEnd); }
void UnitAnimEvents::SkillBulletEnd() { Tell(&Unit::OnSkillBulletEnd); }
void UnitAnimEvents::SkillEnd() { Tell(&Unit::OnSkillEnd); }
void UnitAnimEvents::ShowSmoke() { Tell(&Unit::OnShowSmoke); }
void UnitAnimEvents::HideSmoke() { Tell(&Unit::OnHideSmoke); }
void UnitAnimEvents::PlayRunClip() { Tell(&Unit::PlayRunClip); }

} // namespace Tessar

RECORD(Tessar::UnitAnimEvents)
