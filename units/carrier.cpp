/*
 * Runs a vehicle the hero can board: hit points and speeds, the model, the turret with its
 * emitter, and the explosion at the end. Carrier holds these parts, and they reach each other
 * through their _owner. Boarding goes through logic, data, model and logic again; leaving goes
 * through data, model and logic. OnUpdate turns the turret to a target and times the shots that
 * OnAttack has started. Damage that brings the hit points to zero ends control at once and leaves
 * the rest to a routine.
 */
#include "units/carrier.h"

#include <algorithm>
#include <utility>

#include "app/data/carrier_co.h"
#include "app/effect_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/bullets/laser_curve.h"
#include "combat/bullets/lightning_curve.h"
#include "combat/bullets/store_force_curve.h"
#include "combat/formula.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "foundation/math_utils.h"
#include "foundation/shader_util.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/physics.h"
#include "platform/render/renderer.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/carrier_ctrl.h"
#include "units/model_render_ctrl.h"
#include "units/player.h"
#include "units/player_state.h"
#include "units/unit_physics.h"

namespace Tessar::Carrier {

using FSM::Player::PlayerFSMParam;
using platform::Ref;
using platform::SceneObject;
using platform::Transform;
using platform::Vector3;

namespace {

// The override is built on the animator's present controller and set after all clips are in, so
// clips that aren't listed stay as they were.
void OverrideClips(Ref<platform::Animator> animator, const std::vector<WeaponOverrideAnimInfo>& clips) {
    if (!animator) return;
    auto controller = platform::AnimatorController::MakeOverride(animator->controller);
    for (auto& clip : clips) controller->SetClip(clip.animKey, clip.animClip);
    animator->SetController(controller);
}

void SetShape(Player& hero, Vector3 center, float radius) {
    auto mover = hero.Physics->CharCtrl();
    mover->center = center;
    mover->radius = radius;
    if (auto capsule = hero.GetComponent<platform::CapsuleCollider>()) {
        capsule->SetCenter(center);
        capsule->SetRadius(radius);
    }
}

} // namespace

// ---- configuration and hit points

CarrierDate::CarrierDate(Carrier& owner, int id)
    : OriginCfg(ResourceManager::Instance().SyncLoad<CarrierCo>(fmt::format("Prefabs/Config/Carrier/{}.asset", id))),
      _owner(owner) {
    // The code below and the model read OriginCfg without a null check, so a default configuration
    // takes its place.
    if (!OriginCfg) OriginCfg = std::make_shared<CarrierCo>(); // the missing one is logged
    CurHp = OriginCfg->carrierHp;
}

void CarrierDate::OnEquip() {
    auto& hero = _owner.Owner->propertyMgr->UnitProperty;
    hero.tnSpd = OriginCfg->carrierRotateSped;
    hero.mvSpd = OriginCfg->carrierSpd;
    CarrierAddDamage = Formula::Carrier::CarrierAtk(*this);
    utils::Debugger::Log("坦克额外附加伤害为 ：{0}", CarrierAddDamage);
}

void CarrierDate::OnExit() {
    auto& properties = static_cast<Property::PlayerPropertyMgr&>(*_owner.Owner->propertyMgr);
    // No speed was saved at boarding. Turning goes back to the game's configuration and walking to
    // the hero's own property, so a change to either during the ride counts after it.
    properties.UnitProperty.tnSpd = GameContext::game->config.turnSpeed;
    properties.UnitProperty.mvSpd = properties.PlayerProperty.mvSpd;
    properties.UnitProperty.atk -= CarrierAddDamage;
    CarrierAddDamage = 0;
}

void CarrierDate::CostHp(int atk) {
    CurHp = std::max(0, CurHp - atk);
    if (auto main = UI::Panel<UIMain>()) main->SetCarrier(CurHp, OriginCfg->carrierHp);
}

// ---- model

CarrierVO::CarrierVO(std::shared_ptr<const CarrierCo> config) : _config(std::move(config)) { CreateTankObj(); }
CarrierVO::CarrierVO(Carrier& owner, std::shared_ptr<const CarrierCo> config)
    : _owner(&owner), _config(std::move(config)) {
    CreateTankObj();
}
CarrierVO::~CarrierVO() = default;

void CarrierVO::CreateTankObj() {
    gameObject = SceneObject::Create("Carrier");
    transform = gameObject->transform();
    pointObj = SceneObject::Create("CarrierPoint", transform);

    _carrierBase = ResourceManager::Instance().Instantiate(_config->carrierBasePath, transform);
    if (!_carrierBase) _carrierBase = SceneObject::Create("Base", transform); // the missing one is logged
    auto mount = _carrierBase->transform()->Find(_config->batteryPoint);
    if (auto skin = _carrierBase->transform()->Find("skin"))
        _carrierBaseAnim = skin->gameObject()->GetComponent<platform::Animator>();
    OverrideClips(_carrierBaseAnim, _config->baseOverrideAnimInfo);

    _carrierDieBase = ResourceManager::Instance().Instantiate(_config->carrierDieBasePath, transform);
    if (_carrierDieBase) _carrierDieBase->SetActive(false);

    // Without a mount there is no turret, so no firePoint and no emitter either; OnEquipped then
    // sets CanAttack to false and the vehicle can only drive.
    if (!mount) utils::Debugger::LogError("ID为{0}的载具配置炮台安装点出错", _config->id);
    else _batteryObj = ResourceManager::Instance().Instantiate(_config->batteryPath, mount);
    if (_batteryObj) {
        auto battery = _batteryObj->transform();
        battery->SetPosition(mount->position());
        battery->SetRotation(_carrierBase->transform()->rotation());
        // The rest pose is kept relative to the mount, so it stays right however the vehicle
        // turns. The turret was just aligned with the base, which is what BatteryNeedReset
        // compares it with.
        _batteryOriginRo = battery->localRotation();
        _batteryAnim = _batteryObj->GetComponentInChildren<platform::Animator>();
        OverrideClips(_batteryAnim, _config->batteryOverrideAnimInfo);
        firePoint = SceneObject::Create("FirePoint", battery)->transform();
        firePoint->SetLocalPosition(_config->carrierFirePos);
    }

    // True takes in hidden children as well, so the wreck, switched off above, gets the same
    // carrierUVId.
    for (auto& render : gameObject->GetComponentsInChildren<platform::Renderer>(true)) {
        auto material = render->SharedMaterial() ? render->material() : nullptr;
        if (!material) continue;
        if (material->Has(ShaderUtil::UVId))
            material->SetFloat(ShaderUtil::UVId, static_cast<float>(_config->carrierUVId));
        if (!_carrierTrack && _config->CarrierBaseType == CarrierBaseType::Track &&
            material->Name() == "tank (Instance)")
            _carrierTrack = material;
    }
    RenderCtrl = std::make_unique<ModelRenderCtrl>(gameObject);
    RenderCtrl->Init();
}

void CarrierVO::OnEquip() {
    auto hero = _owner->Owner;
    transform->SetParent(hero->transform(), false);
    transform->SetLocalPosition(Vector3(0));
    transform->SetLocalEulerAngles(Vector3(0));
    if (_config->playerModelPath.empty()) hero->HidePlayer(true);

    auto shape = hero->Physics->CharCtrl();
    // Must be read before SetShape, or OnExit would give the hero the vehicle's shape back.
    _orginCharCtrlPos = shape->center;
    _orginCharCtrlRadius = shape->radius;
    SetShape(*hero, _config->colliderCenterPos, _config->colliderRadius);
    // A parked vehicle carries these two from AttanchEmptyComponent. If they were left on, the
    // next exit would add a second pair.
    if (auto item = gameObject->GetComponent<CarrierItem>()) gameObject->RemoveComponent(item);
    if (auto zone = gameObject->GetComponent<platform::SphereCollider>()) gameObject->RemoveComponent(zone);
}

void CarrierVO::OnExit() {
    SetCarrierStop();
    auto hero = _owner->Owner;
    SetShape(*hero, _orginCharCtrlPos, _orginCharCtrlRadius);
    if (gameObject) transform->SetParent(nullptr);
    // A vehicle with hit points left can be boarded again; a broken one has 0 and gets no trigger
    // zone.
    if (_owner->CarrierDate.CurHp > 0) AttanchEmptyComponent();
    hero->ShowPlayer(false);
}

void CarrierVO::AttanchEmptyComponent() {
    if (!gameObject) return;
    auto zone = gameObject->AddComponent<platform::SphereCollider>();
    zone->SetRadius(2.5f);
    zone->SetTrigger(true);
    gameObject->AddComponent<CarrierItem>()->Init(_owner->Id, _owner->Index);
}

void CarrierVO::SetCarrierMove() {
    if (_carrierBaseAnim && _carrierBase->activeSelf() && !_carrierBaseAnim->GetBool("IsMove"))
        _carrierBaseAnim->SetBool("IsMove", true);
    if (!_carrierTrack || !_carrierTrack->Has(ShaderUtil::UVMap)) return;
    constexpr float Speed = 5; // textures a second
    auto offset = _carrierTrack->GetTextureOffset(ShaderUtil::UVMap);
    offset.y -= Speed * platform::time::Delta();
    // Each step lowers the offset by 5 times the frame time, 0.1 at 0.02 s. From -0.95 it comes to
    // -1.05 and starts again at 0; the excess is dropped and the number stays small however long
    // the drive.
    if (offset.y <= -1) offset.y = 0;
    _carrierTrack->SetTextureOffset(ShaderUtil::UVMap, offset);
}

void CarrierVO::SetCarrierStop() {
    if (_carrierBaseAnim && _carrierBase->activeSelf() && _carrierBaseAnim->GetBool("IsMove"))
        _carrierBaseAnim->SetBool("IsMove", false);
}

void CarrierVO::RotateBatteryToTarget(Ref<Unit> target) {
    if (!_batteryObj) return;
    auto battery = _batteryObj->transform();
    float step = _config->batteryRotateSpd * platform::time::Delta();
    if (target) {
        Vector3 way = MathUtils::Flat(target->transform()->position() - battery->position());
        if (way != Vector3(0))
            battery->SetRotation(platform::RotateTowards(battery->rotation(), platform::LookRotation(way), step));
    } else {
        // Local here, world above: the rest pose turns with the vehicle, the direction to a target
        // doesn't.
        battery->SetLocalRotation(platform::RotateTowards(battery->localRotation(), _batteryOriginRo, step));
    }
}

// True means that the turret is home, or that there is none, and the return can end. Within 2
// degrees it snaps to the exact rest pose: at 1.5 it snaps and gives true, at 5 it gives false and
// OnUpdate turns it further.
bool CarrierVO::BatteryNeedReset() {
    constexpr float Near = 2; // degrees
    if (!_batteryObj) return true;
    if (platform::Angle(_batteryObj->transform()->forward(), _carrierBase->transform()->forward()) > Near) return false;
    _batteryObj->transform()->SetLocalRotation(_batteryOriginRo);
    return true;
}

void CarrierVO::OnAttack() {
    if (_batteryAnim) _batteryAnim->Play("Attack");
}

void CarrierVO::OnCarrierBroken() {
    if (_carrierDieBase) {
        auto mount = _carrierDieBase->transform()->Find(_config->baseDieBatteryPoint);
        // The turret hangs under the base, which is switched off below. Moved to the wreck it
        // stays visible; without a wreck or its mount it vanishes with the base.
        if (_batteryObj && mount) _batteryObj->transform()->SetParent(mount);
        _carrierDieBase->SetActive(true);
    }
    _carrierBase->SetActive(false);
}

// ---- driving, aiming, shooting

void CarrierLogic::OnEquip() {
    // Input stays off until OnEquipped, so the player can't act while data and model are being
    // changed.
    _owner.Owner->SetEnableInput(false);
    // The attack lasts for the longer of the two: an interval of 0.3 with _shootEndTimer at 0.5
    // gives 0.5.
    _shootFlagTimer = std::max(_owner.CarrierDate.OriginCfg->carrierInterval, _shootEndTimer);
}

void CarrierLogic::OnEquipped() {
    auto hero = _owner.Owner;
    if (auto weapon = hero->WeaponCtrl->GetCurWeapon()) weapon->OnDisactive();
    CanAttack = static_cast<bool>(_owner.CarrierBullet);
    hero->FSM->SetTrigger(PlayerFSMParam::Idle, true); // an attack on foot is over
    hero->SetEnableInput(true);
    HasDrivers = true;
    BeginToSearch();
}

void CarrierLogic::OnExit(bool destroyCarrier) {
    BreakOffAttack();
    if (auto weapon = _owner.Owner->WeaponCtrl->GetCurWeapon()) weapon->OnActive();
    _owner.CarrierVO.RenderCtrl->RestoreMaterialColor(ShaderUtil::HitId);
    HasDrivers = false;
    if (destroyCarrier) CarrierCtrl::Instance().Remove(_owner);
}

void CarrierLogic::BeginToSearch() {
    if (!IsAlive) return;
    _isSearching = true;
    // Search and return exclude each other; both turn the turret in OnUpdate and would pull it two
    // ways.
    _isRecovringBattery = false;
    _searchTime = 0;
}

void CarrierLogic::EndSearch() {
    _isSearching = false;
    _isRecovringBattery = true;
}

void CarrierLogic::OnUpdate() {
    auto& model = _owner.CarrierVO;
    model.RenderCtrl->DoUpdate();
    if (_owner.Owner->Physics->movingDir() != Vector3(0)) model.SetCarrierMove();
    else model.SetCarrierStop();

    OnSearch();
    if (_isRecovringBattery) {
        model.RotateBatteryToTarget(nullptr);
        if (model.BatteryNeedReset()) _isRecovringBattery = false;
    }
    if (_shootFlag) {
        _shootTime += platform::time::Delta();
        if (_shootTime >= _shootTimer) {
            // The flag drops before the shot, so one attack gives one shot, _shootTimer seconds
            // after it began.
            _shootFlag = false;
            Shoot();
        }
    }
    if (_shootEndFlag) {
        _shootEndTime += platform::time::Delta();
        if (_shootEndTime >= _shootFlagTimer) {
            _shootEndFlag = false;
            auto& hero = *_owner.Owner->FSM;
            if (hero.IsInState(PlayerState::ATTACK)) hero.SetTrigger(PlayerFSMParam::AttackAnimEnd, true);
        }
    }
}

void CarrierLogic::Shoot() {
    if (auto laser = platform::RefCast<LaserCurve>(_owner.CarrierBullet)) laser->CreateOnceLaser();
    else if (_owner.CarrierBullet) _owner.CarrierBullet->CreateBullet();
}

void CarrierLogic::OnAttack() {
    _owner.CarrierVO.OnAttack();
    _shootFlag = _shootEndFlag = true;
    // Both clocks start anew. An attack that comes before the pending shot replaces it, so the two
    // give one shot.
    _shootTime = _shootEndTime = 0;
}

void CarrierLogic::OnEnterStoreForce() {
    IsStoringForce = true;
    HoldEmitter(true);
}

void CarrierLogic::HoldEmitter(bool on) {
    auto emitter = _owner.CarrierBullet;
    // The type comes from the configuration, the emitter from carrierCurveId. If they don't fit,
    // the cast gives null and nothing happens.
    switch (_owner.CarrierDate.OriginCfg->carrierCurveType) {
    case CarrierCurveType::Bullet:
        if (auto charge = platform::RefCast<StoreForceCurve>(emitter))
            on ? charge->BeginToStoreForce() : charge->ExitToStoreForce();
        return;
    case CarrierCurveType::Laser:
        if (auto laser = platform::RefCast<LaserCurve>(emitter)) on ? laser->CreateLaserLine() : laser->HideLaserLine();
        return;
    case CarrierCurveType::Lightning:
        if (auto lightning = platform::RefCast<LightningCurve>(emitter))
            on ? lightning->CreateLightningLine() : lightning->HideLightningLine();
        return;
    case CarrierCurveType::Particle: return;
    }
}

void CarrierLogic::OnExitStoreForce() {
    if (!IsStoringForce) return; // broken off already
    // The hold ends before the shot. For lasers and lightning that is all; a charge still has its
    // bullet to release, at the target of the moment, which may be null.
    EndHold();
    auto charge = platform::RefCast<StoreForceCurve>(_owner.CarrierBullet);
    if (!charge) return;
    _owner.CarrierVO.OnAttack();
    charge->target = _carrierTarget;
    charge->source = _owner.Owner;
    charge->CreateBullet();
}

void CarrierLogic::BreakOffAttack() {
    _shootFlag = _shootEndFlag = false;
    _owner.Owner->FSM->SetTrigger(PlayerFSMParam::Idle, true);
    EndHold();
}

void CarrierLogic::EndHold() {
    // The exchange makes a second call do nothing: CarrierBroken breaks off the attack, and OnExit
    // does so again when the driver leaves.
    if (std::exchange(IsStoringForce, false)) HoldEmitter(false);
}

void CarrierLogic::OnSearch() {
    if (!_isSearching) return;
    _searchTime += platform::time::Delta();
    // With a living target or none, the search below runs in each frame anyway, so this timer
    // matters for a dead one: the turret stays on it until the time is up.
    if (_searchTime >= _searchTimer) {
        _searchTime = 0;
        CarrierSearch();
    }
    // The turret follows the nearest one. A dead target stays until the next search that is due.
    if (!_carrierTarget || _carrierTarget->IsAlive()) CarrierSearch();
    _owner.CarrierVO.RotateBatteryToTarget(_carrierTarget);
}

void CarrierLogic::CarrierSearch() {
    if (!EnemyManager::Exist()) return;
    _carrierTarget = nullptr;
    auto& config = *_owner.CarrierDate.OriginCfg;
    Vector3 at = _owner.CarrierVO.transform->position();
    float nearest = 0;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemies()) {
        Vector3 way = enemy->transform()->position() - at;
        float distance = platform::Length(way);
        if (distance <= config.carrierViewMin || distance >= config.carrierViewRg) continue;
        if (_carrierTarget) {
            // Farther ones drop out before the ray is cast. With distances 8, 6 and 7 and no wall,
            // 8 is taken, 6 replaces it and 7 is skipped.
            if (distance > nearest) continue;
            if (platform::physics::Raycast(at + platform::Up, way, nearest, {.layers = 1u << GameLayer::Wall}))
                continue;
        }
        _carrierTarget = enemy;
        nearest = distance;
    }
}

void CarrierLogic::OnTakeDamage(Battle::Damage& damage) {
    // A broken vehicle stays for some seconds until it has exploded; further hits must not start a
    // second routine.
    if (!IsAlive) return;
    _owner.CarrierVO.RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, {1, 0, 0, 1},
                                                     GameContext::game->config.matColorTime);
    _owner.CarrierDate.CostHp(damage.CalcTotalDamage());
    if (_owner.CarrierDate.CurHp <= 0) CarrierBroken();
}

namespace {

// The vehicle glows, throws out its driver and explodes. It may be cleared away at any time.
platform::Routine CarrierExplore(Ref<Carrier> vehicle) {
    // 15 rounds of 0.2 s make 3 s, and each glow is set for half a round, so the vehicle blinks.
    for (int i = 0; i < 15; ++i) {
        // The vehicle can be removed during a wait, so the reference is tested again before it is
        // used.
        if (!vehicle) co_return;
        vehicle->CarrierVO.RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, {1, 0, 0, 1}, 0.1f);
        co_await platform::Seconds{0.2f};
    }
    if (!vehicle) co_return;
    vehicle->CarrierVO.RenderCtrl->RestoreMaterialColor(ShaderUtil::HitId);
    vehicle->CarrierVO.OnCarrierBroken();
    // The hero may have got out or changed vehicles during the 3 s; then nobody is thrown out
    // here.
    if (CarrierCtrl::Instance().CurCarrier == vehicle) CarrierCtrl::Instance().ExitCarrier(false);
    co_await platform::Seconds{0.5f};

    if (!vehicle) co_return;
    constexpr int Explosion = 2001;
    Vector3 at = vehicle->CarrierVO.transform->position();
    EffectManager::Instance().SpwanEffect(Explosion, 3, at, nullptr);
    // Half a second after being thrown out, the hero is hit for 5 if he is still within 3.5 units,
    // the edge included.
    if (auto hero = vehicle->Owner; hero && platform::Distance(hero->transform()->position(), at) <= 3.5f) {
        Battle::Damage damage;
        damage.AddOne(5, Battle::DamageAttr::None);
        hero->TakeDamage(damage);
    }
    co_await platform::Seconds{1};
    if (vehicle) CarrierCtrl::Instance().Remove(*vehicle);
}

} // namespace

void CarrierLogic::CarrierBroken() {
    utils::Debugger::Log("Carrier Broken");
    CarrierCtrl::Instance().Forget(_owner);
    CanMove = CanAttack = IsAlive = false;
    BreakOffAttack();
    EndSearch();
    // The routine is started on the game, not on the vehicle, so it can go on to its own checks
    // even if the vehicle is removed.
    GameContext::game->StartRoutine(CarrierExplore(&_owner));
}

// ---- the whole

Carrier::Carrier(int id, int index)
    : Id(id), Index(index), Owner(GameContext::hero), CarrierDate(*this, id), CarrierVO(*this, CarrierDate.OriginCfg),
      CarrierLogic(*this) {
    InitBullet();
}

Carrier::~Carrier() = default;

void Carrier::InitBullet() {
    if (!CarrierVO.firePoint) return;
    CarrierBullet = BulletCurveBase::Make(std::to_string(CarrierDate.OriginCfg->carrierCurveId), CarrierVO.firePoint);
    if (!CarrierBullet) return;
    CarrierBullet->source = Owner;
    CarrierBullet->InitBulletCurve(CarrierVO.firePoint, CarrierVO.firePoint, true, 0, false);
    CarrierBullet->body = CarrierVO.transform;
}

// The order matters: the logic shuts input first, the model saves the hero's shape before changing
// it, and OnEquipped opens input when all is in place.
void Carrier::OnEquip() {
    CarrierLogic.OnEquip();
    CarrierDate.OnEquip();
    CarrierVO.OnEquip();
    CarrierLogic.OnEquipped();

    UI::Close(UI::UIPACK);
    if (auto main = UI::Panel<UIMain>()) {
        main->SetSwitchBtnState(true);
        main->SetPackBtnState(false);
        main->SetCarrierState(true);
    }
}

// The hero gets his speeds and shape back before the logic makes his weapon active again. With
// destroyCarrier the logic also has the vehicle removed, after the model has let go of him.
void Carrier::OnExit(bool destroyCarrier) {
    CarrierDate.OnExit();
    CarrierVO.OnExit();
    CarrierLogic.OnExit(destroyCarrier);
    if (auto main = UI::Panel<UIMain>()) {
        main->SetPackBtnState(true);
        main->SetCarrierState(false);
    }
    Owner->WeaponCtrl->UpdateSwitchBtnState(); // the button left the vehicle; now it is for weapons again
}

void Carrier::OnClear() {
    if (CarrierVO.gameObject) CarrierVO.gameObject->Destroy();
}

} // namespace Tessar::Carrier
