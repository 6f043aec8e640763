/*
 * Grows a city as a chain of blocks and decides what stands on their cells. Init loads the
 * settings, InitialAreaBlockData lays the chain, and each new block causes the one before it to be
 * filled, as its way out is then known. The last block stays empty until FinishAreaBlockLastBuild
 * or a further block. Filling copies the filler's layout into the cells, then tops up the dungeon
 * entrances, then turns some of them into boss dungeons.
 */
#include "city/city_vo.h"

#include <algorithm>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "city/city_area_random_fill_ctrl.h"
#include "city/house.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "platform/core/random.h"

namespace Tessar::OpenCity {

void CityVo::ClearAll() {
    // Taken out first, because the assignment below resets every field.
    auto times = std::move(lastCreateTimes);
    *this = {};
    lastCreateTimes = std::move(times);
}

void CityVo::Init(const OpenCityConfig& cfg, int cityId) {
    CityId = cityId;
    config = ResourceManager::Instance().SyncLoad<CityAreaConfig>("Prefabs/Config/OpenWorld/SpAreaConfig/" +
                                                                  std::to_string(cityId) + ".asset");
    // When the config is missing, style, size and difficulty keep their former values, but
    // InitialAreaBlockData then makes no blocks.
    if (config) {
        CityStyle = config->cityStyle;
        BuildCellSize = config->citySize;
        Difficulty = config->cityDifficulty;
    }
    InitialAreaBlockNum = cfg.areaBlockNum;
    Progress = HeroIndex = CacheIndex = ReliveTimes = 0;
    // An endless city has to be marked after Init and before InitialAreaBlockData, which reads the
    // flag.
    IsEndless = false;
    ClearAreas();
}

// ---- the chain

void CityVo::InitialAreaBlockData() {
    if (!config) return; // told by the loader; there is no such city
    AreaBlockVo first;
    first.id = 1;
    AreaBlocks.push_back(std::move(first));
    // The flag adds one block: with 3 initial blocks the loop runs twice and gives 3, or three
    // times and gives 4 in an endless city.
    for (int i = 1; i < InitialAreaBlockNum + IsEndless; ++i) GenNextAreaBlockData();
}

void CityVo::GenNextAreaBlockData() {
    // Needs at least one block. Ids are one more than the place in the chain: with 2 blocks the
    // index is 1 and the new id is 3.
    int index = static_cast<int>(AreaBlocks.size()) - 1;
    auto next = GenNextAreaBlockData(index + 2, AreaBlocks[index]);
    AreaBlocks[index].finalBossId = RandomCityBossId();
    // Set before GenAreaBlockBuild, which hands this block to the filler. The index is used
    // throughout, since push_back may move the blocks and would leave a reference dangling.
    AreaBlocks[index].postLink = next.prevLink;
    AreaBlocks.push_back(std::move(next));
    GenAreaBlockBuild(index);
}

// On to the right, or up or down, but never back.
AreaBlockVo CityVo::GenNextAreaBlockData(int id, const AreaBlockVo& prev) {
    // Right is always possible, so the list can't be empty. After a step down to (1,-1), the next
    // block is at (2,-1) or (1,-2). As x never shrinks and up and down never follow each other
    // directly, the chain can't cross itself.
    std::vector<Direction> steps;
    if (prev.prevLink != Direction::Down) steps.push_back(Direction::Up);
    steps.push_back(Direction::Right);
    if (prev.prevLink != Direction::Up) steps.push_back(Direction::Down);

    AreaBlockVo next;
    next.id = id;
    next.prevLink = platform::random::Any(steps);
    auto step = next.prevLink == Direction::Up ? Pt{0, 1} : next.prevLink == Direction::Down ? Pt{0, -1} : Pt{1, 0};
    next.pt = prev.pt + step;
    return next;
}

void CityVo::FinishAreaBlockLastBuild() {
    if (AreaBlocks.empty()) return;
    // No block follows, so postLink keeps its default value.
    AreaBlocks.back().finalBossId = RandomCityBossId();
    GenAreaBlockBuild(static_cast<int>(AreaBlocks.size()) - 1);
}

int CityVo::RandomCityBossId() const {
    auto row = DifficultyHelper::GetCityLevelDifficultyCo(Difficulty);
    if (row && !row->cityBossIds.empty()) return RandomMananger::Instance().Select(row->cityBossIds);
    utils::Debugger::LogError("the city difficulty {0} has no final boss", Difficulty);
    // WayToFinalBoss takes 0 as no final boss and opens no way.
    return 0;
}

// ---- what stands on the cells

namespace {

// One of them, with that chance in percent; else 0.
int DrawByRate(int rate, const std::vector<int>& values) {
    auto& random = RandomMananger::Instance();
    // A rate of 30 wins on the draws 0 to 29, and 100 wins each time. With a rate below 1 or an
    // empty list no random number is used up.
    return rate >= 1 && !values.empty() && random.Next(100) < rate ? random.Select(values) : 0;
}

std::vector<int> DrawAffixes(const CityCopyCo& row, int difficulty) {
    auto& random = RandomMananger::Instance();
    if (random.Next(100) >= row.affixRate) return {};
    int count = random.InRange(row.affixCount);
    if (count < 1) return {};
    auto affixes = DataLoader::Instance().GetCityAffix(difficulty);
    int total = affixes ? static_cast<int>(affixes->affixes.size()) : 0;
    if (count > total) utils::Debugger::LogError("{0}难度的词缀数量不足{1}", difficulty, count);
    // When too few affixes exist, all of them are given, after the error above.
    if (count >= total) return affixes ? affixes->affixes : std::vector<int>();
    // Here count is at least 1 and below total, so there are enough indexes to draw. The loop then
    // replaces each index with the affix at that place: 1 and 4 become the second and the fifth.
    auto drawn = *random.RandomSelectIndex(count, total);
    for (int& index : drawn) index = affixes->affixes[index];
    return drawn;
}

// The dungeon behind an entrance.
CopyVo DrawCopy(int difficulty) {
    constexpr int RoomStyles = 12, Layers = 3, SmallestKind = 1, LargestKind = 3, BossKind = 5;
    auto& random = RandomMananger::Instance();
    auto rows = DataLoader::Instance().GetCityCopy();
    int drawn = random.RandomWeights(rows, [](auto& row) { return row->weight; });
    // The empty answer has id 0, which ShowWorldProgress doesn't count as a dungeon.
    if (drawn < 0) {
        utils::Debugger::LogError("no row of CityCopy has any weight");
        return {};
    }
    auto& row = *rows[drawn];
    CopyVo copy;
    copy.id = row.id;
    copy.roomStyleId = random.Next(RoomStyles) + 1;
    copy.roomNum = 1;
    // Kinds 1 to 3 draw their number of rooms and may have a boss; kind 5 has one room and a boss
    // whenever its list isn't empty. The other kinds keep one room and no boss.
    if (row.type >= SmallestKind && row.type <= LargestKind) {
        copy.roomNum = random.InRange(row.roomCount);
        copy.bossId = DrawByRate(row.bossRate, row.bossIds);
    } else if (row.type == BossKind && !row.bossIds.empty()) {
        copy.bossId = random.Select(row.bossIds);
    }
    copy.playMode = DrawByRate(row.playModeRate, row.playModes);
    copy.layer = random.Next(Layers);
    copy.affixIds = DrawAffixes(row, difficulty);
    return copy;
}

bool IsEntrance(const GridVo& grid) {
    // The build row is looked up only for Copy cells; an unknown id means no entrance.
    auto build = grid.type == SpAreaType::Copy ? DataLoader::Instance().GetCityBuild(grid.id) : nullptr;
    return build && Build::CanHaveEntrance(*build);
}

// What the filler has laid out. Answers where the ways down are.
std::vector<Pt> PlaceBuildings(AreaBlockVo::Grids& grids, CityAreaRandomFillCtrl& filler, const CityVo& city) {
    std::vector<Pt> entrances;
    for (auto& info : filler.AreaGridInfo()) {
        auto& area = info.spInfo;
        GridVo grid;
        grid.pt = info.Pt;
        grid.parentPt = area.areaType == SpAreaType::SPBuildEx ? area.parentPt : info.Pt;
        grid.type = area.areaType;
        grid.id = area.resourceId;
        // An empty cell gets the style's default building; the further cells of a building keep id
        // 0, as their type isn't None.
        if (grid.id == 0 && grid.type == SpAreaType::None)
            grid.id = CityAreaRandomFillCtrl::DefaultBuild(city.CityStyle);
        grid.width = area.width;
        grid.height = area.height;
        grid.dir = info.Dir;
        // A boss fixed by the layout goes before a random one.
        if (grid.type == SpAreaType::Boss)
            grid.bossId = area.battleConfigId >= 1 ? area.battleConfigId
                                                   : CityAreaBlockManager::Instance().SelectRandomCityBoss();
        // IsEntrance reads type and id, so it has to wait until both are settled, the default
        // included.
        if (IsEntrance(grid)) {
            grid.copy = DrawCopy(city.Difficulty);
            entrances.push_back(grid.pt);
        }
        grids.Set(grid.pt, std::move(grid));
    }
    return entrances;
}

// However the houses were drawn, there is something to explore.
void AddEntrances(std::vector<Pt>& entrances, AreaBlockVo::Grids& grids, CityAreaRandomFillCtrl& filler,
                  const CityVo& city) {
    constexpr int LeastDungeons = 2;
    std::vector<Pt> plain;
    std::vector<int> entranceBuilds;
    for (auto& [pt, grid] : grids)
        if (grid.type == SpAreaType::Copy && !IsEntrance(grid)) plain.push_back(pt);
    for (int build : filler.Builds())
        if (DataLoader::Instance().GetCityBuild(build)->copyStyle >= 1) entranceBuilds.push_back(build);
    // With 1 boss dungeon wanted, the goal is 3 entrances, so that 2 ordinary ones remain after
    // PlaceBossesBelow has taken its share. The goal is missed when plain houses run out or the
    // filler has no build with an entrance. Take removes the house it draws, so none is changed
    // twice.
    while (static_cast<int>(entrances.size()) < LeastDungeons + city.config->roomCopyBossNum && !plain.empty() &&
           !entranceBuilds.empty()) {
        auto& grid = *grids.Find(platform::random::Take(plain));
        grid.id = platform::random::Any(entranceBuilds);
        grid.copy = DrawCopy(city.Difficulty);
        entrances.push_back(grid.pt);
    }
}

// Behind some of the doors waits nothing but a boss.
void PlaceBossesBelow(const std::vector<Pt>& entrances, AreaBlockVo::Grids& grids, int bosses) {
    constexpr int BossBuild = 62;
    // More bosses than entrances are cut to the number of entrances, and a negative number to 0.
    int total = static_cast<int>(entrances.size()), count = std::clamp(bosses, 0, total);
    for (int chosen : RandomMananger::Instance().RandomSelectIndex(count, total).value_or(std::vector<int>())) {
        auto& grid = *grids.Find(entrances[chosen]);
        grid.id = BossBuild;
        // This id is what HasBoss looks for, so the dungeon counts as a boss from here on. Room
        // style and layer stay as DrawCopy drew them, while play mode and affixes are dropped.
        grid.copy.id = GameConst::CityCopyBossId;
        grid.copy.roomNum = 1;
        grid.copy.bossId = CityAreaBlockManager::Instance().SelectRandomCityBoss();
        grid.copy.playMode = 0;
        grid.copy.affixIds.clear();
    }
}

} // namespace

// Needs a loaded config. The filler's steps work on one layout in turn, and AreaGridInfo is read
// only after the last of them.
void CityVo::GenAreaBlockBuild(int index) {
    CityAreaRandomFillCtrl filler(AreaBlocks[index], config);
    filler.SplitBossArea();
    filler.SplitSpArea();
    filler.ConfigAreaRoad();
    filler.ConfigCopyBuild();
    filler.ConfigSplitBossGrid();

    auto& grids = *AreaBlocks[index].gridVos;
    auto entrances = PlaceBuildings(grids, filler, *this);
    AddEntrances(entrances, grids, filler, *this);
    // Last, so that added entrances can be chosen too and AddEntrances doesn't draw over a boss
    // dungeon.
    PlaceBossesBelow(entrances, grids, config->roomCopyBossNum);
}

} // namespace Tessar::OpenCity
