#include "combat/effects/zones.h"

#include "app/game_context.h"
#include "combat/effects/buff.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "units/player.h"

namespace Tessar {

platform::Ref<Unit> Zones::UnitOf(const platform::Collider& collider) {
    auto body = collider.gameObject();
    if (GameContext::hero && GameContext::hero->gameObject() == body) return GameContext::hero;
    if (EnemyManager::Exist())
        if (auto enemy = EnemyManager::Instance().GetEnemyByObj(body)) return enemy;
    return PetManager::Instance().GetPetByObj(body);
}

void Zones::TakeBuffsBack(const Unit& zone, platform::Ref<platform::Collider> from) {
    auto unit = from ? UnitOf(*from) : nullptr;
    if (unit && (unit == GameContext::hero || unit->IsAlive())) unit->buffMgr->RemoveBuffBySource(&zone);
}

} // namespace Tessar
