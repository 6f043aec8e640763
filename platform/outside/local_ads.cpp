/*
 * Stands in for an ad service within the game itself: loading hands over a video at once, and
 * showing it reports the start, then after a delay completion, reward and closing, in that order.
 * SetListeners must come before Show.
 */
#include "platform/outside/local_ads.h"

#include "platform/outside/services.h"
#include "platform/tween/tween.h"

namespace platform::outside {
namespace {

constexpr float VideoSeconds = 1;

struct LocalVideo : RewardVideo {
    explicit LocalVideo(const AdSlot& slot) : amount(slot.rewardAmount), name(slot.rewardName) {}
    void SetListeners(std::shared_ptr<PlayListener> play, std::shared_ptr<DownloadListener>) override {
        listener = std::move(play);
    }
    void Show() override {
        listener->OnShow();
        // The callback holds its own copies, so it still works if the video is released during the
        // wait.
        tween::Delay(VideoSeconds, [listener = listener, amount = amount, name = name] {
            listener->OnComplete();
            listener->OnReward(false, amount, name); // nobody has verified it
            listener->OnClose();
        });
    }
    std::shared_ptr<PlayListener> listener;
    int amount;
    std::string name;
};

struct LocalAds : Ads {
    void RequestPermissions() override {}
    void LoadRewardVideo(const AdSlot& slot, std::shared_ptr<LoadListener> listener) override {
        listener->OnLoad(std::make_shared<LocalVideo>(slot));
    }
};

} // namespace

void UseLocalAds() { ads = std::make_shared<LocalAds>(); }

} // namespace platform::outside
