#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "foundation/singleton.h"
#include "platform/core/math.h"

namespace platform {
struct Template;
}

namespace Tessar {

// Keeps bursts of the same effect readable: within a second, each place shows a like one only once.
class EffectLimitManager : public Singleton<EffectLimitManager> {
public:
    static constexpr float Gap = 1; // seconds that a shown effect counts

    struct EffectInfo {
        float time;            // game time when it was shown
        platform::Vector3 pos; // where
    };

    // Whether the effect may be shown there, which then counts as shown. Not when a like one is within `distance`.
    bool CheckAndShow(const std::shared_ptr<const platform::Template>& effect, platform::Vector3 pos, float distance);
    void ClearOld(float time); // forgets what no longer counts at that game time

private:
    std::unordered_map<uint64_t, std::vector<EffectInfo>> _effectMap; // by template
};

} // namespace Tessar
