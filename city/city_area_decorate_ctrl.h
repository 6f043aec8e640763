#pragma once

#include <vector>

#include "city/city_grid.h"

namespace Tessar {

class Decorate;
struct CityDecorateCo;

namespace OpenCity {

// The props of one cell, on the anchors that its template has below "RoadSide", "RoadInSide" and "GridInSide".
class CityAreaDecorateGrid : public platform::Tracked {
public:
    CityAreaDecorateGrid(Build::ICityGrid& cityGrid, platform::Ref<platform::Transform> decorateRoot);

    void ActiveGridDecorate(); // the first time, they are made up
    void InactiveGridDecorate();
    void CreateStartDecorate(bool onlyBreakable);
    bool BreakDecorate(platform::Ref<Decorate> decorate); // false when it isn't one of these
    void DoUpdate();                                      // each frame

    bool isRecovering = false; // everything that can break is broken

private:
    static constexpr int decorateWeight = 10; // that fits on a cell
    static constexpr float RecoverTime = 30;  // seconds

    struct DecorateTransInfo {
        std::shared_ptr<const CityDecorateCo> decorateCo;
        platform::Ref<platform::Transform> decorateSetTrans; // where it stands
        platform::Ref<platform::SceneObject> object;         // null until it is placed
    };
    struct AnchorGroup {
        bool CityDecorateCo::*allowed; // for which props
        platform::Ref<platform::Transform> anchors;
        std::vector<DecorateTransInfo> props;
    };

    void Plan(const std::shared_ptr<const CityDecorateCo>& row);
    void Place(DecorateTransInfo& prop);
    void SetActive(bool on);

    std::shared_ptr<AreaBlockVo> areaBlock;
    Pt pt;
    std::vector<AnchorGroup> groups; // those that the cell has
    platform::Ref<platform::Transform> root;
    int curDecorateWeight = 0;
    float recoveringTimer = 0;
    bool hasSetStart = false;
};

// Props all over the city. So far nobody asks for them.
class CityAreaDecorateCtrl {
public:
    platform::Ref<platform::SceneObject> DecorateRoot();
    void ClearDecorate();                                                              // forgets them
    void ConfigDecorateGrid(const AreaBlockVo& areaBlock, Build::ICityGrid& cityGrid); // if it has anchors
    void ActiveDecorateGrid(const AreaBlockVo& areaBlock, Pt pt);
    void InactiveDecorateGrid(const AreaBlockVo& areaBlock, Pt pt);
    void BreakDecorate(platform::Ref<Decorate> decorate);
    void OnUpdate();                                                               // each frame
    platform::Ref<CityAreaDecorateGrid> Find(const AreaBlockVo& areaBlock, Pt pt); // or null

private:
    OrderedMap<AreaBlockVo, OrderedMap<Pt, platform::Own<CityAreaDecorateGrid>>> decorateMap;
    platform::Ref<platform::SceneObject> _decorateRoot;
};

} // namespace OpenCity
} // namespace Tessar
