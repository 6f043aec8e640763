/*
 * Deals the hits of bullets, beams and blasts to units and props. MakeDamage builds a hit, HitUnit
 * shows it to the source's skills before the unit takes it, and HitAll does this for each target
 * of a beam's tick. Props take a plain number through HitDecorate instead, and EachDecorate finds
 * those within reach.
 */
#include "combat/bullets/strike.h"

#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/property.h"
#include "dungeon/decorate.h"
#include "foundation/fsm.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

using platform::Ref;

Battle::Damage Strike::MakeDamage(const Battle::DamageProperty& offence, const Battle::DamageProperty& nature,
                                  Ref<Unit> source) {
    Battle::Damage damage;
    // The offence goes in before the roll, because UpdateCrit reads its chances from the hit.
    damage.SetProp(offence).UpdateCrit().SetSource(source);
    damage.NatureDamageProperty = nature;
    return damage;
}

void Strike::HitUnit(Battle::Damage& damage, Unit& unit, Ref<Bullet> bullet) {
    if (damage.source)
        damage.source->TriggerSkill(TriggerSkillType::BulletHit,
                                    {.hit = &damage, .unit = &unit, .source = damage.source, .bullet = bullet});
    unit.TakeDamage(damage);
}

void Strike::HitAll(Battle::Damage damage, const std::vector<Ref<Unit>>& units, const std::vector<Ref<Decorate>>& props,
                    const std::function<void(platform::Vector3 position, bool isUnit)>& show) {
    auto source = damage.source;
    // Taken before any skill sees the hit: HitUnit passes it on by reference, so skills may alter
    // it for later units, while props still get this first total.
    int total = damage.CalcTotalDamage();
    for (auto& unit : units) {
        if (!unit) continue;
        HitUnit(damage, *unit);
        if (unit && unit->transform()) show(unit->transform()->position(), true);
    }
    for (auto& prop : props) {
        if (!prop) continue;
        // Marked before the hit, which may break the prop.
        show(prop->transform()->position(), false);
        HitDecorate(*prop, total, source);
    }
}

bool Strike::PayForTick(float cost, bool free) {
    auto hero = GameContext::hero;
    if (!hero || hero->PlayerCarrier) return true;
    // Even a free tick needs the energy to be there; only the payment is skipped.
    if (static_cast<float>(hero->propertyMgr->UnitProperty.ep) < cost) {
        hero->FSM->SetTrigger(FSM::Player::PlayerFSMParam::Idle, true);
        return false;
    }
    if (!free) hero->CostEnergy(platform::ToInt(cost));
    return true;
}

bool Strike::CanHit(const Decorate& prop) { return prop.init && prop.curHp > 0 && prop.IsInCurrentRoom(); }

void Strike::HitDecorate(Decorate& prop, float force, Ref<Unit> source) {
    if (prop.type != DecorateType::Breakable) return prop.Hit(platform::ToInt(force));
    if (prop.curHp <= 0) return; // broken already, by what an earlier hit set off
    // Force beyond what is left still breaks it: 5 less 8 leaves -3.
    prop.curHp -= force;
    if (prop.curHp > 0) return;
    prop.BreakDecorate(platform::ToInt(force));
    if (source) source->TriggerSkill(TriggerSkillType::KillUnit, {.prop = &prop});
}

void Strike::EachDecorate(platform::Vector3 from, float reach,
                          const std::function<void(Decorate& prop, platform::Vector3 way)>& action) {
    for (auto& prop : std::vector(SceneMain::Instance().SceneDecorates)) { // broken ones leave the list
        if (!prop) continue;
        auto way = prop->transform()->position() - from;
        if (platform::Length(way) <= reach && CanHit(*prop)) action(*prop, way);
    }
}

} // namespace Tessar
