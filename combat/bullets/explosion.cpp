/*
 * Groups that hurt whatever stands within a radius of one point. ExploreGroup flies like other
 * groups until a bullet ends, which fixes the point, shows the effect and starts a countdown in
 * BulletUpdate. FixedExploreGroup leaves out the base StartMove and walks through its states in
 * DoFixedUpdate: warning, bullets if wanted, effect, damage, end. Both count time in exTime and
 * pass the damage to BlastEnemies or BlastHero, depending on whose bullets they are.
 */
#include "combat/bullets/explosion.h"

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/strike.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/math_utils.h"
#include "platform/assets/template.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

namespace {

using Effect = platform::AssetRef<platform::Template>;

// The sound plays even when there is no effect. The effect gets no parent, so it stays where it is
// put and lasts its second whatever becomes of the group.
void ShowBlast(BulletGroup& group, const Effect& effect, Vector3 position) {
    AudioManager::Instance().PlaySE(group.GetSEIndexByIndex(), false);
    if (!effect) return;
    auto shown = effect->Instantiate();
    shown->transform()->SetPosition(position);
    shown->DestroyAfter(1);
}

// Measures to the unit's position, not to the edge of its body. A unit exactly at the range is
// hit.
bool Within(const Unit& unit, Vector3 center, float range) {
    return unit.transform() && platform::Distance(unit.transform()->position(), center) <= range;
}

// A blast of the hero's side. `skills`: his triggered skills take part.
void BlastEnemies(BulletGroup& group, Vector3 center, float range, int attack, int shock, bool skills) {
    if (!EnemyManager::Exist()) return;
    Battle::Damage damage;
    damage.AddOne(attack, group.bulletGroupData_.damageAttr).SetShock(shock).SetSource(group.source);
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
        if (!enemy || !Within(*enemy, center, range)) continue;
        enemy->TakeDamage(damage);
        // Skills are triggered once for each enemy in range, after its damage has been dealt.
        if (skills && GameContext::hero)
            GameContext::hero->TriggerSkill(TriggerSkillType::BulletHit,
                                            {.hit = &damage, .unit = enemy, .source = damage.source});
    }
}

void BlastHero(BulletGroup& group, Vector3 center, float range, int attack) {
    if (!GameUtil::CheckPlayerTag() || !Within(*GameContext::hero, center, range)) return;
    Battle::Damage damage;
    damage.AddOne(attack, group.bulletGroupData_.damageAttr).SetSource(group.source);
    // Points from the centre to the hero, that is, away from the blast. Its length is the
    // distance, not 1.
    damage.SetHurtDir(GameContext::hero->transform()->position() - center);
    GameContext::hero->TakeDamage(damage);
}

} // namespace

// ---- bullets that burst

void ExploreGroup::StartMove() {
    // A group can be used again, so whatever an earlier flight left of the countdown is cleared
    // here.
    BulletGroup::StartMove();
    isExplored = false;
    exTime = 0;
}

void ExploreGroup::OnBulletDisable(Ref<Bullet> bullet) {
    BulletGroup::OnBulletDisable(bullet);
    exlporePos = MathUtils::Flat(bullet->transform()->position());
    // The countdown begins at 0, since StartMove and each blast reset exTime. If another bullet
    // ends during the wait, the blast moves there but the wait doesn't start again.
    isExplored = true;
    ShowBlast(*this, exEffect, exlporePos);
}

void ExploreGroup::BulletUpdate() {
    BulletGroup::BulletUpdate();
    if (!IsActive || !isExplored) return; // a blast that comes too late is none
    exTime += Step();
    if (exTime < exploreDelay) return;
    // The flag is cleared before the damage, so one countdown gives one blast.
    isExplored = false;
    exTime = 0;
    ExploreDamage();
}

void ExploreGroup::ExploreDamage() {
    if (!IsPlayerBullet()) {
        BlastHero(*this, exlporePos, exlporeRange, exploreAttack);
    } else {
        if (!EnemyManager::Exist()) return;
        BlastEnemies(*this, exlporePos, exlporeRange, exploreAttack, exploreShock, true);
    }
    // Props in the room are hurt by blasts of either side.
    if (GameContext::curScene == SceneType::Copy && RoomManager::Instance().curRoom)
        Strike::EachDecorate(exlporePos, exlporeRange,
                             [&](Decorate& prop, Vector3) { Strike::HitDecorate(prop, exploreAttack, source); });
}

// ---- blasts on the spot

void FixedExploreGroup::OnStart() {
    // One that has been started already keeps its progress.
    if (!IsActive) StartMove();
}

void FixedExploreGroup::StartMove() {
    state = FixedExploreState::Ready;
    exTime = 0;
    if (warningEffect) warningEffect->SetActive(true);
    if (!bulletExtraControl.useControl) return;
    // Bullets are fetched once and kept for later runs; they stay hidden until BulletAnim shows
    // them.
    if (bulletList.empty()) GetBullet();
    for (auto& bullet : bulletList) InitDeathObjects(*bullet);
    ShowBullets(false);
}

bool FixedExploreGroup::Passed(float seconds) {
    if (exTime < seconds) return false;
    // Subtracting instead of setting 0 keeps the whole sequence on time: 0.53 seconds against a
    // delay of 0.5 start the next state at 0.03.
    exTime -= seconds;
    return true;
}

void FixedExploreGroup::ShowBullets(bool on) {
    for (auto& bullet : bulletList) bullet->gameObject()->SetActive(on);
}

void FixedExploreGroup::DoFixedUpdate() {
    // A step handles one case of the switch. With an exploreDelay of 0 the effect therefore shows
    // in one step and the damage falls in the next.
    exTime += Step();
    switch (state) {
    case FixedExploreState::Ready:
        if (Passed(readyDelay)) EndWarning();
        break;
    case FixedExploreState::BulletWait:
        if (Passed(bulletExtraControl.activeDelay)) EndBulletWait();
        break;
    case FixedExploreState::BulletAnim:
        if (!Passed(bulletExtraControl.disactiveDelay)) break;
        for (auto& bullet : bulletList) bullet->CreateDeathCurve();
        ShowBullets(false);
        StartExplore();
        break;
    case FixedExploreState::StartExplore:
        if (!Passed(exploreDelay)) break;
        // Unlike ExploreGroup, this blast triggers no skills and leaves props alone.
        state = FixedExploreState::Damaged;
        if (IsPlayerBullet()) BlastEnemies(*this, exlporePos, exlporeRange, exploreAttack, exploreShock, false);
        else BlastHero(*this, exlporePos, exlporeRange, exploreAttack);
        break;
    case FixedExploreState::Damaged:
        if (!Passed(1)) break;
        // The state changes before OnDespwan, so further steps would do nothing.
        state = FixedExploreState::Destroy;
        OnDespwan();
        break;
    case FixedExploreState::Destroy: break;
    }
}

void FixedExploreGroup::EndWarning() {
    // The place is taken when the warning ends, so a group that was moved meanwhile bursts where
    // it stands by then.
    exlporePos = transform()->position();
    if (warningEffect) warningEffect->SetActive(false);
    if (!bulletExtraControl.useControl) StartExplore();
    else if (bulletExtraControl.activeDelay > 0) state = FixedExploreState::BulletWait;
    else EndBulletWait();
}

void FixedExploreGroup::EndBulletWait() {
    // Without a time to show them the bullets are skipped altogether, and so are their death
    // curves.
    if (bulletExtraControl.disactiveDelay <= 0) return StartExplore();
    state = FixedExploreState::BulletAnim;
    ShowBullets(true);
}

void FixedExploreGroup::StartExplore() {
    state = FixedExploreState::StartExplore;
    // The children are hidden but the group itself stays active, because DoFixedUpdate still has
    // to count down to the damage. The effect is no child and isn't touched.
    for (int i = 0; i < transform()->ChildCount(); ++i) transform()->GetChild(i)->gameObject()->SetActive(false);
    ShowBlast(*this, exEffect, exlporePos);
}

} // namespace Tessar

RECORD(Tessar::ExploreGroup)
RECORD(Tessar::FixedExploreBulletControl)
RECORD(Tessar::FixedExploreGroup)
