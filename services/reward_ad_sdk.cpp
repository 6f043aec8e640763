/*
 * Fetches a reward video ahead of time, plays it on request and claims the reward. Init starts the
 * first load, and RewardVideoAdListener puts the result into rewardAd. ShowRewardAd takes it out
 * again, and closing the video loads the next one, so the slot must be empty by then.
 */
#include "services/reward_ad_sdk.h"

#include "app/game_context.h"
#include "build_settings.h"
#include "foundation/debugger.h"
#include "services/ads_ctrl.h"
#include "services/analytics_sdk.h"

namespace Tessar {

using namespace platform::outside;
using utils::Debugger;

namespace {

// Download progress is only logged and affects neither the loading of videos nor the reward.
struct AppDownloadListener : RewardVideo::DownloadListener {
    void OnIdle() override {}
    void OnActive() override { Debugger::Log("下载中，点击下载区域暂停"); }
    void OnPaused() override { Debugger::Log("下载暂停，点击下载区域继续"); }
    void OnFailed() override { Debugger::LogError("下载失败，点击下载区域重新下载"); }
    void OnFinished() override { Debugger::Log("下载完成，点击下载区域重新下载"); }
    void OnInstalled() override { Debugger::Log("安装完成，点击下载区域打开"); }
};

struct RewardAdInteractionListener : RewardVideo::PlayListener {
    void OnShow() override { Debugger::Log("rewardVideoAd show"); }
    void OnBarClick() override { Debugger::Log("rewardVideoAd bar click"); }
    void OnClose() override {
        Debugger::Log("rewardVideoAd close");
        // Works because ShowRewardAd has already emptied rewardAd; otherwise LoadRewardAd would
        // log an error and return.
        RewardAdSdk::LoadRewardAd(); // the next one
    }
    void OnComplete() override { Debugger::Log("rewardVideoAd complete"); }
    void OnError() override { Debugger::LogError("rewardVideoAd error"); }
    // Where the ad service itself has verified the reward there is nothing left to claim.
    void OnReward(bool verify, int amount, const std::string& name) override {
        Debugger::Log("verify:{0} amount:{1} name: {2}", verify, amount, name);
        if (verify) return;
        AdsCtrl::Instance().TosGetDailyAward();
        AnalyticsSdk::eventCustom("advertisement_get_diamond", true);
    }
};

struct RewardVideoAdListener : Ads::LoadListener {
    // A failed load leaves rewardAd empty, so ShowRewardAd refuses until a later load succeeds.
    void OnError(int, const std::string& message) override { Debugger::LogError("OnRewardError: {0}", message); }
    void OnLoad(std::shared_ptr<RewardVideo> video) override {
        Debugger::Log("OnRewardVideoAdLoad");
        // The listeners are attached before the video is stored, so whoever finds it in rewardAd
        // can show it at once.
        video->SetListeners(std::make_shared<RewardAdInteractionListener>(), std::make_shared<AppDownloadListener>());
        RewardAdSdk::rewardAd = std::move(video);
    }
    void OnCached() override { Debugger::Log("OnRewardVideoCached"); }
};

} // namespace

void RewardAdSdk::Init() {
    if (ads) ads->RequestPermissions();
    LoadRewardAd();
}

void RewardAdSdk::LoadRewardAd() {
    if (rewardAd) {
        Debugger::LogError("广告已经加载");
        return;
    }
    // Without an ad service there is nothing to ask, and rewardAd stays null.
    if (!ads) return;
    AdSlot slot;
    slot.id = BuildSettings::AdSlotId;
    slot.supportDeepLink = true;
    slot.imageWidth = 1080;
    slot.imageHeight = 1920;
    slot.rewardName = "钻石";
    slot.rewardAmount = 10;
    slot.userId = std::to_string(GameContext::userId);
    slot.mediaExtra = "media_extra";
    slot.horizontal = true;
    ads->LoadRewardVideo(slot, std::make_shared<RewardVideoAdListener>());
}

void RewardAdSdk::ShowRewardAd() {
    if (!rewardAd) {
        Debugger::LogError("请先加载广告");
        return;
    }
    // Empties the slot before Show, so that a close can load the next video. The temporary pointer
    // holds this one until Show returns.
    std::exchange(rewardAd, nullptr)->Show();
}

} // namespace Tessar
