#pragma once

#include <unordered_map>

#include "platform/core/ref.h"

namespace Tessar {

class Unit;

// Cooldowns of a unit's triggered skills, by the skill's id: equal skills share theirs.
class AffixSkillCtrl {
public:
    explicit AffixSkillCtrl(platform::Ref<Unit> owner) : Owner(owner) {}
    platform::Ref<Unit> Owner;

    void Init() {}
    void UseSkill(int skillId);
    bool CanUseSkill(int skillId, float skillCd) const; // seconds
    float SinceUse(int skillId) const;                  // seconds; 0 when it was never used

private:
    std::unordered_map<int, float> _skillTimes; // game time of the last use
};

} // namespace Tessar
