/*
 * Shows one part's icon and a mask that shrinks while its cooldown runs. SetCdInfo starts the
 * cooldown, OnFrame advances it by the frame's time, and ClearCd ends it.
 */
#include "ui/ui_part.h"

#include <fmt/format.h>

#include "app/data/affix_config.h"
#include "combat/weapons/part.h"
#include "platform/core/time.h"
#include "platform/scene/object.h"
#include "platform/ui/image.h"
#include "ui/item_cell.h"
#include "ui/ui_dialog.h"

namespace Tessar {

void UIPart::UpdatePart(platform::Ref<Part> part) {
    _part = part;
    bool shown = part && part->CfgData;
    gameObject()->SetActive(shown);
    if (!shown) return;
    _icon->sprite = part->CfgData->icon;
    _icon->color = ItemCell::QualityColor(part->CfgData->level);
}

void UIPart::SetCdInfo(float past, float cd) {
    cdPastTime = past;
    cdTime = cd;
    // A cooldown that is over starts nothing; a mask still up from before goes with the next frame
    // that takes any time.
    if (past >= cd) return;
    isInCd = true;
    _partBgMask->gameObject()->SetActive(true);
    // With 3 of 12 seconds past, the mask covers 0.75 of the icon.
    _partBgMask->fillAmount = 1 - past / cd;
}

void UIPart::ClearCd() {
    isInCd = false;
    _partBgMask->gameObject()->SetActive(false);
}

void UIPart::OnFrame() {
    if (!isInCd) return;
    cdPastTime += platform::time::Delta();
    if (cdPastTime > cdTime) ClearCd();
    else _partBgMask->fillAmount = 1 - cdPastTime / cdTime;
}

void UIPart::ShowName() {
    if (_part) UIDialog::Show(fmt::format("已装备{}的组件", _part->CfgData->name));
}

} // namespace Tessar

RECORD(Tessar::UIPart)
