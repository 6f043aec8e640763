/*
 * Furnishes the city's cells with props and keeps track of what gets broken. ConfigDecorateGrid
 * makes a record for a cell that has anchors; its props are made when the cell is first activated,
 * and later just shown or hidden. Filling a cell takes two passes: Plan picks rows and anchors
 * within a weight limit, then Place makes the objects. Broken props leave their group, and once
 * nothing breakable is left a timer runs, driven by OnUpdate. A cell must be configured before it
 * can be activated.
 */
#include "city/city_area_decorate_ctrl.h"

#include <algorithm>

#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "dungeon/decorate.h"
#include "foundation/debugger.h"
#include "platform/core/random.h"
#include "platform/core/time.h"

namespace Tessar::OpenCity {

using platform::Ref;
using platform::SceneObject;

namespace {

// The name of a child goes with the column that lets a row stand there, so a new anchor group
// needs both.
constexpr std::pair<const char*, bool CityDecorateCo::*> AnchorGroups[] = {{"RoadSide", &CityDecorateCo::roadSide},
                                                                           {"RoadInSide", &CityDecorateCo::insideRoad},
                                                                           {"GridInSide", &CityDecorateCo::insideGrid}};
constexpr int Unbreakable = 0; // type of a row

} // namespace

// ---- one cell

CityAreaDecorateGrid::CityAreaDecorateGrid(Build::ICityGrid& cityGrid, Ref<platform::Transform> decorateRoot)
    : areaBlock(std::make_shared<AreaBlockVo>(cityGrid.areaBlock)), pt(cityGrid.pt), root(decorateRoot) {
    for (auto& [name, allowed] : AnchorGroups)
        if (auto anchors = cityGrid.transform()->Find(name)) groups.push_back({allowed, anchors, {}});
}

void CityAreaDecorateGrid::CreateStartDecorate(bool onlyBreakable) {
    // Set at once, so that later visits show these props again and don't plan new ones.
    hasSetStart = true;
    auto rows = DataLoader::Instance().GetCityDecorate();
    std::erase_if(rows, [&](auto& row) {
        bool fits = std::ranges::any_of(groups, [&](auto& group) { return (*row).*group.allowed; });
        return !fits || (onlyBreakable && row->type == Unbreakable);
    });
    while (curDecorateWeight < decorateWeight && !rows.empty()) {
        // The drawn row leaves the list, so each is tried at most once and the loop ends. With 7
        // of 10 used up, a row of size 5 is passed over, and one of size 3 still fits.
        auto row = platform::random::Take(rows);
        if (row->size <= decorateWeight - curDecorateWeight) Plan(row);
    }
    for (auto& group : groups)
        for (auto& prop : group.props) Place(prop);
}

void CityAreaDecorateGrid::Plan(const std::shared_ptr<const CityDecorateCo>& row) {
    std::vector<AnchorGroup*> suitable;
    // Each prop of a group holds an anchor of its own, so fewer props than anchors means that at
    // least one is free below.
    for (auto& group : groups)
        if ((*row).*group.allowed && group.props.size() < group.anchors->Children().size()) suitable.push_back(&group);
    if (suitable.empty()) return utils::Debugger::LogWarning("没有空余位置了");
    auto& group = *platform::random::Any(suitable);
    std::vector<Ref<platform::Transform>> free;
    for (auto* anchor : group.anchors->Children())
        if (!std::ranges::count(group.props, Ref(anchor), &DecorateTransInfo::decorateSetTrans))
            free.emplace_back(anchor);
    group.props.push_back({row, platform::random::Any(free), nullptr});
    curDecorateWeight += row->size;
}

void CityAreaDecorateGrid::Place(DecorateTransInfo& prop) {
    // A prop that has its object is left as it is. One that fails to load stays planned without an
    // object, hence the tests for it elsewhere.
    if (prop.object) return;
    prop.object = ResourceManager::Instance().Instantiate(prop.decorateCo->prefabPath, root);
    if (!prop.object) return; // told by the loader
    auto place = prop.object->transform();
    if (auto decorate = prop.object->GetComponent<Decorate>()) {
        decorate->AreaBlock = areaBlock;
        decorate->Pt = pt;
    }
    place->SetPosition(prop.decorateSetTrans->position());
    place->SetEulerAngles(prop.decorateSetTrans->eulerAngles());
    // The random turn overrides the anchor's angles, so it has to come after them.
    if (prop.decorateCo->canRotate) place->SetLocalEulerAngles({0, platform::random::Range(0.0f, 180.0f), 0});
}

void CityAreaDecorateGrid::SetActive(bool on) {
    for (auto& group : groups)
        for (auto& prop : group.props)
            if (prop.object) prop.object->SetActive(on);
}

void CityAreaDecorateGrid::ActiveGridDecorate() {
    if (hasSetStart) SetActive(true);
    else CreateStartDecorate(false);
}

void CityAreaDecorateGrid::InactiveGridDecorate() { SetActive(false); }

// Props without an object are ruled out before the comparison, so null can't match null. The
// result tells the controller whether to go on searching.
bool CityAreaDecorateGrid::BreakDecorate(Ref<Decorate> decorate) {
    bool found = false;
    for (auto& group : groups)
        found |= std::erase_if(group.props,
                               [&](auto& prop) { return prop.object && prop.object == decorate->gameObject(); }) > 0;
    if (!found) return false;
    // Unbreakable props don't hold back the timer: it starts when just those are left.
    bool anyLeft = std::ranges::any_of(groups, [](auto& group) {
        return std::ranges::any_of(group.props, [](auto& prop) { return prop.decorateCo->type != Unbreakable; });
    });
    if (!anyLeft) {
        isRecovering = true;
        recoveringTimer = 0;
    }
    return true;
}

void CityAreaDecorateGrid::DoUpdate() {
    if (!isRecovering) return;
    recoveringTimer += platform::time::Delta();
    isRecovering = recoveringTimer < RecoverTime;
}

// ---- all of them

Ref<SceneObject> CityAreaDecorateCtrl::DecorateRoot() {
    if (!_decorateRoot) _decorateRoot = SceneObject::Create("CityDecorateRoot");
    return _decorateRoot;
}

void CityAreaDecorateCtrl::ClearDecorate() { decorateMap.Clear(); }

void CityAreaDecorateCtrl::ConfigDecorateGrid(const AreaBlockVo& areaBlock, Build::ICityGrid& cityGrid) {
    int middle = CityAreaBlockManager::Instance().Data->BuildCellSize;
    // Cells without anchors get no record, and later calls for them do nothing.
    bool hasAnchors = std::ranges::any_of(
        AnchorGroups, [&](auto& group) { return cityGrid.transform()->Find(group.first) != nullptr; });
    if (!hasAnchors || cityGrid.pt == Pt{middle, middle}) return; // the hero arrives in the middle
    // The block's entry is made along with its first cell, as the next line uses it without a
    // test.
    if (!decorateMap.Find(areaBlock)) decorateMap.Set(areaBlock, {});
    decorateMap.Find(areaBlock)->Set(cityGrid.pt,
                                     platform::Make<CityAreaDecorateGrid>(cityGrid, DecorateRoot()->transform()));
}

Ref<CityAreaDecorateGrid> CityAreaDecorateCtrl::Find(const AreaBlockVo& areaBlock, Pt pt) {
    auto* grids = decorateMap.Find(areaBlock);
    auto* grid = grids ? grids->Find(pt) : nullptr;
    return grid ? grid->get() : nullptr;
}

void CityAreaDecorateCtrl::ActiveDecorateGrid(const AreaBlockVo& areaBlock, Pt pt) {
    if (auto grid = Find(areaBlock, pt)) grid->ActiveGridDecorate();
}

void CityAreaDecorateCtrl::InactiveDecorateGrid(const AreaBlockVo& areaBlock, Pt pt) {
    if (auto grid = Find(areaBlock, pt)) grid->InactiveGridDecorate();
}

void CityAreaDecorateCtrl::BreakDecorate(Ref<Decorate> decorate) {
    for (auto& [block, grids] : decorateMap)
        for (auto& [pt, grid] : grids)
            if (grid->BreakDecorate(decorate)) return;
}

void CityAreaDecorateCtrl::OnUpdate() {
    // Hidden cells are counted too, so a timer goes on while the hero is elsewhere.
    for (auto& [block, grids] : decorateMap)
        for (auto& [pt, grid] : grids) grid->DoUpdate();
}

} // namespace Tessar::OpenCity
