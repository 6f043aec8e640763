/*
 * Runs a boss through two lives in one object. When the first is used up, OnDieStateEnter starts a
 * change instead of a death. Two things then run side by side: the switch animation, whose end
 * sets _step to 2, and the turn back to rest, whose end sets _animControllerStep to 2. Both call
 * CheckNextStep, which waits for the later one and then spawns him again with the other
 * configuration. FreeHero gives back what the change took from the hero, also when the boss
 * despawns halfway. A separate component dissolves the pieces of a wreck.
 */
#include "enemies/bosses/enemy_7001.h"

#include "app/data/boss_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/venue.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "dungeon/room_manager.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "foundation/shader_util.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/render/renderer.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/player.h"
#include "units/ragdoll_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;
using platform::Vector3;

// ---- set-up

void Enemy7001::InitComponents() {
    Boss_Common::InitComponents();
    freeMoveRoomOffset = 3;
    // Loaded ahead, so that RotateBack can swap the controllers without a load in the middle of
    // the change.
    _step2AnimatorController = ResourceManager::Instance().SyncLoad<platform::AnimatorController>(
        "Animations/Boss_7001_2.controller", 0, true);
}

void Enemy7001::ReadConfig() {
    Boss_Common::ReadConfig();
    // The cast gives null for a configuration of another type, and then there is no upper part to
    // find.
    auto config = std::dynamic_pointer_cast<const Enemy7001Config>(enemyData_);
    _upperTransform = config ? transform()->Find(config->upperBody) : nullptr;
}

void Enemy7001::InitFSM() {
    platform::Own<FSM::FSMBase> legs;
    // OnSpwan runs this again for the second life, when _step is already 2, and so he gets legs
    // that move.
    if (_step == 1) legs = platform::Make<FSM::EnemyNoMoveFSM>(0, this);
    else legs = platform::Make<FSM::EnemyMoveFSM>(0, this);
    SetLayers(platform::Make<FSM::BossNormalFSM>(0, this), std::move(legs));
}

void Enemy7001::OnDespwan() {
    FreeHero();
    Boss_Common::OnDespwan();
}

// ---- the present life

bool Enemy7001::IsStepAlive() const { return propertyMgr->UnitProperty.hp > (_step == 1 ? StepHp() : 0); }
// The same limit that IsStepAlive compares with: at exactly StepHp() the first life is over.
int Enemy7001::LeastHp() const { return _step == 1 ? StepHp() : Boss_Common::LeastHp(); }

// Body and upper part add up: a body at 180 with its upper part at 30 faces 210. SetFaceAngle(210)
// takes the 180 off again and writes 30.
float Enemy7001::FaceAngle() const {
    float body = transform()->localEulerAngles().y;
    return OnlyUpperPartTurns() ? body + _upperTransform->localEulerAngles().z : body;
}

void Enemy7001::SetFaceAngle(float degrees) {
    if (OnlyUpperPartTurns()) _upperTransform->SetLocalEulerAngles({0, 0, degrees - transform()->localEulerAngles().y});
    else transform()->SetLocalEulerAngles({0, degrees, 0});
}

void Enemy7001::RotateToTarget(Vector3 position, float) {
    if (_step == 2) return Boss_Common::RotateToTarget(position, -1);
    constexpr float Smoothly = 5; // share of the way in a second
    Vector3 way = position - transform()->position();
    way.y = 0;
    // Right above or below him there is no direction to look in.
    if (platform::Length(way) < 0.01f) return;
    float now = FaceAngle(), turn = platform::DeltaAngle(now, platform::ToEuler(platform::LookRotation(way)).y);
    // A frame of 0.02 s covers a tenth of what is left, so 90 degrees shrink by 9, then by 8.1.
    // The cap at 1 keeps a long frame from turning past the target.
    SetFaceAngle(now + turn * std::min(platform::time::Delta() * Smoothly, 1.0f));
}

void Enemy7001::OnAttackReady() {
    RandomAttackInterval();
    Boss_Common::OnAttackReady();
}

// ---- the change

Ref<Transform> Enemy7001::Place() const { return Venue::Here().Stage(*this); }

void Enemy7001::OnDieStateEnter() {
    if (_step == 1) return BeginSwitch();
    PlayMusicAfterFight();
    Boss_Common::OnDieStateEnter();
}

void Enemy7001::BeginSwitch() {
    // A freeze sets the Animator's speed to 0 in Enemy::ShowElement, which would hold up the clips
    // that the change waits for.
    SetCanBeFreezed(false);
    Animator->SetEnabled(true);
    _animSwitch = ResourceManager::Instance().Instantiate("Prefabs/Effect/Boss/7001SwitchAnim.prefab", Place());
    if (room) _animSwitch->transform()->SetLocalPosition(room->LocalCenter());
    Ref<Enemy7001> self = this;
    auto events = _animSwitch->GetOrAddComponent<EngineNative::AnimationEventWrapper>();
    events->AnimationTriggerAction = [self] { self->SetAniBool("BIsDead", true); };
    events->AnimationEndAction = [self] {
        self->_step = 2;
        self->CheckNextStep();
    };
    // Unwatched, the change still runs to its end, but its camera stays off and the hero keeps his
    // controls.
    if (!Venue::Here().WatchesChange()) {
        if (auto camera = _animSwitch->transform()->Find("CM vcam2")) camera->gameObject()->SetActive(false);
        return;
    }
    constexpr int Untouchable = 7;
    // Whatever is taken here has to be given back in FreeHero, which finds the buff by its type
    // and by this boss as its source.
    _controls.Take();
    _panels.Take();
    Buff::BuffHelper::AddBuffGroup(Untouchable, this, {GameContext::hero});
}

void Enemy7001::DeathEnd() {
    // In the first life this only starts the turn back; with the second controller in use it ends
    // him and leaves the wreck.
    if (_animControllerStep == 1) {
        Physics->StartRoutine(RotateBack());
        return;
    }
    auto model = ResourceManager::Instance().SyncLoad<platform::Template>("Prefabs/Monster/7001_die2.prefab", 0, true);
    if (model) EndWithModel(*model);
}

platform::Routine Enemy7001::RotateBack() {
    constexpr float AtRest = 180;
    // Brought below 360 first: 540 already is the rest position, and would otherwise turn a full
    // circle to reach 180.
    float angle = FaceAngle();
    while (angle >= 360) angle -= 360;
    // The exact comparison works because MoveTowards stops on its goal and does not step over it.
    while (angle != AtRest) {
        angle = platform::MoveTowards(angle, AtRest, GameContext::game->config.turnSpeed * platform::time::Delta());
        SetFaceAngle(angle);
        co_await platform::NextFrame{};
    }
    Animator->SetController(_step2AnimatorController);
    _animControllerStep = 2;
    CheckNextStep();
}

void Enemy7001::CheckNextStep() {
    if (_animControllerStep != 2 || _step != 2) return;
    SetSelected(false);
    Ragdoll->Enable(false);
    SetCanBeFreezed(true);
    SetAniBool("BIsDead", false);
    // ReadConfig loads only when this is null, and GetEnemyConfigId answers 7002 by now. OnSpwan
    // has to come after it, to draw its stats and grade from the new configuration.
    enemyData_ = nullptr;
    ReadConfig();
    transform()->SetLocalEulerAngles({0, 180, 0});
    OnSpwan();
    RandomAttackInterval();
    // Only after OnSpwan, which replaces the state machine: an earlier trigger would go to the old
    // one.
    EnterSearchState();
    FreeHero();
    for (auto* panel : {UI::MAIN, UI::HUD, UI::HUD_TIP}) UI::Open(panel);
    if (room) UI::Open(UI::MINI_MAP); // elsewhere there is no map
    if (auto main = UI::Panel<UIMain>()) main->ShowBossHp(true, propertyMgr->UnitProperty.hp, HpMax());
}

void Enemy7001::FreeHero() {
    if (_animSwitch) _animSwitch->Destroy();
    _controls.Release();
    _panels.Release();
    if (auto hero = GameContext::hero) hero->buffMgr->RemoveBuffByTypeAndSource(Buff::BuffType::ST_Invincible, this);
}

// ---- pieces

void Enemy7001DieCheck::OnCreate() {
    for (auto& renderer : gameObject()->GetComponentsInChildren<platform::MeshRenderer>(true))
        enemyRenders.push_back(renderer->gameObject());
}

bool Enemy7001DieCheck::IsInWall(Vector3 position) {
    // The range catches pieces that have already passed through a wall, the rays below those that
    // lie within 1.5 units of one.
    if (RoomManager::Instance().curRoom) {
        auto range = RoomManager::Instance().GetPositionRange(true); // x from and to, z from and to
        if (position.x < range.x || position.x > range.y || position.z < range.z || position.z > range.w) return true;
    }
    constexpr float Near = 1.5f;
    for (auto way : {-platform::Right, platform::Right, platform::Forward, -platform::Forward})
        if (platform::physics::Raycast(position, way, Near, {.layers = 1u << GameLayer::Wall})) return true;
    return false;
}

void Enemy7001DieCheck::OnFrame() {
    constexpr float Seconds = 3; // for a single piece
    for (auto& piece : enemyRenders) {
        if (!piece || !piece->activeSelf()) continue;
        if (IsInWall(piece->transform()->position())) {
            piece->SetActive(false);
            continue;
        }
        // All pieces share v and each one still shown moves it on, so six pieces are through in
        // about half a second.
        v = std::min(v + platform::time::Delta() / Seconds, 1.0f);
        auto material = piece->GetComponent<platform::MeshRenderer>()->material(0);
        if (material) material->SetFloat(ShaderUtil::DissolveThresholdId, v);
    }
}

} // namespace Tessar

RECORD(Tessar::Enemy7001DieCheck)
