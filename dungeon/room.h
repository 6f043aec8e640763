#pragma once

#include "dungeon/point.h"
#include "dungeon/room_style.h"
#include "foundation/engine_object.h"

namespace Tessar {

// The door between two rooms.
class Aisle : public platform::Tracked {
public:
    Direction dir = {};
    Point pt; // its cell
    platform::Ref<platform::SceneObject> prevCheckBox, postCheckBox; // on both sides: the hero enters the next room there
};

// A room of a dungeon.
class Room : public EngineNative::EngineObject {
public:
    static constexpr float CellSize = 15; // world units

    Tessar::RoomStyle RoomStyle = {};
    Point pt;                 // lowest cell
    int SizeX = 1, SizeY = 1; // cells
    platform::Own<Aisle> PostAisle; // the way on; null in the last room

    platform::Vector3 Center() const; // in the world, on the floor
};

class BossRoom : public Room {
public:
    int BossId = 0;
};

} // namespace Tessar
