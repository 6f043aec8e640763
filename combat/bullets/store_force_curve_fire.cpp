/*
 * Burns for as long as it is held, with a fan of jets that each have a cone of their own.
 * BeginToStoreForce builds the jets; once the warm-up is over, OnFrame takes payment, shows the
 * jets, deals damage at a fixed interval and starts the sound, in that order. A hit can end the
 * flame in the middle of a frame, so the steps after it look at isStoringForce again. Letting go
 * stops the particles from looping, so the flame dies down, whereas disabling the emitter hides it
 * at once.
 */
#include "combat/bullets/store_force_curve_fire.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "combat/bullets/strike.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/math_utils.h"
#include "foundation/ticks.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Transform;
using platform::Vector3;

namespace {

constexpr float DamageInterval = 0.1f; // seconds
constexpr float NearRange = 1;         // within it the direction doesn't matter

// The edges of three cones meet straight ahead: whoever is there is within all of them, however the angles are rounded.
constexpr float Rounding = 0.01f; // degrees

} // namespace

void StoreForceCurveFire::BeginToStoreForce() {
    auto& data = bulletCurveData_;
    CalcCurveProperty(data.bulletGroupData, data.bulletNum, data.bulletInterval, data.randomAngel);
    InitFireEffects(curveProperty.bulletNum, curveProperty.bulletGroupData.curveAngel);
    isStoringForce = true;
    for (auto& jet : checkModels) SetLooping(jet, true);
    _checkTimer = 0;
    _egCostTimer = storeCurveData.costCheckTimer; // the first is due at once
}

// Neighbouring jets stand half a cone apart, with the fan centred on the emitter: three jets at 30
// degrees point to -15, 0 and 15, two to -7.5 and 7.5. The jets of the last hold are destroyed
// first, as this runs at the start of each hold.
void StoreForceCurveFire::InitFireEffects(int bulletNum, float curveAngel) {
    for (auto& jet : checkModels)
        if (jet.fxObj) jet.fxObj->Destroy();
    checkModels.clear();
    for (int i = 0; i < bulletNum; ++i) {
        // Without an effect an empty object takes its place, because Reaches reads the direction
        // of the jet from it.
        auto jet = _fireEffect ? _fireEffect->Instantiate(transform()) : SceneObject::Create("Fire", transform());
        float place = static_cast<float>(i) - static_cast<float>(bulletNum - 1) / 2;
        jet->transform()->SetLocalPosition({});
        jet->transform()->SetLocalEulerAngles({0, place * curveAngel * 0.5f, 0});
        jet->SetActive(false);
        checkModels.push_back({_checkDisPerFire, curveAngel, jet});
    }
}

void StoreForceCurveFire::SetLooping(const FxCheckModel& jet, bool on) {
    if (!jet.fxObj) return;
    // The jets are still inactive when BeginToStoreForce gets here, hence the search with true.
    for (auto& particles : jet.fxObj->GetComponentsInChildren<platform::ParticleSystem>(true)) particles->looping = on;
}

void StoreForceCurveFire::OnFrame() {
    if (!isStoringForce) return;
    storingTime += platform::time::Delta(); // goes on from one hold to the next: only the first has to warm up
    if (storingTime < storeCurveData.storeTime) return;
    CheckEnemyCost();
    ShowFireEffect();
    CheckDamage();
    // If the damage has just ended the flame, HideFireEffect has already run, and a sound started
    // now would outlast it. The flag limits the sound to one start per flame.
    if (!isStoringForce || std::exchange(hasShowSE, true)) return;
    playSeIndex = AudioManager::Instance().PlaySE(GetSEIndexByType(), true);
}

void StoreForceCurveFire::ShowFireEffect() {
    for (auto& jet : checkModels) {
        if (!jet.fxObj) continue;
        jet.fxObj->SetActive(true);
        auto particles = jet.fxObj->GetComponentInChildren<platform::ParticleSystem>();
        // Asked each frame, so particles that are already running are not started over.
        if (particles && !particles->IsPlaying()) particles->Play();
    }
}

void StoreForceCurveFire::ExitToStoreForce() {
    isStoringForce = false;
    HideFireEffect();
    // Reports false because the flame has done its damage while it burned and leaves no shot to be
    // fired.
    if (owner) owner->OnStoreOver(false);
}

void StoreForceCurveFire::HideFireEffect() {
    hasShowSE = false;
    StopSound();
    for (auto& jet : checkModels)
        if (jet.fxObj && jet.fxObj->activeSelf()) SetLooping(jet, false);
}

void StoreForceCurveFire::StopSound() {
    if (AudioManager::Exist()) AudioManager::Instance().StopSEByIndex(std::exchange(playSeIndex, -1));
}

void StoreForceCurveFire::OnDisable() {
    for (auto& jet : checkModels)
        if (jet.fxObj) jet.fxObj->SetActive(false);
    StopSound();
    // isStoringForce stays as it is, so a flame still held when frames resume can start its sound
    // anew.
    hasShowSE = false;
}

void StoreForceCurveFire::CheckEnemyCost() {
    if (!bulletCurveData_.bulletGroupData.isPlayerBullet || !owner || !owner->NeedCheckEpCost()) return;
    _egCostTimer += platform::time::Delta();
    int cost = owner->GetOwnerEpCost();
    // A long frame may span several intervals; each is paid for separately, with the owner's
    // energy looked at again before each payment.
    for (int ticks = TakeTicks(_egCostTimer, storeCurveData.costCheckTimer); ticks > 0; --ticks)
        if (owner->GetOwnerEnergy() >= cost) owner->CostOnwerEnergy(cost);
}

void StoreForceCurveFire::CheckDamage() {
    _checkTimer += platform::time::Delta();
    for (int ticks = TakeTicks(_checkTimer, DamageInterval); ticks > 0 && isStoringForce; --ticks) Burn();
}

// Each jet hits by itself, so an enemy within three cones is hit three times per tick. Props are
// gone through once per tick, however many jets there are.
void StoreForceCurveFire::Burn() {
    if (!EnemyManager::Exist()) return;
    bool isPlayer = bulletCurveData_.bulletGroupData.isPlayerBullet;
    for (auto& jet : std::vector(checkModels)) { // who is hit may end the flame
        if (!jet.fxObj) continue;
        if (isPlayer) HurtEnemies(jet);
        else HurtHero(jet);
    }
    HurtDecorates();
}

Battle::Damage StoreForceCurveFire::MakeDamage() const {
    auto& data = curveProperty.bulletGroupData;
    return Strike::MakeDamage(data.damageProperty, data.natureDamageProperty, source);
}

// Seen from above: the muzzle is higher than the feet of those before it. Within `nearRange` the direction doesn't matter.
bool StoreForceCurveFire::Reaches(const FxCheckModel& jet, const Unit& unit, float nearRange) const {
    auto way = MathUtils::Flat(unit.transform()->position() - transform()->position());
    float distance = platform::Length(way);
    // A unit exactly at checkDis is already out of reach.
    if (distance >= jet.checkDis) return false;
    auto forward = MathUtils::Flat(jet.fxObj->transform()->forward());
    // A cone of 30 degrees reaches 15 to either side, plus the rounding allowance. The distance is
    // tested first, so a unit right on the spot is reached without taking the angle of a zero
    // vector, even when nearRange is 0.
    return distance <= nearRange || platform::Angle(way, forward) <= jet.checkAngel * 0.5f + Rounding;
}

void StoreForceCurveFire::HurtEnemies(const FxCheckModel& jet) {
    // Targets are gathered before the first hit, since a hit may change the manager's list while
    // it is being walked. For the same reason each is checked again before its turn.
    std::vector<Ref<Enemy>> hit;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemies())
        if (Reaches(jet, *enemy, NearRange)) hit.push_back(enemy);
    for (auto& enemy : hit) {
        auto damage = MakeDamage();
        if (enemy) Strike::HitUnit(damage, *enemy);
    }
}

void StoreForceCurveFire::HurtHero(const FxCheckModel& jet) {
    // With a nearRange of 0 the hero must be within the cone even at close quarters, unlike
    // enemies, who are hit from any side within NearRange.
    if (!GameUtil::CheckPlayerTag() || !Reaches(jet, *GameContext::hero, 0)) return;
    auto damage = MakeDamage();
    GameContext::hero->TakeDamage(damage);
}

void StoreForceCurveFire::HurtDecorates() {
    auto forward = transform()->forward();
    Strike::EachDecorate(transform()->position(), _checkDisPerFire, [&](Decorate& prop, Vector3 way) {
        // Props are measured against one cone around the emitter's own direction, not against the
        // jets: with _checkAnglePerFire at 40, those less than 20 degrees off are hit.
        if (platform::Length(way) <= NearRange || platform::Angle(way, forward) < _checkAnglePerFire * 0.5f)
            Strike::HitDecorate(prop, MakeDamage().CalcTotalDamage(), source);
    });
}

} // namespace Tessar

RECORD(Tessar::StoreForceCurveFire)
