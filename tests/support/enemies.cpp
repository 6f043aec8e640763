// Apart from the headers, so that not every test depends on how enemies are configured.

#include "app/data/enemy_config.h"
#include "tests/support/fight.h"
#include "tests/support/in_the_hall.h"

namespace Tessar {

// Each Target owns a config of its own, so a test that changes one leaves the others alone.
Target::Target() : Enemy(1) { enemyData_ = std::make_shared<EnemyConfig>(); }

platform::Ref<Enemy> InTheHall::AddEnemy(platform::Vector3 position, float fixedPlayerViewRange) {
    auto config = std::make_shared<EnemyConfig>();
    config->enemyId = 1001;
    config->fixedPlayerViewRange = fixedPlayerViewRange;
    auto enemy = platform::Make<Enemy>(config);
    auto body = platform::SceneObject::Create("enemy");
    body->AddComponent<platform::Animator>();
    enemy->SetGameObject(body);
    enemy->transform()->SetPosition(position);
    enemy->Init();
    // Set after Init, so that these 10 points stand whatever Init has put there.
    enemy->propertyMgr->UnitProperty.hp = 10;
    enemy->bIsActive = true;
    // Taken before the move below, which hands the enemy to the pool and leaves `enemy` empty.
    platform::Ref<Enemy> added = enemy.get();
    EnemyManager::Instance().AddToPool(std::move(enemy));
    return added;
}

} // namespace Tessar
