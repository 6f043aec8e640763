/*
 * Lends out bullet groups from one pool for each group id and steps those in use. A group is made
 * only when its pool has none idle, and goes back through its own OnDespwan, which clears
 * IsActive; that flag alone marks it as free. OnPhysicsStep lists the active groups before it
 * moves them, and clearing by range and bouncing work from that same list.
 */
#include "combat/bullets/bullet_group_manager.h"

#include "app/resource_manager.h"
#include "combat/bullets/bullet.h"
#include "foundation/debugger.h"
#include "foundation/math_utils.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"

namespace Tessar {

using platform::Ref;
using platform::Vector3;

Ref<BulletGroup> BulletGroupManager::SpwanBulletGroup(int bulletGroupId) {
    if (!_bulletGroupMap.Find(bulletGroupId)) _bulletGroupMap.Set(bulletGroupId, {});
    auto& pool = *_bulletGroupMap.Find(bulletGroupId);
    std::erase(pool, nullptr); // went with whom they followed
    Ref<BulletGroup> free;
    for (auto& group : pool)
        if (!group->IsActive) free = group;
    if (!free) {
        free = Make(bulletGroupId);
        // The empty pool stays in the map, so a later call tries the template again.
        if (!free) return nullptr;
        pool.push_back(free);
    }
    free->OnSpwan();
    return free;
}

Ref<BulletGroup> BulletGroupManager::Make(int bulletGroupId) {
    auto id = std::to_string(bulletGroupId);
    auto groupPrefab = ResourceManager::Instance().SyncLoad<platform::Template>(
        "Prefabs/BulletGroup/BulletGroup_" + id + ".prefab", 0, true);
    if (!groupPrefab) return nullptr;
    // One root for each id, shared by its copies and found again by name.
    auto root = transform()->Find("BulletGroupRoot_" + id);
    if (!root) root = platform::SceneObject::Create("BulletGroupRoot_" + id, transform())->transform();
    auto copy = groupPrefab->Instantiate(root);
    auto group = copy->GetComponent<BulletGroup>();
    if (!group) {
        utils::Debugger::LogError("BulletGroup_{0} has no BulletGroup", id);
        copy->Destroy();
        return nullptr;
    }
    group->bulletGroupRoot = root;
    copy->SetActive(false);
    return group;
}

void BulletGroupManager::DespwanBulletGroup(Ref<BulletGroup> bulletGroup) { bulletGroup->OnDespwan(); }

void BulletGroupManager::OnPhysicsStep() {
    // Carried emitters may take new groups while others move, and that can grow a pool, so the
    // pools aren't walked during the moves. New groups take their first step next time, and one
    // that has ended meanwhile is skipped.
    _tmpBulletGroups.clear();
    for (auto& [id, pool] : _bulletGroupMap)
        for (auto& group : pool)
            if (group && group->IsActive) _tmpBulletGroups.push_back(group);
    for (size_t i = 0; i < _tmpBulletGroups.size(); ++i)
        if (auto group = _tmpBulletGroups[i]; group && group->IsActive)
            platform::Guarded("bullet group", [&] { group->DoFixedUpdate(); });
}

// Some hang at their shooter, who may outlive the scene.
void BulletGroupManager::OnDestroy() {
    for (auto& [id, pool] : _bulletGroupMap)
        for (auto& group : pool)
            if (group) group->gameObject()->Destroy();
    SceneSingleton::OnDestroy();
}

void BulletGroupManager::ClearEnemyBullet() {
    // Goes straight to OnDespwan, so the bullets vanish without die effects or death emitters.
    for (auto& [id, pool] : _bulletGroupMap)
        for (auto& group : pool)
            if (group && group->IsActive && !group->IsPlayerBullet()) group->OnDespwan();
}

// Those that still fly: a group may have ended since the latest step.
template <class F> void BulletGroupManager::ForEnemyBullets(F&& action) {
    for (size_t i = 0; i < _tmpBulletGroups.size(); ++i) {
        auto group = _tmpBulletGroups[i];
        if (!group || !group->IsActive || group->IsPlayerBullet()) continue;
        for (auto& bullet : group->bulletList)
            if (bullet && bullet->gameObject()->activeSelf()) action(*group, *bullet);
    }
}

// Reaches are level here: bullets fly well above the ground that units stand on.

int BulletGroupManager::ClearEnemyBulletsByRange(Vector3 targetPos, float directDistance, float range,
                                                 Vector3 direction, float checkAngle) {
    int count = 0;
    ForEnemyBullets([&](BulletGroup& group, Bullet& bullet) {
        auto way = MathUtils::Flat(bullet.transform()->position() - targetPos);
        float distance = platform::Length(way);
        // Within directDistance the direction doesn't matter; beyond it, up to range, only bullets
        // within checkAngle to either side go. With 2, 6 and 45, a bullet 1.5 behind goes, one at
        // 4 and 30 degrees off goes, one at 4 and 60 degrees off stays.
        if (distance > directDistance) {
            if (distance > range) return;
            if (checkAngle < 180 && platform::Angle(way, direction) > checkAngle) return;
        }
        group.OnBulletDisable(&bullet);
        ++count;
    });
    return count;
}

void BulletGroupManager::BounceBullet(Vector3 targetPos, float checkDis) {
    ForEnemyBullets([&](BulletGroup&, Bullet& bullet) {
        // The group's data may still say enemy while this bullet's own copy already says player;
        // such a bullet isn't turned back again.
        if (bullet.data.isPlayerBullet) return;
        if (MathUtils::DistanceXZ(targetPos, bullet.transform()->position()) > checkDis) return;
        bullet.BounceFrom(targetPos);
    });
}

} // namespace Tessar

RECORD(Tessar::BulletGroupManager)
