/*
 * Shows one part, either built into a weapon or loose in the pack, and offers what fits. Both ways
 * of opening lead to Show, which sets selectPart and owner for the buttons to use later. With an
 * owner the part can be taken out, without one it can be destroyed.
 */
#include "ui/ui_part_select_panel.h"

#include <fmt/format.h>

#include "app/data/item_tables.h"
#include "platform/scene/object.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "ui/item_cell.h"
#include "ui/item_text.h"
#include "ui/ui_click_listener.h"
#include "ui/ui_dialog.h"
#include "ui/ui_equip_grid.h"
#include "ui/ui_item_grid.h"
#include "ui/ui_pack.h"
#include "ui/ui_pack_info_panel.h"

namespace Tessar {

void UIPartSelectPanel::OnCreate() {
    Common::UiClickListener::Get(backdrop)->onClick = {this, &UIPartSelectPanel::CloseSelectPanel};
}

void UIPartSelectPanel::OpenPartSelectPanel(const UIEquipPartIcon& slot) { Show(slot.CurPart, slot.Owner); }
void UIPartSelectPanel::OpenPartSelectPanel(const UIItemGrid& grid) { Show(grid.PackageItem, nullptr); }

void UIPartSelectPanel::Show(const std::shared_ptr<ItemVo>& part, const std::shared_ptr<ItemVo>& weapon) {
    // Without a part or its config the panel keeps its state, open or closed.
    if (!part || !part->config) return;
    selectPart = part;
    owner = weapon;
    auto& row = *part->config;
    cell->Show(*part);
    partName->text = row.name;
    partName->color = ItemCell::QualityColor(row.quality);
    // A loose part is described against the weapon in the info panel, a built-in one against its
    // own. Before any weapon was shown this is null.
    auto shown = gameObject()->GetComponentInParent<UIPack>()->ItemInfoPanel->showItemVo;
    partDes->text = ItemText::Lines(row, weapon ? weapon.get() : shown.get());
    // A nextLvId of zero or less marks the top level, which has no experience to count.
    partExpInfo->text = row.nextLvId > 0 ? fmt::format("经验 {}/{}", part->GetItemComposeExp(), row.lvUpExp) : "已满级";
    uninstallBtn->SetActive(weapon != nullptr);
    destoryBtn->SetActive(!weapon);
    redPoint->SetActive(weapon && PackageMgr::Instance().CheckPartRedPoint(part.get()));
    gameObject()->SetActive(true);
}

void UIPartSelectPanel::CloseSelectPanel() { gameObject()->SetActive(false); }

void UIPartSelectPanel::Uninstall() {
    if (selectPart && owner) PackCtrl::Instance().TosUnloadPart(owner->oid, selectPart->oid);
}

void UIPartSelectPanel::Upgrade() {
    if (!selectPart) return;
    gameObject()->GetComponentInParent<UIPack>()->UIPartUpgradePanel->OpenUpgradePanel(selectPart);
    CloseSelectPanel();
}

void UIPartSelectPanel::Destroy() {
    if (!selectPart) return;
    // Holds the oid and not the panel, so choosing another part meanwhile doesn't change which one
    // is destroyed.
    UIDialog::Show(
        "是否确认销毁物品", [oid = selectPart->oid] { PackCtrl::Instance().TosDiscardItem(oid, 1); }, {}, true);
}

} // namespace Tessar

RECORD(Tessar::UIPartSelectPanel)
