/*
 * Applies RECORD to each difficulty row type and DATA_TABLE to the table of the same name without
 * "Co"; both lists cover the same six tables.
 */
#include "app/data/difficulty_tables.h"

#include "app/data/table_file.h"

RECORD(Tessar::EnemyDifficultyCo)
RECORD(Tessar::CityEnemyDifficultyCo)
RECORD(Tessar::BossTrainEnemyDifficultyCo)
RECORD(Tessar::LevelDifficultyCo)
RECORD(Tessar::CityLevelDifficultyCo)
RECORD(Tessar::BossTrainLevelDifficultyCo)

DATA_TABLE(BossTrainEnemyDifficulty)
DATA_TABLE(BossTrainLevelDifficulty)
DATA_TABLE(CityEnemyDifficulty)
DATA_TABLE(CityLevelDifficulty)
DATA_TABLE(EnemyDifficulty)
DATA_TABLE(LevelDifficulty)
