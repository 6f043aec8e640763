#pragma once

#include <memory>
#include <string>

#include "app/data/data_loader.h"

namespace Tessar {

// Which rows of the difficulty tables hold. Null, or 0 for ids, when none does.
struct DifficultyHelper {
    static constexpr bool IsBoss(int enemyId) { return enemyId >= 7000 && enemyId <= 7999; }

    static std::string GetDifficultyName(int difficulty);

    // What holds where the hero is now.
    static std::shared_ptr<const LevelDifficultyCo> GetCurLevelDifficultyCo(); // in a dungeon
    static int GetCurCityDifficulty();                                         // 0 when there is no city
    static std::shared_ptr<const CityLevelDifficultyCo> GetCurCityLevelDifficultyCo();
    static std::shared_ptr<const EnemyDifficultyCo> GetCurEnemyDifficultyCo(int enemyId);
    static std::shared_ptr<const CityEnemyDifficultyCo> GetCurCityEnemyDifficultyCo(int enemyId);
    static std::shared_ptr<const EnemyDifficultyCo> GetRunEnemyDifficultyCo(int enemyId); // of training, else the city

    static std::shared_ptr<const CityLevelDifficultyCo> GetCityLevelDifficultyCo(int difficulty);
    // `level` is a RoomStyle.
    static std::shared_ptr<const LevelDifficultyCo> GetLevelDifficultyCoByDiffAndLevel(int difficulty, int level);
    static DataLoader::Rows<BossTrainLevelDifficultyCo> GetBossTrainDifficultyCoByDiff(int difficulty);
    static std::shared_ptr<const BossTrainLevelDifficultyCo> GetBossTrainDifficultyCoByDiffAndLevel(int difficulty,
                                                                                                    int level);

    // Whether an enemy may appear under a row, and what the row changes about it.
    static bool IsInLevelDifficulty(const LevelDifficultyCo& row, int enemyId);
    static bool IsInLevelDifficulty(const CityLevelDifficultyCo& row, int enemyId);
    static std::shared_ptr<const EnemyDifficultyCo> GetEnemyDifficultyCo(const LevelDifficultyCo& row, int enemyId);
    static std::shared_ptr<const CityEnemyDifficultyCo> GetCityEnemyDifficultyCo(const CityLevelDifficultyCo& row,
                                                                                 int enemyId);

    static int RandomBossTrapIdByGroup(int bossTrapGroupId);
};

} // namespace Tessar
