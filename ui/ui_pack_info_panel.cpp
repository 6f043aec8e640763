/*
 * Fills the pack's view of one weapon from its item, its config and its row in the weapon table.
 * ShowEquipInfo keeps the item in showItemVo; the red point and both buttons then work on that
 * one, so a weapon has to be shown before either is tapped. The part icons are made once and given
 * new parts for each weapon.
 */
#include "ui/ui_pack_info_panel.h"

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_ctrl.h"
#include "platform/scene/object.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "ui/affix_lines.h"
#include "ui/item_cell.h"
#include "ui/item_text.h"
#include "ui/ui_dialog.h"
#include "ui/ui_equip_grid.h"
#include "ui/ui_pack.h"
#include "units/player.h"

namespace Tessar {

namespace {

// The figures and two lines of words: there is room for no more.
std::string ThreeLines(std::string text) {
    // Two passes turn the first two bars into line breaks, and the return cuts at the third:
    // "a|b|c|d" gives a, b and c on lines of their own. With fewer bars find gives npos, and the
    // text stays whole.
    for (int line = 1; line < 3; ++line)
        if (auto end = text.find('|'); end != text.npos) text[end] = '\n';
    return text.substr(0, text.find('|'));
}

} // namespace

// An item without config or weapon data leaves the panel as it was, showItemVo included.
void UIPackInfoPanel::ShowEquipInfo(const std::shared_ptr<ItemVo>& weapon) {
    if (!weapon->config || !weapon->weapon) return;
    showItemVo = weapon;
    auto& item = *weapon->config;
    // A type without a row still shows: it gets no summary, no affixes and a star count of zero.
    auto row = DataLoader::Instance().GetWeapon(item.pType);
    itemName->text = item.name;
    itemName->color = ItemCell::QualityColor(item.quality);
    itemIcon->sprite = item.icon;
    itemInfo->text = ThreeLines(ItemText::Of(item));
    itemAbsInfo->text = row ? row->abstractInfo : "";

    auto affixes = row ? row->tempAffixIds : std::vector<int>();
    stars->text = ItemCell::Stars(affixes.size());
    AffixLines::Show(*affixRoot, affixes);
    ShowWeaponParts(weapon);
    auto hero = GameContext::hero;
    // A negative index means that the hero doesn't carry this weapon; one that he carries can't be
    // sold from here.
    sellBtn->SetActive(!hero || hero->WeaponCtrl->GetWeaponIndexByOid(weapon->oid) < 0);
    gameObject()->SetActive(true);
    // Comes last, since it reads showItemVo and the parts that the icons have just been given.
    CheckRedPoint();
}

void UIPackInfoPanel::MakePartIcons() {
    constexpr int MostParts = 6;
    partListRoot->SetCount(MostParts);
    for (int slot = 0; slot < MostParts; ++slot) {
        EquipPartIcons.push_back(partListRoot->At<UIEquipPartIcon>(slot));
        EquipPartIcons.back()->indexInOnwer = slot;
    }
}

void UIPackInfoPanel::ShowWeaponParts(const std::shared_ptr<ItemVo>& weapon) {
    if (EquipPartIcons.empty()) MakePartIcons();
    auto& parts = weapon->weapon->parts;
    for (size_t slot = 0; slot < EquipPartIcons.size(); ++slot) {
        auto& icon = *EquipPartIcons[slot];
        icon.Owner = weapon;
        // A weapon with four parts shows icons 0 to 3; 4 and 5 are hidden and get null, so that
        // they don't keep a part of the weapon before.
        icon.gameObject()->SetActive(slot < parts.size());
        icon.UpdatePart(slot < parts.size() ? parts[slot] : nullptr);
    }
}

void UIPackInfoPanel::CheckRedPoint() {
    redPoint->SetActive(showItemVo && PackageMgr::Instance().CheckWeaponCanUpgrade(*showItemVo));
    for (auto& icon : EquipPartIcons) icon->CheckRedPoint();
}

void UIPackInfoPanel::HideInfoPanel() { gameObject()->SetActive(false); }

void UIPackInfoPanel::Sell() {
    // The oid is copied when the question is asked, so the answer sells that weapon even if
    // another is shown by then.
    UIDialog::Show(
        "是否确认出售武器",
        [self = platform::Ref(this), oid = showItemVo->oid] {
            if (self) self->HideInfoPanel();
            PackCtrl::Instance().TosSellItem(oid, 1);
        },
        {}, true);
}

void UIPackInfoPanel::Upgrade() {
    gameObject()->GetComponentInParent<UIPack>()->UIPartUpgradePanel->OpenUpgradePanel(showItemVo);
}

} // namespace Tessar

RECORD(Tessar::UIPackInfoPanel)
