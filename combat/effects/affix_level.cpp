/*
 * Produces a copy of an affix configuration with the numbers of one level written into it.
 * ConfigForLevel copies the configuration, Fill picks the formulas by affix type, and Values puts
 * the results in their places. The copied configuration at first still refers to the same buff and
 * skill assets as the source, so Values replaces each asset by a copy of its own before the first
 * write; otherwise a level would leak into all users of the asset. Most results go in as text,
 * because buff and skill parameters are lists of strings, while durations and cooldowns are plain
 * fields.
 */
#include "combat/effects/affix_level.h"

#include "app/data/affix_config.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/params.h"
#include "platform/assets/template.h"

namespace Tessar::Battle::Affix {

namespace {

using Buff::BuffType;

std::string Number(int value) { return std::to_string(value); }
// Turns a fraction into whole percent as text: 0.256 becomes 25.6, is rounded to 26 and written as
// "26".
std::string Percent(float fraction) { return Number(platform::RoundToInt(fraction * 100)); }

// Puts a copy in the place of a shared asset, to be changed. An empty one, and a log line, when there is none.
template <class T> std::shared_ptr<T> Own(std::vector<platform::AssetRef<T>>& assets, const AffixConfig& config) {
    // Only the first entry of the list is looked at and replaced; further ones stay shared.
    auto shared = assets.empty() ? nullptr : assets[0].get();
    if (!shared) {
        utils::Debugger::LogError("affix {0} lacks the {1} that its level changes", config.id, T::RecordName);
        // This stand-alone object is not entered in the list. It gives the caller something valid
        // to write to, but the values never reach the configuration.
        return std::make_shared<T>();
    }
    // The copy is one level deep: asset references inside it still point to shared objects and
    // need an Own of their own before they are changed.
    auto own = std::make_shared<T>(*shared);
    // The list sees the copy as constant, while the returned pointer to the same object stays
    // writable.
    assets[0] = platform::AssetRef<T>(std::shared_ptr<const T>(own));
    return own;
}

// Writes into the first buff group and the first skill of an affix: only these have values that depend on the level.
class Values {
public:
    // Keeps a reference, so the configuration must outlive this object. It must also be a private
    // copy, since its asset lists are changed.
    explicit Values(AffixConfig& config) : config_(config) {}

    // Copied at the first use and then remembered, so later writes land in the same object and a
    // missing skill is logged once rather than for each value.
    SkillConfig& Skill() { return skill_ ? *skill_ : *(skill_ = Own(config_.skills, config_)); }
    BuffGroupConfig& SkillGroup() {
        // Goes through Skill() so that the reference being replaced is the one in the copied skill
        // and not in the shared one.
        return skillGroup_ ? *skillGroup_ : *(skillGroup_ = Own(Skill().RelationBuffs, config_));
    }
    MagicCircleConfig& SkillCircle() {
        return skillCircle_ ? *skillCircle_ : *(skillCircle_ = Own(Skill().RelationMagicCircles, config_));
    }

    void SetBuff(size_t index, std::string value) {
        auto& buffs = Group().buffs;
        // The index is the position of the buff in its group. One past the end becomes a null
        // pointer, which Set reports.
        Set(index < buffs.size() ? &buffs[index].params_value : nullptr, 0, std::move(value));
    }
    void SetBuff(BuffType type, std::string value) { SetBuffOf(Group(), type, std::move(value)); }
    void SetSkillBuff(BuffType type, std::string value) { SetBuffOf(SkillGroup(), type, std::move(value)); }
    void SetSkillParam(size_t index, std::string value) { Set(&Skill().paramStrings, index, std::move(value)); }

    void SetBulletAtk(int atk) {
        auto& curves = Skill().RelationBulletCurves;
        auto shared = curves.empty() ? nullptr : curves[0].get();
        // Checked before copying, so a skill without a suitable curve costs no copy. It is left as
        // it is, without a log line.
        if (!shared || !shared->object()->GetComponent<BulletCurve>()) return;
        auto own = shared->Copy();
        // The component is fetched again from the copy, because the one found above belongs to the
        // shared template.
        own->object()->GetComponent<BulletCurve>()->bulletCurveData_.bulletGroupData.bulletAtk = atk;
        curves[0] = platform::AssetRef<platform::Template>(own);
    }

private:
    BuffGroupConfig& Group() { return group_ ? *group_ : *(group_ = Own(config_.buffs, config_)); }

    void SetBuffOf(BuffGroupConfig& group, BuffType type, std::string value) {
        for (auto& buff : group.buffs)
            if (buff.type == type) return Set(&buff.params_value, 0, std::move(value));
        Set(nullptr, 0, std::move(value));
    }
    void Set(std::vector<std::string>* params, size_t index, std::string value) {
        // The list never grows: the asset must already hold a string at each index that is
        // written, so index 4 needs at least five entries. The value is moved only in this branch
        // and is still intact for the log line below.
        if (params && index < params->size()) (*params)[index] = std::move(value);
        else utils::Debugger::LogError("affix {0} has no place for the value {1} of its level", config_.id, value);
    }

    AffixConfig& config_;
    std::shared_ptr<BuffGroupConfig> group_, skillGroup_;
    std::shared_ptr<SkillConfig> skill_;
    std::shared_ptr<MagicCircleConfig> skillCircle_;
};

// The level counts from 0 here. The numeric indexes follow the layout of each affix's assets, so
// reordering buffs or parameters there requires the same change here.
void Fill(Values& to, AffixType type, int level, const PropParam& param) {
    // There is no default branch, so a compiler that checks enum switches can point out an affix
    // type that was added without a case.
    switch (type) {
    case AffixType::Fire: {
        using F = Formula::FireBullet;
        // The formula result is negated, so 5 is stored as "-5" and lowers the sum when the buffs
        // are added up.
        to.SetBuff(2, Number(-F::Physics(level, param)));
        to.SetBuff(0, Number(F::FireDamage(level, param)));
        to.SetBuff(1, Percent(F::FireCrit(level, param)));
        to.SetSkillParam(0, Percent(F::PartDamage(level, param)));
        to.SetSkillParam(2, Percent(F::FireFlagRate(level, param)));
        to.SetSkillParam(3, Percent(F::FireExploreRate(level, param)));
        to.SetSkillParam(4, Percent(F::PartDamageCritRate(level, param)));
        // Found by type instead of position, so this buff may stand anywhere in the group.
        to.SetBuff(BuffType::ST_EpCost, Number(F::EpCost(level, param)));
        break;
    }
    case AffixType::Ice: {
        using F = Formula::Ice;
        to.SetBuff(2, Number(-F::Physics(level, param)));
        to.SetBuff(0, Number(F::IceDamage(level, param)));
        to.SetBuff(1, Percent(F::IceCrit(level, param)));
        to.SetSkillParam(1, Percent(F::ExtraDamage(level, param)));
        to.SetSkillParam(0, Percent(F::ExtraDamageRate(level, param)));
        to.SetSkillParam(3, Percent(F::IceSpeedDown(level, param)));
        to.SetSkillParam(4, Percent(F::IceFreeze(level, param)));
        to.SetSkillParam(5, Percent(F::PartDamageCritRate(level, param)));
        to.SetBuff(BuffType::ST_EpCost, Number(F::EpCost(level, param)));
        break;
    }
    case AffixType::Poison: {
        using F = Formula::Poison;
        to.SetBuff(2, Number(-F::Physics(level, param)));
        to.SetBuff(0, Number(F::PoisonDamage(level, param)));
        to.SetBuff(1, Percent(F::PoisonCrit(level, param)));
        // Passed on as a decimal text, not multiplied by 100 as the neighbouring rates are.
        to.SetSkillParam(2, FloatText(F::PartDamage(level, param)));
        to.SetSkillParam(3, Percent(F::PartDamageRate(level, param)));
        to.SetSkillParam(4, Number(F::DirectDamage(level, param)));
        to.SetBuff(BuffType::ST_EpCost, Number(F::EpCost(level, param)));
        break;
    }
    case AffixType::Lightning: {
        using F = Formula::Lightning;
        // The positions differ from those of the three elements above: this one goes to buff 1 and
        // the critical value to buff 3.
        to.SetBuff(1, Number(-F::Physics(level, param)));
        to.SetBuff(0, Number(F::LightningDamage(level, param)));
        to.SetBuff(3, Percent(F::LightningCrit(level, param)));
        to.SetSkillParam(2, Percent(F::PartDamage(level, param)));
        to.SetSkillParam(1, Percent(F::PartDamageRate(level, param)));
        to.SetSkillParam(3, Percent(F::PartDamageCritRate(level, param)));
        to.SetBuff(BuffType::ST_EpCost, Number(F::EpCost(level, param)));
        break;
    }
    case AffixType::ElementEasyHurt:
        to.SetSkillParam(0, Percent(Formula::ElementEasyHurt::PartDamage(level, param)));
        to.SetSkillParam(1, Percent(Formula::ElementEasyHurt::PartDamageCritRate(level, param)));
        break;
    case AffixType::Reflect: to.SetBuff(1, FloatText(Formula::Reflect::LifeTime(level, param))); break;
    case AffixType::Scatter:
        // Both values go to the buff group that the skill refers to, not to the affix's own group.
        to.SetSkillBuff(BuffType::Bullet_Number, Number(Formula::Scatter::BulletCurveNum(level, param)));
        to.SetSkillBuff(BuffType::ST_EpCost, Number(Formula::Scatter::EpCost(level, param)));
        break;
    case AffixType::Through:
        to.SetBuff(BuffType::ST_CritNone, Percent(Formula::Through::PhysicsCrit(level, param)));
        // Stored as a negative percentage: a reduction of 0.2 becomes "-20".
        to.SetSkillParam(0, Percent(-Formula::Through::DamageReduce(level, param)));
        break;
    case AffixType::EpAbsorb:
        to.SetSkillParam(0, Percent(Formula::EpAbsorb::Rate(level, param)));
        to.SetSkillParam(1, Number(Formula::EpAbsorb::EpRecover(level, param)));
        break;
    case AffixType::Crystal: to.SetSkillParam(0, Percent(Formula::Crystal::Rate(level, param))); break;
    case AffixType::ShieldToEp: to.SetSkillParam(0, Number(Formula::ShieldToEp::Ep(level, param))); break;
    case AffixType::CounterAttack:
        to.SetSkillBuff(BuffType::ST_CritNone, Percent(Formula::CounterAttack::PhysicsCrit(level, param)));
        // A field of the group, so it stays a number. BuffHelper hands it to each buff made from
        // the group.
        to.SkillGroup().duration = Formula::CounterAttack::BuffDuration(level, param);
        to.SetSkillBuff(BuffType::ST_KillDropHpRate, Percent(Formula::CounterAttack::DropHpRate(level, param)));
        break;
    case AffixType::MagicCircle:
        to.SkillCircle().lifeTime = Formula::MagicCircle::Duration(level, param);
        // The lower bound keeps the interval positive: a result of 0.02 is raised to 0.05, while
        // 0.5 stays.
        to.SkillCircle().interval = std::max(Formula::MagicCircle::Interval(level, param), 0.05f); // 0 is each frame
        to.Skill().skillCD = Formula::MagicCircle::SkillCD(level, param);
        break;
    case AffixType::EnergyBall:
        // The curve is replaced inside the copied skill, and the cooldown below is written to that
        // same copy.
        to.SetBulletAtk(Formula::EnergyBall::Damage(level, param));
        to.Skill().skillCD = Formula::EnergyBall::SkillCD(level, param);
        break;
    case AffixType::InverseSpace:
        to.SkillGroup().duration = Formula::InverseSpace::Time(level, param);
        to.Skill().skillCD = Formula::InverseSpace::SkillCD(level, param);
        break;
    case AffixType::InverseSpaceMod: to.SkillGroup().duration = Formula::InverseSpaceMod::Time(level, param); break;
    case AffixType::Protector:
        to.SkillGroup().duration = Formula::Protecter::Duration(level, param);
        to.Skill().skillCD = Formula::Protecter::SkillCD(level, param);
        break;
    case AffixType::Cleaner: to.Skill().skillCD = Formula::Cleaner::SkillCD(level, param); break;
    case AffixType::CleanerMod:
        to.SetSkillParam(0, Percent(Formula::CleanerMod::EpRecoverRate(level, param)));
        to.Skill().skillCD = Formula::CleanerMod::SkillCD(level, param);
        break;
    case AffixType::LightPack:
        to.SetBuff(BuffType::ST_AtkMoveSpd, Percent(Formula::LightWeight::SpeedAddPct(level, param)));
        break;
    case AffixType::SuperShield:
        to.SetSkillParam(2, Percent(Formula::SuperShield::ExploreDamageRate(level, param)));
        break;
    case AffixType::PetProtect:
        to.SetSkillBuff(BuffType::ST_AtkNone, Number(Formula::PetProtect::Attack(level, param)));
        break;
    // clang-format off
    case AffixType::None: case AffixType::CloseRebound: case AffixType::RangeScale: case AffixType::DamageGaiZhuang:
    case AffixType::SpeedGaiZhuang: case AffixType::EpMax:
        break; // the same at every level
    }
    // clang-format on
}

} // namespace

std::shared_ptr<const AffixConfig> ConfigForLevel(const AffixConfig& config, int level, const PropParam& param) {
    auto filled = std::make_shared<AffixConfig>(config);
    Values values(*filled);
    // Levels start at 1 for callers and at 0 for the formulas, so level 3 is calculated with 2.
    // The passed configuration is left unchanged.
    Fill(values, config.type, level - 1, param);
    return filled;
}

} // namespace Tessar::Battle::Affix
