// Thousands of cities, each of which must be one that can be played.

#include <set>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/game.h"
#include "city/a_star.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "city/zone.h"
#include "foundation/random_mananger.h"
#include "net/proto/city_generated.h"
#include "net/proto_helper.h"
#include "platform/core/random.h"
#include "services/city_proto_converter.h"
#include "tests/support/whole_game.h"

namespace Tessar::OpenCity {
namespace {

// Makes cities as data only, without objects in the scene, and checks that each block can be
// played: buildings don't overlap, streets are connected, and roads reach the rim only where a
// neighbour follows. Make seeds both generators and leaves the city with the manager; Judge then
// goes through one block and returns the first fault as text, empty when there is none. Steps
// between cells and between blocks use the same directions. Whatever isn't up, right or down
// counts as a step to the left, so links are compared with None before they are followed.
Pt StepTo(Direction dir) {
    switch (dir) {
    case Direction::Up: return {0, 1};
    case Direction::Right: return {1, 0};
    case Direction::Down: return {0, -1};
    default: return {-1, 0};
    }
}
constexpr std::array Ways{Direction::Up, Direction::Right, Direction::Down, Direction::Left};

struct GenerationTest : WholeGame {
    GenerationTest() {
        Start();
        FramesUntil(1, [] { return GameContext::game != nullptr; });
    }
    // The result refers to the manager's own data, so be done with it before making the next city.
    CityVo& Make(int cityId, int seed, int blocks = 3) {
        RandomMananger::Instance().Init(seed);
        platform::random::Seed(seed);
        OpenCityConfig config;
        config.areaBlockNum = blocks;
        auto& manager = CityAreaBlockManager::Instance();
        manager.Init(config, cityId);
        manager.InitialAreaBlockData();
        return *manager.Data;
    }
    static bool IsRoad(const AreaBlockVo& block, Pt pt) {
        // Where there is no cell nothing is found, so places outside the block count as no road.
        auto* grid = block.gridVos->Find(pt);
        return grid && grid->type == SpAreaType::Road;
    }
};

// Says what is wrong with a block; nothing when it can be played.
std::string Judge(const AreaBlockVo& block, int last) {
    auto isRoad = [&](Pt pt) { return GenerationTest::IsRoad(block, pt); };
    std::vector<Pt> roads;
    std::set<std::pair<int, int>> covered;
    for (auto& [pt, grid] : *block.gridVos) {
        if (grid.type == SpAreaType::Road) {
            roads.push_back(pt);
            continue;
        }
        if (grid.type == SpAreaType::SPBuildEx) {
            // A part stands for a cell of a larger building and leads back to it by `parentPt`.
            // Its ground is counted with the building, not here.
            auto* parent = block.gridVos->Find(grid.parentPt);
            if (!parent || parent->width != grid.width) return "a part without its building at " + pt.ToString();
            continue;
        }
        auto row = DataLoader::Instance().GetCityBuild(grid.id);
        if (!row) return "nothing stands at " + pt.ToString();
        // The ground runs from the building's own cell to the right and up: 2 by 2 at (3, 4) takes
        // (3, 4) to (4, 5). A cell taken before can't be put in again, which gives the overlap
        // away.
        for (int x = 0; x < row->width; ++x)
            for (int y = 0; y < row->hight; ++y)
                if (isRoad(pt + Pt{x, y}) || !covered.emplace(pt.x + x, pt.y + y).second)
                    return "an overlap at " + pt.ToString();
        if (grid.copy.id > 0 && !isRoad(pt + StepTo(grid.dir))) return "an entrance without a road at " + pt.ToString();
        if (grid.width > 1) {
            // One road beside any of its cells is enough. Neighbours within the area are no roads,
            // so they needn't be left out.
            bool reached = false;
            for (int x = 0; x < grid.width; ++x)
                for (int y = 0; y < grid.height; ++y)
                    for (auto way : Ways) reached |= isRoad(pt + Pt{x, y} + StepTo(way));
            if (!reached) return "no road to the area at " + pt.ToString();
        }
    }
    // Roads and covered cells can't coincide after the checks above, so a cell that is neither
    // leaves the sum short.
    if (roads.size() + covered.size() != block.gridVos->Count()) return "cells that nothing covers";

    // Walks from any one road to all it is joined to by a side; there must be at least one road.
    std::vector<Pt> reached{roads.front()};
    for (size_t i = 0; i < reached.size(); ++i)
        for (auto way : Ways)
            if (Pt next = reached[i] + StepTo(way); isRoad(next) && std::ranges::find(reached, next) == reached.end())
                reached.push_back(next);
    if (reached.size() != roads.size()) return "streets that aren't connected";

    for (Pt pt : roads) { // the rim is open only towards the neighbours
        if (pt.x > 0 && pt.y > 0 && pt.x < last && pt.y < last) continue;
        // A step to that side must lead out of the block's cells. A road at the right rim doesn't
        // pass for a way up.
        auto leadsTo = [&](Direction side) {
            return !isRoad(pt + StepTo(side)) && !block.gridVos->Find(pt + StepTo(side));
        };
        // `prevLink` points from the block before to this one, so the way back lies opposite: if
        // it is Up, the road may leave at the bottom.
        bool isWay = (block.prevLink != Direction::None && leadsTo(CityHelper::GetReverseDirection(block.prevLink))) ||
                     (block.postLink != Direction::None && leadsTo(block.postLink));
        if (!isWay) return "a road that leaves the block at " + pt.ToString();
    }
    return "";
}

TEST_F(GenerationTest, EveryCityCanBePlayed) {
    for (int seed = 1; seed <= 2000; ++seed) {
        auto& city = Make(seed % 5 + 1, seed);
        ASSERT_EQ(city.AreaBlocks.size(), 3);
        for (size_t i = 0; i < 3; ++i) {
            auto& block = city.AreaBlocks[i];
            ASSERT_EQ(Judge(block, 2 * city.BuildCellSize), "") << "seed " << seed << ", block " << i;
            EXPECT_GT(block.finalBossId, 0);
            EXPECT_GT(CityUtil::GetBossCount(block), 0);
            if (i == 0) continue;
            auto& before = city.AreaBlocks[i - 1];
            EXPECT_EQ(block.prevLink, before.postLink);
            EXPECT_EQ(block.pt, before.pt + StepTo(block.prevLink));
            // Compares the second block with the third and the third with the first. That the
            // second isn't the first follows from the step above.
            EXPECT_NE(block.pt, city.AreaBlocks[(i + 1) % 3].pt) << "the way never leads back";
        }
    }
}

// The server takes no larger requests than it must.
TEST_F(GenerationTest, EveryCityCanBeUploaded) {
    for (int seed = 0; seed < 20; ++seed)
        for (int cityId = 1; cityId <= 5; ++cityId) {
            flatbuffers::FlatBufferBuilder builder;
            // The city is written before the request around it, as the builder can't nest one
            // table in another, and the bytes may be fetched only once it is finished.
            builder.Finish(
                Proto::CreateUpdateCityTos(builder, CityProtoConverter::ToCityPo(builder, Make(cityId, seed))));
            Network::Bytes table(builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize());
            EXPECT_FALSE(Network::ProtoHelper::ToProtoTos(table, Proto::ProtoType::UpdateCity).malformed);
        }
}

} // namespace
} // namespace Tessar::OpenCity
