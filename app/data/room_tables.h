#pragma once
// Tables of the dungeon's layers and rooms, and of the enemies that wait in them.

#include <string>
#include <vector>

#include "platform/core/fields.h"

namespace Tessar {

// Look and logic of a layer.
struct RoomStyleCo {
    int id = 0;
    std::string Name;                  // shown when the layer is entered
    int greatStyle = 0;                // main style, and the folder of its room pieces
    std::vector<int> smallStyles;      // styles that a layer may take
    std::vector<int> normalRange;      // [minimum, maximum] number of ordinary rooms
    std::vector<int> normalWeights;    // weight of each room size
    std::vector<int> normalSizeLimits; // most rooms of each size
    std::vector<int> eventRange;       // [minimum, maximum] number of event rooms
    std::vector<int> eventIds;         // EventRooms allowed
    std::vector<int> bossIds;
    std::string bossElementPref; // templates of the boss room: its elements
    std::string bossFloorPref;   // and its floor
    bool hasPart = false;        // nothing reads it yet
    FIELDS(RoomStyleCo, id, Name, greatStyle, smallStyles, normalRange, normalWeights, normalSizeLimits, eventRange,
           eventIds, bossIds, bossElementPref, bossFloorPref, hasPart)
};

// The pieces of which rooms of one style are built, by the room's size: 1, 2 or 4 cells.
struct RoomStructCo {
    int id = 0;
    std::string Name;
    int greatStyle = 0;
    int smallStyle = 0;
    std::vector<int> room1, floor1, wall1;
    std::vector<int> room2, floor2, wall2;
    std::vector<int> room4, floor4, wall4;
    FIELDS(RoomStructCo, id, Name, greatStyle, smallStyle, room1, floor1, wall1, room2, floor2, wall2, room4, floor4,
           wall4)
};

struct EventRoomCo {
    int id = 0;
    int type = 0;          // kind of event; the fields below serve the kinds that need them
    int triggerGold = 0;   // price of the first use
    int triggerCount = 0;  // uses; 0 is without limit
    int goldPlus = 0;      // rise of the price with each use
    int dropId = 0;        // Drop of its reward
    int recoverEp = 0;     // energy given
    int recoverHp = 0;     // hit points
    int hpMaxPlusPct = 0;  // percent,
    int hpMaxMinusPct = 0; // and how much that falls with each use
    int esMaxPlusPct = 0;  // the same for the energy shield
    int esMaxMinusPct = 0;
    std::vector<int> monsterGroupIds; // the enemies are one of these EnemyConfigs
    FIELDS(EventRoomCo, id, type, triggerGold, triggerCount, goldPlus, dropId, recoverEp, recoverHp, hpMaxPlusPct,
           hpMaxMinusPct, esMaxPlusPct, esMaxMinusPct, monsterGroupIds)
};

// A group of enemies for a room.
struct EnemyConfigCo {
    int id = 0;
    std::vector<int> roomStyleIds; // styles, size and layers of the rooms that it suits
    int roomSize = 0;
    std::vector<int> layers;
    int weight = 0;
    std::vector<int> Count; // enemy, number, enemy, number...
    FIELDS(EnemyConfigCo, id, roomStyleIds, roomSize, layers, weight, Count)
};

struct EnemyAccessCo {
    int id = 0;
    int weight = 0;
    std::vector<int> Count;
    int Time = 0;
    int location = 0;
    std::string plot; // nothing reads it yet
    double range = 0;
    double difficulty = 0;
    FIELDS(EnemyAccessCo, id, weight, Count, Time, location, plot, range, difficulty)
};

struct BossCo {
    int id = 0;
    std::string name;
    std::vector<int> copyIds; // nothing reads it yet
    FIELDS(BossCo, id, name, copyIds)
};

struct BossTrapCo {
    int id = 0;
    int groupId = 0;               // a boss room draws its trap from one group
    std::string prefab;            // template of the trap
    std::string roomElementPrefab; // template of the room's elements that go with it
    FIELDS(BossTrapCo, id, groupId, prefab, roomElementPrefab)
};

} // namespace Tessar
