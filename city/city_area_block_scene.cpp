// How the city's blocks are built in the scene.

#include <algorithm>
#include <array>
#include <cmath>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "city/house.h"
#include "city/pavement.h"
#include "foundation/debugger.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"

namespace Tessar::OpenCity {

using platform::Own;
using platform::Ref;
using platform::SceneObject;
using platform::Vector3;
using Beside = Build::House::Beside;

namespace {

constexpr float Cell = CityVo::CellSize;
constexpr std::array Sides{Direction::Up, Direction::Down, Direction::Left, Direction::Right};

float HeadingOf(Direction direction) {
    return direction == Direction::Left ? -90 : 90 * (static_cast<float>(direction) - 1);
}

// The box is raised by half its height, so that the wall stands on `place`: 10 high, it has its
// middle at 5.
void CreateAreaColliderObject(Ref<platform::Transform> parent, Vector3 size, Vector3 place) {
    auto wall = SceneObject::Create("collider", parent);
    wall->SetLayer(GameLayer::Wall);
    wall->transform()->SetLocalPosition(place);
    CityHelper::AddBox(wall, {0, size.y / 2, 0}, size);
}

} // namespace

bool CityAreaBlockManager::IsLastBlock(int index) const {
    return !Data->IsEndless && index == static_cast<int>(Data->AreaBlocks.size()) - 1;
}

// Blocks must be built in the order of the record, since push_back is what makes the position in
// the list equal to `index`.
void CityAreaBlockManager::GenAreaBlockEntity(int index, const AreaBlockVo& block) {
    auto made = platform::Make<AreaBlockObject>();
    auto& entity = *made;
    float side = Cell * static_cast<float>(Data->CellCount());
    auto object = SceneObject::Create("AreaBlock_" + std::to_string(index));
    object->SetLayer(GameLayer::Ground);
    object->transform()->SetPosition(BlockCenter(block));
    // Two high and centred at -1, so the top of the ground lies at height 0.
    CityHelper::AddBox(object, {0, -1, 0}, {side, 2, side});
    entity.SetGameObject(object);
    entity.index = index;
    _areaBlockEntities.push_back(std::move(made));
    // PlaceCityGrid uses this entry without a test, so it has to exist before roads and buildings
    // are made. Roads come first and thereby stand first in the map.
    AreaBlockEntityMap.Set(block, {});

    CreateAreaTrigger(entity, block);
    CreateAreaCollider(entity, block);
    CreateAreaRoad(entity, block);
    CreateAreaBlockBuilding(entity, block);
}

void CityAreaBlockManager::CreateAreaTrigger(AreaBlockObject& entity, const AreaBlockVo& block) {
    auto holder = SceneObject::Create("triggers", entity.transform())->transform();
    // From the middle of the block to the middle of its outermost cells: with BuildCellSize 5
    // these are cells 0 and 10, five cells away.
    float rim = Cell * static_cast<float>(Data->BuildCellSize);
    auto add = [&](const char* name, Vector3 place) {
        auto trigger = SceneObject::Create(name, holder);
        trigger->transform()->SetLocalPosition(place);
        CityHelper::AddBox(trigger, {0, 1, 0}, {Cell, 2, Cell})->SetTrigger(true);
        return trigger;
    };
    auto towards = [&](Direction side) { // a chain never goes on to the left
        if (side == Direction::Up) return Vector3(0, 0, rim);
        return side == Direction::Down ? Vector3(0, 0, -rim) : Vector3(rim, 0, 0);
    };
    // prevLink tells the way the chain took to get here, so the entrance lies opposite: after a
    // step Up it is at the lower rim. Blocks up to HeroIndex get none.
    if (entity.index > Data->HeroIndex) add("EnterTrigger", -towards(block.prevLink));
    if (IsLastBlock(entity.index)) return;
    entity.exitTrigger = add("ExitTrigger", towards(block.postLink));
    entity.exitTrigger->AddComponent<EngineNative::TriggerWrapper>()->TriggerEnterAction = {
        &entity, &AreaBlockObject::OnExitTrigger};
}

// Walls keep the hero off the outermost cells, but for a lane to each neighbouring block.
void CityAreaBlockManager::CreateAreaCollider(AreaBlockObject& entity, const AreaBlockVo& block) {
    constexpr float Height = 10, Thickness = 1;
    auto holder = SceneObject::Create("colliders", entity.transform())->transform();
    float cells = static_cast<float>(Data->BuildCellSize);
    // Measured in cells, BuildCellSize 5 gives rim 5, inner 4.5, beside 3 and whole 11. Inner is
    // thus the edge between the outermost cells and the next ones, and whole spans the full side.
    float rim = Cell * cells, inner = rim - Cell / 2, beside = (cells + 1) * Cell / 2, whole = 2 * rim + Cell;
    for (auto side : Sides) {
        bool isUpright = side == Direction::Up || side == Direction::Down;
        float sign = side == Direction::Up || side == Direction::Right ? 1.0f : -1.0f;
        // `along` and `out` are seen from the middle of the block towards this side.
        auto add = [&](float length, float depth, float along, float out) {
            if (isUpright) CreateAreaColliderObject(holder, {length, Height, depth}, {along, 0, out * sign});
            else CreateAreaColliderObject(holder, {depth, Height, length}, {out * sign, 0, along});
        };
        // The first block has no way back and the last one no way on, so their links in those
        // directions are not looked at.
        bool isOpen = (!IsLastBlock(entity.index) && side == block.postLink) ||
                      (entity.index > 0 && side == CityHelper::GetReverseDirection(block.prevLink));
        if (!isOpen) {
            add(whole, Thickness, 0, inner);
            continue;
        }
        // In the same numbers, walls 5 long centred at 3 and -3 reach from 0.5 to 5.5 on either
        // side and leave a gap one cell wide. The second pair lines that gap through the outermost
        // cell, from 4.5 to 5.5.
        for (float half : {-1.0f, 1.0f}) add(rim, Thickness, half * beside, inner);
        for (float half : {-1.0f, 1.0f}) add(Thickness, Cell, half * Cell / 2, rim);
    }
}

void CityAreaBlockManager::PlaceCityGrid(AreaBlockObject& entity, Own<Build::ICityGrid> grid, Vector3 place,
                                         std::optional<float> heading) {
    // The map then has no entry for the cell, so callers look it up again with GetCityGrid before
    // they use it.
    if (!grid->gameObject()) return; // told by the loader
    grid->transform()->SetParent(entity.transform(), false);
    grid->transform()->SetLocalPosition(place);
    if (heading) grid->transform()->SetLocalEulerAngles({0, *heading, 0});
    // Taken before the owner moves into the map, as `grid` is empty afterwards. Init runs last,
    // when the cell can be found there.
    auto& placed = *grid;
    AreaBlockEntityMap.Find(placed.areaBlock)->Set(placed.pt, std::move(grid));
    placed.Init();
}

namespace {

struct RoadPiece {
    int build; // CityBuild row; 0 for none
    std::optional<float> heading;
};

// The piece for a cell from which roads lead to these sides, in the order Up, Down, Left, Right.
RoadPiece PieceFor(std::array<bool, 4> open, CityStyle style) {
    auto [up, down, left, right] = open;
    int ways = up + down + left + right;
    if (ways == 0) return {};
    enum Shape { DeadEnd, Straight, Corner, Junction, Crossing };
    // Each list goes by Shape, not by number: in Factory a junction is 43 and a crossing 42.
    // Factory and GKL use the same piece for dead ends and straights.
    constexpr int Usual[] = {22, 23, 24, 25, 26}, Factory[] = {40, 40, 41, 43, 42}, Gkl[] = {54, 54, 55, 56, 57};
    auto& pieces = style == CityStyle::Factory ? Factory : style == CityStyle::GKL ? Gkl : Usual;
    auto piece = [&](Shape shape, std::optional<float> heading) { return RoadPiece{pieces[shape], heading}; };
    // Unturned, the dead end opens to the right; each further 90 degrees turns it clockwise, to
    // down, left and up.
    if (ways == 1) return piece(DeadEnd, right ? 0.0f : down ? 90.0f : up ? -90.0f : 180.0f);
    if (ways == 3) return piece(Junction, !left ? 0.0f : !right ? 180.0f : !up ? 90.0f : -90.0f);
    if (ways == 4) return piece(Crossing, {});
    if (left && right) return piece(Straight, 0.0f);
    if (up && down) return piece(Straight, 90.0f);
    // Two ways that aren't opposite are left here. Left and up is the unturned corner, right and
    // up takes 90 degrees.
    return piece(Corner, left ? (up ? 0.0f : -90.0f) : (up ? 90.0f : 180.0f));
}

// The sides of a cell in the order of House::Side, for a building that looks in that direction.
std::array<Pt, 4> SidesFrom(float heading) {
    constexpr Pt Round[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    // A heading of -90 gives -1, and with the 4 added 3: left comes first, then up, right and
    // down. Without the 4 the index would be negative.
    int first = (static_cast<int>(std::lround(heading / 90)) + 4) % 4;
    return {Round[first], Round[(first + 1) % 4], Round[(first + 2) % 4], Round[(first + 3) % 4]};
}

} // namespace

void CityAreaBlockManager::CreateAreaRoad(AreaBlockObject& entity, const AreaBlockVo& block) {
    int last = 2 * Data->BuildCellSize;
    auto isRoad = [&](Pt pt) {
        if (pt.x < 0 || pt.y < 0 || pt.x > last || pt.y > last) return true; // it goes on in the next block
        auto* grid = block.gridVos->Find(pt);
        return grid && grid->type == SpAreaType::Road;
    };
    for (auto& [pt, grid] : *block.gridVos) {
        if (grid.type != SpAreaType::Road) continue;
        Pt up{0, 1}, right{1, 0};
        std::array open{isRoad(pt + up), isRoad(pt - up), isRoad(pt - right), isRoad(pt + right)};
        auto piece = PieceFor(open, Data->CityStyle);
        auto row = DataLoader::Instance().GetCityBuild(piece.build);
        if (!row) {
            utils::Debugger::LogError("{0},{1}路段未能正常生成游戏物体", pt.x, pt.y);
            continue;
        }
        PlaceCityGrid(entity, Build::CityGridFactory::CreateCityGrid(block, pt, row), CellPlace(pt), piece.heading);
        // The last number depends on the cell alone, so a rebuilt block hands over the same one:
        // {3, 4} gives 11.
        if (auto road = GetCityGrid(block, pt)) Build::AddPavements(road->transform(), open, pt.x + 2 * pt.y);
    }
}

void CityAreaBlockManager::CreateAreaBlockBuilding(AreaBlockObject& entity, const AreaBlockVo& block) {
    for (int x = 0; x < Data->CellCount(); ++x) {
        for (int y = 0; y < Data->CellCount(); ++y) {
            auto* vo = block.gridVos->Find({x, y});
            auto row = vo ? DataLoader::Instance().GetCityBuild(vo->id) : nullptr;
            if (!row) continue;
            // Shifts the object from its first cell to the middle of its footprint: a width of 2
            // moves it by half a cell, a width of 1 not at all.
            Vector3 middle(static_cast<float>(row->width - 1) * Cell / 2, 0,
                           static_cast<float>(row->hight - 1) * Cell / 2);
            // Reads the record and not the scene, where later neighbours don't stand yet. What
            // lies past the rim of the block counts as a building.
            auto beside = [&](Pt side) {
                auto* grid = block.gridVos->Find(Pt{x, y} + side);
                if (!grid) return Beside::Building;
                bool isPlace = grid->type == SpAreaType::SPBuildEx || grid->width > 1;
                return grid->type == SpAreaType::Road ? Beside::Street : isPlace ? Beside::Place : Beside::Building;
            };
            // A direction in the record wins. Otherwise the turns 0, 90, 180 and 270 are tried for
            // a street, then again for a place; with neither, the heading stays empty.
            auto heading = vo->dir == Direction::None ? std::nullopt : std::optional(HeadingOf(vo->dir));
            for (auto wanted : {Beside::Street, Beside::Place}) // the first one is as good as any
                for (int turn = 0; turn < 4 && !heading; ++turn)
                    if (float angle = 90.0f * static_cast<float>(turn); beside(SidesFrom(angle)[0]) == wanted)
                        heading = angle;
            // Larger buildings keep the rotation they came with, since a quarter turn would make a
            // 2 by 1 footprint cover other cells.
            PlaceCityGrid(entity, Build::CityGridFactory::CreateCityGrid(block, {x, y}, row),
                          CellPlace({x, y}) + middle, row->width == 1 && row->hight == 1 ? heading : std::nullopt);
            auto grid = GetCityGrid(block, {x, y});
            if (!grid) continue;
            entity.CityGrids.push_back(grid);
            auto house = grid->gameObject()->GetComponent<Build::House>();
            if (!house) continue;
            std::array<Beside, 4> sides{};
            std::ranges::transform(SidesFrom(heading.value_or(0)), sides.begin(), beside);
            house->Fit(sides);
        }
    }
}

// Worked out from whole cells, so that neighbours agree on where they touch.
Vector3 CityAreaBlockManager::BlockCenter(const AreaBlockVo& block) const {
    return {static_cast<float>(block.pt.x * Data->CellCount()) * Cell, 0,
            static_cast<float>(block.pt.y * Data->CellCount()) * Cell};
}

// The middle cell lies at zero, and the y of a cell becomes z in the scene.
Vector3 CityAreaBlockManager::CellPlace(Pt pt) const {
    int s = Data->BuildCellSize;
    return {static_cast<float>(pt.x - s) * Cell, 0, static_cast<float>(pt.y - s) * Cell};
}

void CityAreaBlockManager::GenNextAreaBlockEntity() {
    // The block that is recorded last but not built yet. Its successor is recorded first, because
    // its exit needs to know where the chain goes on.
    int index = static_cast<int>(Data->AreaBlocks.size()) - 1;
    Data->GenNextAreaBlockData();
    GenAreaBlockEntity(index, Data->AreaBlocks[index]);
    // Blocks below `kept` are taken down: for index 9, _cacheCount 3 and InitialAreaBlockNum 2
    // these are 0 to 3. CacheIndex remembers the number, so that a rebuilt scene leaves out the
    // same ones.
    int kept = std::max(0, index - _cacheCount - Data->InitialAreaBlockNum);
    Data->CacheIndex = kept;
    for (int i = 0; i < kept; ++i) {
        if (!_areaBlockEntities[i]) continue;
        _areaBlockEntities[i]->gameObject()->Destroy();
        // The entry stays as null, since removing it would shift the indices of the later blocks.
        _areaBlockEntities[i] = nullptr;
        AreaBlockEntityMap.Set(Data->AreaBlocks[i], {});
    }
}

} // namespace Tessar::OpenCity
