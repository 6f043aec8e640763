/*
 * Fires volleys over time: CreateBullet works out the properties with the shooter's current buffs,
 * then starts a routine that spawns bullet groups salvo by salvo. A group is placed at the muzzle,
 * turned by aim, fan and stray, and given to Launch. InitBulletCurve must run first, as without
 * its two transforms no group comes.
 */
#include "combat/bullets/bullet_curve.h"

#include "combat/bullets/bullet_group.h"
#include "foundation/guid.h"
#include "platform/core/random.h"
#include "units/unit.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;

void BulletCurve::InitBulletCurve(Ref<Transform> eulerBase, Ref<Transform> firePoint, bool isPlayer, float fireOff,
                                  bool once) {
    BulletCurveBase::InitBulletCurve(eulerBase, firePoint, isPlayer, fireOff, once);
    bulletEulerbase = eulerBase;
    bulletPoint = bulletCurveData_.bulletGroupData.isShootFromCenter ? eulerBase : firePoint;
    // Written into the stored data, from which CreateBullet copies it for the volley.
    bulletCurveData_.bulletGroupData.isPlayerBullet = isPlayer;
}

void BulletCurve::CreateBullet() {
    auto& data = bulletCurveData_;
    CalcCurveProperty(data.bulletGroupData, data.bulletNum, data.bulletInterval, data.randomAngel);
    // Special bullets keep their configured number, so a buff on the count doesn't reach them.
    int bulletNum = data.bulletType == BulletType::SPECIALBULLET ? data.bulletShowNum : curveProperty.bulletNum;
    createBulletCoroutine = StartRoutine(SpwanCurveBullet(data.bulletFireTimes, bulletNum));
    PlayFireSound();
}

void BulletCurve::StopCreateBullet() {
    if (createBulletCoroutine) StopRoutine(createBulletCoroutine);
    createBulletCoroutine = 0;
}

platform::Routine BulletCurve::SpwanCurveBullet(int bulletTime, int bulletNum) {
    // One id for the whole volley, shared by its salvos.
    uint32_t attackId = GUID::GetCurrentUid();
    for (int i = 0; i < bulletTime; ++i) {
        bulletGroupIndex = 0;
        for (int j = 0; j < bulletNum; ++j) {
            SpwanBulletSync(bulletNum, attackId);
            // Without an interval the whole salvo leaves in one frame.
            if (curveProperty.bulletInterval > 0) co_await platform::Seconds{curveProperty.bulletInterval};
        }
        co_await platform::Seconds{bulletCurveData_.timesInterval};
    }
    if (!shootOnce) co_return;
    co_await platform::NextFrame{};
    gameObject()->Destroy();
}

void BulletCurve::SpwanBulletSync(int bulletNum, uint32_t attackId) {
    if (!bulletPoint || !bulletEulerbase) return;
    auto group = TakeGroup(bulletCurveData_.bulletGroupId, attackId);
    if (!group) return;

    auto& data = curveProperty.bulletGroupData;
    auto place = group->transform();
    place->SetPosition(bulletPoint->position() + bulletPoint->forward() * firePosOff);
    SetBulletRotation(place, bulletEulerbase);
    // Must follow SetBulletRotation, which sets the rotation afresh.
    place->Rotate({0, FanAngle(data.curveAngel, bulletGroupIndex, bulletNum), 0});
    if (int stray = curveProperty.randomAngel; stray >= 1)
        place->Rotate({0, static_cast<float>(platform::random::Range(-stray, stray)), 0});

    if (data.isFollowShooter && source) group->SetFollowTarget(source->transform());
    // Last, since Launch reads the place and direction set above.
    Launch(group, data, bulletCurveData_.speedCurve_);
    ++bulletGroupIndex;
}

} // namespace Tessar

RECORD(Tessar::BulletCurve)
