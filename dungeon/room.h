#pragma once

#include "dungeon/point.h"
#include "dungeon/room_style.h"
#include "foundation/engine_object.h"

namespace Tessar {

// A room of a dungeon.
class Room : public EngineNative::EngineObject {
public:
    Tessar::RoomStyle RoomStyle = {};
    Point pt;                 // lowest cell
    int SizeX = 1, SizeY = 1; // cells
};

} // namespace Tessar
