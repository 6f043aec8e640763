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
    return damage.is_crit_none || damage.is_crit_fire || damage.is_crit_ice || damage.is_crit_poison || damage.is_crit_lightning;
}

std::vector<platform::Ref<Tessar::Enemy>> LivingEnemies() {
    if (!EnemyManager::Exist()) return {};
    return EnemyManager::Instance().GetAliveEnemies();
}

void ShowExplosion(const std::shared_ptr<const platform::Template>& effect, platform::Vector3 position) {
    if (!effect || !EffectLimitManager::Instance().CheckAndShow(effect, position, 2)) return;
    auto& effects = EffectManager::Instance();
    auto explosion = effects.SpwanCommonEffect(effect, nullptr);
    explosion->place().SetPosition(position);
    effects.DespwanCommonEffectDelay(explosion, 2);
}

} // namespace Tessar::Skill
