/*
 * Notes the game time at which each skill was last used. Nothing counts down: the caller passes
 * the cooldown with each question and has to report a use itself.
 */
#include "combat/skills/affix_skill_ctrl.h"

#include "platform/core/time.h"

namespace Tessar {

void AffixSkillCtrl::UseSkill(int skillId) { _skillTimes[skillId] = platform::time::SinceStart(); }

bool AffixSkillCtrl::CanUseSkill(int skillId, float skillCd) const {
    auto used = _skillTimes.find(skillId);
    return used == _skillTimes.end() || platform::time::SinceStart() >= used->second + skillCd;
}

float AffixSkillCtrl::SinceUse(int skillId) const {
    auto used = _skillTimes.find(skillId);
    return used == _skillTimes.end() ? 0 : platform::time::SinceStart() - used->second;
}

} // namespace Tessar
