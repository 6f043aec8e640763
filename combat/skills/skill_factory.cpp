/*
 * Turns a skill configuration into a skill that is ready to be set off. The type picks the class,
 * the new object receives the configuration, and Init then reads its parameters from there. The
 * caller owns the result.
 */
#include "app/data/affix_config.h"
#include "combat/skills/element_skills.h"
#include "combat/skills/support_skills.h"

namespace Tessar::Skill {

namespace {

platform::Own<Skill> Make(SkillType type) {
    switch (type) {
    case SkillType::FireFlag: return platform::Make<Skill_FireFlag>();
    case SkillType::Ice: return platform::Make<Skill_Ice>();
    case SkillType::PoisonTrap: return platform::Make<Skill_Trap>();
    case SkillType::Lightning: return platform::Make<Skill_Lightning>();
    case SkillType::ElementEasyHurt: return platform::Make<Skill_ElementEasyHurt>();
    case SkillType::ScatterSupport: return platform::Make<Skill_ScatterSupport>();
    case SkillType::ThroughSupport: return platform::Make<Skill_ThroughSupport>();
    case SkillType::EpAbsorb: return platform::Make<Skill_EpAbsorb>();
    case SkillType::Crystal: return platform::Make<Skill_Crystal>();
    case SkillType::ShieldToEp: return platform::Make<Skill_ShieldToEp>();
    case SkillType::KillDropHpRate: return platform::Make<Skill_KillDropHpRate>();
    case SkillType::Cleaner: return platform::Make<Skill_Cleaner>();
    case SkillType::CleanerEx: return platform::Make<Skill_CleanerEx>();
    case SkillType::ExplodeClearCloseBullet: return platform::Make<Skill_ExplodeClearCloseBullet>();
    case SkillType::PetProtect: return platform::Make<Skill_PetProtect>();
    case SkillType::Damage: return platform::Make<Skill_Damage>();
    case SkillType::GenBuffGroup: return platform::Make<Skill_GenBuffGroup>();
    case SkillType::GenMagicCircle: return platform::Make<Skill_GenMagicCircle>();
    case SkillType::GenBulletCurve: return platform::Make<Skill_GenBulletCurve>();
    // None and Heal end here, as would a number outside the enumeration. They get the base class,
    // whose Release just shows the configured effect.
    default: return platform::Make<Skill>();
    }
}

} // namespace

platform::Own<Skill> SkillFactory::CreateSkill(std::shared_ptr<const SkillConfig> config) {
    if (!config) return nullptr;
    // The type has to be read before config is moved into the skill on the next line.
    auto skill = Make(config->type);
    skill->skillCfg = std::move(config);
    // Init comes last because the kinds take their rates, amounts and assets from skillCfg, which
    // is null until it is assigned.
    skill->Init();
    return skill;
}

} // namespace Tessar::Skill
