/*
 * Lets an enemy aim with its turret while the hull keeps its own direction, and shows a wreck
 * before the tank is finally gone. A single turret object serves both looks: death hangs it on the
 * wreck's mount, and OnDespwan must hang it back before the tank is used again. OnDeathEnd shows
 * the wreck first and holds the base class's ending back until LeaveWreck has waited.
 */
#include "enemies/enemy_tank.h"

#include <cmath>

#include "app/data/enemy_config.h"
#include "app/effect_manager.h"
#include "platform/core/time.h"
#include "units/unit_physics.h"

namespace Tessar {

using platform::Vector3;

void EnemyTank::InitComponents() {
    Enemy::InitComponents();
    _headObj = transform()->Find(enemyData_->rotateObjPath);
    _dieAnimTimer = enemyData_->trackMaterialConfig.trackType == Carrier::CarrierBaseType::Track ? 1.6f : 3.3f;
    _tankNormalBody = transform()->GetChild(0)->gameObject();
    _dieObj = transform()->Find("TankDieObj");
    _headObjNormalRoot = _headObj->parent();
    _headObjDieRoot = _dieObj->Find("DieObj/head");
}

void EnemyTank::OnSpwan() {
    Enemy::OnSpwan();
    _dieObj->gameObject()->SetActive(false);
    _headObj->SetLocalEulerAngles(Vector3(0));
}

void EnemyTank::OnDespwan() {
    Enemy::OnDespwan();
    _tankNormalBody->SetActive(true);
    _dieObj->gameObject()->SetActive(false);
    _headObj->SetParent(_headObjNormalRoot);
    _headObj->SetLocalPosition(Vector3(0));
    _headObj->SetLocalEulerAngles(Vector3(0));
}

// ---- turret

float EnemyTank::FaceAngleT() const {
    Vector3 ahead = -_headObj->up();
    return glm::degrees(std::atan2(ahead.x, ahead.z));
}

void EnemyTank::SetFaceAngleT(float degrees) { _headObj->SetEulerAngles({-90, degrees, 0}); }

void EnemyTank::RotateToTarget(Vector3 position, float) {
    constexpr float Smoothly = 5; // share of the way in a second
    Vector3 way = position - transform()->position();
    // DeltaAngle takes the short way round: from 350 to 10 degrees it turns by 20, not by -340.
    // The cap of 1 keeps a long frame from turning past the target.
    float now = FaceAngleT(), turn = platform::DeltaAngle(now, glm::degrees(std::atan2(way.x, way.z)));
    SetFaceAngleT(now + turn * std::min(platform::time::Delta() * Smoothly, 1.0f));
}

// ---- its end

void EnemyTank::OnDeathEnd() {
    // An inactive tank skips the wreck and the wait and ends at once.
    if (!gameObject()->activeInHierarchy()) return Enemy::OnDeathEnd(); // it died before it came, and leaves no wreck
    OnDieAnimShow();
    Physics->StartRoutine(LeaveWreck()); // which ends when the tank is taken away before
}

platform::Routine EnemyTank::LeaveWreck() {
    co_await platform::Seconds{_dieAnimTimer};
    Enemy::OnDeathEnd();
}

void EnemyTank::OnDieAnimShow() {
    constexpr int Explosion = 2001;
    _tankNormalBody->SetActive(false);
    _dieObj->gameObject()->SetActive(true);
    _headObj->SetParent(_headObjDieRoot);
    EffectManager::Instance().SpwanEffect(Explosion, 3, transform()->position(), nullptr);
}

} // namespace Tessar
