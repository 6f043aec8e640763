#pragma once
// Tables of the open city.

#include <string>
#include <vector>

#include "platform/core/fields.h"

namespace Tessar {

struct CityAffixCo {
    int id = 0;
    std::vector<int> affixes; // the city's areas draw from these
    FIELDS(CityAffixCo, id, affixes)
};

struct CityAwardAffixCo {
    int id = 0;
    int relateAffix = 0; // what the award brings into a dungeon of the city
    FIELDS(CityAwardAffixCo, id, relateAffix)
};

// What can stand on the city's cells.
struct CityBuildCo {
    int id = 0;
    int type = 0;
    int style = 0;     // of the block that it suits
    int copyStyle = 0; // of the dungeon behind its entrance
    int width = 0;     // cells
    int hight = 0;     // cells
    std::string prefabPath;
    int looks = 1; // numbered templates that it can have
    std::string decoratePath;
    std::vector<int> decorateIndex; // variants of the decoration
    FIELDS(CityBuildCo, id, type, style, copyStyle, width, hight, prefabPath, looks, decoratePath, decorateIndex)
};

// A dungeon entered from the city.
struct CityCopyCo {
    int id = 0;
    int type = 0;               // how its rooms are laid out
    int weight = 0;             // in the draw for each entrance
    std::vector<int> roomCount; // [minimum, maximum]
    bool hasFightRoom = false;  // nothing reads it yet
    std::vector<int> size;      // each room has one of these sizes
    int bossRate = 0;           // percent, like the other rates
    std::vector<int> bossIds;
    int playModeRate = 0;
    std::vector<int> playModes;
    int affixRate = 0;
    std::vector<int> affixCount; // [minimum, maximum]
    FIELDS(CityCopyCo, id, type, weight, roomCount, hasFightRoom, size, bossRate, bossIds, playModeRate, playModes,
           affixRate, affixCount)
};

struct CityDecorateCo {
    int id = 0;
    int size = 0;
    int type = 0;
    bool roadSide = false; // stands along roads
    bool insideGrid = false;
    bool insideRoad = false;
    bool canRotate = false;
    std::string prefabPath;
    FIELDS(CityDecorateCo, id, size, type, roadSide, insideGrid, insideRoad, canRotate, prefabPath)
};

// A wave of the ambushes on the city's roads.
struct CityEnemyCo {
    int id = 0;
    int weight = 0;
    int difficulty = 0; // lowest difficulty of the city on which it appears
    int width = 0;      // cells of the battle area
    int height = 0;
    std::vector<int> Count; // enemy, number
    int GroupType = 0;      // kind of battle group that it serves
    int Time = 0;
    int moveType = 0; // EnemyMoveType
    FIELDS(CityEnemyCo, id, weight, difficulty, width, height, Count, GroupType, Time, moveType)
};

struct CityProgressCo {
    int id = 0;         // difficulty of the city
    int totalExp = 0;   // progress that completes it
    int monsterExp = 0; // nothing reads it yet
    int bossExp = 0;    // nothing reads it yet
    int tankExp = 0;    // nothing reads it yet
    int taskExp = 0;    // nothing reads it yet
    FIELDS(CityProgressCo, id, totalExp, monsterExp, bossExp, tankExp, taskExp)
};

} // namespace Tessar
