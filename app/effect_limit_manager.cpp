/*
 * Decides whether an effect may appear, from a list for each template of the times and places
 * recently granted.
 */
#include "app/effect_limit_manager.h"

#include <algorithm>

#include "platform/assets/template.h"
#include "platform/core/time.h"

namespace Tessar {

bool EffectLimitManager::CheckAndShow(const std::shared_ptr<const platform::Template>& effect, platform::Vector3 pos,
                                      float distance) {
    if (!effect) return false;
    float now = platform::time::SinceStart();
    ClearOld(now);
    auto& shown = _effectMap[effect->object()->Id()];
    // A refusal isn't recorded and so doesn't lengthen the wait: granted at 0 s, refused at 0.9,
    // granted again at 1.1.
    if (std::ranges::any_of(shown, [&](auto& one) { return platform::Distance(one.pos, pos) <= distance; }))
        return false;
    shown.push_back({now, pos});
    return true;
}

void EffectLimitManager::ClearOld(float time) {
    for (auto& [key, shown] : _effectMap) std::erase_if(shown, [&](auto& one) { return one.time + Gap < time; });
}

} // namespace Tessar
