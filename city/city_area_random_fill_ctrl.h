#pragma once

#include "city/city_vo.h"
#include "city/zone.h"

namespace Tessar::OpenCity {

// A cell while its block is being laid out.
struct SpGridInfo {
    SpeicalAreaInfo spInfo; // what stands there
    bool gridUsed = false;
    OpenCity::Pt Pt;
    Direction Dir = {}; // where that faces
};

// Lays out one block: first the areas of bosses and large buildings, then roads to all of them, then houses along the
// roads. Call the steps in this order.
class CityAreaRandomFillCtrl {
public:
    CityAreaRandomFillCtrl(const AreaBlockVo& block, std::shared_ptr<const CityAreaConfig> config);

    void SplitBossArea(); // the first four each in their own quarter
    void SplitSpArea();
    void ConfigAreaRoad();      // from the block before to the next one, with side roads; and the rim of houses
    void ConfigCopyBuild();     // houses wherever there is still room beside a road
    void ConfigSplitBossGrid(); // and around the areas of bosses

    const std::vector<SpGridInfo>& AreaGridInfo() const { return grids_; } // column by column, each from below
    const std::vector<int>& Builds() const { return builds_; } // CityBuild rows of houses that suit the city
    static int DefaultBuild(CityStyle style);                  // fills the cells that nothing faces

private:
    void ReadCityAreaConfig();
    void ConfigCitySplitZone();
    void InitBossZone();
    void SplitSpGrid(const std::vector<SpeicalAreaInfo>& areas);
    void PutDown(const SpeicalAreaInfo& area, const Zone& room);
    void SetRoad(Pt pt);
    void SetDefaultGrass(Pt pt);
    void CreateSideRoad(const std::vector<Pt>& areas);
    std::vector<Pt> FindSideRoad(const SpGridInfo& area) const; // empty when there is no way
    bool CanSetCopy(Pt pt) const;
    void SetBuild(Pt pt, SpAreaType type, Direction dir); // a house of one cell
    SpGridInfo* At(Pt pt);                                // null outside of the block
    const SpGridInfo* At(Pt pt) const { return const_cast<CityAreaRandomFillCtrl*>(this)->At(pt); }

    AreaBlockVo _areaBlock;
    std::shared_ptr<const CityAreaConfig> config_;
    int last_; // 2S: the highest coordinate
    std::vector<SpeicalAreaInfo> _bossAreaInfoList, _spAreaInfoList;
    std::vector<SpGridInfo> grids_;
    std::vector<Pt> BossAreaGridList, SpAreaGridList; // where they begin
    std::vector<Pt> RoadAreaInfoList;
    std::vector<Zone> zones;          // still free; they overlap
    std::vector<Zone> bossBorthZones; // the quarters
    size_t curCityBossIndex = 0;      // the next quarter
    std::vector<int> builds_;         // CityBuild rows: houses of one cell that suit the city
};

} // namespace Tessar::OpenCity
