/*
 * Shows the key in a slot with its affix's description, and on a click opens the pack. The slot's
 * index is left in the parent view before the pack opens.
 */
#include "ui/key_view.h"

#include "app/data/affix_config.h"
#include "combat/effects/affix_helper.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "ui/ui.h"
#include "ui/ui_copy.h"
#include "ui/ui_dialog.h"

namespace Tessar {

void KeyView::UpdateItem(std::shared_ptr<ItemVo> keyItem) {
    item = std::move(keyItem);
    _keyIcon->sprite = item ? parentView->Key : parentView->KeySlot;
    // An empty slot, an item without key data or an unknown affix clears the words of the key
    // before.
    auto affix = item && item->key ? Battle::Affix::AffixHelper::GetAffixConfig(item->key->affixId) : nullptr;
    _keyText->text = affix ? affix->desc : "";
}

void KeyView::OnClick() {
    if (PackageMgr::Instance().GetItemCountByType(ItemType::Key) <= 0) return UIDialog::Show("背包中没有钥匙");
    parentView->clickKeyIndex = index;
    UI::Open(UI::UIPACK);
}

} // namespace Tessar

RECORD(Tessar::KeyView)
