/*
 * Decides what a flying bullet does at a contact and what it leaves behind at its end.
 * OnTriggerEnter sorts contacts by tag, then by layer, and hands them to a method for that kind,
 * which deals the damage, shows the effect and, unless the bullet may pass, calls End. End fires
 * the death curve, may bring an enemy or a trap, and then tells the owning group. Bullets are
 * reused: OnCreate and SaveOriginTrans note the starting state, and ResetOriginTrans brings it
 * back.
 */
#include "combat/bullets/bullet.h"

#include <cmath>

#include "app/data/enemy_config.h"
#include "app/effect_limit_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/venue.h"
#include "combat/bullets/bullet_curve_base.h"
#include "combat/bullets/strike.h"
#include "combat/effects/buff.h"
#include "dungeon/decorate.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/traps/trap_helper.h"
#include "foundation/game_const.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/core/random.h"
#include "platform/physics/fractured_object.h"
#include "platform/physics/physics.h"
#include "platform/physics/rigid_body.h"
#include "platform/render/renderer.h"
#include "platform/scene/layers.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

void Bullet::OnCreate() {
    _trails = gameObject()->GetComponentsInChildren<platform::TrailRenderer>(true);
    if (bulletDieEffectId == 0) bulletDieEffectId = 1001;
    _animator = gameObject()->GetComponent<platform::Animator>();
    // A ricochet switches the animator off, so its first state is kept for ResetOriginTrans.
    if (_animator) _originAnimatorEnabled = _animator->Enabled();
}

void Bullet::OnLateFrame() { prePosition = transform()->position(); }

void Bullet::SaveOriginTrans(Vector3 originPos, Vector3 originEur, Vector3 originScale, bool originActive) {
    _originPos = originPos;
    _originEur = originEur;
    _originScale = originScale;
    _originActive = originActive;
}

void Bullet::ResetOriginTrans() {
    gameObject()->SetActive(_originActive);
    auto place = transform();
    place->SetLocalPosition(_originPos);
    place->SetLocalEulerAngles(_originEur);
    place->SetLocalScale(_originScale);
    pathWayBulletTimer = 0;
    // After the move, as a trail could otherwise be drawn from the old place to the new.
    for (auto& trail : _trails)
        if (trail) trail->Clear();
    throughNum = 0;
    throughSupport = totalMove = false;
    totalMoveOffset = {};
    if (deathCurve) deathCurve->gameObject()->Destroy(); // never fired
    deathCurve = nullptr;
    if (_animator) _animator->SetEnabled(_originAnimatorEnabled);
}

// ---- contacts

void Bullet::OnTriggerEnter(Ref<platform::Collider> collider) {
    if (!owner) return;
    auto other = collider->gameObject();
    auto& tag = other->tag();
    if (tag == GameTag::Wall) return CheckAttackWall();
    if (tag == GameTag::Enemy && data.isPlayerBullet) {
        auto room = RoomManager::Instance().curRoom;
        // In a room that is not a boss room, a player's bullet does nothing to enemies at or
        // beyond the configured distance from the hero; it flies on through them, without effect
        // or End.
        bool limited = room && room->RoomStyle != RoomStyle::Boss && GameContext::hero && GameContext::game;
        if (limited && platform::Distance(GameContext::hero->transform()->position(), other->transform()->position()) >=
                           GameContext::game->config.bulletMaxDisFromPlayer)
            return;
        ShowHitEffect(*other, false);
        return CheckAttackEnemy(*other);
    }
    if ((tag == GameTag::Player || tag == GameTag::Pet) && !data.isPlayerBullet) return AttackHero(*other);
    if (tag == GameTag::Breakable) return AttackDecorate(*other);
    if (other->layer() != GameLayer::Bullet) return;
    if (auto bullet = other->GetComponent<Bullet>(); bullet && bullet->data.isPlayerBullet != data.isPlayerBullet)
        TouchBullet(*bullet);
}

void Bullet::CheckAttackWall() {
    if (!data.bReflect) {
        if (!data.bThroughWall) End();
        return;
    }
    auto forward = transform()->forward();
    platform::physics::Filter walls{platform::layers::Set({GameLayer::Default, GameLayer::Wall})};
    // From the last frame's place, as the bullet may already be inside the wall, and the ray is
    // needed for the normal. When it finds nothing the bullet keeps its course.
    auto hit = platform::physics::Raycast(prePosition, forward, 10, walls);
    if (!hit) return;
    // Heading (1, 0, 0) against a normal of (-1, 0, 0) comes back as (-1, 0, 0).
    transform()->SetRotation(platform::LookRotation(glm::reflect(forward, hit->normal)));
    totalMove = false;
    if (_animator) _animator->SetEnabled(false);
}

// A dead or inactive enemy takes no damage but still stops a bullet that can't pass.
void Bullet::CheckAttackEnemy(SceneObject& other) {
    auto enemy = platform::RefCast<Enemy>(UnitOf(&other));
    if (enemy && enemy->bIsActive && enemy->IsAlive()) {
        auto damage = MakeDamage();
        damage.SetShock(data.bulletShock).SetAttackId(owner->bulletAttackId);
        Strike::HitUnit(damage, *enemy, this);
    }
    if (!data.isThroughChar) End(); // skills of that hit may have let it pass
}

void Bullet::AttackHero(SceneObject& other) {
    // Here the end comes before the damage, so what the hit sets off can't change whether the
    // bullet passes.
    if (!data.isThroughChar) End();
    ShowHitEffect(other, true);
    auto damage = MakeDamage();
    damage.SetAttackId(owner->bulletAttackId);
    if (auto unit = UnitOf(&other)) unit->TakeDamage(damage);
}

void Bullet::AttackDecorate(SceneObject& other) {
    if (!data.isThroughChar) End();
    ShowHitEffect(other, !data.isPlayerBullet);
    auto prop = other.GetComponent<Decorate>();
    if (prop && Strike::CanHit(*prop)) Strike::HitDecorate(*prop, MakeDamage().CalcTotalDamage(), owner->source);
}

// The other bullet is turned back if this one has the ability and its shooter the buff; failing
// that, `disableBullet` reports it to its own group as finished. Whether this one ends as well is
// a separate matter.
void Bullet::TouchBullet(Bullet& other) {
    auto shooter = owner->source;
    if (data.bounceBulletAbility && shooter && shooter->buffMgr &&
        shooter->buffMgr->HasBuffType(Buff::BuffType::ST_CloseAtkRebound))
        other.BounceFrom(transform()->position());
    else if (data.disableBullet && other.owner) other.owner->OnBulletDisable(&other);
    if (data.disableWhenTouchBullet) End();
}

void Bullet::BounceFrom(Vector3 point) {
    auto place = transform();
    // The point mirrored through the bullet: with the point at (0, 0, 0), a bullet at (2, 1, 0)
    // looks to x = 4. Taking its own height keeps the flight level.
    auto away = 2.0f * place->position() - point;
    place->LookAt({away.x, place->position().y, away.z});
    data.isPlayerBullet = true;
}

void Bullet::CheckAttackBreakable(SceneObject& other) {
    platform::FracturedObject::HideWhole(other);
    auto pieces = platform::FracturedObject::Of(other);
    if (!pieces) return;
    pieces->gameObject()->SetActive(true);
    platform::physics::Filter chunks{platform::layers::Set({GameLayer::Default})};
    // The pieces must be active by now for the ray to find them; if it misses, the prop's own
    // place serves.
    auto hit = platform::physics::Raycast(prePosition, transform()->forward(), 10, chunks);
    // Theirs, as the bullet may be switched off at any time.
    pieces->StartRoutine(Fractured(pieces, hit ? hit->point : other.place().position(), 10, 2));
}

platform::Routine Bullet::Fractured(Ref<platform::FracturedObject> fracturedObj, Vector3 position, float force,
                                    float stopTime) {
    co_await platform::NextFrame{};
    fracturedObj->Explode(position, force);
    co_await platform::Seconds{stopTime};
    fracturedObj->Freeze();
    // Chosen before the wait: with even draws from 0 to 1 about four chunks in five go, a second
    // after the freeze. Some may be gone by then, hence the test.
    std::vector<Ref<SceneObject>> leaving;
    for (auto& chunk : fracturedObj->Chunks())
        if (platform::random::Value() > 0.2f) leaving.push_back(chunk->gameObject());
    co_await platform::Seconds{1};
    for (auto& chunk : leaving)
        if (chunk) chunk->Destroy();
}

Battle::Damage Bullet::MakeDamage() const {
    return Strike::MakeDamage(data.damageProperty, data.natureDamageProperty, owner->source);
}

void Bullet::ShowHitEffect(SceneObject& other, bool limited) {
    auto effect = exploreEffect.get();
    if (!effect) return;
    auto position = other.place().position();
    // The limiter is asked for hits by enemy bullets; those of the player on enemies and props
    // skip it.
    if (limited && !EffectLimitManager::Instance().CheckAndShow(effect, position, 2)) return;
    auto shown = SceneObject::Instantiate(effect->object(), position + platform::Up * 0.5f, transform()->rotation());
    shown->DestroyAfter(2);
}

// ---- the end

void Bullet::End() {
    CreateDeathCurve();
    owner->OnBulletDisable(this);
}

void Bullet::CreateDeathCurve() {
    // Taken out of the field first, so it fires once and ResetOriginTrans won't destroy it;
    // without a parent it no longer depends on the bullet.
    if (auto curve = std::exchange(deathCurve, nullptr)) {
        curve->transform()->SetParent(nullptr);
        curve->CreateBullet();
    }
    auto position = transform()->position();
    if (deathEnemyId > 0) {
        auto shooter = platform::RefCast<Enemy>(owner->source);
        // 0 unless an enemy with data fired it, and then no enemy comes. With a limit of 3, two
        // alive allow one more and three don't.
        int limit = shooter && shooter->GetEnemyData() ? shooter->GetEnemyData()->callEnemyLimit : 0;
        if (limit > 0 && EnemyManager::Instance().GetAliveEnemyCountById(deathEnemyId) < limit) {
            if (!Venue::Here().IsInFight(position)) return;
            EnemyManager::Instance().CreateEnemyById(deathEnemyId, position, nullptr,
                                                     OpenCity::EnemyBorthType::Immediately);
        }
    }
    if (deathTrapId >= 1) TrapHelper::CreateTrap(deathTrapId, position);
}

} // namespace Tessar

RECORD(Tessar::Bullet)
