/*
 * Shows what was won in a row of cells that appear in turn, each with a short flash. ShowAward
 * fills and hides the cells, then builds a sequence that shows them again one by one. _tween holds
 * that sequence, so that a new award or closing the panel can stop it.
 */
#include "ui/ui_get_award_effect.h"

#include <algorithm>

#include "app/data/data_loader.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "services/award_helper.h"
#include "ui/item_cell.h"
#include "ui/ui.h"

namespace Tessar {

namespace tween = platform::tween;

void AwardItem::UpdateItem(const CommonAwardItemVo& award) {
    auto row = DataLoader::Instance().GetItem(award.itemId);
    if (row) cell->Show(*row);
    else cell->Clear();
    // A single item gets no number.
    cell->ShowCount(award.itemNum > 1 ? std::to_string(award.itemNum) : "");
    cell->badge->SetActive(award.isNew);
}

void AwardItem::ShowEffect() {
    // An earlier flash would go on changing the same alpha.
    tween::Kill(effect);
    effect->gameObject()->SetActive(true);
    effect->color = {1, 1, 1, 0};
    tween::Sequence()
        .Append(tween::Fade(effect, 0.9f, 0.2f))
        .Append(tween::Fade(effect, 0, 0.5f))
        .SetUnscaled()
        .OnComplete([effect = effect] {
            if (effect) effect->gameObject()->SetActive(false);
        });
}

void UIGetAwardEffect::ShowAward(const CommonAwardVo& award) {
    constexpr size_t Most = 10;
    constexpr float Pause = 0.2f; // seconds before each
    _tween.Kill();
    auto all = AwardHelper::ToFullList(award);
    all.resize(std::min(all.size(), Most));
    _itemContainer->Fill(all, [](AwardItem& item, const CommonAwardItemVo& won) { item.UpdateItem(won); });
    tween::Sequence reveal;
    for (int i = 0; i < _itemContainer->Count(); ++i) {
        auto item = _itemContainer->At<AwardItem>(i);
        item->gameObject()->SetActive(false);
        // The waits add up: the first item appears after 0.2 seconds, the tenth after 2.
        reveal.Wait(Pause).Call([item] {
            // The cell may be gone by the time its turn comes.
            if (!item) return;
            item->gameObject()->SetActive(true);
            item->ShowEffect();
        });
    }
    _tween = reveal.SetUnscaled();
}

void UIGetAwardEffect::OnOkClick() {
    _tween.Kill();
    UI::Close(UI::GetAwardEffect);
}

} // namespace Tessar

RECORD(Tessar::AwardItem)
RECORD(Tessar::UIGetAwardEffect)
