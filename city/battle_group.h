#pragma once

#include <string>
#include <vector>

#include "enemies/enemy_types.h"

namespace Tessar::OpenCity {

// One wave of a fight in the city.
struct BattleGroup {
    float CreateEnemyTimer = 0;                     // seconds after the fight starts
    int enemyGroupType = 0;                         // chooses the rows of the city's enemies that suit it
    std::vector<EnemyBorthType> EnemyBorthTypeList; // how each enemy enters; without one it appears on the spot
    std::vector<std::string> EnemyBorthPointList;   // names of the spawn points
    FIELDS(BattleGroup, CreateEnemyTimer, enemyGroupType, EnemyBorthTypeList, EnemyBorthPointList)
};

} // namespace Tessar::OpenCity
