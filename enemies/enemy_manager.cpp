#include "enemies/enemy_manager.h"

#include "app/resource_manager.h"
#include "enemies/enemy.h"
#include "foundation/debugger.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"

namespace Tessar {

using platform::Own;
using platform::Ref;
using platform::SceneObject;

EnemyManager::EnemyManager() = default;
EnemyManager::~EnemyManager() = default;

Ref<Enemy> EnemyManager::AddToPool(Own<Enemy> enemy) {
    if (!_enemyMap.Find(enemy->id)) _enemyMap.Set(enemy->id, {});
    return _enemyMap.Find(enemy->id)->emplace_back(std::move(enemy)).get();
}

void EnemyManager::CreateEnemyById(int index, platform::Vector3 position, platform::Delegate<void(Ref<Enemy>)> spawnAction,
                                   OpenCity::EnemyBorthType) {
    Ref<Enemy> enemy;
    if (auto* pool = _enemyMap.Find(index))
        for (auto& member : *pool)
            if (!member->bIsActive && !enemy) enemy = member.get();
    if (!enemy) {
        auto path = "Prefabs/Monster/" + std::to_string(index) + ".prefab";
        auto body = ResourceManager::Instance().SyncLoad<platform::Template>(path);
        if (!body) return utils::Debugger::LogError("怪物Prefab不存在：{0}", path);
        auto fresh = platform::Make<Enemy>(index);
        fresh->SetGameObject(body->Instantiate(transform()));
        static_cast<Unit&>(*fresh).Init(Unit::TYPE_ENEMY);
        enemy = AddToPool(std::move(fresh));
    }
    enemy->transform()->SetPosition({position.x, 0, position.z});
    enemy->gameObject()->SetActive(true);
    enemy->bIsActive = true;
    if (spawnAction) spawnAction(enemy);
}

Ref<Enemy> EnemyManager::SyncSpwanEnemyById(int index, platform::Vector3 position,
                                            platform::Delegate<void(Ref<Enemy>)> spawnAction,
                                            OpenCity::EnemyBorthType enemyBorthType) {
    Ref<Enemy> spawned;
    CreateEnemyById(index, position, [&](Ref<Enemy> enemy) { spawned = enemy; }, enemyBorthType);
    if (spawned) spawned->transform()->SetPosition(position);
    if (spawned && spawnAction) spawnAction(spawned);
    return spawned;
}

Ref<Enemy> EnemyManager::GetEnemyById(int id) const {
    if (auto* pool = _enemyMap.Find(id))
        for (auto& enemy : *pool)
            if (enemy->gameObject() && enemy->gameObject()->activeInHierarchy()) return enemy.get();
    return nullptr;
}

void EnemyManager::AddTempEnemy(int id) {
    CreateEnemyById(id, {0, 0, 0}, [](Ref<Enemy> enemy) {
        enemy->bIsActive = false;
        enemy->gameObject()->SetActive(false);
    }, OpenCity::EnemyBorthType::Direct);
}

void EnemyManager::ClearAllEnemies() {
    for (auto& enemy : GetAliveEnemyList()) {
        enemy->bIsActive = false;
        enemy->gameObject()->SetActive(false);
    }
}

void EnemyManager::DoUpdate() {
    for (auto& enemy : GetActiveEnemies()) platform::Guarded("enemy", [&] { enemy->DoUpdate(); });
}

void EnemyManager::DoFixedUpdate() {
    for (auto& enemy : GetActiveEnemies()) platform::Guarded("enemy's movement", [&] { enemy->DoFixedUpdate(); });
}

std::vector<Ref<Enemy>> EnemyManager::GetActiveEnemies() const {
    std::vector<Ref<Enemy>> active;
    for (auto& [id, pool] : _enemyMap)
        for (auto& enemy : pool)
            if (enemy->bIsActive && enemy->gameObject()) active.push_back(enemy.get());
    return active;
}

std::vector<Ref<Enemy>> EnemyManager::GetAliveEnemyList() const {
    std::vector<Ref<Enemy>> alive;
    for (auto& [id, pool] : _enemyMap)
        for (auto& enemy : pool)
            if (enemy->bIsActive && enemy->IsAlive()) alive.push_back(enemy.get());
    return alive;
}

std::vector<Ref<Enemy>> EnemyManager::GetAliveEnemies() const {
    std::vector<Ref<Enemy>> alive;
    for (auto& [id, pool] : _enemyMap)
        for (auto& enemy : pool)
            if (enemy->gameObject() && enemy->gameObject()->activeInHierarchy() && enemy->IsAlive()) alive.push_back(enemy.get());
    return alive;
}

int EnemyManager::GetAliveEnemyCountById(int id) const {
    int count = 0;
    if (auto* pool = _enemyMap.Find(id))
        for (auto& enemy : *pool) count += enemy->bIsActive && enemy->IsAlive();
    return count;
}

} // namespace Tessar

RECORD(Tessar::EnemyManager)
