// Triggered skills that change the fight around a hit. Rates and chances are fractions.

#include <algorithm>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/pet_config.h"
#include "app/data/weapon_data.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_curve_base.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/buff_factory.h"
#include "combat/effects/magic_circle.h"
#include "combat/property.h"
#include "combat/skills/skill_parts.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/decorate.h"
#include "dungeon/drop_manager.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "units/player.h"

namespace Tessar::Skill {

using Battle::DamageAttr;
using Buff::BuffHelper;
using Buff::BuffType;

namespace {

constexpr int HpItem = 3003;

bool IsHero(platform::Ref<Unit> unit) { return unit && unit == GameContext::hero; }
bool IsPet(platform::Ref<Unit> unit) { return unit && unit->Type == Unit::TYPE_PET; }

int ClearBulletsAround(platform::Vector3 position, float range) {
    return BulletGroupManager::Instance().ClearEnemyBulletsByRange(position, range, range, platform::Forward, 180);
}

// A critical hit lets the bullet fly on through further enemies, who take less and less. Of several, as from a weapon
// and its part, only the one that takes off least does so.
class Skill_ThroughSupport : public Skill {
public:
    // Meant to be negative: -30 takes 30 percent off for each enemy already passed.
    void Init() override { damageReducePct = IntOf(*skillCfg, 0); }
    // The first critical hit opens the bullet and keeps its full damage. Later hits of that bullet
    // are weakened whether critical or not, and each one raises throughNum for the next.
    void Release() override {
        Skill::Release();
        auto* damage = moment.hit;
        auto bullet = moment.bullet;
        if (!damage || !bullet || !IsBest()) return;
        if (!bullet->throughSupport) {
            // A bullet that already flies through characters for another reason is left alone: it
            // is neither marked nor weakened here.
            if (!IsCritical(*damage) || bullet->data.isThroughChar) return;
            bullet->data.isThroughChar = bullet->throughSupport = true;
        } else {
            // With -30 and a throughNum of 1, 2 and 3 the factor is 0.7, 0.4 and 0.1. At 4 it
            // would be -0.2, and the lower bound of 0 keeps damage from turning negative.
            float factor = std::max(0.0f, 1 + bullet->throughNum * damageReducePct * 0.01f);
            for (auto& part : damage->damages) {
                part.value = platform::RoundToInt(part.value * factor);
                part.store_value = platform::RoundToInt(part.store_value * factor);
            }
        }
        ++bullet->throughNum;
    }

private:
    // Lets one skill of the unit handle a bullet. Without this, a second one would find
    // throughSupport just set by the first and weaken the very hit that opened the bullet. Without
    // a source unit there is nothing to compare, and the skill goes ahead.
    bool IsBest() const {
        auto unit = GetSourceUnit();
        if (!unit) return true;
        const Skill_ThroughSupport* best = nullptr;
        for (auto& skill : unit->Skills)
            if (auto* other = dynamic_cast<const Skill_ThroughSupport*>(skill.get()))
                if (!best || other->damageReducePct > best->damageReducePct) best = other;
        return !best || best == this;
    }

    int damageReducePct = 0; // for each enemy passed; below 0, as it is taken off
};

// A buff for as long as the weapon in hand shoots bullets.
class Skill_ScatterSupport : public Skill {
public:
    // Gives the buff without a look at the weapon; that test is made in Release.
    void OnStart() override {
        auto unit = GetSourceUnit();
        if (IsHero(unit) || IsPet(unit)) Give(unit);
    }
    void Release() override {
        Skill::Release();
        auto unit = moment.unit;
        if (!IsHero(unit) && !IsPet(unit)) return;
        // Taken away first in any case, so a repeated release doesn't pile up buffs and a weapon
        // without a bullet curve leaves the hero with none. Pets have no such test and get theirs
        // again at once.
        unit->buffMgr->RemoveBuffBySource(this);
        auto weapon = IsHero(unit) ? GameContext::hero->WeaponCtrl->GetCurWeapon() : nullptr;
        if (IsPet(unit) || (weapon && weapon->GetWeaponData()->hasBulletCurve)) Give(unit);
    }
    void OnRemoved() override {
        auto unit = GetSourceUnit();
        if (IsHero(unit) || IsPet(unit)) unit->buffMgr->RemoveBuffBySource(this);
    }

private:
    void Give(platform::Ref<Unit> unit) {
        // The skill itself is named as the source, which is how Release and OnRemoved find this
        // buff again without touching those of others.
        if (auto buff = AssetAt(skillCfg->RelationBuffs, 0)) BuffHelper::AddBuffGroup(buff, this, {unit});
    }
};

// ---- energy and hit points

// Energy from hits.
class Skill_EpAbsorb : public Skill {
public:
    // Parameter 0 is the chance in percent, so 25 becomes 0.25; parameter 1 is the energy for each
    // success.
    void Init() override {
        rate = PercentOf(*skillCfg, 0);
        ep = IntOf(*skillCfg, 1);
        effPref = AssetAt(skillCfg->Prefabs, 0);
    }
    void Release() override {
        Skill::Release();
        if (!Chance(rate)) return;
        ShowEffect(effPref);
        // The energy goes to whoever hit, and only if that is the hero, while the effect above
        // appears at the skill's own source unit. The effect therefore shows even when nobody
        // gains energy.
        if (IsHero(moment.source)) moment.source->RecoverEp(ep);
    }

private:
    float rate = 0;
    int ep = 0;
    std::shared_ptr<const platform::Template> effPref;
};

// Kills and broken props drop energy.
class Skill_Crystal : public Skill {
public:
    // The parameters are the chance in percent, then the least and the greatest amount of energy.
    void Init() override {
        rate = PercentOf(*skillCfg, 0);
        minEp = IntOf(*skillCfg, 1);
        maxEp = IntOf(*skillCfg, 2);
    }
    void Release() override {
        Skill::Release();
        if (!Chance(rate)) return;
        platform::Ref<platform::Transform> from;
        // A broken prop comes first, then a unit that is an enemy. For any other unit from stays
        // null and nothing drops, although the chance was already rolled.
        if (moment.prop) from = moment.prop->transform();
        else if (moment.unit && moment.unit->Type == Unit::TYPE_ENEMY) from = moment.unit->transform();
        if (!from) return;
        DropManager::Instance().DropEnergy(platform::random::Range(minEp, maxEp + 1), from->position(), true, 0);
    }

private:
    float rate = 0;
    int minEp = 0, maxEp = 0;
};

// Energy for hits that the shield took.
class Skill_ShieldToEp : public Skill {
public:
    void Init() override { ep = IntOf(*skillCfg, 0); }
    void Release() override {
        Skill::Release();
        // The hit only has to exist; its size is not read. A light and a heavy blow on the shield
        // both bring the same fixed energy.
        if (moment.hit && (IsHero(moment.unit) || IsPet(moment.unit))) moment.unit->RecoverEp(ep);
    }

private:
    int ep = 0;
};

// Critical kills may drop hit points.
class Skill_KillDropHpRate : public Skill {
public:
    void Init() override { _extCd = FloatOf(*skillCfg, 0); }
    // Needs a critical hit, a killed unit to drop at and a source unit. The chance comes from that
    // unit's buffs rather than from the configuration, which holds just the pause between drops.
    void Release() override {
        Skill::Release();
        auto* damage = moment.hit;
        auto killed = moment.unit;
        auto unit = GetSourceUnit();
        float now = platform::time::SinceStart();
        // With a pause of 5 and a drop at 100 s, a kill at 104 s is ignored and one at 105 s may
        // drop again.
        if (now < _lastSkillTimer + _extCd || !damage || !IsCritical(*damage)) return;
        if (!killed || !killed->transform() || !unit) return;
        int percent = unit->buffMgr->GetIntValueByType(BuffType::ST_KillDropHpRate);
        if (percent <= 0 || !Chance(percent / 100.0f)) return;
        // The pause starts only after a successful roll, so a failed roll leaves the next kill its
        // chance. It starts before the item is looked up, which also keeps a missing item from
        // being logged on each kill.
        _lastSkillTimer = now;
        auto item = DataLoader::Instance().GetItem(HpItem);
        if (!item) return utils::Debugger::LogError("item {0} is missing", HpItem);
        auto& drops = DropManager::Instance();
        drops.AddDropObject(drops.DropItemCo(item, killed->transform()->position(), true));
    }

private:
    float _extCd = 0, _lastSkillTimer = 0; // seconds between drops; game time of the last one
};

// ---- against the enemies' bullets

// Removes the enemies' bullets and strikes all enemies with one of several elements.
class Skill_Cleaner : public Skill {
public:
    // Each parameter is the id of a further skill, built here in full. The ids must not lead back
    // to this skill, or building would never end. Ids without a configuration are left out.
    void Init() override {
        for (size_t i = 0; i < skillCfg->paramStrings.size(); ++i) {
            auto skill = SkillFactory::CreateSkill(IntOf(*skillCfg, i));
            if (!skill) continue;
            skill->AlwaysBegin();
            skill->source = this; // and so they act for nobody
            skill->OnStart();
            skills.push_back(std::move(skill));
        }
    }
    void OnStart() override {
        for (auto& skill : skills) skill->OnStart();
    }
    void Release() override {
        Skill::Release();
        auto hero = GameContext::hero;
        if (!hero) return;
        ClearBulletsAround(hero->transform()->position(), 30);
        // Bullets are gone by now for any source; the strike on the enemies is kept for a skill
        // that belongs to the hero.
        if (skills.empty() || !IsHero(GetSourceUnit())) return;
        // Drawn once for each release, so all enemies are struck with the same element.
        auto& skill = platform::random::Any(skills);
        // Carries the hero's present properties for the chosen skill to work from. The one object
        // serves all enemies in turn, so a change made to it for one is still there for the next.
        Battle::Damage damage;
        damage.SetProp(hero->DamageProperty());
        damage.NatureDamageProperty = hero->NatureDamageProperty();
        for (auto& enemy : LivingEnemies()) {
            if (!enemy->transform()) continue;
            skill->ReleaseAt({.hit = &damage, .unit = enemy, .source = hero});
        }
    }

private:
    std::vector<platform::Own<Skill>> skills;
};

// Removes the enemies' bullets and turns them into energy.
class Skill_CleanerEx : public Skill {
public:
    void Init() override { bulletEpRate = PercentOf(*skillCfg, 0); }
    void Release() override {
        Skill::Release();
        auto hero = GameContext::hero;
        if (!hero) return;
        // Counting has to come before the clearing below, which takes away the bullets to be
        // counted. Inactive groups, inactive bullets and the player's own are passed over.
        int count = 0;
        for (auto& [id, groups] : BulletGroupManager::Instance().GetBulletGroupMap())
            for (auto& group : groups)
                if (group && group->IsActive && group->gameObject()->activeInHierarchy() && !group->IsPlayerBullet())
                    count += static_cast<int>(std::ranges::count_if(group->bulletList, [](auto& bullet) {
                        return bullet && bullet->gameObject()->activeInHierarchy();
                    }));
        ClearBulletsAround(hero->transform()->position(), 30);
        // With a parameter of 50 the rate is 0.5, and 12 bullets give 6 energy. Skills of other
        // units clear the bullets but bring the hero nothing.
        if (IsHero(GetSourceUnit())) hero->RecoverEp(platform::RoundToInt(count * bulletEpRate));
    }

private:
    float bulletEpRate = 0;
};

// The shield strikes back at all around it.
class Skill_ExplodeClearCloseBullet : public Skill {
public:
    // The parameters are the radius, the id of the effect and the share of the hit that is
    // returned, in percent.
    void Init() override {
        range = FloatOf(*skillCfg, 0);
        effectId = IntOf(*skillCfg, 1);
        damageRate = PercentOf(*skillCfg, 2);
    }
    void Release() override {
        Skill::Release();
        auto unit = GetSourceUnit();
        auto* damage = moment.hit;
        if (!unit || !unit->transform() || !damage) return;
        auto centre = unit->transform()->position();
        EffectManager::Instance().SpwanEffect(effectId, 2, centre, unit->transform());
        ClearBulletsAround(centre, range);
        // Scales with the hit that set it off: 80 full damage at 150 percent returns 120. If
        // nothing is left after rounding, the effect and the clearing of bullets have still taken
        // place.
        int force = platform::RoundToInt(damage->CalcFullDamage() * damageRate);
        if (force <= 0) return;
        // The list is taken once, before anyone is hurt, so life is tested again for each enemy in
        // turn.
        for (auto& enemy : LivingEnemies())
            if (enemy->transform() && enemy->IsAlive() &&
                platform::Distance(enemy->transform()->position(), centre) <= range)
                Hurt(*enemy, force, DamageAttr::None, unit);
    }

private:
    float range = 0, damageRate = 0;
    int effectId = 0;
};

// ---- others

// An unhurt pet takes a hit in the hero's place, and his alone: nobody stands in for a pet.
class Skill_PetProtect : public Skill {
public:
    void Init() override { _buff = AssetAt(skillCfg->RelationBuffs, 0); }
    // Works on the hit while it can still be changed. If no pet qualifies, the hit is left as it
    // is and the hero takes it himself.
    void Release() override {
        Skill::Release();
        auto* damage = moment.hit;
        auto hero = moment.unit;
        if (!damage || !IsHero(hero)) return;
        auto pets = PetManager::Instance().GetPetList();
        auto pet = std::ranges::find_if(pets, [](auto& pet) {
            // Unhurt means at or above the configured hit points: with a petHp of 50, a pet at 49
            // no longer steps in. The first that fits is used.
            return pet->IsActive && pet->IsAlive() && pet->propertyMgr->UnitProperty.hp >= pet->PetConfig->petHp;
        });
        if (pet == pets.end()) return;
        // The total must be read before the next line sets it to zero. The pet takes it as damage
        // without an element and without a source.
        Hurt(**pet, damage->CalcTotalDamage(), DamageAttr::None, nullptr);
        // Empties the hit rather than removing it: its parts remain, with neither direct nor
        // stored damage left for the hero.
        for (auto& part : damage->damages) part.value = part.store_value = 0;
        platform::Ref<Unit> helper = *pet;
        // The pet receives the buff, with the hero given as its source.
        if (_buff) BuffHelper::AddBuffGroup(_buff, hero, {helper});
    }

private:
    std::shared_ptr<const BuffGroupConfig> _buff;
};

// Hurts its targets.
class Skill_Damage : public Skill {
public:
    void Init() override { dmgValue = IntOf(*skillCfg, 0); }
    // Doesn't call the base Release, so unlike the other kinds here it shows no effect. For a
    // skill of an affix SelectTargets changes nothing, and the targets must already be in the
    // list.
    void Release() override {
        SelectTargets();
        if (targets.empty()) return utils::Debugger::LogError("没有释放目标!");
        if (dmgValue <= 0) return;
        // Such a nested release would clear and refill targets in SelectTargets, in the middle of
        // the loop. The copy keeps this round's list intact.
        auto hit = targets; // a hit may set this skill off again
        for (auto& target : hit)
            if (target) Hurt(*target, dmgValue, DamageAttr::None, nullptr);
    }

private:
    int dmgValue = 0;
};

// Gives its unit buffs.
class Skill_GenBuffGroup : public Skill {
public:
    // Uses all buffs of the configuration, not just the first as other kinds do, and skips empty
    // places.
    void Release() override {
        Skill::Release();
        auto unit = GetSourceUnit();
        if (!unit) return;
        for (auto& buff : skillCfg->RelationBuffs)
            if (buff) BuffHelper::AddBuffGroup(buff, this, {unit});
    }
};

// Lays a magic circle below the unit.
class Skill_GenMagicCircle : public Skill {
public:
    void Init() override { magicCircleCfg = AssetAt(skillCfg->RelationMagicCircles, 0); }
    void Release() override {
        Skill::Release();
        // The unit of the moment, not the skill's owner: set off by a kill, the circle lies where
        // the killed unit is. It gets a position only, so it isn't tied to the unit's later
        // movement.
        auto unit = moment.unit;
        if (unit && unit->transform() && magicCircleCfg)
            MagicCircleHelper::CreateMagicCircle(magicCircleCfg, unit->transform()->position());
    }

private:
    std::shared_ptr<const MagicCircleConfig> magicCircleCfg;
};

// Fires a volley of its own from the unit.
class Skill_GenBulletCurve : public Skill {
public:
    void Init() override {
        bulletCurve = AssetAt(skillCfg->RelationBulletCurves, 0);
        auto& params = skillCfg->paramStrings;
        // Letter case doesn't matter but the whole text must match: "True" and "TRUE" count, while
        // "1", "yes" or a missing parameter leave it false.
        isolated = !params.empty() &&
                   std::ranges::equal(params[0], std::string_view("true"), {}, [](char c) { return std::tolower(c); });
    }
    // Starts from the unit of the moment and does nothing without a unit, its transform or a
    // configured curve.
    void Release() override {
        Skill::Release();
        auto unit = moment.unit;
        if (!unit || !unit->transform() || !bulletCurve) return;
        auto curve = BulletCurveBase::Make(*bulletCurve, unit->transform());
        if (!curve) return;
        curve->isolated = isolated;
        // The unit is both shooter and target, and the target position is its own place. These
        // fields are filled in before the curve is initialised and fires.
        curve->source = curve->target = unit;
        curve->targetPos = unit->transform()->position();
        curve->InitBulletCurve(unit->transform(), unit->transform(), true, 0, true);
        curve->CreateBullet();
    }

private:
    std::shared_ptr<const platform::Template> bulletCurve; // the affix's own, as its strength follows from the level
    bool isolated = false;
};

} // namespace

// Null means that the kind is not built here, and the caller goes on to its next choice. The
// switch has no default, so a compiler with that warning enabled can point out a newly added kind
// that was forgotten.
platform::Own<Skill> MakeSupportSkill(SkillType type) {
    using enum SkillType;
    switch (type) {
    case ScatterSupport: return platform::Make<Skill_ScatterSupport>();
    case ThroughSupport: return platform::Make<Skill_ThroughSupport>();
    case EpAbsorb: return platform::Make<Skill_EpAbsorb>();
    case Crystal: return platform::Make<Skill_Crystal>();
    case ShieldToEp: return platform::Make<Skill_ShieldToEp>();
    case KillDropHpRate: return platform::Make<Skill_KillDropHpRate>();
    case Cleaner: return platform::Make<Skill_Cleaner>();
    case CleanerEx: return platform::Make<Skill_CleanerEx>();
    case ExplodeClearCloseBullet: return platform::Make<Skill_ExplodeClearCloseBullet>();
    case PetProtect: return platform::Make<Skill_PetProtect>();
    case Damage: return platform::Make<Skill_Damage>();
    case GenBuffGroup: return platform::Make<Skill_GenBuffGroup>();
    case GenMagicCircle: return platform::Make<Skill_GenMagicCircle>();
    case GenBulletCurve: return platform::Make<Skill_GenBulletCurve>();
    // clang-format off
    case FireFlag: case Ice: case PoisonTrap: case Lightning: case ElementEasyHurt: break; // MakeElementSkill does
    // These have no class of their own; the null makes CreateSkill fall back on a plain Skill.
    case None: case Heal: break;
    }
    // clang-format on
    return nullptr;
}

} // namespace Tessar::Skill
