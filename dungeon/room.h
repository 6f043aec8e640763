#pragma once

#include "dungeon/room_style.h"
#include "foundation/engine_object.h"

namespace Tessar {

// A room of a dungeon.
class Room : public EngineNative::EngineObject {
public:
    Tessar::RoomStyle RoomStyle = {};
};

} // namespace Tessar
