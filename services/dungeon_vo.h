#pragma once
// One dungeon run as it is stored and resumed. Only the layer being played is kept.

#include <memory>
#include <optional>
#include <vector>

#include "city/pt.h"
#include "dungeon/point.h"
#include "dungeon/room_style.h"

namespace Tessar {

namespace Proto {
enum class DungeonTypePo : int8_t;
} // namespace Proto

namespace Model {

struct EnemyNumVo {
    int id = 0; // of the enemy
    int num = 0;
};

struct EnemyWaveVo {
    std::vector<EnemyNumVo> enemyNums;
};

struct EventRoomVo {
    int eventId = 0;        // EventRoom row
    std::vector<int> items; // stored with the room; no rule reads it
};

struct RoomVo {
    int index = 0; // place in the layer
    RoomStyle type = {};
    std::optional<EventRoomVo> eventData;               // event rooms only
    int sizeX = 0, sizeY = 0;                           // cells
    int rotate = 0;                                     // quarter turns of its look
    Point pt;                                           // lowest cell
    Point doorPt;                                       // cell of the door to the room before it
    Direction direction = {};                           // the side of that room where this one lies
    int elementId = 0;                                  // layout of its props
    int floorId = 0, wallId = 0;                        // variants of its look
    int smallStyle = 0;                                 // the layer's
    int bossId = 0;                                     // boss rooms only
    int bossTrapId = 0;                                 // BossTrap row, boss rooms only
    std::optional<std::vector<EnemyWaveVo>> enemyWaves; // in the order in which they come
    bool complete = false;                              // the server knows it as cleared
};

struct LayerVo {
    int index = 0;                              // from 0
    std::vector<std::shared_ptr<RoomVo>> rooms; // the start room first, each later one beside the one before it
    int curRoomIndex = 0;                       // where the hero enters; rooms before it are known already
};

struct LayerStyleVo {
    int logicStyleId = 0; // RoomStyle row
    int greatStyle = 0;   // family of its look
    int smallStyle = 0;   // variant in the family
};

struct DungeonVo {
    Proto::DungeonTypePo type = {};        // training with several layers, or one layer below the city
    int difficulty = 0;                    // 0 for the novice run
    int playMode = 0;                      // 0 none, 1 time limit, 2 life, 3 fixed weapon
    std::vector<int> affixIds;             // of the whole run
    std::vector<LayerStyleVo> layerStyles; // one for each layer
    std::shared_ptr<LayerVo> curLayer;
    OpenCity::Pt gridPt; // the city cell whose entrance led here
};

} // namespace Model
} // namespace Tessar
