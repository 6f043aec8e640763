#pragma once
// Base of every actor: the hero, enemies, pets, traps, magic circles, battle tanks.

#include <memory>
#include <string>
#include <vector>

#include "combat/damage.h"
#include "combat/skills/skill_type.h"
#include "foundation/engine_object.h"

namespace platform {
class Animator;
template <class T> class AssetRef;
} // namespace platform

namespace Tessar {

class AffixSkillCtrl;
class AnimParams;
class ModelRenderCtrl;
class RagdollCtrl;
class Room;
class ShieldCtrl;
class UnitPhysics;
class UnitSkillManager;
struct BuffGroupConfig;
namespace Battle::Affix {
class AffixManager;
}
namespace Buff {
class BuffGroup;
class BuffMgr;
} // namespace Buff
namespace Event {
class EventDispatcher;
}
namespace FSM {
class FSMCtrl;
}
namespace Property {
class PropertyMgr;
}
namespace Skill {
class Skill;
}

// No callbacks of its scene object drive a unit: whoever owns it calls DoUpdate, then DoFixedUpdate, each frame.
// Some of it has no caller yet.
class Unit : public EngineNative::EngineObject {
public:
    static constexpr uint32_t TYPE_ENEMY = 4, TYPE_PET = 8, TYPE_HERO = 11, TYPE_TRAP = 14, TYPE_MAGIC_CIRCLE = 15,
                              TYPE_TANK = 16;

    Unit();
    ~Unit() override;

    uint32_t guid = 0;                              // unique among all units and timers
    uint32_t Type = 0;                              // one of the codes above
    platform::Vector3 Position{0};                  // in the world, after the last movement step
    platform::Ref<platform::SceneObject> UnitModel; // what is seen of it: its own object, unless a kind sets another
    platform::Ref<UnitPhysics> Physics;             // moves the unit
    platform::Ref<platform::Animator> Animator;
    std::unique_ptr<Property::PropertyMgr> propertyMgr; // current stats, installed by each kind
    std::unique_ptr<Buff::BuffMgr> buffMgr;
    std::unique_ptr<Event::EventDispatcher> eventDispatcher;
    std::unique_ptr<RagdollCtrl> Ragdoll;
    std::unique_ptr<ModelRenderCtrl> RenderCtrl; // materials and colour flashes
    std::unique_ptr<FSM::FSMCtrl> FSM;
    platform::Ref<Room> room; // in a dungeon
    std::unique_ptr<Battle::Affix::AffixManager> AffixMgr;
    std::vector<platform::Own<Skill::Skill>> Skills;        // triggered ones, from affixes
    std::unique_ptr<Tessar::AffixSkillCtrl> AffixSkillCtrl; // when affix skills were last used
    std::unique_ptr<Tessar::ShieldCtrl> ShieldCtrl;         // kinds with an energy shield only
    bool IsRolling = false;                                 // a character skill drives the unit forward
    bool ForceMoving = false;                               // counts as moving, whatever the mover does
    std::unique_ptr<UnitSkillManager> unitSkillMngr;        // the hero's character skills

    // ---- set-up, after the scene object is set

    virtual bool NeedCharacterController() const { return true; }
    virtual void Init() {}
    void Init(uint32_t type); // stores the code, then InitComponents and InitFSM
    virtual void InitComponents();
    virtual void InitFSM();
    virtual void SetUnitModel(platform::Ref<platform::SceneObject> model) { UnitModel = model; }
    void SetAnimator(); // finds it on the model or below; keeps the controller of the previous one

    // ---- each frame

    virtual void DoUpdate();      // logic
    virtual void DoFixedUpdate(); // movement
    virtual void CheckMoveAnim(); // keeps the animator's "Speed" in step with the mover

    // ---- state

    bool IsAlive() const;
    virtual float FaceAngle() const; // degrees about the vertical axis
    virtual void SetFaceAngle(float degrees);
    virtual bool CanWalk() const { return true; }
    virtual bool CanTurn() const { return true; }
    virtual bool CanAttack() const { return false; }
    virtual bool CanTurnImmdiately() const { return false; }
    virtual bool CanUseSkill(int /*index*/) const { return false; }
    virtual bool CanBeFreezed() const { return _canBeFreezed; } // by freezing and stunning effects
    virtual void SetCanBeFreezed(bool on) { _canBeFreezed = on; }
    virtual bool SuperShield() const;
    platform::Ref<Unit> GetTarget() const; // null once its body is gone

    // Stats with buffs.
    int HpMax() const;
    int EpMax() const;
    int EsMax() const;
    int EpCost() const;         // energy for each attack, never below 0
    float MvSpd() const;        // units a second; below 0 it goes the other way
    float GetUnitScale() const; // for the size of effects; see combat/unit_combat.cpp

    // ---- what others do with it

    void MoveInDirection(platform::Vector3 dir); // zero stops
    virtual void TakeDamage(Battle::Damage& /*damage*/) {}
    virtual void RecoverHp(int /*hp*/) {}
    virtual void RecoverEp(int /*ep*/) {}
    // The rest of this section is in combat/unit_combat.cpp.
    void AddBuffGroup(platform::Own<Buff::BuffGroup> buffGroup);
    void RemoveBuffGroup(platform::Ref<Buff::BuffGroup> buffGroup);

    // Runs the triggered skills of that moment, or the one with that id. TriggerSkillType tells what each is told.
    void TriggerSkill(TriggerSkillType type, const SkillMoment& moment);
    void TriggerSkill(int skillId, const SkillMoment& moment);

    // What a hit of this unit is made of: with the weapon in its own element, and with all buffs.
    Battle::DamageProperty NatureDamageProperty() const;
    Battle::DamageProperty DamageProperty() const;
    // With the permanent attack and critical buffs of these groups.
    static Battle::DamageProperty CalcAffixBuff(Battle::DamageProperty atk,
                                                const std::vector<platform::AssetRef<BuffGroupConfig>>& buffs);

    // ---- animator. Values are remembered and come back with RestoreAnimParams, as an inactive animator forgets them.

    void SetAniFloat(const std::string& paramName, float value);
    void SetAniBool(const std::string& paramName, bool value);
    void SetAniInt(const std::string& paramName, int value);
    void SetAniTrigger(const std::string& paramName);
    void PlayAnimByName(const std::string& animName, int layer, float timer); // `timer` is a share of the clip
    float GetAniFloat(const std::string& name) const;
    bool GetAniBool(const std::string& name) const;
    int GetAniInt(const std::string& name) const;
    void RestoreAnimParams();
    bool HasParam(const std::string& paramName) const;

    // ---- told by the model's clips

    virtual void OnHurtReady() {}
    virtual void OnHurtCheck() {}
    virtual void DeathReady() {}
    virtual void DeathEnd() {}
    virtual void OnAttackReady() {}
    virtual void OnAttack() {}
    virtual void OnAttackEnd() {}
    virtual void OnFallOver() {}
    virtual void OnJumpEnd() {}
    virtual void OnRollEnd() {}
    virtual void OnSkillBulletEnd() {}
    virtual void OnSkillEnd() {}
    virtual void OnShootReady() {}
    virtual void OnShoot() {}
    virtual void OnShootEnd() {}
    virtual void OnShowSmoke() {}
    virtual void OnHideSmoke() {}
    virtual void PlayRunClip() {}

protected:
    mutable platform::Ref<Unit> _target;
    std::unique_ptr<AnimParams> animParams;

private:
    bool _canBeFreezed = false;
};

// Whose body that object is: the one answer to "who was touched, or hit?". Null for anything but a unit.
platform::Ref<Unit> UnitOf(platform::Ref<platform::SceneObject> object);

} // namespace Tessar
