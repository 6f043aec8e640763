// What the elements do to an enemy that was hit. Rates and chances are fractions.

#include "app/resource_manager.h"
#include "combat/bullets/lightning_line.h"
#include "combat/bullets/strike.h"
#include "combat/effects/buff_factory.h"
#include "combat/formula.h"
#include "combat/property.h"
#include "combat/skills/skill_parts.h"
#include "dungeon/room_manager.h"
#include "enemies/traps/trap.h"
#include "enemies/traps/trap_helper.h"
#include "foundation/math_utils.h"
#include "platform/render/renderer.h"

namespace Tessar::Skill {

using Battle::DamageAttr;
using Buff::BuffHelper;
using Buff::BuffType;

namespace {

// Marks an enemy with fire; a later hit makes the mark explode, which spreads it.
class Skill_FireFlag : public Skill {
public:
    // The parameters are known by their position in the configuration alone, so the indices here
    // must match its order.
    void Init() override {
        explodeDamageRate = PercentOf(*skillCfg, 0);
        explodeRange = FloatOf(*skillCfg, 1);
        fireFlagRate = PercentOf(*skillCfg, 2);
        explodeDamageProbability = PercentOf(*skillCfg, 3);
        explodeDamageCritRate = PercentOf(*skillCfg, 4);
        explodePref = AssetAt(skillCfg->Prefabs, 0);
    }
    // Makes the marking certain; the chance to explode stays as configured.
    void AlwaysBegin() override { fireFlagRate = 1; }
    void Release() override {
        Skill::Release();
        auto* damage = moment.hit;
        auto target = moment.unit;
        if (!damage || !target || target->buffMgr->HasBuffType(BuffType::ST_ResistFire)) return;
        bool flagged = target->buffMgr->HasBuffType(BuffType::ST_FireFlag);
        // One roll for each hit, against a different chance for each state: an unmarked enemy may
        // be marked, a marked one may explode. A single hit never does both.
        if (!Chance(flagged ? explodeDamageProbability : fireFlagRate)) return;
        if (flagged) Explode(*damage, *target);
        else BuffHelper::AddBuffGroup(AssetAt(skillCfg->RelationBuffs, 0), this, {target});
    }

private:
    // The mark goes first, so the target comes out of the explosion unmarked and can be marked
    // again by a later hit.
    void Explode(Battle::Damage& damage, Unit& target) {
        target.buffMgr->RemoveBuffByType(BuffType::ST_FireFlag); // and it no longer looks on fire
        auto centre = target.transform()->position();
        ShowBriefly(explodePref, centre);
        // At least 1, however weak the hit: a basis of 30 at a rate of 0.5 gives 15, and a basis
        // of 0 gives 1.
        int force = std::max(platform::RoundToInt(explodeDamageRate * HitBasis(damage, explodeDamageCritRate)), 1);
        for (auto& enemy : LivingEnemies()) {
            if (!enemy->transform()) continue; // an earlier one took it along
            // The target is hurt without a look at the distance and gets no new mark; the others
            // must be in range, the edge included.
            if (enemy == &target) {
                Hurt(target, force, DamageAttr::Fire, platform::RefCast<Unit>(source));
            } else if (platform::Distance(enemy->transform()->position(), centre) <= explodeRange) {
                Hurt(*enemy, force, DamageAttr::Fire, platform::RefCast<Unit>(source));
                // Takes off what this skill had put on the neighbour before, so that the new mark
                // replaces the old one instead of joining it.
                enemy->buffMgr->RemoveBuffBySource(this);
                BuffHelper::AddBuffGroup(AssetAt(skillCfg->RelationBuffs, 0), this, {enemy});
            }
        }
        // Props are looked for only while there is a current room.
        if (!RoomManager::Exists() || !RoomManager::Instance().curRoom) return;
        Strike::EachDecorate(centre, explodeRange, [&](Decorate& prop, platform::Vector3) {
            Strike::HitDecorate(prop, force, GetSourceUnit());
        });
    }

    float fireFlagRate = 0, explodeRange = 0;
    float explodeDamageRate = 0, explodeDamageProbability = 0, explodeDamageCritRate = 0;
    std::shared_ptr<const platform::Template> explodePref;
};

// Slows, then freezes, then shatters.
class Skill_Ice : public Skill {
public:
    void Init() override {
        _freezeCrackRate = PercentOf(*skillCfg, 0);
        _freezeCrit = PercentOf(*skillCfg, 1);
        explodeRange = FloatOf(*skillCfg, 2);
        spdDownRate = PercentOf(*skillCfg, 3);
        _freezeRate = PercentOf(*skillCfg, 4);
        damageCritRate = PercentOf(*skillCfg, 5);
        explodePref = AssetAt(skillCfg->Prefabs, 0);
    }
    // Makes only the slowing certain; freezing and shattering keep their configured chances.
    void AlwaysBegin() override { spdDownRate = 1; }
    void Release() override {
        Skill::Release();
        auto* damage = moment.hit;
        auto target = moment.unit;
        if (!damage || !target || target->buffMgr->HasBuffType(BuffType::ST_ResistIce)) return;
        // A frozen enemy can only shatter, and any other can only be slowed or frozen, so an enemy
        // passes through the stages over several hits.
        if (!target->buffMgr->HasBuffType(BuffType::ST_IceFreeze)) Freeze(*target);
        else if (Chance(_freezeCrackRate)) Shatter(*damage, *target);
    }

private:
    // A slowed enemy that escapes the freeze may be slowed once more. With a _freezeRate of 0.3
    // and a spdDownRate of 0.5, one that can be frozen is frozen in 30% of the hits, slowed again
    // in 35% (0.7 * 0.5) and left as it was in the other 35%. One that can't be frozen still has
    // the chance to be slowed.
    void Freeze(Unit& target) {
        bool slowed = target.buffMgr->HasBuffType(BuffType::ST_IceSpdDown);
        if (slowed && Chance(_freezeRate) && target.CanBeFreezed()) {
            // The slowdown from this skill makes way for the freeze, so the two don't run side by
            // side.
            target.buffMgr->RemoveBuffByTypeAndSource(BuffType::ST_IceSpdDown, this, true);
            BuffHelper::AddBuffGroup(AssetAt(skillCfg->RelationBuffs, 1), this, {&target});
        } else if (Chance(spdDownRate)) {
            BuffHelper::AddBuffGroup(AssetAt(skillCfg->RelationBuffs, 0), this, {&target});
        }
    }

    // The frozen enemy takes the basis times _freezeCrit, its neighbours the plain basis: 40 at
    // 1.5 means 60 for it and 40 for each of them.
    void Shatter(Battle::Damage& damage, Unit& target) {
        float base = HitBasis(damage, damageCritRate);
        target.buffMgr->RemoveBuffByType(BuffType::ST_IceFreeze); // and he moves again
        auto centre = target.transform()->position();
        ShowBriefly(explodePref, centre + platform::Up);
        auto from = platform::RefCast<Unit>(source);
        if (target.IsAlive()) Hurt(target, platform::RoundToInt(base * _freezeCrit), DamageAttr::Ice, from);
        // A hit with a basis of 0 or less still costs the neighbours 1.
        int splinters = base > 0 ? platform::RoundToInt(base) : 1;
        // Being alive and having a transform is asked again here, because the damage dealt just
        // before may have changed it.
        for (auto& enemy : LivingEnemies())
            if (enemy != &target && enemy->transform() && enemy->IsAlive() &&
                platform::Distance(enemy->transform()->position(), centre) <= explodeRange)
                Hurt(*enemy, splinters, DamageAttr::Ice, from);
    }

    float spdDownRate = 0, _freezeRate = 0, _freezeCrackRate = 0, _freezeCrit = 0, explodeRange = 0, damageCritRate = 0;
    std::shared_ptr<const platform::Template> explodePref;
};

// Stuns the enemy and those around it.
class Skill_Lightning : public Skill {
public:
    void Init() override {
        _range = FloatOf(*skillCfg, 0);
        stunRate = PercentOf(*skillCfg, 1);
        _dmgRate = PercentOf(*skillCfg, 2);
        _dmgCritRate = PercentOf(*skillCfg, 3);
    }
    // Only the chance to strike becomes certain; range and damage stay.
    void AlwaysBegin() override { stunRate = 1; }
    void Release() override {
        Skill::Release();
        if (!Chance(stunRate)) return;
        auto* damage = moment.hit;
        auto target = moment.unit;
        if (!damage || !target || target->buffMgr->HasBuffType(BuffType::ST_ResistLightning)) return;
        // Worked out once from the hit, so the target and its neighbours lose the same amount,
        // however far away they are.
        int force = platform::RoundToInt(HitBasis(*damage, _dmgCritRate) * _dmgRate);
        // Copied before the loop, so the distances and arcs keep their starting point even if the
        // target is gone halfway through.
        auto from = target->transform()->position();
        for (auto& enemy : LivingEnemies()) {
            if (!enemy->transform()) continue;
            auto to = enemy->transform()->position();
            bool isTarget = enemy == target;
            // The target passes at any distance. It also gets no arc, which would have no length.
            if (!isTarget && platform::Distance(from, to) > _range) continue;
            // Resistance is asked for each neighbour too: one that resists gets neither arc, stun
            // nor damage, but doesn't stop the others from being struck.
            if (enemy->buffMgr->HasBuffType(BuffType::ST_ResistLightning)) continue;
            if (!isTarget) CreateLightningLine(from, to);
            // An enemy that can't be frozen isn't stunned either, but still takes the damage.
            if (enemy->CanBeFreezed()) BuffHelper::AddBuffGroup(AssetAt(skillCfg->RelationBuffs, 0), this, {enemy});
            Hurt(*enemy, force, DamageAttr::Lightning, nullptr);
        }
    }

private:
    static void CreateLightningLine(platform::Vector3 srcPos, platform::Vector3 dstPos) {
        auto path = "Prefabs/Effect/LaserLine_Lightning.prefab";
        auto line = ResourceManager::Instance().SyncLoad<platform::Template>(path, 0, true);
        auto arc = ShowBriefly(line, srcPos, 0.5f);
        auto renderer = arc ? arc->GetComponentInChildren<platform::LineRenderer>(true) : nullptr;
        if (!renderer) return;
        float length = platform::Distance(srcPos, dstPos);
        // The scale along z is the distance itself: enemies 6 apart get an arc with a z scale of
        // 6. FitPicture is given the same length, so that the picture suits the stretched line.
        arc->place().SetLocalScale({1, 1, length});
        arc->place().SetForward(MathUtils::Flat(dstPos - srcPos));
        LightningLine::FitPicture(*renderer, length);
    }

    float _range = 0, stunRate = 0, _dmgRate = 0, _dmgCritRate = 0;
};

// Hurts enemies more that are under an element already; once for each attack.
class Skill_ElementEasyHurt : public Skill {
public:
    void Init() override { damageRate = PercentOf(*skillCfg, 0); }
    void Release() override {
        Skill::Release();
        auto* damage = moment.hit;
        auto target = moment.unit;
        if (!damage || !target) return;
        auto attack = damage->attackId;
        // The limit holds for attacks that carry an id; one without an id isn't counted and may
        // hurt each time.
        if (attack && !SkillLimitManager::Instance().Check(SkillType::ElementEasyHurt, attack)) return;
        if (!BuffHelper::HasElementBuff(*target->buffMgr)) return;
        auto& nature = damage->NatureDamageProperty;
        float readyTime = damage->DamageProperty.readyTime;
        int sum = 0;
        // Each element is reckoned with its own critical value, and those without attack are left
        // out.
        for (auto [atk, crit] : {std::pair(nature.atk_none, nature.crit_none),
                                 {nature.atk_fire, nature.crit_fire},
                                 {nature.atk_ice, nature.crit_ice},
                                 {nature.atk_poison, nature.crit_poison},
                                 {nature.atk_lightning, nature.crit_lightning}})
            if (atk > 0) sum += Formula::ElementEasyHurt::CalcDamage(atk, crit, level, readyTime);
        // The rate applies to the sum, so it is rounded once: 30 and 10 at a rate of 0.25 give 10,
        // instead of 7.5 and 2.5 rounded apart.
        Hurt(*target, platform::RoundToInt(sum * damageRate), DamageAttr::None, nullptr);
    }

private:
    float damageRate = 0;
};

// Leaves a poisonous trap below the enemy.
class Skill_Trap : public Skill {
public:
    void Init() override {
        _trapId = IntOf(*skillCfg, 0);
        _trapScale = FloatOf(*skillCfg, 1);
        _trapDmgRate = FloatOf(*skillCfg, 2);
        _trapRate = PercentOf(*skillCfg, 3);
        _trapDirectDamage = IntOf(*skillCfg, 4);
    }
    // Needs only a unit, not a hit, so it also works at moments that carry no damage.
    void Release() override {
        Skill::Release();
        if (!Chance(_trapRate)) return;
        auto target = moment.unit;
        if (!target) return;
        auto trap = TrapHelper::CreateTrap(_trapId, target->transform()->position() + platform::Up);
        if (!trap) return;
        // Multiplies the scale that the trap came with: 2 at a _trapScale of 1.5 becomes 3.
        trap->transform()->SetLocalScale(trap->transform()->localScale() * _trapScale);
        // Takes the place of the attack that the trap was created with, so this has to follow
        // CreateTrap.
        trap->propertyMgr->UnitProperty.atk = _trapDirectDamage;
        // The rate is handed over as text in whole percent: 0.3 becomes "30".
        trap->ChangeBuffValue(0, 0, std::to_string(platform::RoundToInt(_trapDmgRate * 100)));
    }

private:
    int _trapId = 0, _trapDirectDamage = 0;
    float _trapScale = 0, _trapDmgRate = 0, _trapRate = 0;
};

} // namespace

// Gives null for a kind that isn't an element, so the caller has to check the result.
platform::Own<Skill> MakeElementSkill(SkillType type) {
    using enum SkillType;
    // The switch names every kind and has no default, so a compiler that checks switches can point
    // out a new kind that was forgotten here.
    switch (type) {
    case FireFlag: return platform::Make<Skill_FireFlag>();
    case Ice: return platform::Make<Skill_Ice>();
    case PoisonTrap: return platform::Make<Skill_Trap>();
    case Lightning: return platform::Make<Skill_Lightning>();
    case ElementEasyHurt: return platform::Make<Skill_ElementEasyHurt>();
    // clang-format off
    case None: case ScatterSupport: case ThroughSupport: case EpAbsorb: case Crystal: case ShieldToEp:
    case KillDropHpRate: case Cleaner: case CleanerEx: case ExplodeClearCloseBullet: case PetProtect: case Damage:
    case Heal: case GenBuffGroup: case GenMagicCircle: case GenBulletCurve: break; // MakeSupportSkill knows them
    }
    // clang-format on
    return nullptr;
}

} // namespace Tessar::Skill
