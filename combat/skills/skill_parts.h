#pragma once
// What the kinds of triggered skills have in common.

#include "app/data/affix_config.h"
#include "combat/damage.h"
#include "combat/params.h"
#include "combat/skills/skill.h"
#include "enemies/enemy.h"
#include "platform/core/random.h"

namespace Tessar::Skill {

inline int IntOf(const SkillConfig& config, size_t index) { return ParamInt(config.paramStrings, index, config.id); }
inline float FloatOf(const SkillConfig& config, size_t index) {
    return ParamFloat(config.paramStrings, index, config.id);
}
inline float PercentOf(const SkillConfig& config, size_t index) { return IntOf(config, index) / 100.0f; }

// The asset at that place, or null.
template <class T> std::shared_ptr<const T> AssetAt(const std::vector<platform::AssetRef<T>>& assets, size_t index) {
    return index < assets.size() ? assets[index].get() : nullptr;
}

inline bool Chance(float p) { return platform::random::Fraction() < p; }

// What elemental damage is reckoned from: the hit, its criticals and half of its charge.
inline float HitBasis(Battle::Damage& hit, float critRate) {
    return critRate * hit.CalcCritDamage() + hit.CalcFullDamage() + 0.5f * hit.CalcStoreDamage();
}

// The kinds of each file; null for those of others.
platform::Own<Skill> MakeElementSkill(SkillType type);
platform::Own<Skill> MakeSupportSkill(SkillType type);

void Hurt(Unit& target, int value, Battle::DamageAttr element, platform::Ref<Unit> source);
bool IsCritical(const Battle::Damage& damage); // in some element
std::vector<platform::Ref<Tessar::Enemy>> LivingEnemies();
// Null when a like one shows near by.
platform::Ref<platform::SceneObject> ShowBriefly(const std::shared_ptr<const platform::Template>& effect,
                                                 platform::Vector3 position, float seconds = 2);

} // namespace Tessar::Skill
