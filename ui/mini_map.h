#pragma once

#include "foundation/ui_behaviour.h"
#include "platform/core/math.h"
#include "platform/ui/sprite_atlas.h"

namespace platform {
class CellList;
class Text;
} // namespace platform

namespace Tessar {

class MapLayer;
class MiniMapCell;
namespace OpenCity {
struct CityVo;
}

enum class MapCellColor { START, NOTENTER, ENTERED, CURENT, BOSS, EVENT, END };
enum class MapCellIcon { PLAYER, NOTENTERED, BOSS, ENDPOINT, SUPPLY, WEAPON, EVENT };

// The map in the corner of the screen: the rooms of a dungeon's layer, or what matters of the city. It moves so that
// the hero's room or cell stays in the middle.
class MiniMap : public UIBehaviour {
public:
    static constexpr const char* PanelName = "UIMiniMap";
    static constexpr float RoomCellSize = 50, CityCellSize = 30; // units for each cell of the dungeon, and of the city

    platform::Ref<platform::Text> _level;
    platform::Ref<platform::CellList> _cells; // the moving parent of all cells, and what makes them
    platform::Color _start, _notEntered, _entered, _current, _boss, _event, _end;
    platform::SpriteRef _iconPlayer, _iconNotEntered, _iconBoss, _iconEndPoint, _iconSupply, _iconWeapon, _iconEvent;

    void InitMimiMap(const MapLayer& layer, int curRoomIndex); // a cell for each room, around the current one
    void UpdateMiniMap();                                      // what the player knows of them
    void UpdateCityMap(const OpenCity::CityVo& cityVo);        // the block that the hero is in

    platform::Color GetCellColor(MapCellColor color) const;
    platform::SpriteRef GetCellIcon(MapCellIcon icon) const;

    FIELDS_OF(MiniMap, UIBehaviour, _level, _cells, _start, _notEntered, _entered, _current, _boss, _event, _end,
              _iconPlayer, _iconNotEntered, _iconBoss, _iconEndPoint, _iconSupply, _iconWeapon, _iconEvent)

private:
    void PutInMiddle(const MiniMapCell& cell);
};

} // namespace Tessar
