/*
 * Sends the typed code through GiftCtrl; an empty field only brings up a hint and sends nothing.
 */
#include "ui/ui_gift_code.h"

#include "platform/ui/input_field.h"
#include "services/gift_ctrl.h"
#include "ui/tip_helper.h"

namespace Tessar {

void UIGiftCode::Submit() {
    if (codeField->text.empty()) return TipHelper::ShowTip("礼包码不能为空", {1, 1, 1, 1});
    GiftCtrl::Instance().TosGetGift(codeField->text);
}

} // namespace Tessar

RECORD(Tessar::UIGiftCode)
