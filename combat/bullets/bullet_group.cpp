/*
 * Flies a group of bullets out of its pool and back. OnSpwan collects the bullets and notes how
 * they stand, SetGroupData hands them their data, and StartMove, which reads that data, prepares
 * emitters, formation and muzzle flash. DoFixedUpdate then waits out the flash, after which
 * BulletUpdate sets the speed, moves the bullets, lets carried emitters shoot and checks the
 * lifetime. OnDespwan puts the bullets back, which the next OnSpwan relies on, because it takes
 * the places it finds as the original ones.
 */
#include "combat/bullets/bullet_group.h"

#include "app/audio_manager.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_curve_base.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/animation_end_destroy.h"
#include "foundation/ticks.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Transform;
using platform::Vector3;

namespace {

void ShowDieEffect(Bullet& bullet) {
    if (int effect = bullet.bulletDieEffectId; effect > 0)
        EffectManager::Instance().SpwanEffect(effect, 1.5f, bullet.transform()->position(), nullptr);
}

} // namespace

// PhysicsStep counts microseconds: 20000 gives 0.02.
float BulletGroup::Step() { return static_cast<float>(platform::time::PhysicsStep()) * 1e-6f; }

void BulletGroup::OnSpwan() {
    IsActive = true;
    gameObject()->SetActive(true);
    GetBullet();
}

void BulletGroup::GetBullet() {
    bulletList = gameObject()->GetComponentsInChildren<Bullet>(true);
    for (auto& bullet : bulletList) {
        auto place = bullet->transform();
        bullet->owner = this;
        bullet->data = bulletGroupData_;
        bullet->SaveOriginTrans(place->localPosition(), place->localEulerAngles(), place->localScale(),
                                bullet->gameObject()->activeSelf());
        bullet->exploreEffect = exploreEffect;
    }
}

// The group and each bullet get copies of their own, so the speed curve, which later rewrites
// bulletSpeed in the group's, leaves the bullets' data as it was.
void BulletGroup::SetGroupData(const BulletGroupData& data, const platform::Curve& curve) {
    speedCurve_ = curve;
    bulletGroupData_ = data;
    for (auto& bullet : bulletList) bullet->data = data;
}

void BulletGroup::InitDeathObjects(Bullet& bullet) {
    if (bullet.deathCurve) bullet.deathCurve->gameObject()->Destroy(); // of an earlier shot
    bullet.deathCurve = nullptr;
    bullet.deathEnemyId = bulletGroupData_.deathEnemyId;
    bullet.deathTrapId = bulletGroupData_.deathTrapId;
    if (bulletGroupData_.deathBulletCurveId.empty()) return;
    // Hangs at the bullet, so it is there wherever the bullet ends. The -0.5 below starts its
    // shots half a unit back.
    auto curve = BulletCurveBase::Make(bulletGroupData_.deathBulletCurveId, bullet.transform());
    if (!curve) return;
    curve->source = source;
    // Its own place: later salvos must not leave from a bullet that is back in its pool.
    curve->InitBulletCurve(curve->transform(), curve->transform(), bulletGroupData_.isPlayerBullet, -0.5f, true);
    bullet.deathCurve = curve;
}

// The emitters stay with the bullet for good, but each time shoot for who shot it.
void BulletGroup::InitPathWayCurve(Bullet& bullet) {
    auto path = bulletGroupData_.bulletPathCreateData.get();
    if (!path || path->bulletCurveId == 0) return;
    if (bullet.pathWayCurve.empty())
        for (float turn : {path->offAngel, -path->offAngel}) {
            auto curve = BulletCurveBase::Make(std::to_string(path->bulletCurveId), bullet.transform());
            if (!curve) continue;
            curve->transform()->SetLocalEulerAngles({0, turn, 0});
            bullet.pathWayCurve.push_back(curve);
        }
    for (auto& curve : bullet.pathWayCurve) {
        if (!curve) continue;
        curve->source = source;
        curve->InitBulletCurve(curve->transform(), curve->transform(), bulletGroupData_.isPlayerBullet, 0, false);
    }
}

void BulletGroup::StartMove() {
    startMove = true;
    lifeTimer = accTimer = 0;
    speedBase = bulletGroupData_.bulletSpeed;
    for (auto& bullet : bulletList) {
        InitDeathObjects(*bullet);
        InitPathWayCurve(*bullet);
        bullet->prePosition = bullet->transform()->position();
    }

    if (bulletGroupData_.isTotalMove) {
        if (!totalMovePoint) totalMovePoint = transform()->Find("TotalMovePoint");
        if (!totalMovePoint) totalMovePoint = SceneObject::Create("TotalMovePoint", transform())->transform();
        // An earlier flight may have left the point far off, so it returns to the group's origin
        // before offsets are measured from it.
        totalMovePoint->SetLocalPosition({});
        totalMovePoint->SetLocalRotation({});
        for (auto& bullet : bulletList) {
            bullet->totalMove = true;
            // A world offset: when homing turns the point, the bullets change course together but
            // the formation itself doesn't turn.
            bullet->totalMoveOffset = bullet->transform()->position() - totalMovePoint->position();
        }
    } else if (auto effect = bulletGroupData_.firePointEffect.get(); effect && effect->prefab) {
        ShowFirePointEffect(*effect);
    }
}

void BulletGroup::ShowFirePointEffect(const BulletFirePointEffect& effect) {
    firePointEffectTimer = effect.delay;
    for (auto& bullet : bulletList) {
        auto place = bullet->transform();
        // The flash is made where the bullet stands before either moves, then both go ahead by the
        // same offset and still coincide.
        auto flash =
            SceneObject::Instantiate(effect.prefab->object(), place->position(), place->rotation(), transform());
        place->SetPosition(place->position() + place->forward() * effect.offset);
        flash->transform()->SetPosition(flash->transform()->position() + flash->transform()->forward() * effect.offset);
        flash->transform()->SetLocalScale(flash->transform()->localScale() * effect.scale);
        flash->AddComponent<AnimationEndDestroy>();
        fireEffects_.push_back(flash);
        if (firePointEffectTimer > 0) bullet->gameObject()->SetActive(false);
    }
}

void BulletGroup::DoFixedUpdate() {
    if (!startMove) return;
    // The lifetime doesn't run during the delay, and the step that shows the bullets doesn't move
    // them yet. With a delay of 0.05 and steps of 0.02 they appear on the third step and fly from
    // the fourth.
    if (firePointEffectTimer > 0) {
        firePointEffectTimer -= Step();
        if (firePointEffectTimer <= 0)
            for (auto& bullet : bulletList) bullet->gameObject()->SetActive(true);
        return;
    }
    BulletUpdate();
}

void BulletGroup::BulletUpdate() {
    if (!startMove) return;
    lifeTimer += Step();
    // Past the curve's last point the speed stays as last set. Each factor applies to speedBase,
    // not to the present speed: 10 with a steady factor of 0.5 stays at 5 instead of halving again
    // each step.
    if (!speedCurve_.Empty() && accTimer <= speedCurve_.LastTime()) {
        accTimer += Step();
        bulletGroupData_.bulletSpeed = speedBase * speedCurve_.Evaluate(accTimer);
    }
    BulletMove();
    BulletPathCurveUpdate();
    if (lifeTimer < bulletGroupData_.bulletLifeTime) return;

    // Bullets already switched off get no second ending. Emitters and effects must come before
    // OnDespwan, which takes the bullets away from where they ended.
    for (auto& bullet : bulletList) {
        if (!bullet->gameObject()->activeSelf()) continue;
        bullet->CreateDeathCurve();
        ShowDieEffect(*bullet);
    }
    OnDespwan();
}

void BulletGroup::BulletMove() {
    if (bulletGroupData_.isTotalMove && totalMovePoint) Move(*totalMovePoint);
    for (auto& bullet : bulletList) {
        auto place = bullet->transform();
        if (!bullet->totalMove) Move(*place);
        else if (totalMovePoint) place->SetPosition(totalMovePoint->position() + bullet->totalMoveOffset);
    }
}

void BulletGroup::Move(Transform& bulletTf) {
    bulletTf.SetPosition(bulletTf.position() + bulletTf.forward() * bulletGroupData_.bulletSpeed * Step());

    auto& homing = bulletGroupData_.follow;
    // Turns only within its window: with forwardTime 0.5 and followTime 2, after 0.5 and up to 2.5
    // seconds.
    if (!homing.isFollow || lifeTimer <= homing.forwardTime || lifeTimer > homing.forwardTime + homing.followTime)
        return;
    // The target belongs to the whole group, so the first bullet that needs one picks it for all,
    // and itself turns from the next step on.
    if (!target || !target->IsAlive() || !target->transform()) return FindTarget(bulletTf.position());
    auto aim = target->transform()->position() + Vector3(0, 1, 0);
    if (!homing.isYFollow) aim.y = bulletTf.position().y;
    // Covers a fraction of the remaining turn, so turning slows as it closes in: followRate 3 with
    // a step of 0.02 gives 0.06.
    bulletTf.SetRotation(platform::LerpRotation(bulletTf.rotation(), platform::LookRotation(aim - bulletTf.position()),
                                                followRate * Step()));
}

void BulletGroup::FindTarget(Vector3 from) {
    if (!IsPlayerBullet()) {
        target = GameContext::hero;
        return;
    }
    if (!EnemyManager::Exist()) return;
    // Enemies 30 units away or farther don't count. With none nearer, target stays as it was and
    // the next homing step searches again.
    float nearest = 30;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
        if (!enemy->transform()) continue;
        float distance = platform::Distance(from, enemy->transform()->position());
        if (distance >= nearest) continue;
        nearest = distance;
        target = enemy;
    }
}

void BulletGroup::BulletPathCurveUpdate() {
    auto path = bulletGroupData_.bulletPathCreateData.get();
    if (!path) return;
    for (auto& bullet : bulletList) {
        if (bullet->pathWayCurve.empty() || !bullet->gameObject()->activeSelf()) continue;
        bullet->pathWayBulletTimer += Step();
        // Each emitter shoots at most once a step, however many ticks have passed. The timer is
        // the bullet's own and stands still while the bullet is off.
        if (TakeTicks(bullet->pathWayBulletTimer, path->createInterval) == 0) continue;
        for (auto& curve : bullet->pathWayCurve)
            if (curve) curve->CreateBullet();
    }
}

// Doesn't call CreateDeathCurve, unlike the end of the lifetime. The group stays active, even when
// this was its last bullet.
void BulletGroup::OnBulletDisable(Ref<Bullet> bullet) {
    ShowDieEffect(*bullet);
    bullet->gameObject()->SetActive(false);
}

void BulletGroup::SetFollowTarget(Ref<Transform> newTarget) {
    if (newTarget && !follow) follow = gameObject()->AddComponent<FollowTarget>();
    if (!follow) return;
    follow->target = newTarget;
    follow->SetEnabled(static_cast<bool>(newTarget));
}

int BulletGroup::GetSEIndexByIndex() {
    if (exlporeSEIndex < 0) return 0;
    auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigCurve>(AudioType::CurveCfg);
    if (!sounds || sounds->exploreClip.empty()) return 0;
    auto index = static_cast<size_t>(exlporeSEIndex);
    // An index past the end falls back to the first clip: with three clips, 5 gives the id of clip
    // 0.
    return sounds->exploreClip[index < sounds->exploreClip.size() ? index : 0].curveClipId;
}

void BulletGroup::OnDespwan() {
    accTimer = lifeTimer = firePointEffectTimer = 0;
    auto place = transform();
    if (place->parent() != bulletGroupRoot) place->SetParent(bulletGroupRoot, false);
    place->SetLocalPosition({});
    place->SetLocalEulerAngles({});
    for (auto& bullet : bulletList) bullet->ResetOriginTrans();
    for (auto& effect : fireEffects_)
        if (effect) effect->Destroy();
    fireEffects_.clear();
    // From here on SpwanBulletGroup may hand the group out again.
    IsActive = false;
    gameObject()->SetActive(false);
    SetFollowTarget(nullptr);
}

} // namespace Tessar

RECORD(Tessar::BulletGroup)
