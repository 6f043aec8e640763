/*
 * Runs two places in the hall that ask the server for rewards. The video station keeps no tally of
 * its own: it requests the daily state on start, and AdsCtrl hands each answer to
 * ShowAdsDailyAwardData, which sets the icon, red point, countdown and collider together. OnFrame
 * runs the countdown and asks the server again when it is over, which closes the circle. The
 * second-day present only sends its request when the player presses the button.
 */
#include "hall/award_stations.h"

#include <fmt/format.h>
#include <utility>

#include "app/data/general.h"
#include "app/game_context.h"
#include "foundation/game_const.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "net/server_time.h"
#include "platform/physics/collider.h"
#include "platform/render/world_text.h"
#include "services/ads_ctrl.h"
#include "services/analytics_sdk.h"
#include "services/pack_ctrl.h"
#include "services/reward_ad_sdk.h"

namespace Tessar {

namespace {

constexpr int LastSeconds = 10; // of a countdown, in green

bool ServerIsThere() { return GameContext::NetClient && GameContext::NetClient->Connected(); }

} // namespace

void HallAdsTrigger::OnCreate() {
    // Gives null for a path that the prefab lacks, which is why the members filled from it are
    // checked before each use.
    auto child = [this](const char* path) -> platform::Ref<platform::SceneObject> {
        auto found = transform()->Find(path);
        return found ? found->gameObject() : nullptr;
    };
    adsIcon = child("FreeDiamondIcon");
    redPoint = child("FreeDiamondIcon/TransRoot/RedPoint");
    if (auto counter = child("FreeDiamondIcon/TransRoot/TimerCount"))
        timeCount = counter->GetComponent<platform::WorldText>();
    triggerCollider = gameObject()->GetComponent<platform::Collider>();
    HandleType = HandleType::ShowAD;
    HandleAction = {this, &HallAdsTrigger::OnWatchAD};
    CheckAction = &ServerIsThere;
}

// Shows the bare icon and refuses videos until the server's state arrives. The limits are read
// again each time, as ShowAdsDailyAwardData reckons with them.
void HallAdsTrigger::OnEnable() {
    canWatchAd = needCountCDTime = false;
    adsCoolDown = GeneralNumber(GeneralKeyConst::Ads_Cooling_Id);
    maxShowAdTimes = GeneralNumber(GeneralKeyConst::Ads_DailyCount_Id);
    Show(true, false, false);
    // Both events carry the same state and share one handler. OnDisable has to remove both, or a
    // disabled station would still be called.
    AdsCtrl::Instance().AddGetDailyAwardDateAction({this, &HallAdsTrigger::ShowAdsDailyAwardData});
    AdsCtrl::Instance().AddGetDailyAwardAction({this, &HallAdsTrigger::ShowAdsDailyAwardData});
}

void HallAdsTrigger::OnDisable() {
    TriggerUIHandle::OnDisable();
    if (!AdsCtrl::Exists()) return;
    AdsCtrl::Instance().RemoveGetDailyAwardDateAction({this, &HallAdsTrigger::ShowAdsDailyAwardData});
    AdsCtrl::Instance().RemoveGetDailyAwardAction({this, &HallAdsTrigger::ShowAdsDailyAwardData});
}

void HallAdsTrigger::OnStart() { AdsCtrl::Instance().TosDailyAwardData(); }

void HallAdsTrigger::Show(bool icon, bool ready, bool countdown) {
    if (adsIcon) adsIcon->SetActive(icon);
    if (redPoint) redPoint->SetActive(ready);
    if (timeCount) timeCount->gameObject()->SetActive(countdown);
}

// Takes one of three states. Say 5 videos a day, 2 watched and 40 seconds of pause left: the icon
// shows with "00:40" and the collider is off. With no pause left, the red point shows and the zone
// is open. With 5 watched, everything is hidden, whatever the pause.
void HallAdsTrigger::ShowAdsDailyAwardData(const Proto::AdsDailyAwardPo& state) {
    adsLastTime = state.lastTime();
    int pause = ServerTime::SecondsLeft(adsCoolDown, adsLastTime);
    bool left = state.count() < maxShowAdTimes;
    bool cooling = left && pause > 0;
    canWatchAd = left && !cooling;
    needCountCDTime = false;
    Show(left, canWatchAd, cooling);
    if (cooling) SetShowAdsCdInfo(pause);
    if (triggerCollider) triggerCollider->SetEnabled(canWatchAd);
    // Does nothing if this zone had offered nothing, because the base class checks that first.
    if (!canWatchAd) OnPlayerExit(); // switching the zone off doesn't tell that he left it
}

void HallAdsTrigger::SetShowAdsCdInfo(int left) {
    needCountCDTime = true;
    adsCoolLeftTime = left;
    SetTextMeshStr(left);
}

void HallAdsTrigger::OnFrame() {
    if (!needCountCDTime) return;
    int left = ServerTime::SecondsLeft(adsCoolDown, adsLastTime);
    // Stores the new value and compares the old one, so the text is built once a second and not
    // once a frame.
    if (std::exchange(adsCoolLeftTime, left) != left) SetTextMeshStr(left);
    if (left > 0) return;
    // Cleared before the request, so that only one goes out. The answer sets the flag again if
    // there is still a pause.
    needCountCDTime = false;
    AdsCtrl::Instance().TosDailyAwardData();
}

void HallAdsTrigger::SetTextMeshStr(int seconds) {
    if (!timeCount) return;
    // 125 seconds give "02:05". Minutes are not carried into hours, so 3700 give "61:40". The
    // colour turns green at 10, while 11 is still white.
    timeCount->text = fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
    timeCount->color = seconds > LastSeconds ? platform::Color(1, 1, 1, 1) : platform::Color(0.35f, 0.85f, 0.42f, 1);
}

void HallAdsTrigger::OnWatchAD() {
    // The button may still be there from before the last state came in, so the right to watch is
    // checked again.
    if (!canWatchAd) return;
    AnalyticsSdk::Advertisement();
    if (RewardAdSdk::HasRewardAd()) RewardAdSdk::ShowRewardAd();
    else RewardAdSdk::LoadRewardAd(); // for the next tap
}

void GetServerAward::OnCreate() {
    HandleType = HandleType::GetServerAward;
    HandleAction = {this, &GetServerAward::GetAward};
    CheckAction = &ServerIsThere;
}

void GetServerAward::GetAward() { PackCtrl::Instance().TosGetDay2Award(); }

} // namespace Tessar

RECORD(Tessar::HallAdsTrigger)
RECORD(Tessar::GetServerAward)
