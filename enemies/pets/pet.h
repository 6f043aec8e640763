#pragma once

#include <memory>

#include "foundation/cd_timer.h"
#include "units/unit.h"

namespace platform {
struct CapsuleCollider;
}

namespace Tessar {

class BulletCurveCtrl;
struct ActionGroupConfig;
struct PetConfig;
namespace FSM {
class FSMBase;
}

// What a pet has from one summons until it is dismissed, and before the next.
struct PetLife {
    int SkillId = 0;             // of the weapon or skill that summoned it
    int SkillIndex = 0;          // the weapon's slot, or how often the skill was used
    bool HasEnemyInView = false; // since it began to search
    bool CanSearch = true;
    std::shared_ptr<const ActionGroupConfig> ActionGroupPlan; // of the present attack, or null
    float HurtShiftSpd = 0;                                   // units a second that the last hit pushes

protected:
    CDTimer _atkCdTimer{1};
    float PartSkillCdTimer = 0;       // seconds since the last simulated skill
    bool simulateActiveSkill = false; // it goes on
    bool _hasHide = false;            // together with the hero
};

// A companion of the hero. PetManager owns them, pet_kinds.h has the kinds.
//
// It never dies: without hit points it lies knocked out until it has all of them again. Two layers of states drive it
// (pet_fsm.h). Dismissed, it rests until it is summoned the next time, and takes nothing along.
class Pet : public Unit, public PetLife {
public:
    explicit Pet(std::shared_ptr<const Tessar::PetConfig> config);
    ~Pet() override;

    std::shared_ptr<const Tessar::PetConfig> PetConfig;
    bool IsActive = false; // summoned
    std::unique_ptr<Tessar::BulletCurveCtrl> BulletCurveCtrl;

    // ---- set-up, summons

    using Unit::Init;
    void InitComponents() override;
    void InitFSM() override;
    virtual void OnSpwan(int skillId, int skillIndex);
    virtual void OnDespwan();
    void SetPetActiveState(bool flag);   // hides it together with the hero, and shows it again
    void PutAt(platform::Vector3 place); // at once, also while it lies knocked out

    void DoUpdate() override;

    // ---- what its states ask

    void CheckEnemyInView();
    virtual void SelectTarget(); // the nearest enemy in view, with nothing in between; or none
    void RotateToTarget(platform::Vector3 position, float share); // of the way; below 0: smoothly
    float AtkRange() const;
    float DistanceTo(const Unit& other) const;
    float DistanceToHero() const;
    void StartAtkCount(); // it can't attack for a while
    bool CanAttack() const override;

    // Parts that its weapon has given it act as if it used an active skill, once in a while: at the beginning of its
    // attacks and the like, and at their end.
    void BeginActiveSkill();
    void EndActiveSkill();

    virtual void StartMoveAnim();
    virtual void StopMoveAnim();
    virtual void StartAttackAnim();
    virtual void EnterHurt() {}
    virtual void ExitAttak() {}
    virtual void EnterRecover(); // knocked out,
    virtual void ExitRecover();  // and up again

    void TakeDamage(Battle::Damage& damage) override;

protected:
    virtual platform::Own<FSM::FSMBase> MakeDecisions(); // the layer that decides what it does
    bool GetsThrough(const SkillMoment& moment);         // a hit: no buff keeps it off
    void LoseHp(int value, const SkillMoment& moment);   // to a hit, with all that follows from it
    void SetBodyEnabled(bool on);

    platform::Ref<platform::CapsuleCollider> _checkCollier; // what is hit

private:
    void OnBuffUpdate(const std::any& param);
};

} // namespace Tessar
