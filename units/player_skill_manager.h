#pragma once

#include "units/unit_skill_manager.h"

namespace Tessar {

class Player;

// The hero's skills, at most one for each of the two buttons. Some of it has no caller yet.
class PlayerSkillManager : public UnitSkillManager {
public:
    explicit PlayerSkillManager(platform::Ref<Tessar::Player> player);

    platform::Ref<Tessar::Player> Player;

    void AddSkill(platform::Own<CharSkillBase> charSkill) override; // one that he has already, or a third, is ignored
    void RemoveSkill(int) override {}
    void ClearSkill() override {}
    void SetUnitMoveSpeed(float moveSpeed) override;
    void SetOwnerCanWalk(bool flag) override;
    void ResetUnitBehave() override;
    void OverrideAnim(const std::string& clipName, std::shared_ptr<const platform::AnimationClip> clip) override;
    void EnterSkill() override;
    void ExitSkill() override;
};

} // namespace Tessar
