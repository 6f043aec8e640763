#pragma once

#include <optional>
#include <vector>

#include "dungeon/point.h"
#include "dungeon/room_style.h"
#include "foundation/engine_object.h"
#include "services/dungeon_vo.h"

namespace Tessar {

class Room;
class RoomCheckBox;
class TechNPCTip;
class Wall;

// The door between two rooms that follow each other. It lies on the lower or the left edge of its cell.
class Aisle : public platform::Tracked {
public:
    Aisle(Point pt, Direction dir) : dir(dir), pt(pt) {}

    Direction dir; // from the earlier room to the later one
    Point pt;
    platform::Ref<Room> prevRoom, postRoom;                 // the earlier and the later one
    platform::Ref<RoomCheckBox> prevCheckBox, postCheckBox; // on their sides of the door; null until the scene has them
};

// A room of a dungeon layer. The layer makes it from its record, the room manager gives it a body "Room_" + index at
// the corner of its lowest cell.
class Room : public EngineNative::EngineObject {
public:
    explicit Room(Tessar::RoomStyle style = {}, bool needCreateEnemy = false);
    ~Room() override;

    bool NeedCreateEnemy;                   // its fight is still to come; over as soon as the hero leaves
    std::vector<platform::Ref<Wall>> Walls; // around it, each once
    Tessar::RoomStyle RoomStyle;
    Tessar::RoomState RoomState = Tessar::RoomState::Invisible;
    int Index = 0;                             // place in the layer, 0 is the start room
    int SizeX = 1, SizeY = 1;                  // cells
    int Rotate = 0;                            // quarter turns of its layout
    platform::Ref<Aisle> PrevAisle, PostAisle; // the way back (nothing reads it yet) and on; null at the layer's ends
    Point pt;                                  // lowest cell
    int SmallStyle = 0;                        // look, shared by the layer
    platform::Ref<platform::SceneObject> ElementGo; // its layout, "Element"
    platform::Own<Tessar::TechNPCTip> TechNPCTip;   // a robot with a hint, or null
    bool complete = false; // its fight is won, or what it has to give was had: that comes only once

    int Size() const { return SizeX * SizeY; }
    platform::Vector3 Center() const;      // in the world, on the floor
    platform::Vector3 LocalCenter() const; // likewise, from its own corner

    void SetSmallStyle(int smallStyle, int room, int floor, int wall);
    // With lists, one of each is drawn. So far nothing calls these.
    void SetSmallStyle(int smallStyle, int room, const std::vector<int>& floor, const std::vector<int>& wall);
    void SetSmallStyle(int smallStyle, const std::vector<int>& room, const std::vector<int>& floor,
                       const std::vector<int>& wall);
    int GetElementIndex(RoomElement element) const; // 1 unless it was set
    void AddWall(platform::Ref<Wall> wall);
    void UpdateWalls(); // the hero is seen through those in front of him

    virtual void Generate() {}   // fills its body
    virtual void Enter();        // the hero comes in,
    virtual void Exit();         // and leaves, also when the whole layer ends
    virtual void OnEnemyDie() {} // while it is the current one

protected:
    // A template at the room's middle, or elsewhere in it. Null, and logged, when there is none.
    platform::Ref<platform::SceneObject> Place(const std::string& path) { return Place(path, LocalCenter()); }
    platform::Ref<platform::SceneObject> Place(const std::string& path, platform::Vector3 localPosition);
    void PlaceLayout(const std::string& path, float degrees); // with its props and traps
    // A robot that says this to who comes near; without a text it just stands there.
    void PlaceRobot(platform::Vector3 localPosition, const std::string& tip = {}, bool noticeSkill = false);

private:
    std::optional<int> _roomElements[3];         // by RoomElement
    platform::Ref<platform::SceneObject> _light; // while the hero is in it, the other rooms are darker
};

class NormalRoom : public Room {
public:
    explicit NormalRoom(Tessar::RoomStyle style = Tessar::RoomStyle::Normal, bool needCreateEnemy = false)
        : Room(style, needCreateEnemy) {}
    void Generate() override;
};

class BattleRoom : public NormalRoom {
public:
    explicit BattleRoom(Tessar::RoomStyle style = Tessar::RoomStyle::Battle) : NormalRoom(style, true) {}

    int curWeaves = 0; // waves that have come; the next one has this number
    std::optional<std::vector<Model::EnemyWaveVo>> waveData;

    int WaveCount() const { return waveData ? static_cast<int>(waveData->size()) : 0; }
};

} // namespace Tessar
