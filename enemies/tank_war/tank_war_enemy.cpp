/*
 * Makes enemy tanks and runs their simple fight. A TankWarEnemy joins the common Enemy logic to a
 * vehicle's model and configuration, and a state machine with one layer drives it. FreeMove
 * patrols along four fixed directions until the hero is seen and the tank may attack; NaviMove
 * then stops, aims, fires one shot and hands back to FreeMove. Death leads from any state to
 * StopMove. TankEnemyMngr creates the tanks and finds them again, while EnemyManager owns them.
 */
#include "enemies/tank_war/tank_war_enemy.h"

#include <cmath>

#include "app/audio_manager.h"
#include "app/data/carrier_co.h"
#include "app/data/enemy_config.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/bullets/bullet_curve_ctrl.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "enemies/behaviour/plans.h"
#include "enemies/enemy_manager.h"
#include "enemies/tank_war/tank_war_ctrl.h"
#include "foundation/game_const.h"
#include "foundation/math_utils.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "units/carrier.h"
#include "units/game_util.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar::TankWar {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

namespace {

constexpr int Code(TankBehaveType state) { return static_cast<int>(state); }
constexpr int Code(TankFSMParam param) { return static_cast<int>(param); }

} // namespace

// ---- tank

TankWarEnemy::TankWarEnemy(int id) : Enemy(id) {
    auto path = "Prefabs/Config/Carrier/" + std::to_string(id) + ".asset";
    CarrierCO = ResourceManager::Instance().SyncLoad<Carrier::CarrierCo>(path);
    // An empty configuration takes the place of a missing one, as the other methods use CarrierCO
    // unchecked.
    if (!CarrierCO) CarrierCO = std::make_shared<Carrier::CarrierCo>(); // the missing one is logged
}
TankWarEnemy::~TankWarEnemy() = default;

void TankWarEnemy::InitComponents() {
    CarrierVO = std::make_unique<Carrier::CarrierVO>(CarrierCO);
    CarrierVO->transform->SetParent(transform(), false);
    Enemy::InitComponents();
}

// All tanks share this one enemy configuration, whatever their id. The id itself picks the vehicle
// and the unit's properties.
int TankWarEnemy::GetEnemyConfigId() const {
    constexpr int LightTank = 2061;
    return LightTank;
}

void TankWarEnemy::ReadConfig() {
    Enemy::ReadConfig();
    // Replaces the property manager after the base has read its configuration, so the values below
    // are the ones that count.
    propertyMgr = std::make_unique<Property::TankEnemyPropertyMgr>();
    propertyMgr->InitByUnitId(id);
    auto& stats = propertyMgr->UnitProperty;
    stats.hpMax = stats.hp;
    stats.atk = CarrierCO->carrierAtk;
    // Shots per second from seconds per shot: an interval of 2 gives 0.5.
    stats.atkSpd = 1 / CarrierCO->carrierInterval;
    stats.weight = enemyData_->enemyProperty.enemyWeight;
}

void TankWarEnemy::InitFSM() {
    FSM = std::make_unique<Tessar::FSM::FSMCtrl>();
    FSM->SetLayerFSM(0, platform::Make<TankEnemyMoveFSM>(0, this));
    FSM->Start();
}

void TankWarEnemy::OnSpwan() {
    gameObject()->SetActive(true);
    bIsActive = true;
}

void TankWarEnemy::CheckMoveAnim() {
    if (Physics->Moving() && IsAlive()) CarrierVO->SetCarrierMove();
    else CarrierVO->SetCarrierStop();
}

// ---- its fight

bool TankWarEnemy::SeesHero() const {
    auto hero = GameContext::hero;
    if (!GameUtil::CheckPlayerTag() || !hero->IsAlive()) return false;
    float distance = platform::Distance(transform()->position(), hero->transform()->position());
    // Both limits are exclusive, so a hero who is too near is not seen either. Only distance
    // counts; walls between them make no difference.
    return CarrierCO->carrierViewMin < distance && distance < CarrierCO->carrierViewRg;
}

// Turns the turret a little further and tells whether it points at the hero, so it has to be
// called in each frame until it returns true. The hero must exist, which NaviMove makes sure of by
// asking SeesHero first.
bool TankWarEnemy::Aim() {
    constexpr float Aimed = 3; // degrees
    _target = GameContext::hero;
    CarrierVO->RotateBatteryToTarget(_target);
    Vector3 way = MathUtils::Flat(_target->transform()->position() - CarrierVO->firePoint->position());
    return platform::Angle(CarrierVO->firePoint->forward(), way) < Aimed;
}

void TankWarEnemy::Fire() {
    auto muzzle = CarrierVO->firePoint;
    BulletCurveCtrl->AddBulletCurve(CarrierCO->carrierCurveId, muzzle, muzzle, false);
    auto curve = BulletCurveCtrl->GetBulletCurve(muzzle, CarrierCO->carrierCurveId);
    // Without a curve there is neither a bullet nor the vehicle's attack effect.
    if (!curve) return;
    TakeAim(*this, *curve);
    curve->CreateBullet();
    CarrierVO->OnAttack();
}

void TankWarEnemy::TakeDamage(Battle::Damage& damage) {
    // Hits on a dead tank are dropped, so the Die trigger is not set a second time.
    if (!IsAlive()) return;
    Enemy::TakeDamage(damage);
    FSM->SetTrigger(Code(TankFSMParam::Die), !IsAlive()); // other enemies know any hit by it
}

// Called by StopMove on entry. It halts the tank, ends its bullets and buffs, and then shows and
// sounds the wreck.
void TankWarEnemy::OnDieStateEnter() {
    constexpr int Explosion = 2001;
    MoveInDirection(Vector3(0));
    SetSelected(false);
    BulletCurveCtrl->StopAllBullet();
    buffMgr->RemoveAll();
    CarrierVO->OnCarrierBroken();
    if (enemyClip) AudioManager::Instance().PlaySE(enemyClip->dieClip, false);
    EffectManager::Instance().SpwanEffect(Explosion, 3, transform()->position(), nullptr);
}

// ---- all of them

void TankEnemyMngr::CreateEnemyTank(int id, Vector3 position, Vector3 eulerAngles) {
    auto body = ResourceManager::Instance().Instantiate("Prefabs/TankWar/EnemyTank.prefab",
                                                        TankWarCtrl::Instance().tankWarVO->enemyRoot);
    if (!body) return;
    body->SetName("TankEenmy_" + std::to_string(id));
    body->transform()->SetPosition(position);
    body->transform()->SetEulerAngles(eulerAngles);
    auto tank = platform::Make<TankWarEnemy>(id);
    tank->SetGameObject(body);
    tank->Init();
    tank->OnSpwan();
    // The plain reference must be stored before the next line moves the tank into the pool, as
    // `tank` is null afterwards. The map owns nothing.
    enemyTankMap[id].emplace_back(tank.get());
    EnemyManager::Instance().AddToPool(std::move(tank));
}

std::vector<Ref<TankWarEnemy>> TankEnemyMngr::GetActiveEnemyTank() const {
    std::vector<Ref<TankWarEnemy>> active;
    // Skips references whose tank is gone as well as tanks that are not active.
    for (auto& [id, pool] : enemyTankMap)
        for (auto& tank : pool)
            if (tank && tank->IsActive()) active.push_back(tank);
    return active;
}

Ref<TankWarEnemy> TankEnemyMngr::GetTankWarEnemy(Ref<SceneObject> obj) const {
    for (auto& tank : GetActiveEnemyTank())
        if (tank->gameObject() == obj) return tank;
    return nullptr;
}

// ---- how they drive

namespace {

constexpr float Aligned = 3; // degrees

// Direction values count from 1: the value 2 gives 2 * 90 - 90 = 90 degrees. Up must be 1, as
// NearestDirection takes it for 0 degrees.
float AngleOf(Direction direction) { return static_cast<float>(direction) * 90 - 90; }
Vector3 VectorOf(Direction direction) { return platform::FromEuler({0, AngleOf(direction), 0}) * platform::Forward; }

} // namespace

void TankEnemyMoveFSM::Init(FSM::FSMCtrl* ctrl) {
    FSMBase::Init(ctrl);
    auto* any = RegisterState(platform::Make<FSM::Any>());
    auto* drive = AddState<FreeMove>(Code(TankBehaveType::FREEMOVE));
    auto* fight = AddState<NaviMove>(Code(TankBehaveType::NAVIMOVE));
    AddState<StopMove>(Code(TankBehaveType::STAND));
    DefaultState(drive);
    auto when = [&](TankFSMParam param) { return FSM::ConditionTrigger(ctrl->MakeTrigger(Code(param))); };
    // Starts from any state, so a tank can die while patrolling or aiming. No transition leads out
    // of STAND, which makes death final.
    any->MakeTransition(Code(TankBehaveType::STAND))->Condition = when(TankFSMParam::Die);
    drive->MakeTransition(Code(TankBehaveType::NAVIMOVE))->Condition = when(TankFSMParam::GetTarget);
    fight->MakeTransition(Code(TankBehaveType::FREEMOVE))->Condition = when(TankFSMParam::LostTarget);
}

void FreeMove::OnEnter() {
    UnitState::OnEnter();
    _turnCheckTime = platform::random::Range(1.0f, 5.0f);
    _targetDirection = NearestDirection();
    // A heading within 3 degrees is simply snapped into line; a larger offset is turned off step
    // by step first.
    if (_nearestAngelOffset < Aligned) Drive();
    else TurnTo(_targetDirection);
    _turnCheckTimer = 0;
}

// Of two equally near ones the first. A heading just below 360 counts as far from 0: it turns once more.
Direction FreeMove::NearestDirection() {
    float heading = Owner->transform()->eulerAngles().y;
    auto nearest = Direction::Up;
    // Up is the first guess, with the heading itself as its offset. For a heading of 100 that is
    // 100, then Right brings it down to 10, and Down with 80 and Left with 170 change nothing.
    _nearestAngelOffset = heading;
    for (auto each : {Direction::Right, Direction::Down, Direction::Left})
        if (float offset = std::abs(AngleOf(each) - heading); offset < _nearestAngelOffset) {
            _nearestAngelOffset = offset;
            nearest = each;
        }
    return nearest;
}

void FreeMove::OnUpdate() {
    UnitState::OnUpdate();
    if (!Owner->CanTurn()) return; // frozen
    auto place = Owner->transform();
    auto& config = *Owner->CarrierCO;
    // A turning tank does nothing else: it neither looks for the hero nor counts towards its next
    // change of direction.
    if (_isRotating) {
        float goal = AngleOf(_targetDirection), heading = place->eulerAngles().y;
        float turn = platform::DeltaAngle(heading, goal), step = config.carrierRotateSped * platform::time::Delta();
        // Takes the shorter way round and never oversteps the goal. At 90 degrees a second and a
        // frame of 0.02 seconds the step is 1.8, so a heading of 350 with goal 0 becomes 351.8.
        place->SetEulerAngles({0, heading + std::clamp(turn, -step, step), 0});
        if (std::abs(platform::DeltaAngle(place->eulerAngles().y, goal)) < Aligned) Drive();
        return;
    }
    // CanAttack keeps the tank on patrol during the cooldown that NaviMove starts after its shot.
    if (Owner->SeesHero() && Owner->CanAttack()) Owner->FSM->SetTrigger(Code(TankFSMParam::GetTarget), true);
    _turnCheckTimer += platform::time::Delta();
    if (_turnCheckTimer >= _turnCheckTime || IsBlocked(place->forward())) ChangeDirection();
}

void FreeMove::Drive() {
    _isRotating = false;
    // Sets the exact angle, so the remainder of up to 3 degrees doesn't add up over many turns.
    // The forward vector below is read after this for the same reason.
    Owner->transform()->SetEulerAngles({0, AngleOf(_targetDirection), 0});
    _curDirection = _targetDirection;
    Owner->MoveInDirection(Owner->transform()->forward());
}

void FreeMove::TurnTo(Direction direction) {
    _turnCheckTimer = 0;
    _isRotating = true;
    _targetDirection = direction;
    // It stands still while it turns; Drive sets it going again.
    Owner->MoveInDirection(Vector3(0));
}

void FreeMove::ChangeDirection() {
    std::vector<Direction> free;
    for (auto each : {Direction::Right, Direction::Left, Direction::Down})
        if (!IsBlocked(VectorOf(each))) free.push_back(each);
    if (!free.empty()) return TurnTo(platform::random::Any(free));
    Vector3 eye = Owner->transform()->position() + platform::Up;
    if (!platform::physics::Raycast(eye, -platform::Forward, 3, {.layers = 1u << GameLayer::Wall}))
        TurnTo(Direction::Up);
}

bool FreeMove::IsBlocked(Vector3 way) const {
    constexpr uint32_t obstacles = platform::layers::Set({GameLayer::Enemy, GameLayer::Wall, GameLayer::Decorate});
    // The ray starts 1 above the tank's position and reaches 3 ahead.
    auto hit = platform::physics::Raycast(Owner->transform()->position() + platform::Up, way, 3, {.layers = obstacles});
    // A hit on the tank's own body doesn't count as an obstacle.
    return hit && hit->collider->gameObject() != Owner->gameObject();
}

// ---- how they fight

void NaviMove::OnEnter() {
    UnitState::OnEnter();
    Owner->MoveInDirection(Vector3(0));
    Owner->SetAttackSignFlag(true);
}

void NaviMove::OnUpdate() {
    UnitState::OnUpdate();
    bool gone = !Owner->SeesHero();
    // Waits while the tank is frozen, not yet aimed, or still within its warning time. With a
    // warning of 1 second, a turret aimed after 0.4 still holds its fire until 1. Aim is not
    // called while frozen, so the turret stops too.
    if (!gone && (!Owner->CanTurn() || !Owner->Aim() || StateTimer < Owner->GetEnemyPreAttackTime())) return;
    if (!gone) {
        Owner->Fire();
        // Without the cooldown FreeMove would send the tank straight back here.
        Owner->StartAttackCd();
    }
    // Reached after the shot or when the hero is out of sight. In the second case no cooldown
    // starts, so the tank can attack as soon as it sees him again.
    Owner->FSM->SetTrigger(Code(TankFSMParam::LostTarget), true);
}

void NaviMove::OnExit() {
    UnitState::OnExit();
    // Also runs when the tank dies while aiming, so the sign doesn't outlast it.
    Owner->SetAttackSignFlag(false);
}

void StopMove::OnEnter() {
    UnitState::OnEnter();
    Owner->OnDieStateEnter();
}

} // namespace Tessar::TankWar
