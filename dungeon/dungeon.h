#pragma once

#include <memory>
#include <vector>

#include "dungeon/event_room.h"
#include "dungeon/map_layer.h"
#include "dungeon/play_mode.h"

namespace Tessar {

// The run through a dungeon that is being played.
class Dungeon : public platform::Tracked {
public:
    Dungeon();

    std::shared_ptr<Model::DungeonVo> Data;
    std::vector<std::shared_ptr<EventRoomProperty>> EventRoomProperties; // for each EventRoom row, in their order
    std::vector<std::shared_ptr<const AffixConfig>> affixConfigs;        // of the whole run
    int reliveTimes = 0;                                                 // revives used in it
    int CurrentLayerIndex = -1;           // -1 until the first one is entered; 0 below the city
    platform::Own<MapLayer> CurrentLayer; // one object for all of them
    std::unique_ptr<IPlayMode> playMode;  // of the layer; null before the first
    platform::Ref<Room> CurrentRoom;      // where the hero is

    int Difficulty() const;      // 0 for the novice run
    bool HasFixedWeapon() const; // the play mode without changing weapons
    bool IsInCity() const;       // it lies below the open city
    bool IsLastLayer() const;

    void Init(std::shared_ptr<Model::DungeonVo> dungeonVo);
    // The record's current one. Nothing, which is logged, when it makes no sense: a stored run may be damaged, or be
    // from another version of the game. Then there is no current room.
    void EnterNextLayer();
    void EnterRoom(platform::Ref<Room> room);
    void TosCompleteRoom(const Room& room) const; // the server is told, so that it stays so when the run is resumed
    void UpdateView();                            // doors, enemies and map follow the hero into his room
    void PlayEnterBGM() const;
    void DoUpdate(); // each frame

    std::shared_ptr<EventRoomProperty> GenEventRoom(RoomEventType eventType) const; // or null

    static const std::vector<std::shared_ptr<const AffixConfig>>& CurrentAffixes(); // none outside runs
    static const std::vector<std::shared_ptr<const AffixConfig>>& LayerAffixes();   // these, and those of its layer

private:
    bool IsLayerSound() const;
};

} // namespace Tessar
