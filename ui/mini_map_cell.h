#pragma once

#include "dungeon/point.h"
#include "platform/ui/canvas.h"

namespace platform {
class Image;
}

namespace Tessar {

class MiniMap;
class Room;
enum class MapCellColor;
namespace OpenCity {
struct GridVo;
}

// A room or a city cell on the map.
class MiniMapCell : public platform::CanvasPart {
public:
    platform::Ref<platform::Image> _image, _cellIcon, _arrowIcon; // itself, what is there, and where a boss waits
    platform::Ref<platform::CanvasGroup> _canvasGroup;
    platform::Ref<platform::Image> _bossEffect;            // a ring that spreads
    platform::Ref<platform::SceneObject> _finalBossEffect; // null until it is first shown
    int index = 0;                                         // of the room
    bool _isCurrent = false;                               // the hero is here

    void InitData(platform::Ref<Room> room, platform::Ref<MiniMap> map);
    void InitData(const OpenCity::GridVo& grid, platform::Ref<MiniMap> map);
    void UpdateState(); // of a room

    static bool CheckGridCanShow(const OpenCity::GridVo& grid);
    static bool IsHeroHere(const OpenCity::GridVo& grid);

    FIELDS_OF(MiniMapCell, platform::CanvasPart, _image, _cellIcon, _arrowIcon, _canvasGroup, _bossEffect)

private:
    void Clean();                                                // no marks of what it showed before
    void LoadPosition(platform::Vector2 centre, float cellSize); // in cells of the map
    void LoadSprite(int cells);
    void LoadColor();
    void ShowBoss();
    void ShowBossArrow(Direction dir);
    void LoadFinalBossEffect();

    platform::Ref<MiniMap> _map;
    platform::Ref<Room> _room; // null in the city
};

} // namespace Tessar
