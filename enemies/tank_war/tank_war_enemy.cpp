#include "enemies/tank_war/tank_war_enemy.h"

#include <cmath>

#include "app/data/carrier_co.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/property.h"
#include "enemies/tank_war/tank_war_ctrl.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "platform/core/log.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "units/carrier.h"
#include "units/player.h"

namespace Tessar::TankWar {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

// ---- tank

TankWarEnemy::TankWarEnemy(int id) : Id(id) {
    auto path = "Prefabs/Config/Carrier/" + std::to_string(id) + ".asset";
    CarrierCO = ResourceManager::Instance().SyncLoad<Carrier::CarrierCo>(path);
    if (!CarrierCO) CarrierCO = std::make_shared<Carrier::CarrierCo>(); // the missing one is logged
}
TankWarEnemy::~TankWarEnemy() = default;

void TankWarEnemy::Create(Ref<platform::Transform> parent) {
    auto body = SceneObject::Create("TankEenmy_" + std::to_string(Id), parent);
    body->SetTag(GameTag::Enemy);
    body->SetLayer(GameLayer::Enemy);
    SetGameObject(body);
    CarrierVO = std::make_unique<Carrier::CarrierVO>(CarrierCO);
    CarrierVO->transform->SetParent(transform(), false);
    body->SetActive(false);
}

void TankWarEnemy::Init() {
    propertyMgr = std::make_unique<Property::TankEnemyPropertyMgr>();
    propertyMgr->InitByUnitId(Id);
    Init(TYPE_TANK);
}

void TankWarEnemy::InitFSM() {
    FSM = std::make_unique<Tessar::FSM::FSMCtrl>();
    FSM->SetLayerFSM(0, platform::Make<TankEnemyMoveFSM>(0, this));
    FSM->Start();
}

void TankWarEnemy::OnSpwan() {
    gameObject()->SetActive(true);
    IsActive = true;
}

void TankWarEnemy::OnDespwan() {
    gameObject()->SetActive(false);
    IsActive = false;
}

// ---- all of them

void TankEnemyMngr::CreateEnemyTank(int id, Vector3 position, Vector3 eulerAngles) {
    auto place = [&](TankWarEnemy& tank) {
        tank.transform()->SetPosition(position);
        tank.transform()->SetEulerAngles(eulerAngles);
    };
    auto& pool = enemyTankMap[id];
    auto parked = std::ranges::find_if(pool, [](auto& tank) { return !tank->IsActive; });
    if (parked == pool.end()) {
        auto tank = platform::Make<TankWarEnemy>(id);
        tank->Create(TankWarCtrl::Instance().tankWarVO->enemyRoot);
        place(*tank); // it sets out in the direction that is nearest to its heading
        tank->Init();
        pool.push_back(std::move(tank));
        parked = pool.end() - 1;
    }
    place(**parked);
    (*parked)->OnSpwan();
}

std::vector<Ref<TankWarEnemy>> TankEnemyMngr::GetActiveEnemyTank() const {
    std::vector<Ref<TankWarEnemy>> active;
    for (auto& [id, pool] : enemyTankMap)
        for (auto& tank : pool)
            if (tank->IsActive) active.emplace_back(tank.get());
    return active;
}

Ref<TankWarEnemy> TankEnemyMngr::GetTankWarEnemy(Ref<SceneObject> obj) const {
    for (auto& tank : GetActiveEnemyTank())
        if (tank->gameObject() == obj) return tank;
    return nullptr;
}

void TankEnemyMngr::DoUpdate() {
    for (auto& tank : GetActiveEnemyTank()) platform::Guarded("tank", [&] { tank->DoUpdate(); });
}

void TankEnemyMngr::DoFixUpdate() {
    for (auto& tank : GetActiveEnemyTank()) platform::Guarded("tank's movement", [&] { tank->DoFixedUpdate(); });
}

// ---- how they drive

namespace {

constexpr int Code(TankBehaveType state) { return static_cast<int>(state); }
constexpr int Code(TankFSMParam param) { return static_cast<int>(param); }
constexpr float Aligned = 3; // degrees

float AngleOf(Direction direction) { return static_cast<float>(direction) * 90 - 90; }
Vector3 VectorOf(Direction direction) { return platform::FromEuler({0, AngleOf(direction), 0}) * platform::Forward; }

} // namespace

void TankEnemyMoveFSM::Init(FSM::FSMCtrl* ctrl) {
    FSMBase::Init(ctrl);
    auto* any = RegisterState(platform::Make<FSM::Any>());
    auto* drive = AddState<FreeMove>(Code(TankBehaveType::FREEMOVE));
    auto* chase = AddState<FSM::None>(Code(TankBehaveType::NAVIMOVE));
    AddState<FSM::None>(Code(TankBehaveType::STAND));
    DefaultState(drive);
    auto when = [&](TankFSMParam param) { return FSM::ConditionTrigger(ctrl->MakeTrigger(Code(param))); };
    any->MakeTransition(Code(TankBehaveType::STAND))->Condition = when(TankFSMParam::Die);
    drive->MakeTransition(Code(TankBehaveType::NAVIMOVE))->Condition = when(TankFSMParam::GetTarget);
    chase->MakeTransition(Code(TankBehaveType::FREEMOVE))->Condition = when(TankFSMParam::LostTarget);
}

void FreeMove::OnEnter() {
    UnitState::OnEnter();
    _turnCheckTime = platform::random::Range(1.0f, 5.0f);
    _targetDirection = NearestDirection();
    if (_nearestAngelOffset < Aligned) Drive();
    else TurnTo(_targetDirection);
    _turnCheckTimer = 0;
}

// Of two equally near ones the first. A heading just below 360 counts as far from 0: it turns once more.
Direction FreeMove::NearestDirection() {
    float heading = Owner->transform()->eulerAngles().y;
    auto nearest = Direction::Up;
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
    auto place = Owner->transform();
    auto& config = *Owner->CarrierCO;
    if (_isRotating) {
        float goal = AngleOf(_targetDirection), heading = place->eulerAngles().y;
        float turn = platform::DeltaAngle(heading, goal), step = config.carrierRotateSped * platform::time::Delta();
        place->SetEulerAngles({0, heading + std::clamp(turn, -step, step), 0});
        if (std::abs(platform::DeltaAngle(place->eulerAngles().y, goal)) < Aligned) Drive();
        return;
    }
    if (GameContext::hero) {
        float distance = platform::Distance(place->position(), GameContext::hero->transform()->position());
        if (config.carrierViewMin < distance && distance < config.carrierViewRg)
            Owner->FSM->SetTrigger(Code(TankFSMParam::GetTarget), true);
    }
    _turnCheckTimer += platform::time::Delta();
    if (_turnCheckTimer >= _turnCheckTime || IsBlocked(place->forward())) ChangeDirection();
}

void FreeMove::Drive() {
    _isRotating = false;
    Owner->transform()->SetEulerAngles({0, AngleOf(_targetDirection), 0});
    _curDirection = _targetDirection;
    Owner->CarrierVO->SetCarrierMove();
    Owner->MoveInDirection(Owner->transform()->forward());
}

void FreeMove::TurnTo(Direction direction) {
    _turnCheckTimer = 0;
    _isRotating = true;
    _targetDirection = direction;
    Owner->CarrierVO->SetCarrierStop();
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
    auto hit = platform::physics::Raycast(Owner->transform()->position() + platform::Up, way, 3, {.layers = obstacles});
    return hit && hit->collider->gameObject() != Owner->gameObject();
}

} // namespace Tessar::TankWar
