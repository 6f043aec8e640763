#pragma once
// The open city: a chain of square blocks of cells.

#include <memory>
#include <vector>

#include "app/data/city_config.h"
#include "city/pt.h"
#include "dungeon/point.h"
#include "foundation/ordered_map.h"

namespace Tessar::OpenCity {

// What the dungeon below a building has, besides its start room.
enum class CopyType { None, Fight1, Fight2, Fight3, Tower, HiddenBoss, Crate, Shop, Vehicle, Empty, Boss };

// The dungeon behind a cell's entrance; all 0 where there is none.
struct CopyVo {
    int id = 0; // CityCopy row; 11 is a boss's
    int roomStyleId = 0;
    int roomNum = 0;
    int bossId = 0;
    int playMode = 0;
    int layer = 0; // 0 to 2
    std::vector<int> affixIds;
    bool complete = false;
};

struct GridVo {
    Pt pt;
    Pt parentPt; // where the building over several cells begins; the cell itself on other cells
    SpAreaType type = {};
    int id = 0;    // CityBuild row; 0 for roads and for the further cells of a building
    int width = 0; // cells, of the special building that stands here
    int height = 0;
    Direction dir = {}; // where the building faces
    int bossId = 0;     // of the middle boss; -1 once the way to the final boss is open here
    CopyVo copy;
    bool battleComplete = false; // the road battle is won
};

// Cells that are fought for together.
struct BattleGridVo {
    Pt pt;                              // the leader
    std::vector<Pt> rangePtList;        // leader first
    std::vector<int> rangeDecorateList; // decoration of each cell
    bool Complete = false;
    int DecorateId = 0;
};

// Copies share their cells and battles, and count as the same block.
struct AreaBlockVo {
    using Grids = OrderedMap<Pt, GridVo>;
    using Battles = std::vector<std::shared_ptr<BattleGridVo>>;

    int id = 0;              // from 1 along the chain
    Direction prevLink = {}; // the step from the block before into this one
    Direction postLink = {}; // the step to the next one
    Pt pt;                   // place in the chain
    std::shared_ptr<Grids> gridVos = std::make_shared<Grids>();
    std::shared_ptr<Battles> BattleVos = std::make_shared<Battles>();
    int finalBossId = 0;

    bool operator==(const AreaBlockVo& other) const { return id == other.id; }
};

struct CityVo {
    static constexpr float CellSize = 15; // world units

    int CityId = 0;
    ::CityStyle CityStyle = {};
    int BuildCellSize = 0; // S: a block has 2S + 1 cells on a side
    int InitialAreaBlockNum = 0;
    bool IsEndless = false;
    int CacheIndex = 0; // first block that keeps scene objects
    int HeroIndex = 0;  // block that the hero has reached
    std::vector<AreaBlockVo> AreaBlocks;
    platform::Vector3 position; // where the hero was
    int ReliveTimes = 0;        // revives used here
    int Difficulty = 0;
    int Progress = 0;                     // bosses killed
    std::vector<int64_t> lastCreateTimes; // of the city of difficulty i + 1; server milliseconds, 0 for never
    std::shared_ptr<const CityAreaConfig> config;

    void Init(const OpenCityConfig& cfg, int cityId); // another city, still without blocks
    void ClearAll();                                  // all but the creation times
    void ClearAreas() {
        AreaBlocks.clear();
        HeroIndex = 0;
    }

    // ---- a new city grows: each block is filled as soon as the way to the next one is known

    void InitialAreaBlockData();
    void GenNextAreaBlockData();
    static AreaBlockVo GenNextAreaBlockData(int id, const AreaBlockVo& prev);
    void FinishAreaBlockLastBuild();
    void GenAreaBlockBuild(int index);
    int RandomCityBossId() const; // 0 when the difficulty has none

    int CellCount() const { return 2 * BuildCellSize + 1; }
    int64_t GetLastCreateTime(int difficulty) const { // 0 for never
        bool isKnown = difficulty >= 1 && difficulty <= static_cast<int>(lastCreateTimes.size());
        return isKnown ? lastCreateTimes[difficulty - 1] : 0;
    }
};

} // namespace Tessar::OpenCity

template <> struct std::hash<Tessar::OpenCity::AreaBlockVo> {
    size_t operator()(const Tessar::OpenCity::AreaBlockVo& block) const { return static_cast<size_t>(block.id); }
};
