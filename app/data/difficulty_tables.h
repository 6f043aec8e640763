#pragma once
// Tables that say who fights the hero on which difficulty, and how much stronger than usual.

#include <string>
#include <vector>

#include "platform/core/fields.h"

namespace Tessar {

// What one difficulty changes about an enemy.
struct EnemyDifficultyCo {
    int id = 0;
    int damage = 0;               // added to its attack
    int hpPct = 0;                // percent of its hit points, added to them
    double atkInterval = 0;       // seconds added between its attacks
    double warningTime = 0;       // seconds added to its warning before an attack
    int actionContinueRate = 0;   // nothing reads it yet
    std::vector<int> actionTimes; // nothing reads it yet
    int actionInterval = 0;       // nothing reads it yet
    std::vector<int> localAffix;  // affixes that each enemy gets
    FIELDS(EnemyDifficultyCo, id, damage, hpPct, atkInterval, warningTime, actionContinueRate, actionTimes,
           actionInterval, localAffix)
};
struct CityEnemyDifficultyCo : EnemyDifficultyCo {
    FIELDS_OF(CityEnemyDifficultyCo, EnemyDifficultyCo)
};
struct BossTrainEnemyDifficultyCo : EnemyDifficultyCo {
    FIELDS_OF(BossTrainEnemyDifficultyCo, EnemyDifficultyCo)
};

// One style of dungeon layer on one difficulty.
struct LevelDifficultyCo {
    int id = 0;
    int level = 0; // the layer's logic style, a RoomStyle
    int difficulty = 0;
    int enemyDfId = 0;            // EnemyDifficulty of ordinary enemies
    int bossDfId = 0;             // and of bosses
    std::vector<int> globalAffix; // affixes of the layer, for the hero or its enemies
    std::vector<int> waves;
    int uvID = 0;
    std::vector<int> monsterIds; // enemies allowed; a leading 0 allows all
    std::vector<int> bossIds;    // bosses allowed; a leading 0 allows all
    std::vector<int> extraBossIds;
    int extraBossNum = 0;
    int bossDropGroupID = 0; // Drop of its bosses
    int bossTrapGroupId = 0;
    int partDropGroupID = 0;
    int partLevel = 0;
    int weaponDropGroupID = 0; // drop group of weapons
    int goldPlus = 0;          // added to each drop of gold
    int goldMultiply = 0;      // factor on that sum; 0 counts as 1
    std::string awardItemIds;  // goods shown when the difficulty is chosen
    FIELDS(LevelDifficultyCo, id, level, difficulty, enemyDfId, bossDfId, globalAffix, waves, uvID, monsterIds, bossIds,
           extraBossIds, extraBossNum, bossDropGroupID, bossTrapGroupId, partDropGroupID, partLevel, weaponDropGroupID,
           goldPlus, goldMultiply, awardItemIds)
};

struct CityLevelDifficultyCo {
    int id = 0;
    int difficulty = 0;           // of the city
    int enemyDfId = 0;            // CityEnemyDifficulty of ordinary enemies
    int bossDfId = 0;             // and of bosses
    std::vector<int> globalAffix; // affixes that each enemy gets
    std::vector<int> waves;
    int uvID = 0;
    std::vector<int> monsterIds; // as in LevelDifficultyCo, like the others of the same name
    std::vector<int> bossIds;
    int bossTrapGroupId = 0;
    int bossDropGroupID = 0;
    int partDropGroupID = 0;
    int partLevel = 0;
    int weaponDropGroupID = 0;
    int goldPlus = 0;
    int goldMultiply = 0;
    std::vector<int> crateDropLeverls; // [lowest, highest] level of items in crates
    std::vector<int> vendorDropLevels; // and at vendors
    std::vector<int> cityBossIds;      // the road boss is one of these
    std::vector<int> cityBossTriggers; // nothing reads it yet
    FIELDS(CityLevelDifficultyCo, id, difficulty, enemyDfId, bossDfId, globalAffix, waves, uvID, monsterIds, bossIds,
           bossTrapGroupId, bossDropGroupID, partDropGroupID, partLevel, weaponDropGroupID, goldPlus, goldMultiply,
           crateDropLeverls, vendorDropLevels, cityBossIds, cityBossTriggers)
};

// One step of a boss training: a boss room, then an award room.
struct BossTrainLevelDifficultyCo {
    int id = 0;
    int level = 0;
    int difficulty = 0;
    int enemyDfId = 0; // BossTrainEnemyDifficulty of ordinary enemies
    int bossDfId = 0;  // and of bosses
    std::vector<int> globalAffix;
    int uvID = 0;
    std::vector<int> monsterIds;
    std::vector<int> bossIds;
    std::vector<int> mainBossIds;  // the boss is one of these
    std::vector<int> extraBossIds; // extraBossNum of these join it
    int extraBossNum = 0;
    int bossDropGroupID = 0; // Drop of its bosses
    int bossTrapGroupId = 0; // group of the room's BossTrap
    int partDropGroupID = 0;
    int partLevel = 0;
    int weaponDropGroupID = 0;
    int goldPlus = 0;
    int goldMultiply = 0; // factor on the gold of its bosses
    std::string awardItemIds;
    std::vector<int> energyRange; // [minimum, maximum] energy that a boss drops
    int energyRate = 0;           // percent
    std::vector<int> heal;        // hit points, energy shield and energy that the hero regains on entering
    FIELDS(BossTrainLevelDifficultyCo, id, level, difficulty, enemyDfId, bossDfId, globalAffix, uvID, monsterIds,
           bossIds, mainBossIds, extraBossIds, extraBossNum, bossDropGroupID, bossTrapGroupId, partDropGroupID,
           partLevel, weaponDropGroupID, goldPlus, goldMultiply, awardItemIds, energyRange, energyRate, heal)
};

} // namespace Tessar
