/*
 * Keeps the panels in a pool by name and shows or hides them through their UIBehaviour, or by
 * SetActive when there is none or the caller wants none. Open finds or makes a panel, shows it and
 * then sorts it among its siblings, so that what has to be answered stays in front of the
 * controls. Hiding everything follows Holds::panels: HeedHolds compares it with hasHide, HideShown
 * notes the open panels in uiStateMap, and ShowHidden opens them from there. Init has to come
 * before the first panel is attached, since root is the default parent.
 */
#include "ui/ui.h"

#include <algorithm>
#include <vector>

#include "app/holds.h"
#include "app/resource_manager.h"
#include "foundation/ui_behaviour.h"
#include "ui/ui_dialog.h"
#include "ui/ui_mask.h"
#include "ui/widgets.h"

namespace Tessar {
namespace {

struct Panel {
    std::string name;
    // Becomes null when the panel is destroyed elsewhere, while the entry stays in the pool; users
    // of the pool have to check it.
    UI::Object object;
};
std::vector<Panel> pool; // in the order in which they were made

std::vector<std::string> uiStateMap; // what was open when all was hidden
bool hasHide = false;
Hold story{Holds::panels};

// Whoever opens or closes a panel while all are hidden decides about it: it doesn't come back with the others.
void TakeOver(const std::string& name) {
    if (hasHide) std::erase(uiStateMap, name);
}

bool IsLastMessage(const std::string& name) {
    auto dialog = name == UI::Dialog ? UI::Panel<UIDialog>() : nullptr;
    return dialog && dialog->IsLast();
}

// The player sees to it before anything goes on.
bool Covers(const UI::Object& panel) { return panel && panel->activeSelf() && panel->GetComponent<StopsTime>(); }

bool StaysWhenAllHide(const Panel& panel) {
    auto& [name, object] = panel;
    return name == UI::UIMASK || name == UI::UIBroadcastTip || name == UI::Mail || Covers(object);
}

// The controls of the place lie below whatever covers it.
void KeepPlaceBehind(const std::string& opened) {
    constexpr const char* OfPlace[] = {UI::MAIN, UI::HUD, UI::MINI_MAP, UI::Copy, UI::UITimeLine, UI::BOSS_WARNING};
    auto object = UI::Get(opened);
    if (!object || !std::ranges::count(OfPlace, opened)) return;
    auto panel = object->transform();
    // Starts from the panel's own place, so it only ever moves back. With the panel at 5 and
    // covering ones at 2 and 4, it goes to 2 and ends up behind both.
    int lowest = panel->SiblingIndex();
    for (auto& other : pool)
        if (Covers(other.object)) lowest = std::min(lowest, other.object->transform()->SiblingIndex());
    panel->SetSiblingIndex(lowest);
}

// A message is answered before a hint of the tutorial is followed, and the last one before anything else.
void KeepInFront(const std::string& opened) {
    KeepPlaceBehind(opened);
    if (UI::IsOpened(UI::Dialog) && (opened == UI::UIGuide || IsLastMessage(UI::Dialog)))
        UI::Get(UI::Dialog)->transform()->SetAsLastSibling();
}

void HideShown() {
    uiStateMap.clear();
    auto panels = pool; // closing one may make another
    for (auto& panel : panels) {
        auto& [name, object] = panel;
        if (!object || StaysWhenAllHide(panel)) continue;
        if (auto behaviour = object->GetComponent<UIBehaviour>()) {
            // Noted before Close, which may deactivate the panel; one that was closed already must
            // not come back later.
            if (object->activeSelf()) uiStateMap.push_back(name);
            behaviour->Close();
        } else {
            object->SetActive(false);
        }
    }
}

void ShowHidden() {
    // A copy, because hasHide is still true here: a panel that opens or closes others through UI
    // makes TakeOver erase from uiStateMap during the loop.
    auto names = uiStateMap;
    for (auto& name : names) {
        if (auto behaviour = UI::GetBehaviour<UIBehaviour>(name)) behaviour->Open();
        KeepInFront(name);
    }
}

} // namespace

UI::Object UI::sceneObject;
platform::Ref<platform::Transform> UI::root;

void UI::Init() {
    // When the prefab couldn't be made, sceneObject stays null and a later call tries again.
    if (sceneObject) return;
    sceneObject = ResourceManager::Instance().Instantiate("Prefabs/UI/UI.prefab");
    if (!sceneObject) return;
    sceneObject->KeepAcrossScenes();
    root = sceneObject->transform()->Find("Canvas");
}

UI::Object UI::Open(const std::string& name, platform::Ref<platform::Transform> parent, bool needBehaviour,
                    const std::any& extraParam) {
    auto panel = Get(name);
    // The parent counts only when the panel is made; one from the pool stays where it was
    // attached.
    if (!panel) {
        panel = Create(name);
        if (!panel) return nullptr;
        Cache(name, panel);
        Attach(panel, parent);
    }
    TakeOver(name);
    auto behaviour = needBehaviour ? panel->GetComponent<UIBehaviour>() : nullptr;
    if (behaviour) {
        behaviour->Open(extraParam);
    } else {
        panel->transform()->SetAsLastSibling();
        panel->SetActive(true);
    }
    // Comes after the panel was shown, because opening may have moved it to the front and the
    // order has to be corrected from there.
    KeepInFront(name);
    return panel;
}

void UI::OpenMask(platform::Action action) {
    Open(UIMASK);
    if (auto mask = GetBehaviour<Tessar::UIMask>(UIMASK)) mask->SetHideMaskAction(std::move(action));
}

void UI::Close(const std::string& name, bool needBehaviour) {
    // Comes before the lookup and also matters for a panel that is hidden already: it is struck
    // from those that will return.
    TakeOver(name);
    auto panel = Get(name);
    if (!panel) return;
    auto behaviour = needBehaviour ? panel->GetComponent<UIBehaviour>() : nullptr;
    if (behaviour) behaviour->Close();
    else panel->SetActive(false);
}

void UI::Dispose(const std::string& name) {
    if (auto panel = Get(name)) panel->Destroy();
    Remove(name);
}

void UI::Toggle(const std::string& name) {
    if (IsOpened(name)) Close(name);
    else Open(name);
}

bool UI::IsOpened(const std::string& name) {
    auto panel = Get(name);
    return panel && panel->activeSelf();
}

// Null stands both for a name that was never made and for a panel that was destroyed since, so
// Open makes a new one in either case.
UI::Object UI::Get(const std::string& name) {
    auto panel = std::ranges::find(pool, name, &Panel::name);
    return panel == pool.end() ? nullptr : panel->object.get();
}

UI::Object UI::GetCreate(const std::string& name) {
    if (auto panel = Get(name)) return panel;
    auto panel = Create(name);
    if (!panel) return nullptr;
    Cache(name, panel);
    Attach(panel);
    panel->SetActive(false);
    return panel;
}

UI::Object UI::Create(const std::string& name) {
    return ResourceManager::Instance().Instantiate("Prefabs/UI/" + name + ".prefab");
}

void UI::Attach(Object ui, platform::Ref<platform::Transform> parent) {
    ui->transform()->SetParent(parent ? parent : root, false);
}

void UI::Cache(const std::string& name, Object ui) {
    // A living panel keeps its entry and the new object isn't stored, so there is one entry for a
    // name.
    if (Get(name)) return;
    Remove(name); // one that was destroyed behind our back
    pool.push_back({name, ui});
}

void UI::Remove(const std::string& name) {
    std::erase_if(pool, [&](auto& panel) { return panel.name == name; });
}
void UI::Clear() { pool.clear(); }

void UI::HideAll() { story.Take(); }

// Giving back the story's hold is enough when it has one, as HeedHolds then decides whether others
// still hide the panels. Without it, and with hasHide already cleared by ClearHideFlag, the noted
// panels are opened directly.
void UI::RecoverAllUI() {
    if (story.Taken()) story.Release();
    else if (!hasHide) ShowHidden();
}

void UI::ClearHideFlag() {
    // Cleared before the holds end: a HeedHolds that runs then finds both sides false and doesn't
    // open the hidden panels.
    hasHide = false;
    Holds::panels.EndAll();
}

void UI::HeedHolds() {
    if (Holds::panels.Any() == hasHide) return;
    if (!hasHide) HideShown();
    else ShowHidden();
    // Changes only after the panels were handled. While HideShown closes them TakeOver does
    // nothing, so the names just noted aren't lost.
    hasHide = !hasHide;
}

void UI::ClosePages() {
    // A copy, since closing a panel may add to the pool or remove from it.
    auto panels = pool;
    for (auto& [name, object] : panels)
        if (Covers(object) && name != Dialog && name != GetAwardEffect) Close(name);
}

void UI::CloseAll() {
    ClearHideFlag();
    auto panels = pool;
    for (auto& [name, object] : panels)
        if (object && name != UI::UIMASK && name != UI::UIBroadcastTip) Close(name);
    // With hasHide false, Close leaves the noted names alone; without this, RecoverAllUI could
    // bring back panels of the former player.
    uiStateMap.clear();
}

void UI::Reset() {
    pool.clear();
    uiStateMap.clear();
    ClearHideFlag();
    sceneObject = nullptr;
    root = nullptr;
}

} // namespace Tessar
