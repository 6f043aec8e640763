/*
 * Fills the corner map with cells, for a dungeon layer or a block of the city, and shifts their
 * parent so that the hero's cell lies in the middle. InitMimiMap lays out the rooms and
 * UpdateMiniMap then refreshes those cells, while UpdateCityMap builds its cells anew at each
 * call. Both layouts use the same list, so each sets the scale it needs. The cells ask the map
 * back for their colours and icons.
 */
#include "ui/mini_map.h"

#include <algorithm>
#include <fmt/format.h>

#include "app/data/difficulty_helper.h"
#include "city/city_area_block_manager.h"
#include "dungeon/map_layer.h"
#include "dungeon/room_ctrl.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/text.h"
#include "ui/mini_map_cell.h"

namespace Tessar {

void MiniMap::InitMimiMap(const MapLayer& layer, int curRoomIndex) {
    constexpr float Zoom = 0.75f; // the rooms next door fit as well
    // The scale has to be set before Fill, because PutInMiddle reads it while the cells are being
    // made.
    _cells->transform()->SetLocalScale(platform::Vector3(Zoom));
    _cells->Fill(layer.RoomList, [&](MiniMapCell& cell, const platform::Own<Room>& room) {
        cell.InitData(room.get(), this);
        if (room->Index == curRoomIndex) PutInMiddle(cell);
    });
}

void MiniMap::UpdateMiniMap() {
    for (int i = 0; i < _cells->Count(); ++i) _cells->At<MiniMapCell>(i)->UpdateState();
    _level->gameObject()->SetActive(false);
    auto& run = RoomCtrl::Instance().Data;
    if (run && run->curLayer) _level->text = fmt::format("第{}层\n难度{}", run->curLayer->index + 1, run->difficulty);
}

void MiniMap::UpdateCityMap(const OpenCity::CityVo& cityVo) {
    _level->gameObject()->SetActive(true);
    _level->text = "难度:" + DifficultyHelper::GetDifficultyName(cityVo.Difficulty);
    std::vector<const OpenCity::GridVo*> shown;
    auto here = OpenCity::CityAreaBlockManager::Instance().curCityGrid;
    // Without a cell under the hero the city's first block is taken. With no blocks at all the
    // loop is skipped and the map is filled with nothing.
    auto* block = here ? &here->areaBlock : cityVo.AreaBlocks.empty() ? nullptr : &cityVo.AreaBlocks[0];
    for (int y = cityVo.CellCount() - 1; y >= 0 && block; --y)
        for (int x = 0; x < cityVo.CellCount(); ++x)
            if (auto* grid = block->gridVos->Find({x, y}); grid && MiniMapCell::CheckGridCanShow(*grid))
                shown.push_back(grid);
    // The marks of bosses reach beyond their cells, and leave his to be seen.
    std::ranges::stable_partition(shown, [](auto* grid) { return !MiniMapCell::IsHeroHere(*grid); });
    // A dungeon may have left the shared list at 0.75.
    _cells->transform()->SetLocalScale(platform::Vector3(1));
    _cells->Fill(shown, [&](MiniMapCell& cell, const OpenCity::GridVo* grid) {
        // InitData places the cell, so it must come before PutInMiddle, which reads that place.
        cell.InitData(*grid, this);
        if (MiniMapCell::IsHeroHere(*grid)) PutInMiddle(cell);
    });
}

void MiniMap::PutInMiddle(const MiniMapCell& cell) {
    float zoom = _cells->transform()->localScale().x;
    // A cell's place is in the list's own units, which the scale shrinks. A cell at (100, 50)
    // under a zoom of 0.75 needs the list at (-75, -37.5).
    _cells->rectTransform()->SetAnchoredPosition(-cell.rectTransform()->anchoredPosition * zoom);
}

platform::Color MiniMap::GetCellColor(MapCellColor color) const {
    switch (color) {
    case MapCellColor::START: return _start;
    case MapCellColor::NOTENTER: return _notEntered;
    case MapCellColor::ENTERED: return _entered;
    case MapCellColor::CURENT: return _current;
    case MapCellColor::BOSS: return _boss;
    case MapCellColor::EVENT: return _event;
    case MapCellColor::END: return _end;
    }
    return {};
}

platform::SpriteRef MiniMap::GetCellIcon(MapCellIcon icon) const {
    switch (icon) {
    case MapCellIcon::PLAYER: return _iconPlayer;
    case MapCellIcon::NOTENTERED: return _iconNotEntered;
    case MapCellIcon::BOSS: return _iconBoss;
    case MapCellIcon::ENDPOINT: return _iconEndPoint;
    case MapCellIcon::SUPPLY: return _iconSupply;
    case MapCellIcon::WEAPON: return _iconWeapon;
    case MapCellIcon::EVENT: return _iconEvent;
    }
    return {};
}

} // namespace Tessar

RECORD(Tessar::MiniMap)
