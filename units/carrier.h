#pragma once
// Vehicles that the hero can drive. Their model hangs on him meanwhile, and he moves with his own controller.

#include <memory>

#include "combat/damage.h"
#include "platform/scene/object.h"

namespace platform {
class Animator;
struct Material;
} // namespace platform

namespace Tessar {
class BulletCurveBase;
class ModelRenderCtrl;
class Player;
class Unit;
} // namespace Tessar

namespace Tessar::Carrier {

class Carrier;
struct CarrierCo;

// Its configuration and hit points.
class CarrierDate {
public:
    CarrierDate(Carrier& owner, int id);
    std::shared_ptr<const CarrierCo> OriginCfg;
    int CarrierAddDamage = 0; // attack that the driving hero gains
    int CurHp = 0;            // 0: broken

    void OnEquip();
    void OnExit();
    void CostHp(int atk);

private:
    Carrier& _owner;
};

// Its model: a base with a turret on it, and the wreck that shows once it is broken.
class CarrierVO {
public:
    explicit CarrierVO(std::shared_ptr<const CarrierCo> config); // only the model
    CarrierVO(Carrier& owner, std::shared_ptr<const CarrierCo> config);
    ~CarrierVO();

    platform::Ref<platform::SceneObject> gameObject; // "Carrier"
    platform::Ref<platform::Transform> transform;
    platform::Ref<platform::SceneObject> pointObj; // nothing uses it yet
    platform::Ref<platform::Transform> firePoint;  // on the turret, or null
    std::unique_ptr<ModelRenderCtrl> RenderCtrl;

    void OnEquip();
    void OnExit();
    void AttanchEmptyComponent(); // the hero can board it
    void SetCarrierMove();
    void SetCarrierStop();
    void RotateBatteryToTarget(platform::Ref<Unit> target); // null: to its rest
    bool BatteryNeedReset();                                // it is back at its rest
    void OnAttack();
    void OnCarrierBroken();

private:
    void CreateTankObj();

    Carrier* _owner = nullptr; // null for a model alone
    std::shared_ptr<const CarrierCo> _config;
    platform::Ref<platform::SceneObject> _carrierBase, _carrierDieBase, _batteryObj;
    std::shared_ptr<platform::Material> _carrierTrack; // moves while it drives, or null
    platform::Vector3 _orginCharCtrlPos{0};            // the hero's own shape
    float _orginCharCtrlRadius = 0;
    platform::Ref<platform::Animator> _carrierBaseAnim, _batteryAnim;
    platform::Quaternion _batteryOriginRo; // local, at rest
};

// How it drives, aims and shoots. Some of it has no caller yet.
class CarrierLogic {
public:
    explicit CarrierLogic(Carrier& owner) : _owner(owner) {}
    bool CanMove = true;
    bool CanAttack = false;
    bool IsAlive = true;
    bool IsStoringForce = false;
    bool HasDrivers = false;

    void OnEquip();
    void OnEquipped(); // once the model is his
    void OnExit(bool destroyCarrier);
    void OnUpdate();
    void OnAttack();
    void OnEnterStoreForce();
    void OnStoreForce() {}
    void OnExitStoreForce();
    void OnTakeDamage(Battle::Damage& damage);
    void BeginToSearch();
    void EndSearch();
    void OnSearch();
    void CarrierSearch();
    void CarrierBroken();

private:
    void Shoot();
    void BreakOffAttack();     // no shot comes of it any more
    void EndHold();            // the emitter that is held lets go
    void HoldEmitter(bool on); // charges, burns or strikes, by its kind

    Carrier& _owner;
    bool _isSearching = false, _isRecovringBattery = false;
    float _searchTimer = 0.5f, _searchTime = 0.5f; // seconds between searches, and since the last
    bool _shootFlag = false;
    float _shootTimer = 0.06f, _shootTime = 0; // from the attack to the shot
    bool _shootEndFlag = false;
    float _shootEndTimer = 0.13f, _shootFlagTimer = 0; // the least and the present length of an attack,
    float _shootEndTime = 0;                           // and how long it has lasted
    platform::Ref<Unit> _carrierTarget;
};

// Some of it has no caller yet.
class Carrier : public platform::Tracked {
public:
    Carrier(int id, int index);
    ~Carrier() override;

    int Id;    // of its configuration
    int Index; // in the registry; -1 for one that is only looked at
    platform::Ref<Player> Owner;
    Tessar::Carrier::CarrierDate CarrierDate;
    Tessar::Carrier::CarrierVO CarrierVO;
    Tessar::Carrier::CarrierLogic CarrierLogic;
    platform::Ref<BulletCurveBase> CarrierBullet; // the turret's emitter, or null

    void InitBullet();
    void OnEquip();                   // the hero boards
    void OnExit(bool destroyCarrier); // and leaves
    void OnUpdate() { CarrierLogic.OnUpdate(); }
    void OnAttack() { CarrierLogic.OnAttack(); }
    void OnEnterStoreForce() { CarrierLogic.OnEnterStoreForce(); }
    void OnStoreForce() {}
    void OnExitStoreForce() { CarrierLogic.OnExitStoreForce(); }
    void TakeDamae(Battle::Damage& damage) { CarrierLogic.OnTakeDamage(damage); }
    void BeginToSearch() { CarrierLogic.BeginToSearch(); }
    void EndSearch() { CarrierLogic.EndSearch(); }
    void OnClear(); // its model goes
};

} // namespace Tessar::Carrier
