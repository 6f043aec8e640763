/*
 * Asks the server for the state of the daily video reward and claims it, then passes the answers
 * on. Each request names its handler; the handler logs a failure and stops, or tells the listeners
 * of that request. A claim also updates the purse and shows what was won. Without a connection a
 * request is dropped silently, and no listener hears of it.
 */
#include "services/ads_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "services/common_award_vo.h"
#include "services/package_mgr.h"
#include "ui/ui.h"
#include "ui/ui_get_award_effect.h"

namespace Tessar {

using utils::Debugger;

namespace {

void Tell(const std::vector<AdsCtrl::Listener>& listeners, const Proto::AdsDailyAwardPo* state) {
    if (!state) return Debugger::LogError("the answer lacks the state of the videos");
    for (auto& listener : std::vector(listeners)) listener(*state); // they may leave meanwhile
}

} // namespace

void AdsCtrl::TosDailyAwardData() {
    if (GameContext::NetClient && GameContext::NetClient->Connected())
        GameContext::NetClient->Request<Proto::AdsDailyAwardDataTos>({this, &AdsCtrl::TocDailyAwardData});
}

void AdsCtrl::TocDailyAwardData(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::AdsDailyAwardDataToc>();
    if (toc.result() != Proto::AdsDailyAwardDataResultPo::Success)
        return Debugger::LogError("广告钻石奖励数据获取失败：{0}", toc.result());
    Tell(GetDailyAwardDataAction, toc.adsInfo());
}

void AdsCtrl::TosGetDailyAward() {
    if (GameContext::NetClient && GameContext::NetClient->Connected())
        GameContext::NetClient->Request<Proto::GetAdsDailyAwardTos>({this, &AdsCtrl::TocGetDailyAward});
}

void AdsCtrl::TocGetDailyAward(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::GetAdsDailyAwardToc>();
    if (toc.result() != Proto::GetAdsDailyAwardResultPo::Success)
        return Debugger::LogError("广告钻石奖励领取失败：{0}", toc.result());
    auto& pack = PackageMgr::Instance();
    CommonAwardVo won;
    // The server sends the new total, not the gain, so the gain must be worked out before the
    // purse is overwritten: 120 held and 150 reported make 30 won.
    won.diamond = toc.leftDiamond() - pack.diamond;
    pack.SetPurse({.diamond = toc.leftDiamond()});
    // Comes after the purse is set, so listeners that read it find the new total.
    Tell(GetDailyAwardAction, toc.adsInfo());
    if (auto panel = UI::Open<UIGetAwardEffect>()) panel->ShowAward(won);
}

} // namespace Tessar
