#pragma once

#include <optional>
#include <vector>

#include "app/data/enemy_data_reader.h"
#include "enemies/enemy_types.h"
#include "foundation/ordered_map.h"
#include "foundation/scene_singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

class Boss_Common;
class Enemy;
struct EnemyConfig;
namespace OpenCity {
class ICityBattleGrid;
}

// Owner of all enemies of the scene, in a pool for each enemy id. Parked ones are used again; bosses never are.
// Alive means hit points above 0, spawned means in the fight, maybe dying.
class EnemyManager : public SceneSingleton<EnemyManager> {
public:
    using SpawnAction = platform::Delegate<void(platform::Ref<Enemy>)>; // may be null

    EnemyManager();
    ~EnemyManager() override;

    // ---- into the fight and out of it

    // On the ground, whatever the position's height.
    void CreateEnemyById(int index, platform::Vector3 position, SpawnAction spawnAction,
                         OpenCity::EnemyBorthType enemyBorthType);
    // At that very height. Null when there is no such enemy, which is logged.
    platform::Ref<Enemy> SyncSpwanEnemyById(int index, platform::Vector3 position, SpawnAction spawnAction,
                                            OpenCity::EnemyBorthType enemyBorthType);
    void AddTempEnemy(int id); // has one at hand for later; call it when the place stands
    void DespwanEnemy(platform::Ref<Enemy> enemy);
    void DespwanBoss(platform::Ref<Boss_Common> enemy); // its body stays in the scene, and no longer belongs to anybody
    void ClearAllEnemies();                             // all living ones
    platform::Ref<Enemy> AddToPool(platform::Own<Enemy> enemy); // one that has its scene object

    // ---- each frame: all think, then all move

    void DoUpdate();
    void DoFixedUpdate();

    // ---- who is there: pool by pool, in the order in which they were made

    using Enemies = std::vector<platform::Ref<Enemy>>;
    int GetAliveEnemyCount() const { return _aliveEnemyCount; } // spawned
    int GetAliveEnemyCountById(int id) const;                   // alive and spawned
    Enemies GetAliveEnemyList() const;                          // alive and spawned
    Enemies GetAliveEnemies() const;                            // alive with an active scene object
    int GetAliveRoomEnemyCount() const;                         // alive, of the current room, parked ones too
    Enemies GetAliveRoomEnemyList() const;                      // spawned, of the current room
    Enemies GetAliveAreaEnemyList(platform::Ref<OpenCity::ICityBattleGrid> area) const; // spawned, of that city fight
    int GetAliveBossCount(platform::Ref<Boss_Common> exceptBoss) const;
    int GetAliveRoomBossCount(platform::Ref<Boss_Common> exceptBoss) const; // of the current room
    platform::Ref<Enemy> GetEnemyById(int id) const; // the first with an active scene object, or null

    // ---- what rooms are filled with; nothing, which is logged, when no row suits

    std::optional<std::vector<EnemyNumConfig>> GetEnemyNumConfig(int styleId, int roomSize, int layer);
    std::optional<std::vector<EnemyNumConfig>> GetEnemyNumConfig(int id);
    std::shared_ptr<const EnemyConfig> GetEnemyConfigById(int enemyId) const;

    void CheckPlayerSearchState(); // after each despawn: the next wave, or the end of the fight
    void CheckGuideEnemyStep();    // a battle of the tutorial is over: the story goes on

    FIELDS_OF(EnemyManager, platform::Component)

private:
    struct Pool {
        std::vector<platform::Own<Enemy>> members;
        platform::Ref<platform::Transform> active, inactive; // parents of their bodies
    };

    Pool& PoolOf(int id);
    platform::Own<Enemy> MakeUnit(int id) const;
    platform::Ref<Enemy> CreateEnemyObj(int index);
    platform::Ref<Enemy> FindParked(int id) const;
    void RemoveFromPool(Enemy& enemy);
    void TellOfDespawn();
    platform::Routine DelayCheckEnemyNum();
    template <class Fits> Enemies Select(Fits fits) const;
    template <class Visit> void EachSpawned(Visit visit);

    OrderedMap<int, Pool> _enemyMap;
    EnemyDataReader _enemyDataReader;
    int _aliveEnemyCount = 0; // spawned ones
};

} // namespace Tessar
