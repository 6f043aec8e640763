/*
 * Brings enemies into the fight, runs them each frame and takes them out again. A spawn looks for
 * a parked enemy of the id, builds one from its prefab if there is none, and moves the body under
 * the pool's active parent. A despawn parks it again, or removes it if it is a boss, then tells
 * the current room at once and the venue a frame later. _aliveEnemyCount has to change with each
 * spawn and despawn, as it is kept by hand and not recounted. The queries about living enemies,
 * rooms and bosses filter the same pools.
 */
#include "enemies/enemy_manager.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/data/difficulty_helper.h"
#include "app/data/enemy_config.h"
#include "app/resource_manager.h"
#include "app/venue.h"
#include "dungeon/room_manager.h"
#include "enemies/bosses/enemy_7001.h"
#include "enemies/enemy_tank.h"
#include "foundation/debugger.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"
#include "units/unit_physics.h"

namespace Tessar {

using OpenCity::EnemyBorthType;
using platform::Own;
using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

EnemyManager::EnemyManager() = default;
EnemyManager::~EnemyManager() = default;

// ---- pools

EnemyManager::Pool& EnemyManager::PoolOf(int id) {
    // Makes the pool and its two parent objects at the first request for an id. Ask again rather
    // than keep the reference, since a new id adds an entry to the map.
    if (auto* pool = _enemyMap.Find(id)) return *pool;
    auto root = SceneObject::Create("PoolRoot_" + std::to_string(id), transform())->transform();
    Pool pool;
    pool.active = SceneObject::Create("Active", root)->transform();
    pool.inactive = SceneObject::Create("Inactive", root)->transform();
    _enemyMap.Set(id, std::move(pool));
    return *_enemyMap.Find(id);
}

// The order of the tests decides the class: 7001 has its own, then come bosses, then tanks from
// 2061 to 2069 inclusive, and the rest are plain. Bosses are made from the id alone; the others
// need a config, and without one the result is null.
Own<Enemy> EnemyManager::MakeUnit(int id) const {
    constexpr int TwoStages = 7001, FirstTank = 2061, LastTank = 2069;
    if (id == TwoStages) return platform::Make<Enemy7001>(id);
    if (DifficultyHelper::IsBoss(id)) return platform::Make<Boss_Common>(id);
    auto config = GetEnemyConfigById(id);
    if (!config) return nullptr;
    if (id >= FirstTank && id <= LastTank) return platform::Make<EnemyTank>(config);
    return platform::Make<Enemy>(config);
}

Ref<Enemy> EnemyManager::CreateEnemyObj(int index) {
    auto path = "Prefabs/Monster/" + std::to_string(index) + ".prefab";
    auto body = ResourceManager::Instance().SyncLoad<platform::Template>(path, 0, true);
    if (!body) {
        utils::Debugger::LogError("怪物Prefab不存在：{0}", path);
        return nullptr;
    }
    auto enemy = MakeUnit(index);
    if (!enemy) return nullptr; // the loader has told
    enemy->SetGameObject(body->Instantiate(PoolOf(index).inactive));
    enemy->Init();
    // The second argument is the pool's size before this enemy joins: 0 for the first, 2 for the
    // third.
    enemy->InitPoolStatus(this, static_cast<int>(PoolOf(index).members.size()));
    return AddToPool(std::move(enemy));
}

// One that is already active is counted here, so that its despawn has something to take off; a
// parked one adds 0.
Ref<Enemy> EnemyManager::AddToPool(Own<Enemy> enemy) {
    _aliveEnemyCount += enemy->bIsActive;
    return PoolOf(enemy->id).members.emplace_back(std::move(enemy)).get();
}

Ref<Enemy> EnemyManager::FindParked(int id) const {
    if (auto* pool = _enemyMap.Find(id))
        for (auto& member : pool->members)
            if (!member->bIsActive) return member.get();
    return nullptr;
}

// The pool owns its members, so this ends the enemy's life. Callers must be done with it.
void EnemyManager::RemoveFromPool(Enemy& enemy) {
    std::erase_if(PoolOf(enemy.id).members, [&](auto& member) { return member.get() == &enemy; });
}

// ---- spawn

void EnemyManager::CreateEnemyById(int index, Vector3 position, SpawnAction spawnAction,
                                   EnemyBorthType enemyBorthType) {
    position.y = 0;
    SyncSpwanEnemyById(index, position, std::move(spawnAction), enemyBorthType);
}

Ref<Enemy> EnemyManager::SyncSpwanEnemyById(int index, Vector3 position, SpawnAction spawnAction,
                                            EnemyBorthType enemyBorthType) {
    auto enemy = FindParked(index);
    if (!enemy) enemy = CreateEnemyObj(index);
    if (!enemy) return nullptr;
    // Counted only once an enemy is certain, so a failed load leaves the count alone. From here on
    // the order matters: parent before position, venue and birth type before OnSpwan, and
    // spawnAction last, when the enemy is fully set up.
    ++_aliveEnemyCount;
    auto place = enemy->transform();
    place->SetParent(PoolOf(index).active, false);
    place->SetPosition(position);
    place->SetLocalEulerAngles({0, 180, 0});
    Venue::Here().Join(*enemy);
    enemy->EnemyBorthType = enemyBorthType;
    enemy->OnSpwan();
    if (spawnAction) spawnAction(enemy);
    return enemy;
}

// Goes through a real spawn and despawn, so the room and the venue hear of this despawn as well. A
// boss id leaves nothing parked, because despawning removes it.
void EnemyManager::AddTempEnemy(int id) {
    auto enemy = SyncSpwanEnemyById(id, Vector3(0), nullptr, EnemyBorthType::Direct);
    if (!enemy) return;
    enemy->Physics->WayEnd(Vector3(0, 0, 5)); // the ground for its size takes a moment to lay, too
    DespwanEnemy(enemy);
}

// ---- despawn

void EnemyManager::DespwanEnemy(Ref<Enemy> enemy) {
    // A second call for a parked enemy ends here; otherwise the count would go down twice.
    if (!enemy || !enemy->bIsActive) return;
    enemy->OnDespwan();
    --_aliveEnemyCount;
    auto place = enemy->transform();
    place->SetParent(PoolOf(enemy->id).inactive, false);
    place->SetLocalPosition({0, -10, 0});
    place->SetLocalEulerAngles(Vector3(0));
    // The body goes first, as the enemy that leads to it is gone after RemoveFromPool.
    if (DifficultyHelper::IsBoss(enemy->id)) {
        enemy->gameObject()->Destroy();
        RemoveFromPool(*enemy);
    }
    TellOfDespawn();
}

void EnemyManager::DespwanBoss(Ref<Boss_Common> enemy) {
    if (!enemy || !enemy->bIsActive) return;
    enemy->OnDespwan();
    --_aliveEnemyCount;
    RemoveFromPool(*enemy);
    TellOfDespawn();
}

// Walks a list of its own, so despawning may take bosses out of the pools meanwhile. Enemies that
// are already dying aren't in it and finish by themselves.
void EnemyManager::ClearAllEnemies() {
    for (auto& enemy : GetAliveEnemyList()) DespwanEnemy(enemy);
}

void EnemyManager::TellOfDespawn() {
    StartRoutine(DelayCheckEnemyNum());
    if (auto room = RoomManager::Instance().curRoom) room->OnEnemyDie();
}

void EnemyManager::CheckPlayerSearchState() { Venue::Here().EnemyLeft(); }

platform::Routine EnemyManager::DelayCheckEnemyNum() {
    // By the next frame the other despawns of this one are done too, so the venue judges the state
    // after all of them.
    co_await platform::NextFrame{};
    CheckPlayerSearchState();
}

// ---- each frame

// Enemies may come and go meanwhile, and pools with them, so each step looks anew.
template <class Visit> void EnemyManager::EachSpawned(Visit visit) {
    // Indexes are used because a spawn during visit may grow a vector or the map and leave
    // iterators dangling. The enemy reference outlives such growth, since the vector holds
    // pointers. Sizes are read at each step, so one appended to the current pool still gets its
    // turn.
    for (size_t pool = 0; pool < _enemyMap.Count(); ++pool) {
        auto members = [&]() -> auto& { return (_enemyMap.begin() + std::ptrdiff_t(pool))->second.members; };
        for (size_t i = 0; i < members().size(); ++i)
            if (auto& enemy = *members()[i]; enemy.bIsActive) visit(enemy);
    }
}

void EnemyManager::DoUpdate() {
    EachSpawned([](Enemy& enemy) { platform::Guarded("enemy", [&] { enemy.DoUpdate(); }); });
}

void EnemyManager::DoFixedUpdate() {
    auto others = GetAliveEnemies(); // once for all of them
    EachSpawned([&](Enemy& enemy) {
        platform::Guarded("enemy's movement", [&] {
            enemy.DoFixedUpdate();
            enemy.KeepApart(others);
        });
    });
}

// ---- who is there

template <class Fits> EnemyManager::Enemies EnemyManager::Select(Fits fits) const {
    // Parked members are offered to the filter as well, so a query for spawned ones has to test
    // bIsActive itself.
    Enemies found;
    for (auto& [id, pool] : _enemyMap)
        for (auto& enemy : pool.members)
            if (fits(*enemy)) found.emplace_back(enemy.get());
    return found;
}

EnemyManager::Enemies EnemyManager::GetAliveEnemyList() const {
    return Select([](const Enemy& enemy) { return enemy.bIsActive && enemy.IsAlive(); });
}

// Goes by the scene object and not by bIsActive: a spawned enemy whose body is hidden is in
// GetAliveEnemyList but not here.
EnemyManager::Enemies EnemyManager::GetAliveEnemies() const {
    return Select([](const Enemy& enemy) {
        return enemy.gameObject() && enemy.gameObject()->activeInHierarchy() && enemy.IsAlive();
    });
}

int EnemyManager::GetAliveEnemyCountById(int id) const {
    auto* pool = _enemyMap.Find(id);
    if (!pool) return 0;
    return static_cast<int>(
        std::ranges::count_if(pool->members, [](auto& enemy) { return enemy->bIsActive && enemy->IsAlive(); }));
}

// With no current room, this counts the living enemies that have no room either.
int EnemyManager::GetAliveRoomEnemyCount() const {
    auto room = RoomManager::Instance().curRoom;
    return static_cast<int>(Select([&](const Enemy& enemy) { return enemy.IsAlive() && enemy.room == room; }).size());
}

EnemyManager::Enemies EnemyManager::GetAliveRoomEnemyList() const {
    auto room = RoomManager::Instance().curRoom;
    return Select([&](const Enemy& enemy) { return enemy.bIsActive && enemy.room == room; });
}

EnemyManager::Enemies EnemyManager::GetAliveAreaEnemyList(Ref<OpenCity::ICityBattleGrid> area) const {
    return Select([&](const Enemy& enemy) { return enemy.bIsActive && enemy.enemyArea == area; });
}

// Neither life nor bIsActive is tested: a dying boss counts until its despawn takes it out of the
// pool. A null exceptBoss leaves nobody out.
int EnemyManager::GetAliveBossCount(Ref<Boss_Common> exceptBoss) const {
    return static_cast<int>(Select([&](const Enemy& enemy) {
                                return dynamic_cast<const Boss_Common*>(&enemy) && exceptBoss != &enemy;
                            }).size());
}

// The extra test of enemy.room makes this 0 when there is no current room, unlike the room queries
// above.
int EnemyManager::GetAliveRoomBossCount(Ref<Boss_Common> exceptBoss) const {
    auto room = RoomManager::Instance().curRoom;
    return static_cast<int>(Select([&](const Enemy& enemy) {
                                return dynamic_cast<const Boss_Common*>(&enemy) && exceptBoss != &enemy && enemy.room &&
                                       enemy.room == room;
                            }).size());
}

// Life isn't tested, so this may be one that is dying.
Ref<Enemy> EnemyManager::GetEnemyById(int id) const {
    if (auto* pool = _enemyMap.Find(id))
        for (auto& enemy : pool->members)
            if (enemy->gameObject() && enemy->gameObject()->activeInHierarchy()) return enemy.get();
    return nullptr;
}

// ---- what rooms are filled with

std::optional<std::vector<EnemyNumConfig>> EnemyManager::GetEnemyNumConfig(int styleId, int roomSize, int layer) {
    return _enemyDataReader.GetEnemyConfig(styleId, roomSize, layer);
}

std::optional<std::vector<EnemyNumConfig>> EnemyManager::GetEnemyNumConfig(int id) {
    return _enemyDataReader.GetEnemyConfig(id);
}

// A pooled enemy lends its config, which spares a load. A pool may stand empty after its boss was
// removed, hence the test before front(); then, as for the first enemy of an id, the asset is
// loaded.
std::shared_ptr<const EnemyConfig> EnemyManager::GetEnemyConfigById(int enemyId) const {
    if (auto* pool = _enemyMap.Find(enemyId); pool && !pool->members.empty()) return pool->members.front()->enemyData_;
    auto path = fmt::format("Prefabs/Config/Enemy/{}.asset", enemyId);
    return ResourceManager::Instance().SyncLoad<EnemyConfig>(path, 0, true);
}

} // namespace Tessar

RECORD(Tessar::EnemyManager)
