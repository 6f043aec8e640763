/*
 * Runs lightning that lasts as long as the shot is held. CreateLightningLine works out damage,
 * range and number of targets, then lets a line object take a copy of them; OnFrame drives that
 * object until HideLightningLine clears isShooting. InitBulletCurve has to come before the first
 * shot, because the line object is built at FirePoint.
 */
#include "combat/bullets/lightning_curve.h"

#include "app/audio_manager.h"
#include "combat/bullets/lightning_line.h"
#include "combat/effects/buff.h"
#include "units/unit.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;

LightningCurve::LightningCurve() = default;
LightningCurve::~LightningCurve() = default;

void LightningCurve::InitBulletCurve(Ref<Transform> eulerBase, Ref<Transform> newFirePoint, bool player, float fireOff,
                                     bool once) {
    BulletCurveBase::InitBulletCurve(eulerBase, newFirePoint, player, fireOff, once);
    isPlayer = player;
    isShooting = false;
    FirePoint = newFirePoint;
    AttachTo(FirePoint);
}

// Configuration gives the base; a source adds its own damage and its Bullet_Number buff unless the
// emitter is isolated. With searchNum 2 and a buff value of 1, three targets can be held.
void LightningCurve::CalcLightningData() {
    auto& data = calcLightData;
    data = {lightCurveData.searchNum, lightCurveData.searchRange, lightCurveData.damageInterval, {}, {}};
    data.damageProperty.AddAtk(damageAttr, lightCurveData.lightningDamage, false);
    data.natureDamageProperty = data.damageProperty;
    if (!source || isolated) return;
    data.damageProperty = data.damageProperty + source->DamageProperty();
    data.natureDamageProperty = data.natureDamageProperty + source->NatureDamageProperty();
    if (source->buffMgr) data.searchNum += source->buffMgr->GetIntValueByType(Buff::BuffType::Bullet_Number);
}

void LightningCurve::CreateLightningLine() {
    CalcLightningData();
    if (!lightningLine || !lightningLine->gameObject) lightningLine = platform::Make<LightningLine>(*this);
    lightningLine->ShowLightingLine();
    isShooting = true;
    // If a shot begins while another still runs, seIndex is about to be overwritten, and the
    // earlier sound could no longer be stopped.
    StopSound();
    seIndex = AudioManager::Instance().PlaySE(GetSEIndexByType(), true);
}

void LightningCurve::HideLightningLine() {
    isShooting = false;
    if (lightningLine && lightningLine->gameObject) lightningLine->HideLightningLine();
    StopSound();
}

void LightningCurve::OnFrame() {
    if (isShooting && lightningLine && lightningLine->gameObject) lightningLine->UpdateLightningLine();
}

void LightningCurve::OnDisable() { StopSound(); }

void LightningCurve::OnDestroy() {
    if (lightningLine && lightningLine->gameObject) lightningLine->gameObject->Destroy(); // it hangs at the muzzle
}

void LightningCurve::StopSound() {
    // Clearing the index while handing it over keeps a second stop from naming the same sound
    // again.
    if (AudioManager::Exist()) AudioManager::Instance().StopSEByIndex(std::exchange(seIndex, -1));
}

} // namespace Tessar

RECORD(Tessar::LightningCurveData)
RECORD(Tessar::LightningCurve)
