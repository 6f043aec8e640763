/*
 * Gives the kinds of skills their common steps: dealing plain damage, testing for criticals,
 * listing enemies and showing a short effect.
 */
#include "combat/skills/skill_parts.h"

#include "app/effect_limit_manager.h"
#include "app/effect_manager.h"
#include "enemies/enemy_manager.h"

namespace Tessar::Skill {

void Hurt(Unit& target, int value, Battle::DamageAttr element, platform::Ref<Unit> source) {
    Battle::Damage damage;
    damage.AddOne(value, element).SetSource(source);
    target.TakeDamage(damage);
}

bool IsCritical(const Battle::Damage& damage) {
    return damage.is_crit_none || damage.is_crit_fire || damage.is_crit_ice || damage.is_crit_poison ||
           damage.is_crit_lightning;
}

// Returns a list of the caller's own, empty without a manager, so enemies may die while the caller
// walks through it.
std::vector<platform::Ref<Tessar::Enemy>> LivingEnemies() {
    if (!EnemyManager::Exist()) return {};
    return EnemyManager::Instance().GetAliveEnemies();
}

platform::Ref<platform::SceneObject> ShowBriefly(const std::shared_ptr<const platform::Template>& effect,
                                                 platform::Vector3 position, float seconds) {
    constexpr float Apart = 2;
    // Asked before anything is spawned, so a refused effect costs no object and callers must
    // expect null.
    if (!EffectLimitManager::Instance().CheckAndShow(effect, position, Apart)) return nullptr;
    auto& effects = EffectManager::Instance();
    auto shown = effects.SpwanCommonEffect(effect, nullptr);
    shown->place().SetPosition(position);
    effects.DespwanCommonEffectDelay(shown, seconds);
    return shown;
}

} // namespace Tessar::Skill
