#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/delegate.h"

namespace platform {
struct AnimationClip;
}

namespace Tessar {

class CharSkillBase;
class UIMain;
class Unit;

// A unit's active skills, and what they can do with their unit.
class UnitSkillManager {
public:
    explicit UnitSkillManager(platform::Ref<Unit> owner);
    virtual ~UnitSkillManager();

    platform::Ref<Unit> SkillOwner;

    // Set by the skill in use. The owner runs the first three as it enters, stays in and leaves its skill state; the
    // others belong to events of its model.
    platform::Action EnterSkillStateAction, StaySkillStateAction, ExitSkillStateAction;
    platform::Action ShootSpecialBulletAction, SkillEndAction;

    virtual void DoUpdate();
    virtual void AddSkill(platform::Own<CharSkillBase> charSkill) = 0;
    virtual void RemoveSkill(int skillId) = 0;
    virtual void ClearSkill() = 0;
    virtual void SetUnitMoveSpeed(float moveSpeed) = 0;
    virtual void SetOwnerCanWalk(bool flag) = 0;
    virtual void ResetUnitBehave() = 0; // out of the skill state
    virtual void ShootSpecialBullet();
    virtual void MoveForward(float speed); // along its way, or else ahead, until StopMove; see SetUnitMoveSpeed
    virtual void StopMove();
    virtual void SetUnitAnimBool(const std::string& param, bool flag);
    virtual void SetUnitAnimTrigger(const std::string& param);
    virtual void OverrideAnim(const std::string& clipName, std::shared_ptr<const platform::AnimationClip> clip) = 0;
    virtual void EnterSkill() = 0;
    virtual void ExitSkill(); // ShootSpecialBulletAction stays

    void ClearSkillAction();
    platform::Ref<Tessar::UIMain> UIMain();                        // null until it is made
    platform::Ref<CharSkillBase> GetSkillByIndex(int index) const; // by skill id; null when there is none
    platform::Own<CharSkillBase> CreateSkillByIndex(int index);    // by skill id; null when there is none
    bool CanSkillUseByIndex(int index) const;                      // by place: there is one, and it is ready

protected:
    std::vector<platform::Own<CharSkillBase>> _charSkillList; // in the order in which they were added

private:
    platform::Ref<Tessar::UIMain> _uiMain;
};

} // namespace Tessar
