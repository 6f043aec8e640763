#include "services/ads_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "services/package_mgr.h"

namespace Tessar {

void AdsCtrl::TosGetDailyAward() {
    if (!GameContext::NetClient) return;
    GameContext::NetClient->Request<Proto::GetAdsDailyAwardTos>({this, &AdsCtrl::TocGetDailyAward});
}

void AdsCtrl::TocGetDailyAward(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::GetAdsDailyAwardToc>();
    if (toc.result() != Proto::GetAdsDailyAwardResultPo::Success) {
        utils::Debugger::LogError("广告钻石奖励领取失败：{0}", toc.result());
        return;
    }
    PackageMgr::Instance().SetPurse({.diamond = toc.leftDiamond()});
}

} // namespace Tessar
