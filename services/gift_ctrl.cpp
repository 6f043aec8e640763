/*
 * Sends a gift code to the server and shows the player the outcome. Success closes the entry
 * panel, sets a flag in the local preferences and hides the main panel's gift offer; a refusal
 * changes none of these.
 */
#include "services/gift_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"

namespace Tessar {

using Proto::GetGiftFromCodeResultPo;

void GiftCtrl::TosGetGift(const std::string& giftCode) {
    GameContext::NetClient->Request<Proto::GetGiftFromCodeTos>({this, &GiftCtrl::TocGetGift}, giftCode);
}

void GiftCtrl::TocGetGift(const Network::ProtoWrapper& wrapper) {
    auto result = wrapper.As<Proto::GetGiftFromCodeToc>().result();
    if (result == GetGiftFromCodeResultPo::Success) {
        UI::Close(UI::GiftCode);
        UIDialog::Show("成功获取礼包，请前往邮件查收");
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::GETGIFT, 1);
        // The answer may come while the main panel isn't there, so it is hidden only if found.
        if (auto main = UI::Panel<UIMain>()) main->HideGiftPanel();
        return;
    }
    utils::Debugger::LogError("礼包码获取失败：{0}", result);
    // Results without a text of their own end in the last one, which asks the player to try later.
    UIDialog::Show(result == GetGiftFromCodeResultPo::NotValidCode    ? "礼包码错误"
                   : result == GetGiftFromCodeResultPo::GiftCodeUsed  ? "礼包码已被使用"
                   : result == GetGiftFromCodeResultPo::GiftTypeGeted ? "无法重复获取该礼包"
                                                                      : "暂时无法兑换，请稍后再试");
}

} // namespace Tessar
