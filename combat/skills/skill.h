#pragma once
// Triggered skills: rules that run by themselves at certain moments of a fight. See TriggerSkillType.

#include <map>
#include <memory>
#include <vector>

#include "combat/skills/skill_type.h"
#include "foundation/singleton.h"

namespace platform {
struct Template;
}
namespace Tessar {
class Unit;
struct BuffGroupConfig;
struct MagicCircleConfig;
struct SkillConfig;
namespace Battle {
class Damage;
}
} // namespace Tessar

namespace Tessar::Skill {

// Base of every kind. By itself it only shows its effect.
class Skill : public platform::Tracked {
public:
    platform::Ref<platform::Tracked> source; // whose it is: an affix, a weapon part or a unit
    int level = 0;
    std::vector<platform::Ref<Unit>> targets; // chosen by SelectTargets
    std::shared_ptr<const SkillConfig> skillCfg;
    SkillMoment moment; // that it runs for

    virtual void Init() {}        // reads the configuration
    virtual void AlwaysBegin() {} // from now on its first stage takes without fail
    virtual void OnStart() {}     // the unit has it now
    virtual void OnRemoved() {}
    virtual platform::Ref<Unit> GetSourceUnit() const; // for whom it acts, or null
    virtual void SelectTargets();
    virtual void Release();
    void ReleaseAt(const SkillMoment& at);

protected:
    void ShowEffect(const std::shared_ptr<const platform::Template>& effPref); // at the source unit
};

struct SkillFactory {
    static platform::Own<Skill> CreateSkill(std::shared_ptr<const SkillConfig> config); // null for null
    static platform::Own<Skill> CreateSkill(int skillId); // null, and logged, when there is none
};

// Lets an attack set a kind of skill off only once, however many it hits.
class SkillLimitManager : public Singleton<SkillLimitManager> {
public:
    static constexpr float Memory = 30;            // seconds
    bool Check(SkillType type, uint32_t attackId); // whether it is the first time
    void ClearOld(float time);

private:
    std::map<SkillType, std::map<uint32_t, float>> _times; // game time of the first use
};

} // namespace Tessar::Skill
