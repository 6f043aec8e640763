/*
 * Fills the panel with a style picture, the affixes with their related award affixes, and the
 * slots for keys. UpdateView sets all of it anew and empties the slots; UpdateKey then puts a
 * chosen item into one of them and closes the pack.
 */
#include "ui/ui_copy.h"

#include "app/data/affix_config.h"
#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "combat/effects/affix_helper.h"
#include "foundation/color_util.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "ui/key_view.h"
#include "ui/ui.h"

namespace Tessar {

namespace {

void Show(platform::Text& text, const AffixConfig& affix) {
    text.text = affix.desc;
    text.color = ColorUtil::GetColorByQuality(static_cast<int>(affix.quality) + 1); // colours count from 1
}

} // namespace

void UICopy::OnCreate() {
    // Each slot's object needs a Button, as the listener is added without a check.
    for (auto& slot : KeyViews)
        slot->gameObject()->GetComponent<platform::Button>()->AddListener({slot.get(), &KeyView::OnClick});
}

void UICopy::UpdateView(int style, const std::vector<int>& affixIds) {
    // The order matches Styles: style 5 shows the first picture, 1 the second and 10 the third.
    // Any other style disables the image.
    constexpr int Known[] = {5, 1, 10};
    _styleImg->sprite = {};
    for (size_t i = 0; i < Styles.size() && i < std::size(Known); ++i)
        if (style == Known[i]) _styleImg->sprite = Styles[i];
    _styleImg->SetEnabled(std::ranges::count(Known, style) > 0);

    using Battle::Affix::AffixHelper;
    for (size_t row = 0; row < _copyAffixTxts.size(); ++row) {
        // One row index serves both lists, so there must be at least as many award texts as affix
        // texts. Both are blanked first, which leaves rows beyond the given ids empty.
        auto &text = *_copyAffixTxts[row], &award = *_awardAffixTxts[row];
        text.text = award.text = "";
        if (row >= affixIds.size()) continue;
        if (auto affix = AffixHelper::GetAffixConfig(affixIds[row])) Show(text, *affix);
        auto related = DataLoader::Instance().GetCityAwardAffix(affixIds[row]);
        if (!related) continue;
        if (auto affix = AffixHelper::GetAffixConfig(related->relateAffix)) {
            Show(award, *affix);
        } else {
            // An award affix without a config shows its id in red, such as 奖励词缀12未配置 for 12,
            // instead of leaving the row blank.
            award.text = "奖励词缀" + std::to_string(related->relateAffix) + "未配置";
            award.color = platform::Color(1, 0, 0, 1);
        }
    }
    for (auto& slot : KeyViews) slot->UpdateItem(nullptr);
}

void UICopy::UpdateKey(std::shared_ptr<ItemVo> keyItem) {
    if (KeyViews.empty()) return;
    // With a single item the slot that holds it is emptied first, so choosing it again moves it;
    // with two or more, both slots may keep it.
    for (auto& slot : KeyViews)
        if (slot->item == keyItem && keyItem->itemNum < 2) slot->UpdateItem(nullptr); // it can't be in both
    // The slot whose index is clickKeyIndex comes first, then the first one without an item, and
    // at last the first slot, whose item is replaced.
    auto chosen = std::ranges::find(KeyViews, clickKeyIndex, [](auto& slot) { return slot->index; });
    if (chosen == KeyViews.end()) chosen = std::ranges::find(KeyViews, nullptr, [](auto& slot) { return slot->item; });
    if (chosen == KeyViews.end()) chosen = KeyViews.begin();
    (*chosen)->UpdateItem(std::move(keyItem));
    UI::Close(UI::UIPACK); // it was open for this choice
}

} // namespace Tessar

RECORD(Tessar::UICopy)
