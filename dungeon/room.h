#pragma once

#include "dungeon/point.h"
#include "dungeon/room_style.h"
#include "foundation/engine_object.h"
#include "services/dungeon_vo.h"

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
    int Index = 0;            // place in the layer
    platform::Own<Aisle> PostAisle; // the way on; null in the last room

    platform::Vector3 Center() const; // in the world, on the floor
    virtual void OnEnemyDie() {}      // an enemy has left the fight
};

// A room that is fought for, wave after wave.
class BattleRoom : public Room {
public:
    std::vector<Model::EnemyWaveVo> waveData;
    int curWeaves = 0;      // waves that have come
    bool fightOver = false; // won; until the next fight begins
};

class BossRoom : public BattleRoom {
public:
    int BossId = 0;
};

} // namespace Tessar
