/*
 * Writes the descriptions of items, with figures worked out from the same configs and formulas
 * that combat uses. For a part, FiguresOf gives the numbers of its affix, and Fill puts them into
 * the text. For a weapon, FiringOf works out damage, pace and energy from its data and its kind of
 * curve, and WeaponFigures words them. GainOf runs FiringOf with and without a part and compares
 * the two. Lines within a text are separated by "|" until Lines turns them into line breaks, and
 * Short keeps just the first.
 */
#include "ui/item_text.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include <fmt/format.h>

#include "app/data/affix_config.h"
#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/pet_config.h"
#include "app/data/weapon_data.h"
#include "app/resource_manager.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/bullets/laser_curve.h"
#include "combat/bullets/lightning_curve.h"
#include "combat/bullets/store_force_curve_bullet.h"
#include "combat/bullets/store_force_curve_fire.h"
#include "combat/formula.h"
#include "combat/weapons/part.h"
#include "combat/weapons/weapon_base.h"
#include "platform/assets/template.h"
#include "services/item_vo.h"

namespace Tessar {

namespace {

// One decimal at most, and none where it is zero: 2.5 stays "2.5", 3.04 becomes "3". The format
// keeps six significant digits, so figures from a million on come out with an exponent.
std::string Number(float value) { return fmt::format("{:g}", std::round(value * 10) / 10); }

// ---- affixes of parts and weapons

// The first value of what a part adds, as it is written there.
float FirstValue(const AffixConfig& affix) {
    // Any of these levels may be empty in a config; then the value is 0, which makes Fill drop the
    // line that would show it.
    auto group = affix.buffs.empty() ? nullptr : affix.buffs[0].get();
    bool has = group && !group->buffs.empty() && !group->buffs[0].params_value.empty();
    return has ? std::strtof(group->buffs[0].params_value[0].c_str(), nullptr) : 0;
}

// Of its skill, in seconds, where the level doesn't change it.
float Cooldown(const AffixConfig& affix) {
    auto skill = affix.skills.empty() ? nullptr : affix.skills[0].get();
    return skill ? skill->skillCD : 0;
}

// What changes with its level, in the order of the places "{}" in the text of its part. The elements: what is taken from
// the plain attack, what is given, and how many percent of energy it costs.
std::vector<float> FiguresOf(const AffixConfig& affix, int level) {
    using Battle::Affix::AffixType;
    namespace F = Formula;
    // The figures come as whole numbers and floats; the cast brings them to one type, which the
    // braces wouldn't do by themselves without a narrowing error.
    auto list = [](auto... figures) { return std::vector{static_cast<float>(figures)...}; };
    auto percent = [](float fraction) { return std::round(fraction * 100); };
    // Configs count levels from 1, the formulas from 0.
    --level;
    // With a cost of 100, an extra cost of 30 reads as 30 percent. ChangeBy relies on this when it
    // scales the figure to the real cost.
    const PropParam any{.weaponCost = 100}; // so that what an attack costs more comes in percent
    switch (affix.type) {
    case AffixType::Fire:
        return list(F::FireBullet::Physics(level, any), F::FireBullet::FireDamage(level, any),
                    F::FireBullet::EpCost(level, any));
    case AffixType::Ice:
        return list(F::Ice::Physics(level, any), F::Ice::IceDamage(level, any), F::Ice::EpCost(level, any));
    case AffixType::Poison:
        return list(F::Poison::Physics(level, any), F::Poison::PoisonDamage(level, any), F::Poison::EpCost(level, any));
    case AffixType::Lightning:
        return list(F::Lightning::Physics(level, any), F::Lightning::LightningDamage(level, any),
                    F::Lightning::EpCost(level, any));
    case AffixType::ElementEasyHurt: return list(percent(F::ElementEasyHurt::PartDamage(level, any)));
    case AffixType::Reflect: return list(F::Reflect::LifeTime(level, any));
    case AffixType::Scatter: return list(F::Scatter::BulletCurveNum(level, any), F::Scatter::EpCost(level, any));
    case AffixType::Through:
        return list(percent(F::Through::PhysicsCrit(level, any)), percent(F::Through::DamageReduce(level, any)));
    case AffixType::EpAbsorb: return list(percent(F::EpAbsorb::Rate(level, any)));
    case AffixType::Crystal: return list(percent(F::Crystal::Rate(level, any)));
    case AffixType::ShieldToEp: return list(F::ShieldToEp::Ep(level, any));
    case AffixType::CounterAttack:
        return list(F::CounterAttack::BuffDuration(level, any), percent(F::CounterAttack::PhysicsCrit(level, any)));
    case AffixType::MagicCircle: return list(F::MagicCircle::Duration(level, any), F::MagicCircle::SkillCD(level, any));
    case AffixType::EnergyBall: return list(F::EnergyBall::Damage(level, any), F::EnergyBall::SkillCD(level, any));
    case AffixType::InverseSpace: return list(F::InverseSpace::Time(level, any), F::InverseSpace::SkillCD(level, any));
    case AffixType::InverseSpaceMod: return list(F::InverseSpaceMod::Time(level, any), Cooldown(affix));
    case AffixType::Protector: return list(F::Protecter::Duration(level, any), F::Protecter::SkillCD(level, any));
    case AffixType::Cleaner: return list(F::Cleaner::SkillCD(level, any));
    case AffixType::CleanerMod:
        return list(F::CleanerMod::EpRecoverRate(level, any), F::CleanerMod::SkillCD(level, any));
    case AffixType::LightPack: return list(percent(F::LightWeight::SpeedAddPct(level, any)));
    case AffixType::SuperShield: return list(percent(F::SuperShield::ExploreDamageRate(level, any)));
    case AffixType::PetProtect: return list(F::PetProtect::Attack(level, any));
    // The config holds a factor, the text shows what it adds: 1.2 becomes 20.
    case AffixType::RangeScale: return list(percent(FirstValue(affix) - 1));
    case AffixType::DamageGaiZhuang:
    case AffixType::SpeedGaiZhuang: return list(FirstValue(affix));
    // These have no figures. They are named instead of caught by a default, so that a compiler can
    // warn when a new type is missing here.
    case AffixType::None:
    case AffixType::CloseRebound:
    case AffixType::EpMax: break;
    }
    return {};
}

// ---- weapons

// What an affix changes about each attack.
struct Change {
    float damage = 0;
    int shots = 0;   // beside the others
    // 0.25 means a quarter more attacks in the same time.
    float speed = 0; // as a fraction
    float crit = 0;  // chance
    float energy = 0;
};

Change ChangeBy(const AffixConfig& affix, int level, int cost) {
    using Battle::Affix::AffixType;
    // The indices below depend on the order in which FiguresOf lists the figures of each type, so
    // change both together.
    auto figures = FiguresOf(affix, level);
    switch (affix.type) {
    case AffixType::Fire:
    case AffixType::Ice:
    case AffixType::Poison:
    case AffixType::Lightning:
        // An attack that loses 4 plain damage and gains 10 of the element does 6 more. Of a cost
        // of 8, 30 percent are 2.4, rounded to 2. A cost below 1 counts as 1, so that a free
        // attack can still come to cost something.
        return {.damage = figures[1] - figures[0],
                .energy = std::round(figures[2] * 0.01f * static_cast<float>(std::max(cost, 1)))};
    case AffixType::Scatter: return {.shots = static_cast<int>(figures[0]), .energy = figures[1]};
    case AffixType::Through: return {.crit = figures[0] * 0.01f};
    case AffixType::DamageGaiZhuang: return {.damage = figures[0]};
    case AffixType::SpeedGaiZhuang: return {.speed = figures[0] * 0.01f};
    // clang-format off
    case AffixType::None: case AffixType::ElementEasyHurt: case AffixType::Reflect: case AffixType::EpAbsorb:
    case AffixType::Crystal: case AffixType::ShieldToEp: case AffixType::CounterAttack: case AffixType::MagicCircle:
    case AffixType::EnergyBall: case AffixType::InverseSpace: case AffixType::InverseSpaceMod: case AffixType::Protector:
    case AffixType::Cleaner: case AffixType::CleanerMod: case AffixType::LightPack: case AffixType::SuperShield:
    case AffixType::PetProtect: case AffixType::RangeScale: case AffixType::CloseRebound: case AffixType::EpMax: break;
    }
    // clang-format on
    return {};
}

struct Firing {
    float damage = 0;          // of each hit
    float crits = 1;           // factor that critical hits make of it, on average
    int hits = 1;              // of each attack
    float width = 1;           // factor of what a part lets it shoot beside that
    float interval = 0;        // seconds between attacks
    float energy = 0;          // a second
    float MostDamage() const { // by the second, when all of it strikes
        // 10 damage with crits 1.2, 3 hits, width 1 and 0.5 s between attacks make 72 a second.
        // The lower limit of the interval prevents a division by zero.
        return damage * crits * static_cast<float>(hits) * width / std::max(interval, 0.01f);
    }
};

Firing FiringOf(const WeaponData& data, platform::Ref<BulletCurveBase> curve, const Change& part = {}) {
    // The weapon's own affix always counts; `part` comes on top of it and is empty by default.
    auto own = data.affix ? ChangeBy(*data.affix, data.affixLevel, data.attackEnCost) : Change();
    bool plain = data.damageAttr == Battle::DamageAttr::None; // only such attacks gain by their chance
    float crit = data.critRate + (plain ? own.crit + part.crit : 0);
    // The chance is capped at 1 before it is weighed: a chance of 0.2 with a critAtkRate of 0.5
    // gives a factor of 1.1. An interval of 1 s with a speed of 0.25 becomes 0.8 s.
    Firing firing{.damage = data.weaponAtk + own.damage + part.damage,
                  .crits = 1 + std::min(crit, 1.0f) * data.critAtkRate,
                  .interval = data.attackInterval / (1 + part.speed)};
    auto cost = static_cast<float>(data.attackEnCost) + own.energy + part.energy;
    // Extra shots count in proportion to those the curve fires already: 2 more beside 4 make a
    // width of 1.5. They stay out of `hits`, which is shown as the weapon's own number.
    auto widen = [&](int shots) {
        firing.width += static_cast<float>(part.shots) / static_cast<float>(std::max(shots, 1));
    };
    // The first cast that succeeds decides, so a kind that derives from another must be tried
    // before it. A flame goes back to the plain interval, without the part's speed, and takes its
    // energy by a timer of its own, so it returns before the common division at the end.
    if (auto flame = platform::RefCast<StoreForceCurveFire>(curve)) {
        widen(flame->bulletCurveData_.bulletNum);
        firing.interval = data.attackInterval;
        firing.energy = cost / std::max(flame->storeCurveData.costCheckTimer, 0.01f);
        return firing;
    }
    if (auto laser = platform::RefCast<LaserCurve>(curve)) {
        widen(laser->laserCurveData.laserNum);
        if (laser->laserCurveData.laserType == LaserType::SINGLETYPE) {
            firing.hits = 2; // a flash hurts twice
        } else {
            // Other lasers hurt at their own pace and have their own cost. Both replace what was
            // worked out above, so neither the part's speed nor the extra energy of affixes counts
            // for them.
            firing.interval = laser->laserCurveData.damageCheckInterval;
            cost = laser->laserCurveData.laserCost * firing.width; // each beam takes it
        }
    } else if (auto lightning = platform::RefCast<LightningCurve>(curve)) {
        widen(lightning->lightCurveData.searchNum);
        // Lightning strikes at its own interval, so the part's speed has no effect here either,
        // but the cost stays that of the attack.
        firing.interval = lightning->lightCurveData.damageInterval;
    } else if (auto cannon = platform::RefCast<StoreForceCurveBullet>(curve)) { // with a full charge
        // The charge is added to each interval and raises the damage: 0.5 s and a storeTime of 1.5
        // make 2 s, and a storeRate of 2 turns 10 damage into 30.
        firing.interval += cannon->storeCurveData.storeTime;
        firing.damage *= 1 + cannon->storeCurveData.storeRate;
        firing.hits = cannon->bulletCurveData_.bulletNum;
        widen(firing.hits);
    } else if (auto volley = platform::RefCast<BulletCurve>(curve)) {
        // Three bullets fired twice are 6 hits. The width uses the 3 alone, as an extra shot is
        // repeated just like the others.
        firing.hits = volley->bulletCurveData_.bulletNum * volley->bulletCurveData_.bulletFireTimes;
        widen(volley->bulletCurveData_.bulletNum);
    }
    // Must stay behind the branches, which may still change both the cost and the interval: a cost
    // of 5 every 0.5 s is 10 a second.
    firing.energy = cost / std::max(firing.interval, 0.01f);
    return firing;
}

// How a weapon fires; nothing for a beacon.
std::optional<Firing> FiringOf(const ItemCo& item, const PartConfig* part = nullptr) {
    auto& resources = ResourceManager::Instance();
    auto shape = resources.SyncLoad<platform::Template>("Prefabs/" + item.prefab, 0, true);
    auto weapon = shape && shape->object() ? shape->object()->GetComponent<WeaponBase>() : nullptr;
    auto data = resources.SyncLoad<WeaponData>(fmt::format("Prefabs/Config/Weapon/{}.asset", item.id), 0, true);
    // None of these conditions looks at the part, so the result is empty with a part exactly when
    // it is empty without one. GainOf relies on that.
    if (!weapon || !data || data->weaponType == WeaponStyle::SUMMON) return {};
    bool changes = part && part->AffixConfig;
    auto change = changes ? ChangeBy(*part->AffixConfig, part->level, data->attackEnCost) : Change();
    return FiringOf(*data, weapon->BulletCurve(), change);
}

// What it gives, and how much it bears.
std::vector<std::string> PetFigures(int petId) {
    auto path = fmt::format("Prefabs/Config/Pet/{}.asset", petId);
    auto pet = ResourceManager::Instance().SyncLoad<PetConfig>(path, 0, true);
    if (!pet) return {};
    auto health = fmt::format("生命{}", pet->petHp);
    // The special kinds of pet are tried first; any other pet shows its plain attack.
    if (auto* bomber = dynamic_cast<const PetBomberConfig*>(pet.get()))
        return {fmt::format("自爆伤害{}", bomber->bomberBaseDamage), health};
    if (auto* miner = dynamic_cast<const PetCrystalConfig*>(pet.get()))
        return {fmt::format("每{}秒产能", Number(miner->dropCrystalInterval)), health};
    return {fmt::format("攻击{}", pet->petAtk), health};
}

// Damage, rate and energy; for a beacon those of its pet.
std::vector<std::string> WeaponFigures(const ItemCo& item) {
    if (item.prefab.empty()) return {};
    // A weapon whose row names a pet shows the pet's figures, and its own firing isn't looked at.
    if (auto row = DataLoader::Instance().GetWeapon(item.pType); row && row->petId > 0) return PetFigures(row->petId);
    auto firing = FiringOf(item);
    if (!firing) return {};
    // Damage must stay the first entry, as ItemText::Damage takes that one alone.
    return {"伤害" + Number(firing->damage) + (firing->hits > 1 ? fmt::format("×{}", firing->hits) : ""),
            fmt::format("每秒{}次", Number(1 / std::max(firing->interval, 0.01f))),
            firing->energy > 0 ? "每秒耗能" + Number(firing->energy) : "不耗能量"};
}

// ---- texts

// Puts the figures into the text. A line that tells of nothing is left out.
std::string Fill(const std::string& text, const std::vector<float>& figures) {
    std::string filled;
    // Counts on across all lines, so a line that is left out still uses up its figures.
    size_t next = 0;
    // The position goes one past the end after the last line, which ends the loop. An empty text
    // passes once and stays empty.
    for (size_t from = 0; from <= text.size();) {
        size_t end = std::min(text.find('|', from), text.size());
        auto line = text.substr(from, end - from);
        bool tells = true;
        for (size_t place; (place = line.find("{}")) != line.npos; ++next) {
            float figure = next < figures.size() ? figures[next] : 0;
            // One zero or missing figure drops the whole line, while a line without places always
            // stays. "A {}|B {} {}" with 5, 0 and 3 becomes "A 5".
            tells &= figure != 0;
            line.replace(place, 2, Number(figure));
        }
        if (tells) filled += (filled.empty() ? "" : "|") + line;
        from = end + 1;
    }
    return filled;
}

// The same in words; nothing where it makes no difference.
std::string GainText(const ItemCo& part, const ItemVo* weapon) {
    auto gain = weapon && weapon->config ? ItemText::GainOf(part, *weapon->config) : ItemText::Gain();
    int damage = platform::RoundToInt(gain.damage * 100), energy = platform::RoundToInt(gain.energy * 100);
    // The damage decides: if its change rounds to 0 percent, the text is empty, and energy is told
    // only beside it. The sign is always written, as in "+25%".
    return damage ? fmt::format("伤害最高{:+}%", damage) + (energy ? fmt::format("，耗能{:+}%", energy) : "") : "";
}

} // namespace

std::string ItemText::Of(const ItemCo& item) {
    if (item.gType == ItemType::Weapon) {
        auto figures = WeaponFigures(item);
        // The figures form a line of their own before the description, which is what Short shows
        // for a weapon.
        return figures.empty() ? item.desc : fmt::format("{}|{}", fmt::join(figures, " · "), item.desc);
    }
    auto part = item.gType == ItemType::Part ? PartHelper::GetPartConfig(item.id) : nullptr;
    bool grows = part && part->AffixConfig;
    // A part without an affix, or an item that is no part, has no figures, so its lines with
    // places disappear.
    return Fill(item.desc, grows ? FiguresOf(*part->AffixConfig, part->level) : std::vector<float>());
}

ItemText::Gain ItemText::GainOf(const ItemCo& part, const ItemCo& weapon) {
    auto config = part.gType == ItemType::Part ? PartHelper::GetPartConfig(part.id) : nullptr;
    if (!config || !PartHelper::Fits(part.id, weapon.id)) return {};
    auto with = FiringOf(weapon, config.get()), without = FiringOf(weapon);
    // One test is enough for both, since a part never decides whether there is a result.
    if (!with) return {};
    // A relative change: 12 after 10 gives 0.2. From nothing there is no ratio, so a weapon that
    // used no energy before reports 0.
    auto added = [](float now, float before) { return before > 0 ? now / before - 1 : 0; };
    return {added(with->MostDamage(), without->MostDamage()), added(with->energy, without->energy)};
}

std::string ItemText::Lines(const ItemCo& item, const ItemVo* weapon) {
    auto text = Of(item), gain = GainText(item, weapon);
    if (!gain.empty()) text += fmt::format("|{}：{}", weapon->config->name, gain);
    // Comes last so that the separator before the gain becomes a line break, too.
    std::ranges::replace(text, '|', '\n');
    return text;
}

std::string ItemText::Damage(const ItemCo& weapon) {
    auto figures = WeaponFigures(weapon);
    return figures.empty() ? "" : figures[0];
}

std::string ItemText::Short(const ItemCo& item, const ItemVo* weapon) {
    auto text = Of(item);
    auto gain = GainText(item, weapon);
    // Without a "|" the search gives npos, and substr then takes the whole text.
    return item.name + "：" + text.substr(0, text.find('|')) + (gain.empty() ? "" : "（" + gain + "）");
}

} // namespace Tessar
