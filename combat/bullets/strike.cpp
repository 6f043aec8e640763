#include "combat/bullets/strike.h"

#include "app/scene_main.h"
#include "dungeon/decorate.h"
#include "units/unit.h"

namespace Tessar {

using platform::Ref;

Battle::Damage Strike::MakeDamage(const Battle::DamageProperty& offence, const Battle::DamageProperty& nature,
                                  Ref<Unit> source) {
    Battle::Damage damage;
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

bool Strike::CanHit(const Decorate& prop) { return prop.init && prop.curHp > 0 && prop.IsInCurrentRoom(); }

void Strike::HitDecorate(Decorate& prop, float force, Ref<Unit> source) {
    if (prop.type != DecorateType::Breakable) return prop.Hit(platform::ToInt(force));
    if (prop.curHp <= 0) return; // broken already, by what an earlier hit set off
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
