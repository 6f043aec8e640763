#pragma once
// Makes affixes, and answers what those of a run change.

#include <vector>

#include "combat/effects/affix.h"
#include "combat/effects/affix_type.h"
#include "platform/assets/asset.h"

namespace Tessar::Battle::Affix {

struct AffixHelper {
    using Configs = std::vector<std::shared_ptr<const AffixConfig>>;
    using IntFormula = int (*)(int, int);
    using FloatFormula = float (*)(float, float);

    static std::shared_ptr<const AffixConfig> GetAffixConfig(int affixId); // null when there is none

    static void CreateAffix(std::shared_ptr<const AffixConfig> config, int level, SourceId source,
                            platform::Ref<Unit> owner);
    // Without an owner, each unit that the affix is for gets one of its own.
    static void CreateAffix(int affixId, int level, SourceId source, platform::Ref<Unit> owner = nullptr);
    static std::vector<platform::Ref<Unit>> CheckTargets(AffectTarget target);

    // The first value found counts as it is, further ones are folded in; without a formula they are added.
    // `defaultValue` counts only when there is none.
    static int GetFeatureIntValue(const Configs& affixConfigs, AffixFeatureType type, IntFormula formula = nullptr,
                                  int defaultValue = 0);
    static float GetFeatureFloatValue(const Configs& affixConfigs, AffixFeatureType type,
                                      FloatFormula formula = nullptr, float defaultValue = 0);
    static bool HasFeature(const Configs& affixConfigs, AffixFeatureType type);
    static bool CountsOnce(const AffixConfig& config); // in a run that has it twice
    static int AddInt(int a, int b) { return a + b; }
    static float AddFloat(float a, float b) { return a + b; }
};

} // namespace Tessar::Battle::Affix
