/*
 * Hurts and buffs the units that touch a trap's collider, either once on entry or again at each
 * interval while they stay. TriggerEnter and TriggerExit keep the list of those inside, and
 * DoUpdate ages the trap, ends it when its time is over and advances the clock of each contact.
 * The contact methods use cfgData unchecked, which holds because InitComponents sets up the
 * watching only after the configuration is there.
 */
#include "enemies/traps/trap.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/damage.h"
#include "combat/effects/buff_factory.h"
#include "combat/effects/zones.h"
#include "combat/property.h"
#include "combat/resist_helper.h"
#include "enemies/enemy.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/game_const.h"
#include "platform/core/time.h"
#include "platform/physics/collider.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar {

using Battle::ResistHelper;
using platform::Collider;
using platform::Ref;

// ---- set-up

platform::Own<Trap> Trap::Create(Ref<TrapDef> def) {
    auto trap = platform::Make<Trap>();
    trap->SetGameObject(def->gameObject());
    // Set before Init, because InitComponents finds the properties and the configuration by
    // GetTrapId, which gives 0 while this is null.
    trap->scriptDef = def;
    trap->Init(TYPE_TRAP);
    return trap;
}

void Trap::InitComponents() {
    Unit::InitComponents();
    propertyMgr = std::make_unique<Property::TrapPropertyMgr>();
    propertyMgr->InitByUnitId(GetTrapId()); // tells of a missing configuration
    auto path = fmt::format("Prefabs/Config/Trap/{}.asset", GetTrapId());
    auto config = ResourceManager::Instance().SyncLoad<TrapConfig>(path, 0, true);
    if (!config) return;
    // Copied, since ChangeBuffValue swaps the buff group in it and the loaded asset must stay as
    // it is.
    cfgData = std::make_shared<TrapConfig>(*config);
    Zones::Watch(*this, scriptDef->triggerCollider);
}

bool Trap::HasTargetType(TargetType type) const { return Zones::HasAll(cfgData->TargetType, type); }

void Trap::ChangeBuffValue(int buffIndex, int paramIndex, const std::string& paramValue) {
    if (!cfgData || !cfgData->buffGroup) return;
    // The copied configuration still shares its group with the asset, so the group is copied as
    // well. An index out of range throws from at() before cfgData is touched.
    auto own = std::make_shared<BuffGroupConfig>(*cfgData->buffGroup);
    own->buffs.at(buffIndex).params_value.at(paramIndex) = paramValue;
    cfgData->buffGroup = std::shared_ptr<const BuffGroupConfig>(own);
}

// ---- contacts

void Trap::TriggerEnter(const std::any&, Ref<Collider> collider) {
    if (!TargetOf(*collider)) return;
    // This type hits on entry and makes no entry in the list, so DoUpdate has nothing to repeat.
    if (cfgData->type == TrapType::TriggerEnter) {
        Hurt(*collider);
        // The hit may have destroyed the collider, so the reference is tested again before it is
        // used.
        if (collider) AddBuff(*collider);
        return;
    }
    // The clock starts full. During the delay it just waits, and the first active update hits at
    // once; in an active trap Attack follows now and takes one interval off, so 0.5 of 0.5 seconds
    // becomes 0.
    if (!Find(collider)) colliders.push_back({collider, cfgData->interval});
    if (IsActive()) Attack(collider);
}

void Trap::TriggerExit(const std::any&, Ref<Collider> collider) {
    std::erase_if(colliders, [&](auto& inside) { return inside.collider == collider; });
    Zones::TakeBuffsBack(*this, collider);
}

Trap::Inside* Trap::Find(Ref<Collider> collider) {
    auto found = std::ranges::find(colliders, collider, &Inside::collider);
    return found == colliders.end() ? nullptr : &*found;
}

// Judges by the configured target types: enemies by their tag, the player by GameUtil, which
// always yields the hero whichever collider matched. Hurt and AddBuff ask again for themselves, as
// the answer may change between them.
Ref<Unit> Trap::TargetOf(Collider& collider) const {
    if (HasTargetType(TargetType::Enemy) && collider.gameObject()->tag() == GameTag::Enemy)
        return platform::RefCast<Enemy>(UnitOf(collider.gameObject()));
    if (HasTargetType(TargetType::Player) && GameUtil::CheckPlayer(&collider, true)) return GameContext::hero;
    return nullptr;
}

// ---- what it does to them

void Trap::Attack(Ref<Collider> collider) {
    // Subtracted, not set to zero, so the surplus counts for the next hit: with an interval of
    // 0.5, a clock at 0.52 goes on from 0.02. It comes before the hit, which may alter the list
    // and leave this pointer dangling.
    if (auto* inside = Find(collider)) inside->time -= cfgData->interval;
    Hurt(*collider);
    if (collider) AddBuff(*collider);
}

void Trap::Hurt(Collider& collider) {
    auto target = TargetOf(collider);
    if (!target || !ResistHelper::CanDamageForSingleAttr(*target, cfgData->damageAttr)) return;
    Battle::Damage damage;
    damage.AddOne(propertyMgr->UnitProperty.atk, cfgData->damageAttr).SetSource(this);
    target->TakeDamage(damage);
}

void Trap::AddBuff(Collider& collider) {
    auto target = TargetOf(collider);
    auto group = cfgData->buffGroup.get();
    // The hit just before may have killed the target. A dead one gets no buff, except the hero,
    // who is let through in either case.
    if (!target || !group || (target != GameContext::hero && !target->IsAlive())) return;
    if (!ResistHelper::IsBuffResist(*target, group.get())) Buff::BuffHelper::AddBuffGroup(group, this, {target});
}

// ---- each frame

void Trap::DoUpdate() {
    if (!cfgData) return;
    Unit::DoUpdate();
    float passed = platform::time::Delta();
    lifeTimer += passed;
    if (!IsActive()) return;
    // The lifetime counts from the end of the delay: with a delay of 1 and a lifetime of 5 the
    // trap goes once the timer reaches 6. Nothing may follow the removal here, since the manager
    // owns this object.
    if (cfgData->lifeCycle == TrapLifeCycle::LimitedTime && lifeTimer >= cfgData->delay + cfgData->lifeTime)
        return TrapManager::Instance().RemoveTrap(this);
    std::erase_if(colliders, [](auto& inside) { return !inside.collider; });
    // Walks a copy, because hits and exits change the list; the clock that counts is the one in
    // the real entry, looked up anew for each.
    for (auto& [collider, time] : std::vector(colliders)) {
        auto* inside = Find(collider); // an earlier hit may have ended it
        if (!inside || !collider) continue;
        if (!collider->ActiveAndEnabled()) { // comes back elsewhere, and without having left
            TriggerExit({}, collider);
            continue;
        }
        inside->time += passed;
        if (inside->time < cfgData->interval) continue;
        // The buffs of the previous hit go before Attack adds them again.
        Zones::TakeBuffsBack(*this, collider);
        Attack(collider);
    }
}

void Trap::OnRemoved() {
    // The list is emptied first, so nothing that runs while the buffs are taken back finds old
    // entries.
    for (auto& inside : std::exchange(colliders, {})) Zones::TakeBuffsBack(*this, inside.collider);
}

} // namespace Tessar

RECORD(Tessar::TrapDef)
