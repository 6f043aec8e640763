/*
 * Draws one cell of the corner map, which stands for a dungeon room or a grid of the city. The two
 * InitData overloads first call Clean, then set place, size and picture; a room's look is
 * refreshed later by UpdateState, while a city cell gets its whole look at once. The pointer to
 * the room tells the two uses apart, and is null for the city. Icon, boss effect and arrow are
 * shared by both uses, so whatever one switches on Clean has to undo.
 */
#include "ui/mini_map_cell.h"

#include <fmt/format.h>

#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "city/city_grid.h"
#include "dungeon/room.h"
#include "foundation/debugger.h"
#include "platform/tween/tween.h"
#include "platform/ui/image.h"
#include "ui/mini_map.h"

namespace Tessar {

using OpenCity::GridVo;
using platform::Vector2;
namespace tween = platform::tween;

namespace {

constexpr int FinalBoss = -1, BossCopy = 11;

// The first block's alone do: its number is 1.
bool LiftsRun() {
    auto here = OpenCity::CityAreaBlockManager::Instance().curCityGrid;
    // A hero who stands on no city cell counts as being in the first block.
    return !here || here->areaBlock.id == 1;
}

bool IsOpenBossCopy(const GridVo& grid) {
    return grid.type == SpAreaType::Copy && !grid.copy.complete && grid.copy.id == BossCopy && LiftsRun();
}

} // namespace

// ---- rooms

void MiniMapCell::InitData(platform::Ref<Room> room, platform::Ref<MiniMap> map) {
    Clean();
    // Map and room are set before LoadColor, which reads both.
    _map = map;
    _room = room;
    index = room->Index;
    // The place is the room's middle, not its corner. A room at (2, 3) that is 2 wide and 1 high
    // has its middle at (3, 3.5), which gives (150, 175) in units of 50.
    LoadPosition({room->pt.x + room->SizeX * 0.5f, room->pt.y + room->SizeY * 0.5f}, MiniMap::RoomCellSize);
    LoadSprite(room->Size());
    bool deep = room->SizeX < room->SizeY; // the picture of two cells lies on its side
    float across = static_cast<float>(std::max(room->SizeX, room->SizeY)),
          up = static_cast<float>(std::min(room->SizeX, room->SizeY));
    // The longer side is laid across, then the whole cell is turned. A room 1 wide and 2 high gets
    // 100 by 50, and the quarter turn makes it stand 50 by 100. The icon is turned back by as
    // much, so that it stays upright.
    rectTransform()->SetSizeDelta(Vector2(across, up) * MiniMap::RoomCellSize);
    transform()->SetLocalEulerAngles({0, 0, deep ? 90.0f : 0.0f});
    _cellIcon->transform()->SetLocalEulerAngles({0, 0, deep ? -90.0f : 0.0f});
    LoadColor();
    _cellIcon->gameObject()->SetActive(true);
}

void MiniMapCell::LoadColor() {
    auto use = [this](MapCellColor color) { _image->color = _map->GetCellColor(color); };
    // Rooms with a style of their own keep its colour whatever their state; Normal and Battle go
    // by state. An Invisible one of these matches no line and leaves the colour untouched, but
    // UpdateState makes it fully transparent.
    switch (_room->RoomStyle) {
    case RoomStyle::Start: return use(MapCellColor::START);
    case RoomStyle::Event: return use(MapCellColor::EVENT);
    case RoomStyle::Boss: return use(MapCellColor::BOSS);
    case RoomStyle::End: return use(MapCellColor::END);
    case RoomStyle::Normal:
    case RoomStyle::Battle:
        if (_room->RoomState == RoomState::Current) use(MapCellColor::CURENT);
        if (_room->RoomState == RoomState::Visible) use(MapCellColor::NOTENTER);
        if (_room->RoomState == RoomState::Entered) use(MapCellColor::ENTERED);
        return;
    case RoomStyle::None:
    case RoomStyle::Congratulation: return;
    }
}

void MiniMapCell::UpdateState() {
    constexpr float Known = 0.8f;
    // City cells have no room and are left as InitData made them.
    if (!_room) return;
    auto icon = [this](MapCellIcon kind) { _cellIcon->sprite = _map->GetCellIcon(kind); };
    bool fought = _room->RoomStyle == RoomStyle::Battle;
    _isCurrent = _room->RoomState == RoomState::Current;
    _canvasGroup->alpha = _isCurrent ? 1 : _room->RoomState == RoomState::Invisible ? 0 : Known;
    if (_isCurrent) {
        // The icon may have been hidden when the room was last seen as Entered, so coming back
        // must show it again.
        _cellIcon->gameObject()->SetActive(true);
        icon(MapCellIcon::PLAYER);
    } else if (_room->RoomState == RoomState::Entered) {
        if (fought) icon(MapCellIcon::SUPPLY);
        else _cellIcon->gameObject()->SetActive(false);
    } else if (_room->RoomState == RoomState::Visible) {
        if (fought || _room->RoomStyle == RoomStyle::Normal) icon(MapCellIcon::NOTENTERED);
        else if (_room->RoomStyle == RoomStyle::Boss) icon(MapCellIcon::BOSS);
        else if (_room->RoomStyle == RoomStyle::Event) icon(MapCellIcon::EVENT);
        else if (_room->RoomStyle == RoomStyle::End) icon(MapCellIcon::ENDPOINT);
        else utils::Debugger::LogError("Unhandled RoomStyle:{0}", _room->RoomStyle);
    }
    // The icons may differ in size, so the size follows the sprite just chosen.
    _cellIcon->SetNativeSize();
}

// ---- the city

bool MiniMapCell::IsHeroHere(const GridVo& grid) {
    auto here = OpenCity::CityAreaBlockManager::Instance().curCityGrid;
    return here && here->pt == grid.pt;
}

bool MiniMapCell::CheckGridCanShow(const GridVo& grid) {
    // The hero's own cell passes whatever its type, since the map is centred on it.
    return IsHeroHere(grid) || grid.bossId == FinalBoss || grid.type == SpAreaType::Road || IsOpenBossCopy(grid) ||
           (grid.type == SpAreaType::Boss && grid.bossId > 0);
}

void MiniMapCell::InitData(const GridVo& grid, platform::Ref<MiniMap> map) {
    Clean();
    _map = map;
    _room = nullptr;
    // A side of 0 counts as 1, so the cell can still be seen. Such a grid at (4, 2) has its middle
    // at (4.5, 2.5), which is (135, 75) in units of 30.
    Vector2 size(static_cast<float>(std::max(grid.width, 1)), static_cast<float>(std::max(grid.height, 1)));
    LoadPosition(Vector2(static_cast<float>(grid.pt.x), static_cast<float>(grid.pt.y)) + size * 0.5f,
                 MiniMap::CityCellSize);
    LoadSprite(1);
    rectTransform()->SetSizeDelta(size * MiniMap::CityCellSize);
    // The cell may have stood for a deep room before and still be turned.
    transform()->SetLocalEulerAngles({0, 0, 0});
    _cellIcon->transform()->SetLocalEulerAngles({0, 0, 0});
    _canvasGroup->alpha = 1;

    // Other types go without a background and show just their marks.
    _image->SetEnabled(grid.type == SpAreaType::Road);
    if (grid.type == SpAreaType::Road) {
        _image->color = grid.battleComplete ? platform::Color{0.5f, 0.5f, 0.5f, 0.7f} : platform::Color{0, 0, 0, 0.5f};
    } else if (grid.type == SpAreaType::Boss) {
        if (grid.bossId > 0) ShowBoss();
    } else if (IsOpenBossCopy(grid)) {
        ShowBoss();
        ShowBossArrow(grid.dir);
    }
    // This goes by the boss number alone, so it comes on top of whatever the type has drawn.
    if (grid.bossId == FinalBoss) LoadFinalBossEffect();

    _isCurrent = IsHeroHere(grid);
    if (!_isCurrent) return;
    // The hero's icon comes last because it shares its image with the boss mark: on a boss's cell
    // it replaces that picture and size, while the effect around it stays.
    _cellIcon->sprite = _map->GetCellIcon(MapCellIcon::PLAYER);
    _cellIcon->rectTransform()->SetSizeDelta({17, 29});
    _cellIcon->gameObject()->SetActive(true);
    tween::Fade(_cellIcon, 0.2f, 2).SetLoops(tween::Endless, platform::Loop::YoYo);
}

void MiniMapCell::ShowBoss() {
    _cellIcon->gameObject()->SetActive(true);
    _cellIcon->sprite = _map->GetCellIcon(MapCellIcon::BOSS);
    _cellIcon->rectTransform()->SetSizeDelta({50, 50});
    _bossEffect->gameObject()->SetActive(true);
    tween::Scale(_bossEffect->transform(), 2, 2).SetLoops(tween::Endless);
}

void MiniMapCell::ShowBossArrow(Direction dir) {
    struct Place {
        float turn;
        Vector2 at;
    };
    static constexpr Place places[] = {
        {0, {0, 0}}, {-90, {0, 16}}, {180, {16, 0}}, {90, {0, -16}}, {0, {-16, 0}}}; // by Direction
    if (dir == Direction::None) return;
    // The direction's value is the index, so the table must keep the order of Direction. The value
    // 1 turns the arrow by -90 and puts it at (0, 16).
    auto& place = places[static_cast<int>(dir)];
    _arrowIcon->gameObject()->SetActive(true);
    _arrowIcon->transform()->SetLocalEulerAngles({0, 0, place.turn});
    _arrowIcon->rectTransform()->SetAnchoredPosition(place.at);
}

void MiniMapCell::LoadFinalBossEffect() {
    // The effect is made when first needed and then kept; Clean just hides it. If it couldn't be
    // made, the next call tries again.
    if (!_finalBossEffect)
        _finalBossEffect = ResourceManager::Instance().Instantiate("Prefabs/Effect/Portal_UI.prefab", transform());
    if (_finalBossEffect) _finalBossEffect->SetActive(true);
}

// ---- both

void MiniMapCell::Clean() {
    // The blinking and the growing have no end of their own, so they are stopped here before scale
    // and colour are put back. Left running, they would go on changing the cell in its next use.
    for (auto image : {_cellIcon, _bossEffect}) {
        tween::Kill(image->gameObject());
        image->gameObject()->SetActive(false);
    }
    _arrowIcon->gameObject()->SetActive(false);
    if (_finalBossEffect) _finalBossEffect->SetActive(false);
    _bossEffect->transform()->SetLocalScale(platform::Vector3(1));
    // This also undoes the transparency at which the blinking stopped.
    _cellIcon->color = {};
    _image->SetEnabled(true);
    _isCurrent = false;
}

void MiniMapCell::LoadPosition(Vector2 centre, float cellSize) {
    rectTransform()->SetAnchoredPosition(centre * cellSize);
}

void MiniMapCell::LoadSprite(int cells) {
    // The number of cells picks the picture, so a room of two takes Map_2.png. City cells use that
    // of one and are stretched to their size.
    _image->sprite =
        ResourceManager::Instance().SyncLoad<platform::Sprite>(fmt::format("Textures/UI/Main/Map/Map_{}.png", cells));
}

} // namespace Tessar

RECORD(Tessar::MiniMapCell)
