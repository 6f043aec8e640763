#pragma once

namespace platform::outside {

// For builds without an ad service: a video is always ready, and a short pause stands for watching it.
void UseLocalAds();

} // namespace platform::outside
