/*
 * Loads affix configurations by id, gives affixes to units, and folds the feature values of a list
 * of configurations into one number. Creation by id first resolves the configuration, then goes
 * either to the given owner or to the units that match its target flags, and ends in the owner's
 * AffixMgr. Each unit gets its own affix object, while the configuration behind it is shared and
 * constant. The queries keep no state: they read just the list that is passed in, not what the
 * units carry.
 */
#include "combat/effects/affix_helper.h"

#include <algorithm>
#include <array>

#include "app/data/affix_config.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/params.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "units/player.h"

namespace Tessar::Battle::Affix {

namespace {

// The enum values are single bits, so a combined value is tested bit by bit: 5 is Player and
// Monster, 5 & 4 is 4 and counts as true, 5 & 2 is 0.
bool Has(AffectTarget targets, AffectTarget target) { return static_cast<int>(targets) & static_cast<int>(target); }

template <class T>
T Fold(const AffixHelper::Configs& affixConfigs, AffixFeatureType type, T (*formula)(T, T), T defaultValue) {
    // Empty until a feature matches, which keeps "none found" apart from a found 0. Values 3 and 5
    // with addition and a default of 10 give 8; with no match the result is 10.
    std::optional<T> value;
    for (auto& config : affixConfigs)
        for (auto& feature : config->features)
            if (feature.type == type) {
                // The parameter is read as an integer for a float result too and converted
                // afterwards.
                T next = static_cast<T>(ParamInt(feature.paramsStrings, 0, type));
                value = value ? formula(*value, next) : next;
            }
    return value.value_or(defaultValue);
}

} // namespace

std::shared_ptr<const AffixConfig> AffixHelper::GetAffixConfig(int affixId) {
    return ResourceManager::Instance().SyncLoad<AffixConfig>(fmt::format("Prefabs/Config/Affix/{}.asset", affixId), 0,
                                                             true);
}

void AffixHelper::CreateAffix(std::shared_ptr<const AffixConfig> config, int level, SourceId source,
                              platform::Ref<Unit> owner) {
    // A missing configuration or owner ends the call without a log line; the overload by id
    // reports an unknown id itself.
    if (!config || !owner) return;
    auto affix = platform::Make<Affix>();
    affix->config = std::move(config);
    affix->target = owner;
    affix->level = level;
    affix->source = source;
    // The affix is moved away here, so its fields have to be filled in before.
    owner->AffixMgr->AddAffix(std::move(affix));
}

void AffixHelper::CreateAffix(int affixId, int level, SourceId source, platform::Ref<Unit> owner) {
    auto config = GetAffixConfig(affixId);
    if (!config) return utils::Debugger::LogError("没有此词缀：{0}", affixId);
    // A given owner wins: the target flags of the configuration are not checked for it.
    if (owner) return CreateAffix(config, level, source, owner);
    // Reaches just the units present at this moment; an enemy that appears later gets nothing from
    // this call.
    for (auto& unit : CheckTargets(config->AffectTarget)) CreateAffix(config, level, source, unit);
}

std::vector<platform::Ref<Unit>> AffixHelper::CheckTargets(AffectTarget target) {
    std::vector<platform::Ref<Unit>> units;
    if (Has(target, AffectTarget::Player) && GameContext::hero) units.emplace_back(GameContext::hero);
    // The manager is asked for only after Exist has confirmed that there is one.
    if (Has(target, AffectTarget::Monster) && EnemyManager::Exist())
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemies()) units.emplace_back(enemy);
    return units;
}

int AffixHelper::GetFeatureIntValue(const Configs& affixConfigs, AffixFeatureType type, IntFormula formula,
                                    int defaultValue) {
    return Fold<int>(affixConfigs, type, formula ? formula : AddInt, defaultValue);
}

float AffixHelper::GetFeatureFloatValue(const Configs& affixConfigs, AffixFeatureType type, FloatFormula formula,
                                        float defaultValue) {
    return Fold<float>(affixConfigs, type, formula ? formula : AddFloat, defaultValue);
}

bool AffixHelper::CountsOnce(const AffixConfig& config) {
    using enum AffixFeatureType;
    // Of the first four the best one counts, and a run has one of each room.
    static constexpr std::array Once{HpAutoRecover,    EpAutoRecover, GoldDropMultiply,    BossDropWeaponQuality,
                                     AddChallengeRoom, AddFoodRoom,   AddWaterCoolderRoom, AddShieldRoom,
                                     AddGambleRoom,    AddShopRoom,   AddCrateSelectRoom};
    // One listed feature is enough to make the whole affix count once: GoldDropMultiply next to
    // ShopPrice gives true.
    return std::ranges::any_of(config.features, [](auto& feature) { return std::ranges::count(Once, feature.type); });
}

// Looks at the type alone and reads no parameter, so a feature with the value 0 is found as well.
bool AffixHelper::HasFeature(const Configs& affixConfigs, AffixFeatureType type) {
    for (auto& config : affixConfigs)
        for (auto& feature : config->features)
            if (feature.type == type) return true;
    return false;
}

} // namespace Tessar::Battle::Affix
