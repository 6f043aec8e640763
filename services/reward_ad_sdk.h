#pragma once

#include <memory>

#include "platform/outside/services.h"

namespace Tessar {

// Keeps one video ready that pays diamonds to whoever watches it. Some of it has no caller yet.
struct RewardAdSdk {
    static void Init();
    static void LoadRewardAd();
    static bool HasRewardAd() { return rewardAd != nullptr; }
    static void ShowRewardAd();
    static void DisposeAds() { rewardAd = nullptr; }

    static inline std::shared_ptr<platform::outside::RewardVideo> rewardAd; // the loaded one
};

} // namespace Tessar
