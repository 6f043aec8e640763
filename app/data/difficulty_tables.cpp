#include "app/data/difficulty_tables.h"

RECORD(Tessar::EnemyDifficultyCo)
RECORD(Tessar::CityEnemyDifficultyCo)
RECORD(Tessar::BossTrainEnemyDifficultyCo)
RECORD(Tessar::LevelDifficultyCo)
RECORD(Tessar::CityLevelDifficultyCo)
RECORD(Tessar::BossTrainLevelDifficultyCo)
