/*
 * Lets the player feed items from the pack to a weapon or part and previews the result.
 * OpenUpgradePanel sets upgradeItem, which the other panel methods rely on, then fills the cells
 * with materials. Each cell reports its selection to the panel, which keeps the list and the sums
 * of cost and experience and redraws the preview after each change. OnUpgradeClick sends the ids
 * to PackCtrl and clears the selection.
 */
#include "ui/ui_item_upgrade_panel.h"

#include <algorithm>
#include <fmt/format.h>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "platform/scene/object.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "ui/item_cell.h"
#include "ui/item_text.h"
#include "ui/tip_helper.h"
#include "ui/ui_pack.h"

namespace Tessar {

// ---- its cards and cells

void UpgradeItem::SetUpgradeInfo(int itemId) {
    auto row = DataLoader::Instance().GetItem(itemId);
    // An unknown id leaves the card as it was.
    if (!row) return;
    bool isWeapon = row->gType == ItemType::Weapon;
    cell->Show(*row);
    partName->text = row->name;
    partName->color = ItemCell::QualityColor(row->quality);
    auto damage = isWeapon ? ItemText::Damage(*row) : "";
    partDes->text = !isWeapon ? ItemText::Lines(*row) : damage.empty() ? "组件槽" : damage + " · 组件槽";
    // Set for parts too, so that a card which showed a weapon before loses its slots.
    holeRoot->SetCount(isWeapon ? ItemHelper::GetWeaponHole(row->quality) : 0);
}

void SelectItem::ShowPackItem(const std::shared_ptr<ItemVo>& item) {
    packageItem = item;
    cell->Show(*item);
    if (item->weapon) cell->ShowStars(item->weapon->affixIds.size()); // its own ones
    // Resets only the cell and doesn't tell the panel: SelectParts has emptied the selection
    // before it fills the cells.
    isSelected = false;
    selectObj->SetActive(false);
}

void SelectItem::OnSelect() {
    // The panel has the last word; an item that it refuses stays unmarked.
    if (isSelected || !gameObject()->GetComponentInParent<UIItemUpgradePanel>()->AddSelectItem(packageItem)) return;
    isSelected = true;
    selectObj->SetActive(true);
}

void SelectItem::OnUnSelect() {
    if (!isSelected) return;
    isSelected = false;
    selectObj->SetActive(false);
    gameObject()->GetComponentInParent<UIItemUpgradePanel>()->RemoveSelectItem(packageItem);
}

void SelectItem::Toggle() { isSelected ? OnUnSelect() : OnSelect(); }

// ---- the panel

namespace {

// Only the words of the hint. Which items really serve is decided by PackageMgr::IsMaterial.
const char* MaterialsFor(const ItemCo& upgraded) {
    if (upgraded.gType == ItemType::Part) return "组件要用别的组件升级";
    auto kind = DataLoader::Instance().GetWeapon(upgraded.pType);
    return kind && !kind->tempAffixIds.empty() ? "带★的武器要用别的带★武器升级" : "要用不带★的武器升级，新兵手枪不算";
}

// A row without experience to gain gives an empty bar instead of a division by 0.
float Part(int of, int whole) { return whole > 0 ? static_cast<float>(of) / static_cast<float>(whole) : 0; }

} // namespace

void UIItemUpgradePanel::OpenUpgradePanel(const std::shared_ptr<ItemVo>& item) {
    if (!item || !item->config) return;
    upgradeItem = item;
    gameObject()->SetActive(true);
    bool grows = item->config->nextLvId > 0;
    for (auto& part : {allSelectBtn, upgradeBtn, hint}) part->SetActive(grows);
    curItemInfo->SetUpgradeInfo(item->config->id);
    // Has to come first, since it sets the sums to 0 that ShowSelection reads.
    SelectParts();
    ShowSelection();
}

void UIItemUpgradePanel::Hide() { gameObject()->SetActive(false); }

void UIItemUpgradePanel::SelectParts() {
    selectedItems.clear();
    costGoldNum = totalAddExp = 0;
    std::vector<std::shared_ptr<ItemVo>> materials;
    for (auto& item : PackageMgr::Instance().playerPackageItems)
        if (item && PackageMgr::IsMaterial(*item, *upgradeItem)) materials.push_back(item);
    std::ranges::stable_sort(materials, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
    // Cut after sorting, so that the first in CompareTo's order remain. The min keeps resize from
    // adding null items when there are fewer.
    materials.resize(std::min<size_t>(materials.size(), MAXSELECTNUM));
    noneSelectTip->text = std::string("背包里没有可用的材料\n") + MaterialsFor(*upgradeItem->config);
    selectItems->Fill(materials,
                      [](SelectItem& cell, const std::shared_ptr<ItemVo>& item) { cell.ShowPackItem(item); });
}

void UIItemUpgradePanel::ShowSelection() {
    auto& row = *upgradeItem->config;
    int exp = upgradeItem->GetItemComposeExp();
    costGoldText->text = std::to_string(costGoldNum);
    nextLvItemInfo->SetUpgradeInfo(AddExpUpLevelPart(totalAddExp)->itemId);
    curExpSlider->fillAmount = Part(exp, row.lvUpExp);
    addExSlider->fillAmount = std::min(Part(exp + totalAddExp, row.lvUpExp), 1.0f);
    if (row.nextLvId <= 0) expText->text = "已满级";
    else
        expText->text = totalAddExp ? fmt::format("{} + {} / {}", exp, totalAddExp, row.lvUpExp)
                                    : fmt::format("{} / {}", exp, row.lvUpExp);
}

bool UIItemUpgradePanel::AddSelectItem(const std::shared_ptr<ItemVo>& item) {
    auto& row = *upgradeItem->config;
    if (row.nextLvId <= 0) {
        // AllSelect asks once for each cell, which would repeat the tip as often.
        if (!isAllSelect) TipHelper::ShowTip("经验值已满", {1, 1, 1, 1});
        return false;
    }
    // Selecting all stops when one level is paid for. With 30 of 100 reached and materials of 40
    // each, two are taken and the third is refused, as 80 covers the missing 70. By hand the
    // player may add more.
    if (isAllSelect && totalAddExp >= row.lvUpExp - upgradeItem->GetItemComposeExp()) return false;
    costGoldNum += item->config->addCost;
    totalAddExp += item->config->addExp;
    selectedItems.push_back(item);
    ShowSelection();
    return true;
}

void UIItemUpgradePanel::RemoveSelectItem(const std::shared_ptr<ItemVo>& item) {
    // An item that isn't in the list must leave the sums alone.
    if (!std::erase(selectedItems, item)) return;
    costGoldNum -= item->config->addCost;
    totalAddExp -= item->config->addExp;
    ShowSelection();
}

// Works on a clone, so the preview doesn't touch the item itself. If the levels need 100 and then
// 200, a total of 350 passes both and leaves 50 on the third. A total of 30 reaches nothing, yet
// the next level is returned with 0, because the card should show what comes next. At the last
// level the clone comes back with its own level.
std::shared_ptr<ItemVo> UIItemUpgradePanel::AddExpUpLevelPart(int exp) const {
    auto grown = upgradeItem->Clone();
    exp += grown->GetItemComposeExp();
    for (;;) {
        auto next = grown->config->nextLvId > 0 ? DataLoader::Instance().GetItem(grown->config->nextLvId) : nullptr;
        bool first = grown->itemId == upgradeItem->itemId; // its next level shows in any case
        if (!next || (exp < grown->config->lvUpExp && !first)) break;
        bool reached = exp >= grown->config->lvUpExp;
        exp = reached ? exp - grown->config->lvUpExp : 0;
        grown->config = next;
        grown->itemId = next->id;
        if (!reached || exp <= 0) break;
    }
    grown->SetItemComposeExp(exp);
    return grown;
}

void UIItemUpgradePanel::AllSelect() {
    isAllSelect = true;
    // OnSelect passes over cells that are already selected, so nothing is counted twice.
    for (int i = 0; i < selectItems->Count(); ++i) selectItems->At<SelectItem>(i)->OnSelect();
    isAllSelect = false;
}

void UIItemUpgradePanel::OnUpgradeClick() {
    if (selectedItems.empty()) return TipHelper::ShowTip("请先选择材料", {1, 1, 1, 1});
    std::vector<int> oids;
    // The ids are gathered before the loop at the end, which empties selectedItems.
    for (auto& item : selectedItems) oids.push_back(item->oid);
    if (upgradeItem->config->gType == ItemType::Weapon) {
        PackCtrl::Instance().TosUpgradeWeapon(upgradeItem->oid, oids);
    } else {
        auto weapon = gameObject()->GetComponentInParent<UIPack>()->ItemInfoPanel->showItemVo;
        // A part that sits in the weapon on the info panel is sent with that weapon's id, any
        // other with 0.
        bool mounted = weapon && std::ranges::count(weapon->weapon->parts, upgradeItem);
        PackCtrl::Instance().TosUpgradePart(mounted ? weapon->oid : 0, upgradeItem->oid, oids);
    }
    // Goes through the cells, so that their marks, the sums and the preview are all taken back
    // together.
    for (int i = 0; i < selectItems->Count(); ++i) selectItems->At<SelectItem>(i)->OnUnSelect();
}

} // namespace Tessar

RECORD(Tessar::UpgradeItem)
RECORD(Tessar::SelectItem)
RECORD(Tessar::UIItemUpgradePanel)
