#pragma once

#include <vector>

#include "foundation/ordered_map.h"
#include "foundation/scene_singleton.h"

namespace Tessar {

class Bullet;
class BulletGroup;

// All bullets of the scene: pools of groups by template, flown once in each physics step. Some of it has no caller yet.
class BulletGroupManager : public SceneSingleton<BulletGroupManager> {
public:
    using Groups = std::vector<platform::Ref<BulletGroup>>;

    platform::Ref<BulletGroup> SpwanBulletGroup(int bulletGroupId); // null when there is no such template
    void DespwanBulletGroup(platform::Ref<BulletGroup> bulletGroup);

    // Those that flew in the latest step.
    const Groups& GetTmpBulletGroups() const { return _tmpBulletGroups; }
    const OrderedMap<int, Groups>& GetBulletGroupMap() const { return _bulletGroupMap; }

    void ClearEnemyBullet(); // all of them
    // Removes enemy bullets within `directDistance` of a point, and those within `range` that lie up to `checkAngle`
    // degrees off the direction, which has unit length. Answers how many.
    int ClearEnemyBulletsByRange(platform::Vector3 targetPos, float directDistance, float range,
                                 platform::Vector3 direction, float checkAngle);
    // Turns enemy bullets near the point away from it, and against enemies.
    void BounceBullet(platform::Vector3 targetPos, float checkDis);

    void OnPhysicsStep() override;
    void OnDestroy() override;
    FIELDS_OF(BulletGroupManager, platform::Component)

private:
    platform::Ref<BulletGroup> Make(int bulletGroupId);
    template <class F> void ForEnemyBullets(F&& action);

    OrderedMap<int, Groups> _bulletGroupMap;
    Groups _tmpBulletGroups;
};

} // namespace Tessar
