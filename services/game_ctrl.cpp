/*
 * Handles messages that the server pushes without a request: the end of the session, changes to
 * the hero's values, and broadcast texts. Init registers the handlers and needs the network client
 * to exist already.
 */
#include "services/game_ctrl.h"

#include "app/game_context.h"
#include "app/transition_helper.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/common_generated.h"
#include "net/proto_read.h"
#include "services/analytics_sdk.h"
#include "ui/ui.h"
#include "ui/ui_broadcast_tip.h"
#include "ui/ui_dialog.h"
#include "units/player.h"

namespace Tessar {

void GameCtrl::Init() {
    auto& net = *GameContext::NetClient;
    net.RegisterCallback(Proto::ProtoType::KickOff, {this, &GameCtrl::TocKickOff});
    net.RegisterCallback(Proto::ProtoType::UpdatePlayerAttr, {this, &GameCtrl::TocUpdatePlayerAttr});
    net.RegisterCallback(Proto::ProtoType::BroadcastTip, {this, &GameCtrl::TocBroadcastTip});
}

void GameCtrl::TocKickOff(const Network::ProtoWrapper& wrapper) {
    auto result = wrapper.As<Proto::KickOffToc>().result();
    if (GameContext::NetClient) GameContext::NetClient->Disconnect();
    // A waiting panel is closed because the connection is gone, and no answer could end the wait.
    UI::Close(UI::NetWaiting);
    UIDialog::ShowLast(result == Proto::KickOffResultPo::LoginDuplicate ? "账户已在别的设备登陆" : "您已掉线！",
                       &TransitionHelper::ToStart);
    // Ids below 1 mean that no user is logged in, so no logout is reported for them.
    if (GameContext::userId >= 1) AnalyticsSdk::UserLogout(GameContext::userId);
}

void GameCtrl::TocUpdatePlayerAttr(const Network::ProtoWrapper& wrapper) {
    auto hero = GameContext::hero;
    // Changes that arrive while there is no hero are dropped, not kept for later.
    if (!hero) return;
    for (auto* change : Each(wrapper.As<Proto::UpdatePlayerAttrToc>().attrs())) {
        // Only the first value of a change is used, so an empty list has nothing to apply.
        if (!change->values() || !change->values()->size()) continue;
        int value = change->values()->Get(0);
        // The value is a difference, not a new total. The Cost methods take a loss, hence the
        // minus sign: +5 is passed as -5 and gives five points. RecoverEp takes a gain and gets
        // the value as it is.
        if (change->attr() == Proto::PlayerAttrEnumPo::Hp) hero->CostHealth(-value);
        else if (change->attr() == Proto::PlayerAttrEnumPo::Ep) hero->RecoverEp(value);
        else if (change->attr() == Proto::PlayerAttrEnumPo::Es) hero->CostShild(-value);
    }
}

void GameCtrl::TocBroadcastTip(const Network::ProtoWrapper& wrapper) {
    auto text = ToText(wrapper.As<Proto::BroadcastTipToc>().tip());
    if (text.empty()) return;
    if (!UI::IsOpened(UI::UIBroadcastTip)) UI::Open(UI::UIBroadcastTip);
    // The panel is asked for after opening, and the text is dropped if it still isn't there.
    if (auto ticker = UI::Panel<UIBroadcastTip>()) ticker->AddMesageTip(text);
}

} // namespace Tessar
