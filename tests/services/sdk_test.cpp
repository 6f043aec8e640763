/*
 * Checks what the game reports to analytics, how it keeps a reward video at hand, and that a crash
 * report does not give away the guest's id. The fixture puts recording doubles in place of the
 * outside services. A load request is answered with a Video, which keeps the listener it is given,
 * so a test can play the service's part and call reward and close itself. Failures are read from
 * the captured log.
 */
#include <gmock/gmock.h>

#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "foundation/singleton.h"
#include "platform/prefs/prefs.h"
#include "services/analytics_sdk.h"
#include "services/crash_report_sdk.h"
#include "services/dungeon_vo.h"
#include "services/reward_ad_sdk.h"
#include "services/sdk_manager.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using namespace platform::outside;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

struct Counter : Analytics {
    void Start(const std::string&, const std::string&) override {}
    void Event(const std::string& name, const Attributes& attributes) override {
        // Plays a failing service; it throws before anything is recorded.
        if (name == "broken") throw std::runtime_error("no line");
        events.emplace_back(name, attributes);
    }
    void StartLevel(const std::string&) override {}
    void FinishLevel(const std::string&) override {}
    void FailLevel(const std::string&) override {}
    void SignIn(const std::string&) override {}
    void SignOut() override {}
    std::vector<std::pair<std::string, Attributes>> events;
};

struct Video : RewardVideo {
    // Only the play listener is kept, for the tests to call.
    void SetListeners(std::shared_ptr<PlayListener> listener, std::shared_ptr<DownloadListener>) override {
        play = listener;
    }
    void Show() override { ++shown; }
    std::shared_ptr<PlayListener> play;
    int shown = 0;
};

struct Station : Ads {
    void RequestPermissions() override {}
    // Answers before it returns, so a video is there as soon as the load was asked for. The member
    // is set first and always holds the latest one.
    void LoadRewardVideo(const AdSlot& slot, std::shared_ptr<LoadListener> listener) override {
        ++loads;
        userId = slot.userId;
        listener->OnLoad(video = std::make_shared<Video>());
    }
    std::shared_ptr<Video> video;
    std::string userId;
    int loads = 0;
};

struct SdkTest : testing::Test {
    SdkTest() {
        // The services are reached through globals, which outlive a test; the destructor therefore
        // clears them and the ad state.
        analytics = counter;
        ads = station;
        GameContext::userId = 7;
    }
    ~SdkTest() {
        analytics = nullptr;
        ads = nullptr;
        RewardAdSdk::DisposeAds();
    }
    World world;
    LogCapture log;
    std::shared_ptr<Counter> counter = std::make_shared<Counter>();
    std::shared_ptr<Station> station = std::make_shared<Station>();
};

TEST_F(SdkTest, EventsHaveTheirNamesAndAttributes) {
    AnalyticsSdk::eventCustom("login_failed", false);
    AnalyticsSdk::GoldRelive(6);
    // A number out of range is reported as 0: the 9 here, the -1 for the free revival and the 9
    // for the city.
    AnalyticsSdk::GoldRelive(9);
    AnalyticsSdk::FreeRelive(-1);
    AnalyticsSdk::EnterBossTrain(7);
    AnalyticsSdk::EnterCity(9);
    AnalyticsSdk::KillBoss(2, 7301);
    std::vector<std::string> names;
    for (auto& [name, attributes] : counter->events) names.push_back(name);
    EXPECT_THAT(names, ElementsAre("login_failed", "gold_relive_6", "gold_relive_0", "free_relive_0",
                                   "enter_bosstrain_7", "enter_city_0", "kill_boss_in_city_2"));
    EXPECT_THAT(counter->events[0].second, IsEmpty());
    EXPECT_THAT(counter->events[6].second, ElementsAre(Pair("user_id", "7"), Pair("boss_id", "7301")));

    counter->events.clear();
    // Must come before the dungeon is made, to show that the event then carries the monster alone.
    AnalyticsSdk::MonsterDead(1001);
    SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    SceneMain::Instance().Dungeon->Data = std::make_shared<Model::DungeonVo>();
    SceneMain::Instance().Dungeon->Data->difficulty = 3;
    SceneMain::Instance().Dungeon->CurrentLayerIndex = 1;
    AnalyticsSdk::MonsterDead(1001);
    EXPECT_THAT(counter->events[0].second, ElementsAre(Pair("monsterId", "1001")));
    // The level joins the difficulty and the layer counted from one: 3 and index 1 give 3_2.
    EXPECT_THAT(counter->events[1].second,
                ElementsAre(Pair("monsterId", "1001"), Pair("difficulty", "3"), Pair("level", "3_2")));

    // The exception must end in the log and not reach the caller.
    AnalyticsSdk::eventCustom("broken", true);
    EXPECT_TRUE(log.HasError("no line"));
}

TEST_F(SdkTest, TheNextVideoIsAlwaysReady) {
    SDK::SDKManager::Init();
    EXPECT_TRUE(RewardAdSdk::HasRewardAd());
    EXPECT_EQ(station->userId, "7");
    // Init has already loaded a video, so this second request is refused with an error and the
    // count stays at 1.
    RewardAdSdk::LoadRewardAd();
    EXPECT_EQ(station->loads, 1);
    EXPECT_THAT(log.errors, ElementsAre("广告已经加载"));

    // Held here because the next load replaces station->video, while the listener of the shown one
    // is still needed.
    auto video = station->video;
    RewardAdSdk::ShowRewardAd();
    EXPECT_EQ(video->shown, 1);
    EXPECT_FALSE(RewardAdSdk::HasRewardAd());
    RewardAdSdk::ShowRewardAd();
    EXPECT_EQ(log.errors.back(), "请先加载广告");
    video->play->OnReward(true, 10, "钻石");
    EXPECT_THAT(counter->events, IsEmpty()) << "claimed by the ad service";
    video->play->OnReward(false, 10, "钻石");
    EXPECT_EQ(counter->events.size(), 1u);
    // Closing the shown video is what has brought the next one by now.
    video->play->OnClose();
    EXPECT_TRUE(RewardAdSdk::HasRewardAd());
}

TEST_F(SdkTest, TheGuestsNameIsASecret) {
    auto id = SDK::SDKManager::GetUniqueId();
    platform::prefs::SetString("guest_device_id", id); // as it is kept
    EXPECT_EQ(id.size(), 32u);
    EXPECT_NE(id, SDK::SDKManager::GetUniqueId());
    auto extras = CrashReportSdk::MyLogCallbackExtrasHandler();
    // The fixed count also keeps the loop below from passing on an empty answer.
    EXPECT_EQ(extras.size(), 13u);
    for (auto& [key, value] : extras) EXPECT_NE(value, id);
}

} // namespace
} // namespace Tessar
