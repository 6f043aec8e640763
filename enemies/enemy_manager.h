#pragma once

#include <optional>
#include <vector>

#include "app/data/enemy_data_reader.h"
#include "enemies/enemy_types.h"
#include "foundation/ordered_map.h"
#include "foundation/scene_singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

class Enemy;

// Owner of all enemies of the scene, in a pool for each enemy id.
class EnemyManager : public SceneSingleton<EnemyManager> {
public:
    EnemyManager();
    ~EnemyManager() override;

    // Takes an enemy that has its scene object into the pool of its id.
    platform::Ref<Enemy> AddToPool(platform::Own<Enemy> enemy);

    // Brings one into the fight, from its pool or new. On the ground, whatever the position's height.
    void CreateEnemyById(int index, platform::Vector3 position, platform::Delegate<void(platform::Ref<Enemy>)> spawnAction,
                         OpenCity::EnemyBorthType enemyBorthType);

    // At that very height. Null when there is no such enemy, which is logged.
    platform::Ref<Enemy> SyncSpwanEnemyById(int index, platform::Vector3 position,
                                            platform::Delegate<void(platform::Ref<Enemy>)> spawnAction,
                                            OpenCity::EnemyBorthType enemyBorthType);
    platform::Ref<Enemy> GetEnemyById(int id) const; // the first with an active scene object, or null

    void AddTempEnemy(int id); // has one at hand for later
    void ClearAllEnemies();    // back to their pools
    void DoUpdate();           // each frame: all think,
    void DoFixedUpdate();      // then all move

    // Pool by pool, in the order in which they were made.
    std::vector<platform::Ref<Enemy>> GetAliveEnemyList() const; // alive and spawned
    std::vector<platform::Ref<Enemy>> GetAliveEnemies() const;   // alive with an active scene object
    int GetAliveEnemyCountById(int id) const;                    // alive and spawned

    void CheckGuideEnemyStep(); // a battle of the tutorial is over: the story goes on

    // What a room is filled with; nothing, which is logged, when no row suits.
    std::optional<std::vector<EnemyNumConfig>> GetEnemyNumConfig(int styleId, int roomSize, int layer) {
        return _enemyDataReader.GetEnemyConfig(styleId, roomSize, layer);
    }

    FIELDS_OF(EnemyManager, platform::Component)

private:
    std::vector<platform::Ref<Enemy>> GetActiveEnemies() const; // spawned, maybe dying

    OrderedMap<int, std::vector<platform::Own<Enemy>>> _enemyMap;
    EnemyDataReader _enemyDataReader;
};

} // namespace Tessar
