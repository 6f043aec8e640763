/*
 * Lays out one square block of a city in a grid of cells. The constructor expands the configured
 * areas into lists and cuts the block into free rectangles, which overlap. Placing an area takes a
 * random spot in one of them, marks its cells and ring, and cuts every rectangle that the ring
 * touches, so later areas keep clear. The roads come next, since their search must go around the
 * areas, and houses then fill what is still untyped beside roads and bosses. The cell's areaType
 * is what these later steps go by.
 */
#include "city/city_area_random_fill_ctrl.h"

#include <algorithm>
#include <array>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "city/a_star.h"
#include "foundation/debugger.h"
#include "foundation/random_mananger.h"
#include "platform/core/random.h"

namespace Tessar::OpenCity {

namespace {

// What fills the ring around a special area.
int RingBuild(CityStyle style) {
    if (style == CityStyle::Factory) return 40;
    return style == CityStyle::GKL ? 57 : 1;
}

// The result holds at least one id, because SetBuild draws from it at random for each house. When
// no row of one cell suits the style, DefaultBuild supplies the single entry.
std::vector<int> HousesFor(CityStyle style) {
    // Factory and GKL take rows of their own style alone; the other styles add the common ones.
    bool takesCommon = style != CityStyle::Factory && style != CityStyle::GKL;
    std::vector<int> houses;
    for (auto& row : DataLoader::Instance().GetCityBuild()) {
        bool suits = row->style == static_cast<int>(style) ||
                     (takesCommon && row->style == static_cast<int>(CityStyle::CommonBuild));
        if (row->width == 1 && row->hight == 1 && suits) houses.push_back(row->id);
    }
    if (houses.empty()) {
        utils::Debugger::LogError("the city style {0} has no houses of one cell", static_cast<int>(style));
        houses.push_back(CityAreaRandomFillCtrl::DefaultBuild(style));
    }
    return houses;
}

// A chain begins and ends as if it went on to the right.
Direction OrRight(Direction link) { return link == Direction::None ? Direction::Right : link; }

} // namespace

int CityAreaRandomFillCtrl::DefaultBuild(CityStyle style) {
    if (style == CityStyle::Factory) return 40;
    return style == CityStyle::GKL ? 54 : 21;
}

// last_ and builds_ are initialised from config_, not from the parameter, which has been moved
// from by then. This needs config_ to stay declared before both of them in the class.
CityAreaRandomFillCtrl::CityAreaRandomFillCtrl(const AreaBlockVo& block, std::shared_ptr<const CityAreaConfig> config)
    : _areaBlock(block), config_(std::move(config)), last_(2 * config_->citySize),
      builds_(HousesFor(config_->cityStyle)) {
    ReadCityAreaConfig();
    ConfigCitySplitZone();
    InitBossZone();
}

void CityAreaRandomFillCtrl::ReadCityAreaConfig() {
    // An info with a maxNum of 3 is entered three times. The max turns a negative number into
    // none, as insert would take it for a huge count.
    auto repeat = [](auto& infos, auto& list) {
        for (auto& info : infos) list.insert(list.end(), std::max(info.maxNum, 0), info.speicalAreaInfo);
    };
    repeat(config_->CityBossAreaInfos, _bossAreaInfoList);
    repeat(config_->CitySpAreaInfos, _spAreaInfoList);
    // Areas are placed in list order, and the earlier ones find more room. Equal ones keep the
    // order of the config.
    std::ranges::stable_sort(_spAreaInfoList, [](auto& a, auto& b) { return a.CompareTo(b) < 0; });
    utils::Debugger::Log("读取城市特殊地块信息结束");
}

// The index runs up each column before the next one: with last_ at 10, the cell {2, 3} is 2 * 11 +
// 3 = 25. The result is also null while grids_ is empty.
SpGridInfo* CityAreaRandomFillCtrl::At(Pt pt) {
    if (grids_.empty() || pt.x < 0 || pt.y < 0 || pt.x > last_ || pt.y > last_) return nullptr;
    return &grids_[static_cast<size_t>(pt.x) * (last_ + 1) + pt.y];
}

// The free rectangles that the main road leaves, without the rim of the block.
void CityAreaRandomFillCtrl::ConfigCitySplitZone() {
    // A citySize of 1 gives a last_ of 2 and ends here. grids_ and zones then stay empty, so no
    // area finds room and ConfigAreaRoad returns at once.
    if (last_ < 3) return utils::Debugger::LogError("城市区域面积小于最小值，无法进行配置");
    grids_.resize(static_cast<size_t>(last_ + 1) * (last_ + 1));
    for (int x = 0; x <= last_; ++x)
        for (int y = 0; y <= last_; ++y) At({x, y})->Pt = {x, y};

    // Both corners of a zone belong to it. With last_ at 10, s is 5 and end is 9, so below spans
    // {1, 1} to {9, 4} and above {1, 6} to {9, 9}.
    int s = last_ / 2, end = last_ - 1;
    Zone below{{1, 1}, {end, s - 1}}, above{{1, s + 1}, {end, end}};
    Zone left{{1, 1}, {s - 1, end}}, right{{s + 1, 1}, {end, end}};
    Zone lowerLeft{{1, 1}, {s - 1, s - 1}}, upperLeft{{1, s + 1}, {s - 1, end}};
    Zone lowerRight{{s + 1, 1}, {end, s - 1}}, upperRight{{s + 1, s + 1}, {end, end}};
    // ConfigAreaRoad also runs level where a link is None. Both must agree on this, or areas could
    // be put where the road goes.
    auto entry = OrRight(_areaBlock.prevLink), exit = OrRight(_areaBlock.postLink);
    if (entry == Direction::Right) {
        if (exit == Direction::Right) zones = {below, above};
        else if (exit == Direction::Up) zones = {upperLeft, below, right};
        else zones = {lowerLeft, above, right};
    } else if (exit != Direction::Right) {
        // The road takes the whole middle column.
        zones = {left, right};
    } else if (entry == Direction::Up) {
        // The road comes up the lower half of the middle column and leaves along the right half of
        // the middle row.
        zones = {lowerRight, left, above};
    } else {
        zones = {upperRight, below, left};
    }
}

void CityAreaRandomFillCtrl::InitBossZone() {
    // Neighbouring quarters share the middle row or column, and the outer ones reach one cell past
    // the grid. SplitBossArea uses just the part that lies in a free zone, so the excess does no
    // harm.
    int s = last_ / 2, past = last_ + 1;
    bossBorthZones = {{{0, 0}, {s, s}}, {{0, s}, {s, past}}, {{s, 0}, {past, s}}, {{s, s}, {past, past}}};
}

// ---- areas of several cells

void CityAreaRandomFillCtrl::SplitBossArea() {
    auto quarters = std::min(_bossAreaInfoList.size(), bossBorthZones.size());
    for (size_t i = 0; i < quarters; ++i) {
        auto& area = _bossAreaInfoList[i];
        auto& quarter = bossBorthZones[curCityBossIndex];
        std::vector<Zone> rooms;
        for (auto& zone : zones) {
            if (!zone.Intersect(quarter.ptMin, quarter.ptMax)) continue;
            // The area itself must fit into the part of the zone inside this quarter; its ring may
            // reach into the next one.
            auto room = zone.GetIntersectZone(quarter);
            if (room.width() >= area.width && room.height() >= area.height) rooms.push_back(room);
        }
        if (rooms.empty()) {
            utils::Debugger::LogError("无有效区域");
            continue;
        }
        auto room = RandomMananger::Instance().Select(rooms);
        // The quarter is used up only when an area was put there. If the second area doesn't fit,
        // the third one tries the same quarter.
        ++curCityBossIndex;
        PutDown(area, room);
    }
    if (quarters < _bossAreaInfoList.size())
        SplitSpGrid({_bossAreaInfoList.begin() + quarters, _bossAreaInfoList.end()});
    utils::Debugger::Log("完成了Boss区域的配置");
}

void CityAreaRandomFillCtrl::SplitSpArea() { SplitSpGrid(_spAreaInfoList); }

// Each area may go to any zone that is large enough. One that finds none is logged and left out,
// and the rest go on.
void CityAreaRandomFillCtrl::SplitSpGrid(const std::vector<SpeicalAreaInfo>& areas) {
    for (auto& area : areas) {
        std::vector<Zone> rooms;
        std::ranges::copy_if(zones, std::back_inserter(rooms),
                             [&](auto& zone) { return zone.width() >= area.width && zone.height() >= area.height; });
        if (rooms.empty()) utils::Debugger::LogError("无有效区域");
        else PutDown(area, RandomMananger::Instance().Select(rooms));
    }
    utils::Debugger::Log("完成了特殊区域的配置");
}

// Somewhere in the room, with a ring of one cell around it that no other area may use.
void CityAreaRandomFillCtrl::PutDown(const SpeicalAreaInfo& area, const Zone& room) {
    auto& random = RandomMananger::Instance();
    Pt origin = room.ptMin;
    // The bound is one more than the last offset that fits: a room 5 wide and an area 3 wide give
    // a bound of 3, while 2 is the last fitting offset.
    origin.x += random.Next(0, room.width() - area.width + 1);
    origin.y += random.Next(0, room.height() - area.height + 1);
    // An area of 2 by 2 at {4, 4} has its ring from {3, 3} to {6, 6} and its footprint from {4, 4}
    // to {5, 5}.
    Pt ringMin = origin - Pt{1, 1}, ringMax = origin + Pt{area.width, area.height};

    std::vector<Zone> free, strips;
    for (auto& zone : zones) {
        // As the zones overlap, the ring can touch others than the one the room came from. All of
        // these are cut, or a later area could land on this one.
        if (zone.Intersect(ringMin, ringMax)) zone.Split(ringMin, ringMax, strips);
        else free.push_back(zone);
    }
    free.insert(free.end(), strips.begin(), strips.end());
    zones = std::move(free);

    Zone footprint{origin, ringMax - Pt{1, 1}};
    for (int x = ringMin.x; x <= ringMax.x; ++x) {
        for (int y = ringMin.y; y <= ringMax.y; ++y) {
            // At can't give null here: zones keep one cell away from the edge of the grid, which
            // leaves space for the ring.
            auto& grid = *At({x, y});
            grid.gridUsed = true;
            grid.spInfo = {};
            grid.spInfo.parentPt = origin;
            // The origin lies in the footprint too, so it has to be tested first to receive the
            // full area.
            if (grid.Pt == origin) {
                grid.spInfo = area;
            } else if (footprint.Intersect(grid.Pt, grid.Pt)) {
                grid.spInfo.areaType = SpAreaType::SPBuildEx;
                grid.spInfo.width = area.width;
                grid.spInfo.height = area.height;
            } else {
                // The ring gets no areaType, so side roads and houses may still replace it;
                // SetRoad and SetBuild clear this resourceId when they do.
                grid.spInfo.resourceId = RingBuild(config_->cityStyle);
            }
        }
    }
    if (area.areaType == SpAreaType::Boss) BossAreaGridList.push_back(origin);
    if (area.areaType == SpAreaType::SpBuild) SpAreaGridList.push_back(origin);
}

// ---- roads

void CityAreaRandomFillCtrl::SetRoad(Pt pt) {
    auto& grid = *At(pt);
    grid.gridUsed = true;
    grid.spInfo = {};
    grid.spInfo.areaType = SpAreaType::Road;
    // Ways may share cells, and each cell is listed once.
    if (std::ranges::find(RoadAreaInfoList, pt) == RoadAreaInfoList.end()) RoadAreaInfoList.push_back(pt);
}

void CityAreaRandomFillCtrl::ConfigAreaRoad() {
    if (grids_.empty()) return;
    int s = last_ / 2;
    for (int i = 0; i <= last_; ++i) {
        // With last_ at 10, Up and then Right give {5, 0} to {5, 4} and {5, 5} to {10, 5}. At i ==
        // s every direction yields {s, s}, so the halves always meet.
        auto link = i < s ? _areaBlock.prevLink : _areaBlock.postLink;
        if ((i == 0 || i == last_) && link == Direction::None) continue; // a dead end
        if (link == Direction::Up) SetRoad({s, i});
        else if (link == Direction::Down) SetRoad({s, last_ - i});
        else SetRoad({i, s});
    }
    // The rim is closed after the main road, whose ends must stay open, and before the side roads,
    // for which its houses are obstacles.
    for (int i = 0; i <= last_; ++i)
        for (Pt pt : {Pt{0, i}, Pt{last_, i}, Pt{i, 0}, Pt{i, last_}})
            if (At(pt)->spInfo.areaType == SpAreaType::None) SetDefaultGrass(pt);
    // Ways to the bosses are roads by the time the large buildings look for theirs, which may
    // therefore branch off them.
    CreateSideRoad(BossAreaGridList);
    CreateSideRoad(SpAreaGridList);
}

// All ways are looked for before any is built, so none begins at a neighbour's.
void CityAreaRandomFillCtrl::CreateSideRoad(const std::vector<Pt>& areas) {
    std::vector<Pt> roads;
    for (Pt area : areas) std::ranges::copy(FindSideRoad(*At(area)), std::back_inserter(roads));
    for (Pt pt : roads) SetRoad(pt);
}

std::vector<Pt> CityAreaRandomFillCtrl::FindSideRoad(const SpGridInfo& area) const {
    std::vector<Pt> goals;
    for (auto& offset : area.spInfo.openPointList) {
        // The sum is cut to a whole number, not the offset: x 4 with an offset of -0.5 gives 3.
        Pt goal{static_cast<int>(static_cast<float>(area.Pt.x) + offset.x),
                static_cast<int>(static_cast<float>(area.Pt.y) + offset.y)};
        // Goals on the rim or outside are dropped, as houses stand there. An area left without
        // goals gets no road and no error.
        if (goal.x > 0 && goal.y > 0 && goal.x < last_ && goal.y < last_) goals.push_back(goal);
    }
    if (goals.empty()) return {};

    while (!goals.empty()) {
        AStar search;
        search.InitAStarMap(last_ + 1, last_ + 1);
        for (auto& grid : grids_) {
            auto kind = grid.spInfo.areaType;
            // Ring cells are used but have no type, so a way may cross them.
            if (grid.gridUsed && kind != SpAreaType::None && kind != SpAreaType::Road)
                search.SetGridType(grid.Pt.x, grid.Pt.y, GridType::Obstacle);
        }
        Pt goal = platform::random::Take(goals);
        // Squared distance is enough for comparing. The list must not be empty here, which holds
        // because the main road is laid first.
        Pt start = *std::ranges::min_element(RoadAreaInfoList, {}, [&](Pt road) {
            Pt way = road - goal;
            return way.x * way.x + way.y * way.y;
        });
        if (search.FindPath(start, goal)) return search.AStarPath;
    }
    utils::Debugger::LogError("没有找到路径{0},{1}", area.Pt.x, area.Pt.y);
    return {};
}

// ---- houses

void CityAreaRandomFillCtrl::SetBuild(Pt pt, SpAreaType type, Direction dir) {
    auto& grid = *At(pt);
    grid.gridUsed = true;
    grid.spInfo = {};
    grid.spInfo.areaType = type;
    grid.spInfo.resourceId = platform::random::Any(builds_);
    grid.Dir = dir;
}

void CityAreaRandomFillCtrl::SetDefaultGrass(Pt pt) { SetBuild(pt, SpAreaType::SpBuild, Direction::None); }

// The type decides, not gridUsed, so a house may replace a cell of a ring.
bool CityAreaRandomFillCtrl::CanSetCopy(Pt pt) const {
    auto* grid = At(pt);
    return grid && grid->spInfo.areaType == SpAreaType::None;
}

// The house faces back to its road: one to the right looks left. A cell between two roads keeps
// the facing from the road listed first.
void CityAreaRandomFillCtrl::ConfigCopyBuild() {
    constexpr std::array<std::pair<Pt, Direction>, 4> Sides{
        {{{1, 0}, Direction::Left}, {{-1, 0}, Direction::Right}, {{0, -1}, Direction::Up}, {{0, 1}, Direction::Down}}};
    for (Pt road : RoadAreaInfoList)
        for (auto [step, dir] : Sides)
            if (CanSetCopy(road + step)) SetBuild(road + step, SpAreaType::Copy, dir);
}

void CityAreaRandomFillCtrl::ConfigSplitBossGrid() {
    // Offsets 0 and 1 are the cells of a 2 by 2 area, -1 and 2 its ring. Corners are skipped, as
    // they border on no side of it.
    auto isRim = [](int i) { return i == -1 || i == 2; };
    for (Pt area : BossAreaGridList) {
        for (int i = -1; i <= 2; ++i) {
            for (int j = -1; j <= 2; ++j) {
                if ((isRim(i) && isRim(j)) || !CanSetCopy(area + Pt{i, j})) continue;
                auto dir = i == 2    ? Direction::Left
                           : i == -1 ? Direction::Right
                           : j == 2  ? Direction::Down
                           : j == -1 ? Direction::Up
                                     : Direction::None;
                SetBuild(area + Pt{i, j}, SpAreaType::SpBuild, dir);
            }
        }
    }
}

} // namespace Tessar::OpenCity
