#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "dungeon/room_style.h"
#include "foundation/singleton.h"
#include "services/dungeon_vo.h"

namespace Tessar {

struct RoomStructCo;
struct RoomStyleCo;
namespace OpenCity {
struct CopyVo;
}

// A room before it has a place.
struct RoomData {
    RoomStyle type = {};
    int sizeX = 1, sizeY = 1; // cells
    int elementId = 0;        // its layout; 0 lets one be drawn
    int bossId = 0, bossTrapId = 0;
    RoomEventType eventType = {}; // None lets one be drawn
    std::optional<std::vector<Model::EnemyWaveVo>> enemyWaves = {};
};

// How often battle rooms of one size come.
struct RoomSizeWeight {
    int size = 0; // cells
    int weight = 0;
    int limit = 0; // how many more there may be; below 0 without end
};

// Invents the rooms of a layer and writes them into the run's record, in these steps:
//
//     generator.Init(run, style);
//     generator.CreateRoomDatas();
//     generator.FixRoomDatasByAffix();
//     generator.MapAllRooms();
//     generator.ClearAll();
class RoomGenerator : public Singleton<RoomGenerator> {
public:
    std::shared_ptr<Model::DungeonVo> Dungeon;
    std::vector<RoomData> RoomDatas; // in the order in which they will be crossed, the start room first
    Model::LayerStyleVo LayerStyle;
    std::shared_ptr<const RoomStyleCo> logicStyle; // how many rooms, and which
    std::shared_ptr<const RoomStructCo> lookStyle; // what they may look like

    void Init(std::shared_ptr<Model::DungeonVo> dungeonVo, const Model::LayerStyleVo& layerStyleVo);
    void CreateRoomDatas();                                                            // of a training layer
    void CreateCopyRoomDatas(const OpenCity::CopyVo& copyConfig, int worldDifficulty); // below the city
    void FixRoomDatasByAffix(); // those that the run's affixes add
    void MapAllRooms();         // gives each its place and look
    void ClearAll();

    void GenLayerRooms();        // a training layer without its last room, placed at once. So far nothing calls this
    void CreateTeachRoomDatas(); // the first lessons: always the same rooms

    // All steps, for the current layer of a training run.
    void FillLayer(std::shared_ptr<Model::DungeonVo> dungeonVo);

private:
    bool CreateInnerRooms(); // all but the last; false without a layer to fill
    void AddLastRoom();
    void AddBattleRoom(std::vector<RoomSizeWeight>& pool);
    RoomData MakeBattleRoom(int size, bool wide) const; // wide or deep, if it has two cells
    std::vector<Model::EnemyWaveVo> DeployEnemy(int logicStyleId, int roomSize, int layerIndex) const;
    bool HasLeftRooms(int size) const;
    int DrawEvent(RoomEventType forced);
    void Attach(Model::RoomVo& room, const Model::RoomVo& previous) const;

    std::vector<int> _leftRooms[4]; // layouts that the layer hasn't used yet, by cells - 1
    std::vector<int> _leftEventIds; // the same of events
    std::vector<int> _validEventIds;
};

} // namespace Tessar
