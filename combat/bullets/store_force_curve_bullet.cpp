/*
 * Turns the time an emitter is held into a charge, and fires a volley that is stronger and
 * longer-lived the fuller the charge. OnFrame adds up the time and ends the charge once
 * maxStoreTime is exceeded; ExitToStoreForce keeps the result as a rate and tells the owner.
 * CreateBullet reads that rate, so it must run after the charge has ended and before the next
 * begins, which sets the rate back to 0. The groups of one volley share an attack id, and
 * bulletGroupIndex gives each its place in the fan.
 */
#include "combat/bullets/store_force_curve_bullet.h"

#include <algorithm>

#include "app/data/carrier_co.h"
#include "app/game_context.h"
#include "combat/bullets/bullet.h"
#include "foundation/debugger.h"
#include "foundation/guid.h"
#include "platform/assets/template.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "units/carrier.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Transform;
using platform::Vector3;

namespace {

// An empty charge still shows at 0.2 of full size; half a charge gives 0.6 and a full one 1.
float Size(float rate) { return 0.2f + 0.8f * rate; }

} // namespace

void StoreForceCurveBullet::InitBulletCurve(Ref<Transform> eulerBase, Ref<Transform> newFirePoint, bool isPlayer,
                                            float fireOff, bool once) {
    // Has to run first, because it sets the firePoint that the effect is hung on.
    StoreForceCurve::InitBulletCurve(eulerBase, newFirePoint, isPlayer, fireOff, once);
    InitStoreEffect();
    baseSpeed = bulletCurveData_.bulletGroupData.bulletSpeed;
}

void StoreForceCurveBullet::InitStoreEffect() {
    // Initialising again keeps the effect already made instead of hanging a second one at the
    // muzzle.
    if (storeEffect || !storeCurveData.storeEffect) return;
    storeEffect = storeCurveData.storeEffect->Instantiate(firePoint);
    storeEffect->transform()->SetLocalPosition({});
    storeEffect->transform()->SetLocalRotation({});
    storeEffect->transform()->SetLocalScale(Vector3(1));
    storeEffect->SetActive(false);
}

void StoreForceCurveBullet::BeginToStoreForce() {
    if (storeEffect) storeEffect->SetActive(true);
    _hud = UI::Panel<UIHUD>();
    isStoringForce = true;
    isStoringForceSuccess = false;
    _storeForceRate = 0;
}

void StoreForceCurveBullet::OnDestroy() {
    if (storeEffect) storeEffect->Destroy(); // it hangs at the muzzle
}

// With a storeTime of 2, holding for 0.5 seconds gives 0.25, and anything from 2 seconds up gives
// 1. Without a storeTime the charge counts as full at once, which also avoids dividing by zero.
float StoreForceCurveBullet::ChargeRate() const {
    return storeCurveData.storeTime > 0 ? std::min(storingTime / storeCurveData.storeTime, 1.0f) : 1;
}

void StoreForceCurveBullet::OnFrame() {
    if (!isStoringForce) return;
    storingTime += platform::time::Delta();
    if (storeCurveData.storeChangeSize && storeEffect)
        storeEffect->transform()->SetLocalScale(Vector3(Size(ChargeRate())));
    if (_hud) _hud->ShowStoreForceProgressBar(ChargeRate());
    if (storingTime > storeCurveData.maxStoreTime) ExitToStoreForce();
}

void StoreForceCurveBullet::ExitToStoreForce() {
    if (_hud) _hud->HideStoreForceProgress();
    if (storeEffect) storeEffect->SetActive(false);
    isStoringForce = false;
    isStoringForceSuccess = storingTime >= storeCurveData.storeTime;
    // The rate is stored before the owner is told, so an owner that fires from within OnStoreOver
    // already gets this charge.
    _storeForceRate = ChargeRate();
    if (owner) owner->OnStoreOver(!storeCurveData.bIsMustStoreOver || isStoringForceSuccess);
    // BeginToStoreForce doesn't reset the time, so without this the next charge would start where
    // this one ended.
    storingTime = 0;
}

void StoreForceCurveBullet::CreateBullet() {
    uint32_t attackId = GUID::GetCurrentUid();
    auto& data = bulletCurveData_;
    CalcCurveProperty(data.bulletGroupData, data.bulletNum, data.bulletInterval, data.randomAngel);
    PlayFireSound();
    bulletGroupIndex = 0;
    // A fan of two or more groups without an interval appears at once; a volley with an interval,
    // or without an angle, goes through the routine.
    if (curveProperty.bulletNum >= 2 && curveProperty.bulletGroupData.curveAngel > 0 &&
        curveProperty.bulletInterval == 0)
        for (int i = 0; i < curveProperty.bulletNum; ++i) SpwanBulletSync(attackId);
    else StartRoutine(SpwanBullet(attackId));
}

// The wait lies between groups, so three groups at an interval of 0.1 are out after 0.2 seconds.
platform::Routine StoreForceCurveBullet::SpwanBullet(uint32_t attackId) {
    SpwanBulletSync(attackId);
    for (int i = 1; i < curveProperty.bulletNum; ++i) {
        co_await platform::Seconds{curveProperty.bulletInterval};
        SpwanBulletSync(attackId);
    }
}

void StoreForceCurveBullet::SpwanBulletSync(uint32_t attackId) {
    // Checked for each group, since either place may vanish while SpwanBullet waits in the middle
    // of a volley.
    if (!bulletPoint || !bulletEulerbase) return;
    auto group = TakeGroup(bulletCurveData_.bulletGroupId, attackId);
    if (!group) return;

    auto place = group->transform();
    place->SetPosition(bulletPoint->position() + bulletPoint->forward() * firePosOff);
    place->SetRotation(bulletEulerbase->rotation());
    int count = curveProperty.bulletNum;
    float angle = curveProperty.bulletGroupData.curveAngel;
    bool even = count % 2 == 0; // then the whole fan is wider than that of a plain volley
    // Four groups at an angle of 30 get 4 * 30 / 3 = 40. An even count is never 1, so the divisor
    // can't be zero.
    if (even) angle = static_cast<float>(count) * angle / static_cast<float>(count - 1);
    float turn = FanAngle(angle, bulletGroupIndex, count);
    if (even && turn != 0) utils::Debugger::Log("rotateAngel -> {0} ", turn);
    place->Rotate({0, turn, 0});
    if (int stray = curveProperty.randomAngel; stray > 0)
        place->Rotate({0, static_cast<float>(platform::random::Range(-stray, stray)), 0});
    if (bulletCurveData_.bulletGroupData.isFollowShooter) place->SetParent(bulletEulerbase);

    float rate = _storeForceRate;
    if (storeCurveData.storeChangeSize)
        for (auto& bullet : group->bulletList) bullet->transform()->SetLocalScale(Vector3(Size(rate)));
    // Worked out from baseSpeed, because the result is written back to curveProperty and would
    // otherwise shrink further with each group. A full charge halves the speed.
    if (storeCurveData.storeChangeSpeed) curveProperty.bulletGroupData.bulletSpeed = baseSpeed * (1 - 0.5f * rate);

    // The copy keeps the longer life and added damage of this group from piling up on the next
    // one. A full charge doubles the life.
    auto data = curveProperty.bulletGroupData;
    data.bulletLifeTime *= 1 + rate;
    auto total = static_cast<float>(data.damageProperty.TotalDamage());
    // With a total of 100, a storeRate of 0.5 and half a charge, 25 is added.
    data.damageProperty.AddStoreAtk(data.damageAttr, platform::RoundToInt(total * storeCurveData.storeRate * rate));
    // Time spent charging counts as well: an interval of 0.5 and half of a 2-second charge make
    // 1.5.
    data.damageProperty.readyTime = ReadyTime(data.isPlayerBullet) + rate * storeCurveData.storeTime;
    Launch(group, data, bulletCurveData_.speedCurve_);
    ++bulletGroupIndex;
}

// The time between two shots of who holds it.
float StoreForceCurveBullet::ReadyTime(bool isPlayerBullet) const {
    // While the hero is in a carrier, the carrier's configured interval replaces that of the
    // owner.
    if (isPlayerBullet && GameContext::hero && GameContext::hero->PlayerCarrier)
        return GameContext::hero->PlayerCarrier->CarrierDate.OriginCfg->carrierInterval;
    return owner ? owner->GetAttackInterval() : 0;
}

} // namespace Tessar

RECORD(Tessar::StoreForceCurveBullet)
