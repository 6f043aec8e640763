#pragma once
// A weapon of the hero: a component of the weapon's own scene object, in hand, on the back or on the ground.

#include <memory>
#include <vector>

#include "platform/scene/component.h"

namespace platform {
class Renderer;
struct Material;
} // namespace platform

namespace Tessar {

class BulletCurveBase;
class Part;
class Player;
enum class WeaponStyle;
struct AffixConfig;
struct ItemVo;
struct WeaponData;
namespace Battle::Affix {
class Affix;
}

enum class WeaponState {
    Normal,
    NoEg, // without the energy for a shot: it strikes instead
};

// Some of it has no caller yet.
class WeaponBase : public platform::Component {
public:
    WeaponBase();
    ~WeaponBase() override;

    // ---- set in the template
    int gunId = 0;                                  // its configuration
    platform::Ref<BulletCurveBase> bulletCurve_;    // what it fires; melee weapons may lack one
    platform::Ref<platform::SceneObject> firEffect; // shown while it fires; may be null

    std::shared_ptr<ItemVo> itemVo;                                // null for one without a row among the items
    platform::Ref<Player> owner;                                   // null on the ground
    std::vector<platform::Own<Part>> InLayParts;                   // the part slots; null is an empty one
    platform::Own<Battle::Affix::Affix> NatureAffix, NatureAffix2; // built in; may be null
    WeaponState curWeaponState = WeaponState::Normal;

    // ---- who holds it and how
    virtual void SetWeaponOwner(platform::Ref<Player> player);
    virtual void SetWeaponTransform();     // into the hand
    virtual void SetWeaponBackTransform(); // the controller has put it on the back already
    platform::Ref<platform::Transform> GetOwner() const;
    void OnActive();            // parts and built-in affixes take effect
    virtual void OnDisactive(); // and no longer; a hold of fire ends, too

    // ---- attacks
    bool CanAttack() const { return canAttack; }
    int attacks = 0;           // blows and shots so far
    virtual void SendDemage(); // one attack
    virtual void UpdateAttackTimer();
    virtual void BeginToStoreForce() {} // fire is held
    virtual void ExitToStoreForce() {}
    virtual void UseCloseAtk(); // the melee strike
    virtual void ChangeToNoEgState(bool forceChange);
    virtual void ChangeToNormalState();

    // ---- looks
    virtual void SetEffectFlag(bool flag);
    void ShowGradeEffect(bool show); // the glow of a weapon that can be picked up
    void ChangeMaterial(std::shared_ptr<const platform::Material> material); // nothing for null
    void RestoreMaterial();

    // ---- part slots
    void InitInlay(); // as many empty ones as the grade has
    void InstallPart(int index, platform::Own<Part> part);
    void UninstallPart(int index);
    void UninstallPart(platform::Ref<Part> part);
    bool ContainsPartSlot() const; // an empty one
    bool CheckContainMaxLevelPartType(int partType) const;
    platform::Ref<Part> GetPartByPtype(int partType) const;

    // ---- configuration
    std::shared_ptr<const WeaponData> GetWeaponData() const { return weaponData_; }
    platform::Ref<BulletCurveBase> BulletCurve() const { return bulletCurve_; }
    WeaponStyle GetWeaponStyle() const;
    int GetWeaponCost() const;
    float GetWeaponAtkSpeedRate() const;        // factor on the hero's speed while attacking
    float GetWeaponAtkMoveSpeedRate() const;    // animation speeds: moving while attacking,
    float GetWeaponNormalMoveSpeedRate() const; // moving otherwise,
    float GetWeaponMeleeMoveSpeedRate() const;  // moving in melee,
    float GetWeaponAniSpeed() const;            // attacking
    int PetId() const;                          // of the pet that comes with it; 0 for none

    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(WeaponBase, platform::Component, gunId, bulletCurve_, firEffect)

protected:
    void MarkAttack();               // the interval until the next one starts
    bool InHand() const;             // it is its owner's weapon in hand
    void BindCurve();                // the emitter shoots from the owner's muzzle
    void TakeCurveHome();            // no longer
    void Shake() const;              // the camera
    void AimAndFire();               // at the owner's target
    void ShowCloseAtkEffect() const; // of the present step of his combo

    bool hasAttacked = false, canAttack = true;
    float attackTimer = 0; // seconds since the last attack

private:
    void UpdateReadiness(); // for the next attack
    void LoadWeaponData();
    void BreakOffHold(); // the hero lets go of the button, so to speak
    platform::Own<Battle::Affix::Affix> MakeNatureAffix(std::shared_ptr<const AffixConfig> config, int level);
    void StrikeDecorates(float reach, float atk, float halfAngle);
    void StrikeEnemies(float reach, int atk, float halfAngle);

    float sinceReady_ = 1; // seconds that the next attack has been possible
    bool _active = false;  // in effect: in hand, and he is on foot
    std::shared_ptr<const WeaponData> weaponData_;
    platform::Ref<platform::SceneObject> _gradeEff;
    std::vector<std::pair<platform::Ref<platform::Renderer>, std::shared_ptr<const platform::Material>>> _originMats;
};

} // namespace Tessar
