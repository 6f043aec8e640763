/*
 * Stores a city as a FlatBuffers record and restores it. Writing descends from the city through
 * its areas to their grids and battles, and finishes the children before their parent's table is
 * opened, as FlatBuffers demands. Reading first checks the whole record, because the conversions
 * after it follow pointers without testing them, and then rebuilds the areas in stored order. Some
 * values aren't stored but derived or reset on reading, such as an area's link to the one before
 * it.
 */
#include "services/city_proto_converter.h"

#include <algorithm>

#include "app/game_context.h"
#include "city/city_vo.h"
#include "foundation/debugger.h"
#include "net/proto/records_generated.h"
#include "net/proto_read.h"

namespace Tessar::OpenCity {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

namespace {

// Points are FlatBuffers structs, not tables: they lie inline in their parent and need no offset.
// That is why callers make a local one and pass its address, which is copied at once.
Proto::PtPo ToPtPo(Pt pt) { return {pt.x, pt.y}; }
Pt ToPt(const Proto::PtPo& pt) { return {pt.x(), pt.y()}; }

Offset<Proto::GridCopyPo> ToGridCopyPo(FlatBufferBuilder& builder, const CopyVo& copy) {
    auto affixIds = builder.CreateVector(copy.affixIds);
    Proto::GridCopyPoBuilder copyPo(builder);
    copyPo.add_copyId(copy.id);
    copyPo.add_affixIds(affixIds);
    copyPo.add_roomStyleId(copy.roomStyleId);
    copyPo.add_roomNum(copy.roomNum);
    copyPo.add_bossId(copy.bossId);
    copyPo.add_playMode(copy.playMode);
    copyPo.add_layer(copy.layer);
    copyPo.add_complete(copy.complete);
    return copyPo.Finish();
}

// Kinds and small numbers travel as one signed byte.
Offset<Proto::GridPo> ToGridPo(FlatBufferBuilder& builder, const GridVo& grid) {
    // The copy's table is written for each grid, even one whose copy holds only defaults, and has
    // to be finished before the grid's own builder opens.
    auto copyData = ToGridCopyPo(builder, grid.copy);
    auto pt = ToPtPo(grid.pt), parentPt = ToPtPo(grid.parentPt);
    Proto::GridPoBuilder gridPo(builder);
    gridPo.add_type(static_cast<Proto::GridTypePo>(grid.type));
    gridPo.add_buildId(grid.id);
    gridPo.add_pt(&pt);
    gridPo.add_parentPt(&parentPt);
    // Sizes have to fit a signed byte: 127 survives the cast, while 128 would be stored as -128.
    gridPo.add_sizeX(static_cast<int8_t>(grid.width));
    gridPo.add_sizeY(static_cast<int8_t>(grid.height));
    gridPo.add_faceDir(static_cast<Proto::DirectionPo>(grid.dir));
    gridPo.add_bossId(grid.bossId);
    gridPo.add_copyData(copyData);
    gridPo.add_battleComplete(grid.battleComplete);
    return gridPo.Finish();
}

Offset<Proto::BattleAreaPo> ToBattleAreaPo(FlatBufferBuilder& builder, const BattleGridVo& battle) {
    std::vector<Proto::PtPo> pts;
    std::ranges::transform(battle.rangePtList, std::back_inserter(pts), ToPtPo);
    // The points are placed inline, one after another, so unlike tables they need no vector of
    // offsets.
    auto rangePtList = builder.CreateVectorOfStructs(pts);
    auto rangeDecorateList = builder.CreateVector(battle.rangeDecorateList);
    auto pt = ToPtPo(battle.pt);
    Proto::BattleAreaPoBuilder battlePo(builder);
    battlePo.add_pt(&pt);
    battlePo.add_rangePtList(rangePtList);
    battlePo.add_rangeDecorateList(rangeDecorateList);
    battlePo.add_complete(battle.Complete);
    battlePo.add_decorateId(battle.DecorateId);
    return battlePo.Finish();
}

Offset<Proto::AreaPo> ToAreaPo(FlatBufferBuilder& builder, const AreaBlockVo& block) {
    std::vector<Offset<Proto::GridPo>> gridPos;
    // The map's key isn't written. Reading takes it from the grid's own point, so key and point
    // have to agree for a grid to return to its place.
    for (auto& [pt, grid] : *block.gridVos) gridPos.push_back(ToGridPo(builder, grid));
    auto grids = builder.CreateVector(gridPos);
    Offset<flatbuffers::Vector<Offset<Proto::BattleAreaPo>>> battles;
    // Null and empty are treated alike: the offset stays null and no battles field is written.
    if (block.BattleVos && !block.BattleVos->empty()) {
        std::vector<Offset<Proto::BattleAreaPo>> battlePos;
        for (auto& battle : *block.BattleVos) battlePos.push_back(ToBattleAreaPo(builder, *battle));
        battles = builder.CreateVector(battlePos);
    }
    auto pt = ToPtPo(block.pt);
    Proto::AreaPoBuilder areaPo(builder);
    areaPo.add_id(block.id);
    // Only the link to the next area is stored; ToCityVo works out the opposite one from the order
    // of the areas.
    areaPo.add_direction(static_cast<Proto::DirectionPo>(block.postLink));
    areaPo.add_pt(&pt);
    areaPo.add_grids(grids);
    areaPo.add_battles(battles);
    areaPo.add_finalBossId(block.finalBossId);
    return areaPo.Finish();
}

std::shared_ptr<BattleGridVo> ToBattleGridVo(const Proto::BattleAreaPo& battlePo) {
    auto battle = std::make_shared<BattleGridVo>();
    battle->pt = ToPt(*battlePo.pt());
    for (auto* pt : Each(battlePo.rangePtList())) battle->rangePtList.push_back(ToPt(*pt));
    battle->rangeDecorateList = ToList(battlePo.rangeDecorateList());
    battle->Complete = battlePo.complete();
    battle->DecorateId = battlePo.decorateId();
    return battle;
}

// An area passes only if it has its own point and each grid and battle in it passes too, so one
// bad entry makes the whole city unreadable.
bool IsReadable(const Proto::AreaPo& areaPo) {
    Each grids(areaPo.grids());
    Each battles(areaPo.battles());
    return areaPo.pt() &&
           std::all_of(grids.begin(), grids.end(), [](auto* grid) { return CityProtoConverter::IsReadable(*grid); }) &&
           std::all_of(battles.begin(), battles.end(), [](auto* battle) {
               // The two range lists have to be equally long: four points with three decorations
               // are refused.
               return battle->pt() && Each(battle->rangePtList()).size() == Each(battle->rangeDecorateList()).size();
           });
}

bool IsReadable(const Proto::CityPo& cityPo) {
    Each areas(cityPo.areas());
    int heroIndex = cityPo.curAreaId();
    // The index has to name an existing area: with three areas, 0 to 2 pass. With none, size minus
    // one becomes -1 and is raised to 0, so an empty city passes with index 0 alone.
    return cityPo.playerPos() && heroIndex >= 0 && heroIndex <= std::max<int>(areas.size() - 1, 0) &&
           std::all_of(areas.begin(), areas.end(), [](auto* area) { return IsReadable(*area); });
}

} // namespace

Offset<Proto::CityPo> CityProtoConverter::ToCityPo(FlatBufferBuilder& builder, const CityVo& cityVo) {
    std::vector<Offset<Proto::AreaPo>> areaPos;
    for (auto& block : cityVo.AreaBlocks) areaPos.push_back(ToAreaPo(builder, block));
    auto areas = builder.CreateVector(areaPos);
    auto lastCreateTimes = builder.CreateVector(cityVo.lastCreateTimes);
    Proto::Vec3Po playerPos(cityVo.position.x, cityVo.position.y, cityVo.position.z);
    Proto::CityPoBuilder cityPo(builder);
    cityPo.add_areas(areas);
    cityPo.add_playerPos(&playerPos);
    cityPo.add_curAreaId(cityVo.HeroIndex);
    cityPo.add_worldStep(cityVo.Difficulty);
    cityPo.add_worldProgress(cityVo.Progress);
    cityPo.add_buildCellSize(cityVo.BuildCellSize);
    cityPo.add_cityId(cityVo.CityId);
    // Taken from the game-wide context and not from the city given; ToCityVo doesn't read it back.
    cityPo.add_maxCompleteStep(GameContext::worldDifficulty);
    cityPo.add_lastCreateTimes(lastCreateTimes);
    return cityPo.Finish();
}

bool CityProtoConverter::ToCityVo(const Proto::CityPo& cityPo, CityVo& cityVo) {
    // The namespace is needed here: inside a member function the plain name would find the class's
    // own IsReadable, which takes a grid and hides the ones above. The check stands before the
    // first assignment, so a refused record leaves no half-filled city.
    if (!OpenCity::IsReadable(cityPo)) {
        utils::Debugger::LogError("the stored city is damaged");
        return false;
    }
    auto& position = *cityPo.playerPos();
    cityVo.position = {position.x(), position.y(), position.z()};
    // The record has no field for this, so the count starts again with each load.
    cityVo.ReliveTimes = 0;
    cityVo.HeroIndex = cityPo.curAreaId();
    cityVo.BuildCellSize = cityPo.buildCellSize();
    cityVo.CityId = cityPo.cityId();
    cityVo.Difficulty = cityPo.worldStep();
    cityVo.Progress = cityPo.worldProgress();
    cityVo.lastCreateTimes = ToList(cityPo.lastCreateTimes());

    cityVo.AreaBlocks.clear();
    for (auto* areaPo : Each(cityPo.areas())) {
        AreaBlockVo block;
        block.id = areaPo->id();
        // The link back is the previous area's link onward. Areas that lead on by A and then B get
        // None and A here, so the stored order matters, and this has to be read before the new
        // block is appended.
        block.prevLink = cityVo.AreaBlocks.empty() ? Direction::None : cityVo.AreaBlocks.back().postLink;
        block.postLink = static_cast<Direction>(areaPo->direction());
        block.pt = ToPt(*areaPo->pt());
        block.finalBossId = areaPo->finalBossId();
        for (auto* grid : Each(areaPo->grids())) block.gridVos->Set(ToPt(*grid->pt()), ToGridVo(*grid));
        for (auto* battle : Each(areaPo->battles())) block.BattleVos->push_back(ToBattleGridVo(*battle));
        cityVo.AreaBlocks.push_back(std::move(block));
    }
    return true;
}

bool CityProtoConverter::IsReadable(const Proto::GridPo& gridPo) { return gridPo.pt() && gridPo.parentPt(); }

// Both points are dereferenced untested, so the caller has to check the record with IsReadable
// first.
GridVo CityProtoConverter::ToGridVo(const Proto::GridPo& gridPo) {
    GridVo grid;
    grid.pt = ToPt(*gridPo.pt());
    grid.parentPt = ToPt(*gridPo.parentPt());
    grid.type = static_cast<SpAreaType>(gridPo.type());
    grid.id = gridPo.buildId();
    grid.width = gridPo.sizeX();
    grid.height = gridPo.sizeY();
    grid.bossId = gridPo.bossId();
    grid.dir = static_cast<Direction>(gridPo.faceDir());
    grid.battleComplete = gridPo.battleComplete();
    // Without a stored copy the grid keeps its default one. The values are matched by position, in
    // CopyVo's order and not that of ToGridCopyPo; the neighbouring numbers could be swapped
    // without the compiler noticing.
    if (auto* copy = gridPo.copyData())
        grid.copy = {copy->copyId(),   copy->roomStyleId(), copy->roomNum(),          copy->bossId(),
                     copy->playMode(), copy->layer(),       ToList(copy->affixIds()), copy->complete()};
    return grid;
}

} // namespace Tessar::OpenCity
