#pragma once
// Services of others that a build may bring along: each of the three is null where there is none. They are kept until
// another one is set, and call back on the main thread.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace platform::outside {

using Attributes = std::vector<std::pair<std::string, std::string>>;

// Counts what players do.
struct Analytics {
    virtual ~Analytics() = default;
    virtual void Start(const std::string& appKey, const std::string& channel) = 0;
    virtual void Event(const std::string& name, const Attributes& attributes) = 0;
    virtual void StartLevel(const std::string& level) = 0;
    virtual void FinishLevel(const std::string& level) = 0;
    virtual void FailLevel(const std::string& level) = 0;
    virtual void SignIn(const std::string& userId) = 0;
    virtual void SignOut() = 0;
};

// Shows videos that players are rewarded for.
struct AdSlot {
    std::string id;
    bool supportDeepLink = false;
    int imageWidth = 0, imageHeight = 0;
    std::string rewardName;
    int rewardAmount = 0;
    std::string userId;
    std::string mediaExtra;
    bool horizontal = false;
};
struct RewardVideo {
    struct PlayListener {
        virtual ~PlayListener() = default;
        virtual void OnShow() = 0;
        virtual void OnBarClick() = 0;
        virtual void OnClose() = 0;
        virtual void OnComplete() = 0;
        virtual void OnError() = 0;
        virtual void OnReward(bool verify, int amount, const std::string& name) = 0;
    };
    struct DownloadListener { // of an app that the video offers
        virtual ~DownloadListener() = default;
        virtual void OnIdle() = 0;
        virtual void OnActive() = 0;
        virtual void OnPaused() = 0;
        virtual void OnFailed() = 0;
        virtual void OnFinished() = 0;
        virtual void OnInstalled() = 0;
    };
    virtual ~RewardVideo() = default;
    virtual void SetListeners(std::shared_ptr<PlayListener> play, std::shared_ptr<DownloadListener> download) = 0;
    virtual void Show() = 0;
};
struct Ads {
    struct LoadListener {
        virtual ~LoadListener() = default;
        virtual void OnError(int code, const std::string& message) = 0;
        virtual void OnLoad(std::shared_ptr<RewardVideo> video) = 0;
        virtual void OnCached() = 0;
    };
    virtual ~Ads() = default;
    virtual void RequestPermissions() = 0;
    virtual void LoadRewardVideo(const AdSlot& slot, std::shared_ptr<LoadListener> listener) = 0;
};

// Sends reports of crashes and errors.
struct CrashReporter {
    struct Settings {
        std::string appId;
        bool debug = false;
        int startDelay = 0; // milliseconds
        bool reportErrors = true;
        bool quitAfterReport = false;
        std::function<Attributes()> extras; // for each report
    };
    virtual ~CrashReporter() = default;
    virtual void Start(const Settings& settings) = 0;
    virtual void Log(std::string_view text) = 0; // goes along with the next report
};

inline std::shared_ptr<Analytics> analytics;
inline std::shared_ptr<Ads> ads;
inline std::shared_ptr<CrashReporter> crashReporter;

} // namespace platform::outside
