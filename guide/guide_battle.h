#pragma once

#include "enemies/enemy_types.h"
#include "platform/core/math.h"

namespace Tessar {

// One enemy of a scripted battle.
struct GuideEnemyCreateArgs {
    platform::Vector3 enemyPosition, enemyEularAngel; // in the world, degrees
    int enemyId;
    OpenCity::EnemyBorthType enemyBorthType;
};

// Announces a boss who already stands there: the hero waits for three seconds, then the boss attacks.
void WarnOfBoss(int bossId, bool withMusic);

} // namespace Tessar
