/*
 * Holds what the emitters share: making one from a prefab, working out a volley's numbers, taking
 * a bullet group, aiming it, launching it and choosing the sound. CalcCurveProperty fills
 * `curveProperty` from the configured data, the shooter's damage and his bullet buffs. A group is
 * then got from TakeGroup, placed and turned, and passed to Launch, which moves its start back if
 * a wall or enemy stands between body and muzzle. InitBulletCurve must come first, for it sets the
 * body and the offset.
 */
#include "combat/bullets/bullet_curve_base.h"

#include "app/audio_manager.h"
#include "app/data/weapon_data.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/bullets/bullet_group.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/affix.h"
#include "combat/effects/buff.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/game_const.h"
#include "foundation/guid.h"
#include "foundation/math_utils.h"
#include "platform/assets/template.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "units/player.h"

namespace Tessar {

using Buff::BuffType;
using platform::Ref;
using platform::Transform;
using platform::Vector3;

namespace {

// The list of that family in the sound configuration, by BulletSE.
constexpr std::vector<CurveClipInfo> AudioConfigCurve::*fireClips[] = {
    &AudioConfigCurve::PistolFireClip,     &AudioConfigCurve::SniperFireClip,     &AudioConfigCurve::ShotgunFireClip,
    &AudioConfigCurve::MachinegunFireClip, &AudioConfigCurve::RocketLauncherClip, &AudioConfigCurve::MultipleRocketClip,
    &AudioConfigCurve::BowFireClip,        &AudioConfigCurve::FiregunClip,        &AudioConfigCurve::IcegunClip,
    &AudioConfigCurve::elecgunClip,        &AudioConfigCurve::enemyClip,          &AudioConfigCurve::exploreClip,
};

// Adds the shooter's bullet buffs. Answers the percentage by which they change the interval. An emitter for one shot
// may be what a bullet has left behind: if its bullets left another, it would never end.
int AddBulletBuffs(const Buff::BuffMgr& buffs, BulletCurveProperty& property, bool shootOnce) {
    auto& data = property.bulletGroupData;
    property.bulletNum += buffs.GetIntValueByType(BuffType::Bullet_Number);
    data.bulletLifeTime += buffs.GetFloatValueByType(BuffType::Bullet_Lifetime);
    property.randomAngel += buffs.GetIntValueByType(BuffType::Bullet_RandomAngle);
    data.curveAngel += buffs.GetFloatValueByType(BuffType::Bullet_FixedAngle);
    data.bulletShock += buffs.GetIntValueByType(BuffType::Bullet_ShockForce);
    if (!shootOnce && buffs.HasBuffType(BuffType::Bullet_DeathCurveId)) {
        // Ids can't be summed like the values above, so of several the last one counts.
        auto latest = [](int, int next) { return next; };
        data.deathBulletCurveId = std::to_string(buffs.GetIntValueByType(BuffType::Bullet_DeathCurveId, 1, latest));
    }
    if (buffs.HasBuffType(BuffType::Bullet_Through)) data.isThroughChar = true;
    if (buffs.HasBuffType(BuffType::Bullet_Follow)) {
        data.follow.isFollow = true;
        // Uses the lifetime with the buff above already in it, so the following lasts as long as
        // the bullet.
        data.follow.followTime = data.bulletLifeTime;
    }
    if (buffs.HasBuffType(BuffType::Bullet_Reflect)) data.bReflect = true;
    return buffs.GetIntValueByType(BuffType::Bullet_IntervalPct);
}

} // namespace

Ref<BulletCurveBase> BulletCurveBase::Make(const std::string& id, Ref<Transform> parent) {
    auto path = "Prefabs/BulletCurve/BulletCurve_" + id + ".prefab";
    auto curvePrefab = ResourceManager::Instance().SyncLoad<platform::Template>(path, 0, true);
    return curvePrefab ? Make(*curvePrefab, parent) : nullptr;
}

Ref<BulletCurveBase> BulletCurveBase::Make(const platform::Template& curvePrefab, Ref<Transform> parent) {
    auto copy = curvePrefab.Instantiate(parent);
    copy->transform()->SetLocalPosition({});
    copy->transform()->SetLocalRotation({});
    auto curve = copy->GetComponent<BulletCurveBase>();
    // A prefab without an emitter leaves no copy behind, and the caller gets null.
    if (!curve) copy->Destroy();
    return curve;
}

void BulletCurveBase::InitBulletCurve(Ref<Transform> eulerBase, Ref<Transform> firePoint, bool, float fireOff,
                                      bool once) {
    guid = GUID::GetCurrentUid();
    // With one transform for both there is no way from body to muzzle to check, and BeforeMuzzle
    // then answers nothing.
    body = eulerBase == firePoint ? nullptr : eulerBase;
    firePosOff = fireOff;
    shootOnce = once;
}

int BulletCurveBase::GetSEIndexByType() {
    if (bossCurveId > 0) return bossCurveId;
    if (bulletSEIndex < 0) return 0;
    auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigCurve>(AudioType::CurveCfg);
    auto family = static_cast<size_t>(bulletSE);
    if (!sounds || family >= std::size(fireClips)) return 0;
    auto& clips = (*sounds).*fireClips[family];
    if (clips.empty()) return 0;
    auto index = static_cast<size_t>(bulletSEIndex);
    // An index past the end falls back to the first clip: with three clips, 5 gives clip 0.
    return clips[index < clips.size() ? index : 0].curveClipId;
}

void BulletCurveBase::CalcCurveProperty(const BulletGroupData& originData, int bulletNum, float bulletInterval,
                                        int randomAngel) {
    // Built anew from the configured data at each call, so buffs don't pile up from one volley to
    // the next.
    curveProperty = {bulletNum, bulletInterval, randomAngel, originData};
    auto& data = curveProperty.bulletGroupData;
    data.damageAttr = damageAttr;
    data.damageProperty = {};
    data.damageProperty.AddAtk(damageAttr, data.bulletAtk, false);
    // Copied after the bullet's own attack is in, so both properties start with it; an isolated
    // emitter adds nothing of its shooter's.
    data.natureDamageProperty = data.damageProperty;

    int intervalPct = 0;
    if (source && !isolated) {
        data.damageProperty = data.damageProperty + source->DamageProperty();
        data.natureDamageProperty = data.natureDamageProperty + source->NatureDamageProperty();
        auto hero = GameContext::hero;
        // Just the hero's own shots take the weapon's interval as ready time.
        if (auto weapon = source == hero && hero->WeaponCtrl ? hero->WeaponCtrl->GetCurWeapon() : nullptr)
            data.damageProperty.readyTime = weapon->GetWeaponData()->attackInterval;
        if (source->buffMgr) intervalPct = AddBulletBuffs(*source->buffMgr, curveProperty, shootOnce);
    }
    data.damageProperty.AddCrit(damageAttr, 0, 0);
    // The percentage is of the configured interval: 0.5 s with -20 gives 0.5 - 0.1 = 0.4 s.
    curveProperty.bulletInterval += static_cast<float>(intervalPct) * bulletInterval * 0.01f;
}

// Spreads `count` shots evenly around the middle. With an angle of 10, three get -10, 0 and 10;
// four have no middle one, and the half step gives -15, -5, 5 and 15.
float BulletCurveBase::FanAngle(float angle, int index, int count) {
    if (count < 2 || angle == 0) return 0;
    int half = count / 2;
    if (count % 2) return angle * static_cast<float>(index - half);
    return angle * (static_cast<float>(index - half) + 0.5f);
}

Ref<BulletGroup> BulletCurveBase::TakeGroup(int bulletGroupId, uint32_t attackId) {
    auto group = BulletGroupManager::Instance().SpwanBulletGroup(bulletGroupId);
    if (!group) return nullptr;
    group->bulletAttackId = attackId;
    group->source = source;
    group->target = target;
    group->targetPos = targetPos;
    return group;
}

void BulletCurveBase::SetBulletRotation(Ref<Transform> transform, Ref<Transform> baseTransform) {
    // LookAt starts from the group's place, so that must be set before. The plane variant aims at
    // the target at the group's own height, so the shot stays level.
    switch (targetDir) {
    case BulletShootDir::FirePointDir: transform->SetRotation(baseTransform->rotation()); break;
    case BulletShootDir::TargetPlaneDir: transform->LookAt({targetPos.x, transform->position().y, targetPos.z}); break;
    case BulletShootDir::Target3dDir: transform->LookAt(targetPos); break;
    }
}

// Answers where a shot must start when something stands between body and muzzle, or nothing when
// the way is clear. It measures at the muzzle's height, so the way is level.
std::optional<Vector3> BulletCurveBase::BeforeMuzzle(Vector3 muzzle, bool isPlayer) const {
    if (!body) return {};
    auto from = body->position();
    from.y = muzzle.y;
    auto way = muzzle - from;
    std::optional<float> distance;
    if (auto wall = platform::physics::Raycast(from, way, platform::Length(way), {.layers = 1u << GameLayer::Wall}))
        distance = std::max(wall->distance - 0.03f, 0.0f); // before it: what begins in a wall passes it

    constexpr float Half = 0.15f; // of a bullet
    platform::physics::Filter enemies{.layers = platform::layers::Set({GameLayer::Enemy, GameLayer::VirtualEnemy}),
                                      .atStart = true};
    // The boxes go no farther than the wall, so enemies behind it aren't found, and one before it
    // replaces the wall's distance.
    if (isPlayer)
        for (auto& hit : platform::physics::BoxCastAll(from, Vector3(Half), platform::LookRotation(way), way,
                                                       distance.value_or(platform::Length(way)), enemies)) {
            auto middle = hit.collider->transform()->position();
            if (glm::dot(middle - body->position(), way) < -0.01f) continue; // he lies on the shooter, but behind him
            distance = hit.distance;
            break;
        }
    if (!distance) return {};
    return from + platform::Normalize(way) * *distance;
}

void BulletCurveBase::Launch(Ref<BulletGroup> group, const BulletGroupData& data, const platform::Curve& speed) const {
    auto place = group->transform();
    auto muzzle = place->position(), forward = place->forward();
    if (auto start = BeforeMuzzle(muzzle, data.isPlayerBullet)) {
        // Bullets are felt only after their first step. That of those which go there ends there.
        bool goesThere = platform::Angle(forward, MathUtils::Flat(muzzle - body->position())) < 60;
        // Going back by the length of one step makes the first step end at the found point: speed
        // 10 and a step of 0.02 s would give 0.2. A shot that turns 60 degrees or more from that
        // way starts at the point itself.
        place->SetPosition(*start - forward * (goesThere ? data.bulletSpeed * BulletGroup::Step() : 0));
    }
    group->SetGroupData(data, speed);
    group->StartMove();
}

void BulletCurveBase::PlayFireSound() { AudioManager::Instance().PlaySE(GetSEIndexByType(), false); }

void BulletCurveBase::AttachTo(Ref<Transform> firePoint) {
    auto own = transform();
    if (own == firePoint) return; // it is its own muzzle
    // Keeping the local values and then clearing them puts the emitter exactly on the muzzle,
    // whatever place the prefab had.
    own->SetParent(firePoint, false);
    own->SetLocalPosition({});
    own->SetLocalRotation({});
    own->SetLocalScale(platform::Vector3(1));
}

} // namespace Tessar

RECORD(Tessar::BulletCurveBase)
