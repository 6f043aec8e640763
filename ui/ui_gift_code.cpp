#include "ui/ui_gift_code.h"

#include "foundation/debugger.h"
#include "platform/ui/input_field.h"
#include "services/gift_ctrl.h"

namespace Tessar {

void UIGiftCode::Submit() {
    if (codeField->text.empty()) return utils::Debugger::LogError("礼包码不能为空");
    GiftCtrl::Instance().TosGetGift(codeField->text);
}

} // namespace Tessar

RECORD(Tessar::UIGiftCode)
