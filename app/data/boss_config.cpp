/*
 * Applies RECORD once to each struct declared in boss_config.h.
 */
#include "app/data/boss_config.h"

RECORD(Tessar::EnemyDieConfig)
RECORD(Tessar::BossRotateNodeConfig)
RECORD(Tessar::BossConfig)
RECORD(Tessar::Enemy7001Config)
