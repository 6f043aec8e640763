/*
 * Lends shield bars to units by guid and takes them back for the next one. ShowMonsterEs fetches a
 * bar from the pool, or builds one when the pool is empty, then places and fills it; hiding
 * returns it. A bar is thus either in the pool or in the map, not in both.
 */
#include "ui/ui_monster_info_ctrl.h"

#include "app/resource_manager.h"
#include "platform/assets/template.h"
#include "platform/ui/image.h"
#include "ui/hud_place.h"

namespace Tessar {

using platform::Image;
using platform::Ref;
using platform::Vector3;

namespace {

// The image is what fills the bar; its parent is the whole.
void Move(Ref<Image> bar, Vector3 place) { bar->transform()->parent()->SetLocalPosition(place); }
void Park(Ref<Image> bar) { Move(bar, {999'999, 999'999, 0}); }

} // namespace

Ref<Image> UIMonsterInfoCtrl::TakeBar() {
    if (!_monsterEsPool.empty()) {
        auto bar = _monsterEsPool.front();
        _monsterEsPool.erase(_monsterEsPool.begin());
        return bar;
    }
    auto prefab = ResourceManager::Instance().SyncLoad<platform::Template>("Prefabs/UI/MonsterEsBar.prefab", 0, true);
    auto bar = prefab ? prefab->Instantiate(transform())->transform()->Find("Bar") : nullptr;
    // Null if the template or its bar is missing. The guid then stays unknown, and the next
    // ShowMonsterEs tries again.
    return bar ? bar->gameObject()->GetComponent<Image>() : nullptr;
}

void UIMonsterInfoCtrl::GiveBack(Ref<Image> bar) {
    Park(bar);
    _monsterEsPool.push_back(bar);
}

void UIMonsterInfoCtrl::ShowMonsterEs(uint32_t guid, bool show, Vector3 position, int es, int esMax) {
    auto known = _monsterEsImages.find(guid);
    if (!show) {
        if (known == _monsterEsImages.end()) return;
        GiveBack(known->second);
        _monsterEsImages.erase(known);
        return;
    }
    if (known == _monsterEsImages.end()) {
        auto bar = TakeBar();
        if (!bar) return;
        known = _monsterEsImages.emplace(guid, bar).first;
    }
    UpdateMonsterEsPos(guid, position);
    // 30 of 120 fills a quarter. A maximum of 0 shows an empty bar instead of dividing by zero.
    known->second->fillAmount = esMax > 0 ? static_cast<float>(es) / static_cast<float>(esMax) : 0;
}

void UIMonsterInfoCtrl::UpdateMonsterEsPos(uint32_t guid, Vector3 position) {
    auto known = _monsterEsImages.find(guid);
    if (known == _monsterEsImages.end()) return;
    // A unit without a place on the screen keeps its bar, which is just parked, so the next update
    // can bring it back.
    if (auto place = PlaceOnScreen(transform(), position, "未能获取UI坐标：{0}")) Move(known->second, {*place, 0});
    else Park(known->second);
}

void UIMonsterInfoCtrl::ClearAllEs() {
    // GiveBack touches the pool alone, so the map may be walked here and is emptied afterwards.
    for (auto& [guid, bar] : _monsterEsImages) GiveBack(bar);
    _monsterEsImages.clear();
}

} // namespace Tessar
