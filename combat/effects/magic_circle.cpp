/*
 * Runs circles on the floor that act on the units inside. A circle is instantiated from its
 * configuration, kept in the manager's list and, through the helper, moved to its place. Contacts
 * drive the rest: entering gives a target the configured buff groups with the circle as their
 * source, and leaving takes back what that source gave. The update counts the circle's life and
 * pays energy to the hero; removal takes the buffs back from those still listed in colliders.
 */
#include "combat/effects/magic_circle.h"

#include <algorithm>

#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/effects/buff_factory.h"
#include "combat/effects/zones.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/math_utils.h"
#include "foundation/ticks.h"
#include "platform/core/time.h"
#include "platform/physics/collider.h"
#include "units/player.h"

namespace Tessar {

// ---- MagicCircle

platform::Own<MagicCircle> MagicCircle::Create(std::shared_ptr<const MagicCircleConfig> config) {
    auto path = fmt::format("Prefabs/MagicCircle/MagicCircle_{}.prefab", config->id);
    auto body = ResourceManager::Instance().Instantiate(path);
    if (!body) return nullptr; // the loader has told
    auto circle = platform::Make<MagicCircle>();
    body->place().SetPosition({0, 0, 0});
    circle->SetGameObject(body);
    circle->magicCircleId = config->id;
    circle->cfgData = std::move(config);
    circle->Init(TYPE_MAGIC_CIRCLE);
    return circle;
}

platform::Own<MagicCircle> MagicCircle::Create(int magicCircleId) {
    auto path = fmt::format("Prefabs/Config/MagicCircle/{}.asset", magicCircleId);
    if (auto config = ResourceManager::Instance().SyncLoad<MagicCircleConfig>(path, 0, true)) return Create(config);
    utils::Debugger::LogError("{0}路径不存在", path);
    return nullptr;
}

bool MagicCircle::HasTargetType(TargetType type) const { return Zones::HasAll(cfgData->TargetType, type); }

void MagicCircle::InitComponents() {
    Unit::InitComponents();
    colliders.clear();
    lifeTimer = 0;
    auto def = GetComponent<MagicCircleDef>();
    // Without a MagicCircleDef, or with its triggerCollider unset, Watch listens on the circle's
    // own object.
    Zones::Watch(*this, def ? def->triggerCollider : nullptr);
}

// The hero is known by identity, the others by their tag; one matching target type is enough.
bool MagicCircle::IsTarget(const platform::SceneObject& object) const {
    bool isHero = GameContext::hero && GameContext::hero->gameObject() == &object;
    return (HasTargetType(TargetType::Enemy) && object.tag() == GameTag::Enemy) ||
           (HasTargetType(TargetType::Player) && isHero) ||
           (HasTargetType(TargetType::Pet) && object.tag() == GameTag::Pet);
}

void MagicCircle::TriggerEnter(const std::any&, platform::Ref<platform::Collider> collider) {
    auto object = collider->gameObject();
    if (!IsTarget(*object)) return;
    if (auto unit = UnitOf(object))
        for (auto& group : cfgData->buffGroups)
            if (group) Buff::BuffHelper::AddBuffGroup(group, this, {unit});
    // Each collider is listed once, or its time would run twice in DoUpdate.
    if (std::ranges::none_of(colliders, [&](auto& inside) { return inside.collider == collider; }))
        colliders.push_back({collider});
}

void MagicCircle::TriggerExit(const std::any&, platform::Ref<platform::Collider> collider) {
    std::erase_if(colliders, [&](auto& inside) { return inside.collider == collider; });
    Zones::TakeBuffsBack(*this, collider);
}

void MagicCircle::DoUpdate() {
    Unit::DoUpdate();
    float passed = platform::time::Delta();
    lifeTimer += passed;
    // Removal drops the manager's ownership and with it this circle, so the update returns at once
    // and touches no member afterwards.
    if (cfgData->lifeCycle == TrapLifeCycle::LimitedTime && lifeTimer >= cfgData->lifeTime)
        return MagicCircleManager::Instance().RemoveMagicCircle(this);
    // Colliders that were destroyed inside read as null; they go first because the loop calls
    // gameObject() on each.
    std::erase_if(colliders, [](auto& inside) { return !inside.collider; });
    auto hero = GameContext::hero;
    for (auto& inside : colliders) {
        inside.time += passed;
        bool isHero = hero && inside.collider->gameObject() == hero->gameObject();
        if (!isHero || !HasTargetType(TargetType::Player)) continue;
        // Several intervals can fall into one long frame: 2 ticks with an ST_EpRecover of 3 give 6
        // energy.
        if (int ticks = TakeTicks(inside.time, cfgData->interval))
            hero->RecoverEp(ticks * hero->buffMgr->GetIntValueByType(Buff::BuffType::ST_EpRecover));
    }
}

void MagicCircle::OnRemoved() {
    // The list is emptied before the loop, so a TriggerExit that comes meanwhile can't erase from
    // what is being walked.
    for (auto& inside : std::exchange(colliders, {})) Zones::TakeBuffsBack(*this, inside.collider);
}

// ---- MagicCircleManager

platform::Ref<MagicCircle> MagicCircleManager::Add(platform::Own<MagicCircle> circle) {
    if (!circle) return nullptr;
    magicCircles.push_back(std::move(circle));
    return magicCircles.back().get();
}

platform::Ref<MagicCircle> MagicCircleManager::AddMagicCircle(int magicCircleId) {
    return Add(MagicCircle::Create(magicCircleId));
}

platform::Ref<MagicCircle> MagicCircleManager::AddMagicCircle(std::shared_ptr<const MagicCircleConfig> cfg) {
    return Add(MagicCircle::Create(std::move(cfg)));
}

void MagicCircleManager::RemoveMagicCircle(platform::Ref<MagicCircle> circle) { Zones::Remove(magicCircles, circle); }

// Takes the front each time because a removal erases from the vector and would invalidate an
// iterator.
void MagicCircleManager::ClearAll() {
    while (!magicCircles.empty()) RemoveMagicCircle(magicCircles.front().get());
}

// Works on a copy of the references, so a circle added meanwhile waits for the next call and a
// removed one is skipped.
void MagicCircleManager::DoUpdate() { Zones::Update(magicCircles); }

// ---- MagicCircleHelper

namespace {

// The circle is already in the manager's list, at the origin, when it is moved here. Null passes
// through to the caller.
platform::Ref<MagicCircle> Place(platform::Ref<MagicCircle> circle, platform::Vector3 position) {
    if (circle) circle->transform()->SetPosition(MathUtils::Flat(position));
    return circle;
}

} // namespace

platform::Ref<MagicCircle> MagicCircleHelper::CreateMagicCircle(int magicCircleId, platform::Vector3 position) {
    return Place(MagicCircleManager::Instance().AddMagicCircle(magicCircleId), position);
}

platform::Ref<MagicCircle> MagicCircleHelper::CreateMagicCircle(std::shared_ptr<const MagicCircleConfig> cfg,
                                                                platform::Vector3 position) {
    return Place(MagicCircleManager::Instance().AddMagicCircle(std::move(cfg)), position);
}

} // namespace Tessar

RECORD(Tessar::MagicCircleDef)
