#pragma once
// The layout, light and battles of the open city.

#include <string>
#include <vector>

#include "city/battle_group.h"
#include "city/pt.h"
#include "platform/assets/asset.h"

enum class CityStyle { Habitation, CBD, CitySide, Factory, GKL, CommonBuild = 99 };
ENUM_NAMES(CityStyle, Habitation, CBD, CitySide, Factory, GKL, CommonBuild)

enum class SpAreaType { None, SpBuild, SPBuildEx, Road, Copy, Boss };
ENUM_NAMES(SpAreaType, None, SpBuild, SPBuildEx, Road, Copy, Boss)

// A special area of a block.
struct SpeicalAreaInfo {
    std::string areaName; // nothing reads it yet
    int width = 0;        // cells
    int height = 0;
    SpAreaType areaType = {};
    Tessar::OpenCity::Pt parentPt;                // the cell that owns the others
    int resourceId = 0;                           // its building or template
    int battleConfigId = 0;                       // of a boss's ground: the boss; 0 draws one
    std::vector<platform::Vector2> openPointList; // cells through which it is entered
    FIELDS(SpeicalAreaInfo, areaName, width, height, areaType, parentPt, resourceId, battleConfigId, openPointList)

    // -1 when this area is the larger one, 1 when it is the smaller one: sorting puts large areas first.
    int CompareTo(const SpeicalAreaInfo& other) const {
        int size = width * height, otherSize = other.width * other.height;
        return size == otherSize ? 0 : size > otherSize ? -1 : 1;
    }
};

struct CitySpAreaInfo {
    SpeicalAreaInfo speicalAreaInfo;
    int maxNum = 0; // most copies in one block
    FIELDS(CitySpAreaInfo, speicalAreaInfo, maxNum)
};

struct CityLightingSetting {
    platform::Color ambientColor;
    bool isOpenFog = false;
    platform::Color fogColor{0.5f, 0.5f, 0.5f, 1};
    float startDis = 0; // distance where the fog starts
    float endDis = 0;   // and where it is full
    platform::Color directColor;
    float directIntensity = 1; // of the main light; 0 puts it out and lights the hero's own
    int envFxId = 0;           // nothing reads it yet
    FIELDS(CityLightingSetting, ambientColor, isOpenFog, fogColor, startDis, endDis, directColor, directIntensity,
           envFxId)
};

// "Prefabs/Config/OpenWorld/SpAreaConfig/" + city + ".asset"
struct CityAreaConfig : platform::Asset {
    int id = 0;
    CityStyle cityStyle = {};
    int citySize = 0; // cells from the centre of a block to its edge
    int cityDifficulty = 1;
    int roomCopyBossNum = 2;                       // bosses in its dungeons
    std::vector<CitySpAreaInfo> CityBossAreaInfos; // grounds where bosses wait
    std::vector<CitySpAreaInfo> CitySpAreaInfos;
    ::CityLightingSetting CityLightingSetting;
    FIELDS_OF(CityAreaConfig, platform::Asset, id, cityStyle, citySize, cityDifficulty, roomCopyBossNum,
              CityBossAreaInfos, CitySpAreaInfos, CityLightingSetting)
};

namespace Tessar {

enum class OpenCityBattleGrid { OneGrid = 1, TwoGrid = 2, FourGrid = 4 };
ENUM_NAMES(OpenCityBattleGrid, OneGrid, TwoGrid, FourGrid)

// Numbers of battles for areas of one, two and four cells.
struct OpenCityBattleNum {
    std::vector<int> OneGridBattleNumList, TwoGridBattleNumList, FourGridBattleNumList;
    FIELDS(OpenCityBattleNum, OneGridBattleNumList, TwoGridBattleNumList, FourGridBattleNumList)
};

struct OpenCityConfig {
    bool openCity = true; // the offline test start goes straight to the city
    bool endless = true;
    int cityId = 1;                                // CityAreaConfig of that start
    int areaBlockNum = 3;                          // blocks made when a city starts
    OpenCityBattleGrid cityBattleGridSetting = {}; // largest road battle
    OpenCityBattleNum cityBattleNumCfg;
    int oldAreaBlockCacheCount = 2; // blocks kept behind the hero
    std::vector<int> cityBossSelectIndex;
    float enterBattleRate = 0.5f;  // chance that a cell of road has a fight, 0 to 1
    float runToBattleDis = 10;     // distance from which enemies run into a battle
    float jumpToBattleHeight = 10; // height from which they jump into it
    float cityBossProgress = 0.5f; // progress of the world needed for the road boss
    float cityBossRate = 0.2f;     // its chance, 0 to 1
    int cityBossId = 0;            // below 1 the boss is drawn
    float cityBackDistance = 12;   // the chase's forced run ends when the boss is no further ahead than this
    float brokeStartTime = 0.5f;   // seconds
    float cityBossRoadLoopRate = 0.5f;
    float cityBossCd = 60; // seconds between road bosses
    FIELDS(OpenCityConfig, openCity, endless, cityId, areaBlockNum, cityBattleGridSetting, cityBattleNumCfg,
           oldAreaBlockCacheCount, cityBossSelectIndex, enterBattleRate, runToBattleDis, jumpToBattleHeight,
           cityBossProgress, cityBossRate, cityBossId, cityBackDistance, brokeStartTime, cityBossRoadLoopRate,
           cityBossCd)
};

namespace OpenCity {

// An ambush: "Prefabs/Config/OpenWorld/Battle/" + id + ".asset"
struct CityAreaBattleConfig : platform::Asset {
    int id = 0;
    int battlePointId = 0; // template with the spawn points
    std::vector<BattleGroup> battleGroups;
    int width = 0; // cells
    int height = 0;
    int maxBattleWeaves = 0; // nothing reads it yet
    float recoverTime = 0;   // seconds until the area can fight again; nothing reads it yet
    FIELDS_OF(CityAreaBattleConfig, platform::Asset, id, battlePointId, battleGroups, width, height, maxBattleWeaves,
              recoverTime)
};

} // namespace OpenCity
} // namespace Tessar
