/*
 * Gives each kind of weapon its own attack on top of WeaponBase. SetWeaponTransform binds the
 * bullet curve, and the laser, lightning and charged kinds also keep it cast to its own type, so
 * it has to run before fire is held. Holding fire then goes through BeginToStoreForce and
 * ExitToStoreForce, while SendDemage carries out a single attack and falls back to UseCloseAtk
 * where energy is lacking. OnDisactive breaks off whatever a hold has started. The summoning kind
 * has no curve; its pet comes and goes as the weapon moves between back and hand.
 */
#include "combat/weapons/weapon_kinds.h"

#include <utility>

#include "app/data/pet_config.h"
#include "app/data/weapon_data.h"
#include "combat/bullets/laser_curve.h"
#include "combat/bullets/lightning_curve.h"
#include "combat/property.h"
#include "combat/weapons/part.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/position_util.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "platform/animation/animator.h"
#include "units/player.h"

namespace Tessar {

// ---- gun

void WeaponInGun::SetWeaponTransform() {
    WeaponBase::SetWeaponTransform();
    BindCurve();
}

// The attack is marked before the state is looked at, so a strike without energy counts as an
// attack too. Only a real shot shakes.
void WeaponInGun::SendDemage() {
    MarkAttack();
    if (curWeaponState == WeaponState::NoEg) return UseCloseAtk();
    Shake();
    AimAndFire();
}

// ---- blade

void WeaponInClose::OnCreate() {
    WeaponBase::OnCreate();
    if (!firEffect) return;
    // Read here, while the effect still hangs on the blade. SetWeaponTransform moves it to the
    // hero, and SetWeaponOwner needs these values to put it back.
    _effectPosition = firEffect->place().localPosition();
    _effectRotation = firEffect->place().localRotation();
}

void WeaponInClose::SetWeaponOwner(platform::Ref<Player> player) {
    WeaponBase::SetWeaponOwner(player);
    // A blade without a curve only strikes, so there is nothing to bind.
    if (player && bulletCurve_) BindCurve();
    if (player || !firEffect) return;
    firEffect->place().SetParent(transform()); // it leaves the hero with its blade
    firEffect->place().SetLocalPosition(_effectPosition);
    firEffect->place().SetLocalRotation(_effectRotation);
}

void WeaponInClose::SetWeaponTransform() {
    WeaponBase::SetWeaponTransform();
    if (!firEffect) return;
    firEffect->place().SetParent(owner->transform()); // its trail goes with the hero, not with the blade
    firEffect->place().SetLocalScale({1, 1, 1});
}

void WeaponInClose::SendDemage() {
    MarkAttack();
    CheckDamage();
}

// The throw is an extra that needs energy, a curve and a target; the strike follows in every case.
// With a target but in state NoEg, for instance, the hero just strikes.
void WeaponInClose::CheckDamage() {
    Shake();
    if (curWeaponState == WeaponState::Normal && bulletCurve_ && owner->GetTarget()) AimAndFire();
    UseCloseAtk();
}

// False does nothing here: it does not stop an effect that is already showing.
void WeaponInClose::SetEffectFlag(bool flag) {
    if (flag) ShowCloseAtkEffect();
}

// ---- laser

void WeaponInLaser::SetWeaponTransform() {
    WeaponBase::SetWeaponTransform();
    BindCurve();
    layerCurve_ = platform::RefCast<LaserCurve>(bulletCurve_);
}

void WeaponInLaser::BeginToStoreForce() {
    owner->PlayAnimByName("StoreForce", 0, 0);
    layerCurve_->CreateLaserLine();
}

void WeaponInLaser::ExitToStoreForce() {
    owner->PlayAnimByName("AttackEnd", 0, 0);
    layerCurve_->HideLaserLine();
}

// Laser types other than SINGLETYPE fire nothing here, since their beam is drawn from
// BeginToStoreForce until the hold ends.
void WeaponInLaser::SendDemage() {
    MarkAttack();
    if (curWeaponState == WeaponState::NoEg) UseCloseAtk();
    else if (layerCurve_->laserCurveData.laserType == LaserType::SINGLETYPE) layerCurve_->CreateOnceLaser();
}

void WeaponInLaser::OnDisactive() {
    WeaponBase::OnDisactive();
    // Null until SetWeaponTransform has run. The methods for holding fire make no such check and
    // rely on that call.
    if (layerCurve_) layerCurve_->HideLaserLine();
}

// ---- lightning

void WeaponInLightning::SetWeaponTransform() {
    WeaponBase::SetWeaponTransform();
    BindCurve();
    _lightningCurve = platform::RefCast<LightningCurve>(bulletCurve_);
}

void WeaponInLightning::BeginToStoreForce() {
    owner->PlayAnimByName("StoreForce", 0, 0);
    _lightningCurve->CreateLightningLine();
}

void WeaponInLightning::ExitToStoreForce() {
    _lightningCurve->HideLightningLine();
    owner->PlayAnimByName("AttackEnd", 0, 0);
}

// With energy this only marks the attack; the line itself belongs to the hold.
void WeaponInLightning::SendDemage() {
    MarkAttack();
    if (curWeaponState == WeaponState::NoEg) UseCloseAtk();
}

void WeaponInLightning::OnDisactive() {
    WeaponBase::OnDisactive();
    if (_lightningCurve) _lightningCurve->HideLightningLine();
}

// ---- charged shot and flame

void WeaponInStoreForce::SetWeaponTransform() {
    WeaponBase::SetWeaponTransform();
    BindCurve();
    storeForceCurve_ = platform::RefCast<StoreForceCurve>(bulletCurve_);
    // The curve asks its owner for energy, cost and attack interval and reports back through
    // OnStoreOver, so it needs one before the first charge.
    storeForceCurve_->SetOwner(this);
}

void WeaponInStoreForce::BeginToStoreForce() {
    owner->PlayAnimByName("StoreForce", 0, 0);
    _isStoringForcing = true;
    storeForceCurve_->BeginToStoreForce();
}

void WeaponInStoreForce::ExitToStoreForce() {
    if (!_isStoringForcing) return; // the hold began with another weapon, or was broken off
    // Cleared before the curve is told, so that an EndPose started from here does not take the
    // finished charge for a running one.
    _isStoringForcing = false;
    storeForceCurve_->ExitToStoreForce();
    SendDemage();
}

void WeaponInStoreForce::SendDemage() {
    if (curWeaponState == WeaponState::NoEg) return UseCloseAtk(); // and it may go on at once
    MarkAttack();
    // Paid once for each release, and only past the check above: a strike without energy costs
    // nothing.
    owner->CostEnergy(owner->EpCost());
    AimAndFire();
}

// Whoever boards a vehicle or loses the weapon while he holds fire neither shoots nor burns on.
void WeaponInStoreForce::OnDisactive() {
    WeaponBase::OnDisactive();
    // The flag is cleared in the same step, so letting go of fire later returns early in
    // ExitToStoreForce and shoots nothing.
    if (!std::exchange(_isStoringForcing, false)) return;
    storeForceCurve_->SetOwner(nullptr); // no pose follows, either
    storeForceCurve_->ExitToStoreForce();
    // The weapon keeps its curve, and the next charge needs the owner again.
    storeForceCurve_->SetOwner(this);
}

void WeaponInStoreForce::OnStoreOver(bool canShoot) {
    if (canShoot) owner->PlayAnimByName("AttackStep1", 0, 0);
    else StartRoutine(EndPose());
}

platform::Routine WeaponInStoreForce::EndPose() {
    co_await platform::Seconds{_stayForceTimer};
    // Else he does something new.
    bool keepsPose = InHand() && owner->Animator && owner->Animator->IsInState("StoreForce");
    // A new charge plays StoreForce as well, so the animator cannot tell it from the old pose; the
    // flag can. With a timer of 0.5, a hold begun after 0.3 seconds is still running at the check
    // and is left alone.
    if (keepsPose && !_isStoringForcing) owner->PlayAnimByName("AttackEnd", 0, 0);
}

int WeaponInStoreForce::GetOwnerEnergy() const { return owner->propertyMgr->UnitProperty.ep; }
int WeaponInStoreForce::GetOwnerEpCost() const { return owner->EpCost(); }
float WeaponInStoreForce::GetAttackInterval() const { return GetWeaponData()->attackInterval; }
void WeaponInStoreForce::CostOnwerEnergy(int value) { owner->CostEnergy(value); }

// ---- summoning

void WeaponInSummon::SetWeaponOwner(platform::Ref<Player> player) {
    WeaponBase::SetWeaponOwner(player);
    // DismissPets works from petId and the weapon's data, not from the owner, so it can run after
    // the owner is gone.
    if (!player) DismissPets();
}

void WeaponInSummon::SetWeaponTransform() {
    WeaponBase::SetWeaponTransform();
    DismissPets();
}

void WeaponInSummon::SetWeaponBackTransform() {
    WeaponBase::SetWeaponBackTransform();
    if (!petId) return; // the pet of a whole kind of weapons comes by WeaponCtrl
    // The callback holds a Ref and tests it before it reads the parts, as the weapon may be gone
    // when the pet arrives.
    platform::Ref<WeaponInSummon> self = this;
    PetManager::Instance().CreatePet(petId, GetWeaponData()->weaponId, _summonIndex,
                                     utils::PositionUtil::GetRandomNearPos(owner->transform()->position()),
                                     [self](platform::Ref<Pet> pet) {
                                         if (self) WeaponCtrl::GivePartAffixes(self->InLayParts, pet);
                                     });
}

void WeaponInSummon::DismissPets() {
    auto& pets = PetManager::Instance();
    // Both must match: a pet of the same petId that was created for a weapon with another weaponId
    // stays.
    for (auto& pet : pets.GetPetList())
        if (pet->PetConfig->petId == petId && pet->SkillId == GetWeaponData()->weaponId) pets.DespwanPet(pet);
}

void WeaponInSummon::SendDemage() {
    MarkAttack();
    UseCloseAtk();
}

} // namespace Tessar

RECORD(Tessar::WeaponInGun)
RECORD(Tessar::WeaponInClose)
RECORD(Tessar::WeaponInLaser)
RECORD(Tessar::WeaponInLightning)
RECORD(Tessar::WeaponInStoreForce)
RECORD(Tessar::WeaponInSummon)
