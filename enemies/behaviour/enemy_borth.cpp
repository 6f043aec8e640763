/*
 * Brings a new enemy into the fight. On entering, the state has the factory make the logic for the
 * owner's type, then passes its own enter, update and exit on to it. Most kinds move or hide the
 * enemy with its character controller off, and call Finish once they are done, which only sets the
 * Search trigger. The controller comes back on in ExitBorth, so an enemy that leaves the state
 * early gets it too.
 */
#include "enemies/behaviour/enemy_borth.h"

#include <algorithm>

#include "app/data/enemy_config.h"
#include "app/effect_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/property.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/enemy.h"
#include "foundation/debugger.h"
#include "foundation/math_utils.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/physics/character_controller.h"
#include "units/unit_physics.h"

namespace Tessar::FSM::Enemy {

using OpenCity::EnemyBorthType;
using platform::Vector3;

// Passing false leaves the character controller off, so the entrance can set positions directly
// without walls stopping it. Whoever does so must switch it on again in ExitBorth.
void IBorthLogic::Appear(bool solid) {
    Enemy->gameObject()->SetActive(true);
    Enemy->Physics->CharCtrl()->SetEnabled(solid);
    if (Enemy->bIsActive && Enemy->IsAlive()) Enemy->Cry();
}

// Puts the clip of this entrance into the "Borth" slot and plays that from its start. The slot is
// filled before the controller is handed over; a type missing from the enemy's entrances leaves it
// with no clip.
void IBorthLogic::PlayClip(EnemyBorthType type) {
    auto& entrances = Enemy->GetEnemyData()->borthConfigs.borthCreateConfigs;
    auto found = std::ranges::find(entrances, type, &BorthCreateConfig::enemyBorthType);
    auto& controller = Enemy->OverrideAnimtor();
    controller->SetClip("Borth", found == entrances.end() ? nullptr : found->borthClip.get());
    Enemy->Animator->SetController(controller);
    Enemy->PlayAnimByName("Borth", 0, 0);
}

void IBorthLogic::Finish() { Enemy->FSM->SetTrigger(EnemyFSMParam::Search, true); }

namespace {

// Runs in from behind.
class RunToPoint : public IBorthLogic {
public:
    using IBorthLogic::IBorthLogic;

    void SetBorthState() override {
        // The goal is taken before Start moves the enemy back, as it is reckoned from where the
        // enemy stands. Made at z = 10 facing along z, with a run of 6, it starts at 4 and runs to
        // 10.
        _targetPos = Goal(0);
        Start(GameContext::game->config.openCityConfig.runToBattleDis);
        Enemy->ForceMoving = true;
    }
    void UpdateBorth() override { Walk(2); }
    void ExitBorth() override {
        Enemy->SetAniFloat("Speed", 0);
        Enemy->Physics->CharCtrl()->SetEnabled(true);
        Enemy->ForceMoving = false;
    }

protected:
    Vector3 Place() const { return Enemy->transform()->position(); }
    // It walks through walls, so this must not lie behind one.
    Vector3 Goal(float ahead) const { return Enemy->InFight(Place() + Enemy->transform()->forward() * ahead); }

    void Start(float distanceBehind) {
        // Moved while still hidden, so it isn't seen jumping back.
        Enemy->transform()->SetPosition(Place() - Enemy->transform()->forward() * distanceBehind);
        Appear(false);
        EnemyFSMHelper::ChangeMoveType(*Enemy, EnemyMoveType::SpecifyMove);
    }

    void Walk(float speedFactor) {
        if (!Enemy->CanWalk()) return; // frozen or stunned
        auto body = Enemy->transform();
        body->LookAt(_targetPos);
        // With a speed of 5, a factor of 2 and a frame of 0.02 seconds, this is 0.2.
        float step = platform::time::Delta() * Enemy->propertyMgr->UnitProperty.mvSpd * speedFactor;
        body->SetPosition(platform::MoveTowards(Place(), _targetPos, step)); // a long frame carries nobody beyond it
        // Within half a unit counts as there, so the enemy may stop slightly short of the goal.
        if (platform::Distance(Place(), _targetPos) > 0.5f) return;
        Finish();
        EnemyFSMHelper::ChangeMoveType(*Enemy, EnemyMoveType::Stand);
    }

    Vector3 _targetPos{0};
};

// The same walk as RunToPoint, but from a fixed 5 units behind, at 0.8 of the normal speed and
// with a clip of its own, which the trigger on leaving ends.
class CrawlToPoint : public RunToPoint {
public:
    using RunToPoint::RunToPoint;
    void SetBorthState() override {
        _targetPos = Goal(0);
        Start(5);
        PlayClip(EnemyBorthType::CrawlToPoint);
    }
    void UpdateBorth() override { Walk(0.8f); }
    void ExitBorth() override {
        Enemy->SetAniTrigger("BorthEnd");
        RunToPoint::ExitBorth();
    }
};

// Steps out of the place where it was made.
class DrillToPoint : public RunToPoint {
public:
    using RunToPoint::RunToPoint;
    void SetBorthState() override {
        // Starts where it stands and aims 3 units ahead; the walk at double speed and the exit are
        // those of RunToPoint.
        _targetPos = Goal(3);
        Start(0);
    }
};

// Drops in from above and behind.
class JumpToPoint : public IBorthLogic {
public:
    using IBorthLogic::IBorthLogic;
    void SetBorthState() override {
        auto body = Enemy->transform();
        // Points up and back in equal parts: facing along z it is about (0, 0.71, -0.71). The
        // configured height is measured along this slant, so 10 lifts the enemy by 7.1 and sets it
        // back by as much.
        _dir = platform::Normalize(platform::Up - body->forward());
        body->SetPosition(body->position() + _dir * GameContext::game->config.openCityConfig.jumpToBattleHeight);
        Appear(false);
        PlayClip(EnemyBorthType::JumpToPoint);
    }
    void UpdateBorth() override {
        auto body = Enemy->transform();
        // Falls at 15 units a second along the same slant, back towards the place where it was
        // made.
        Vector3 at = body->position() - _dir * platform::time::Delta() * 15.0f;
        if (at.y <= 0) {
            // The last step usually ends below ground. At y = -0.71 this goes one unit back up the
            // slant, so x and z are those of the landing point too.
            at -= _dir * (at.y / _dir.y); // where it met the ground
            at.y = 0;
            Finish();
        }
        body->SetPosition(at);
    }
    void ExitBorth() override {
        Vector3 at = Enemy->transform()->position();
        Enemy->transform()->SetPosition(MathUtils::Flat(at)); // also when it was killed in the air
        Enemy->Physics->CharCtrl()->SetEnabled(true);
        Enemy->SetAniTrigger("BorthEnd");
    }

private:
    Vector3 _dir{0};
};

// Stands there until somebody starts the fight.
class RelaxBorth : public IBorthLogic {
public:
    using IBorthLogic::IBorthLogic;
    // Doesn't call Finish, so something outside has to end this entrance.
    void SetBorthState() override { Appear(false); }
    void ExitBorth() override {
        Enemy->SetAniTrigger("BorthEnd");
        Enemy->Physics->CharCtrl()->SetEnabled(true);
    }
};

// Appears out of an effect that announces it.
class ImmediatelyBorth : public IBorthLogic {
public:
    using IBorthLogic::IBorthLogic;
    void SetBorthState() override {
        // Hidden until ExitBorth shows it, while the effect marks the spot.
        Enemy->gameObject()->SetActive(false);
        Enemy->Physics->CharCtrl()->SetEnabled(false);
        auto effect = EffectManager::Instance().SpwanEffect(5001, 1.5f, Enemy->transform()->position(), nullptr);
        if (effect) effect->transform->SetLocalScale(Vector3(Enemy->GetEnemyData()->borthEffectSize));
    }
    void UpdateBorth() override {
        borthTimer += platform::time::Delta();
        // This delay comes from the config, apart from the effect's 1.5 seconds above; changing
        // one doesn't move the other.
        if (borthTimer >= GameContext::game->config.EnemySpwanDelay) Finish();
    }
    void ExitBorth() override { Appear(true); }

private:
    float borthTimer = 0; // seconds
};

class DirectBorth : public IBorthLogic {
public:
    using IBorthLogic::IBorthLogic;
    void SetBorthState() override {
        Appear(true);
        // The trigger is set while the state is still being entered, so no update is needed to end
        // the entrance.
        Finish();
    }
};

} // namespace

std::unique_ptr<IBorthLogic> BorthFactory::CreateBorthLogic(platform::Ref<Tessar::Enemy> enemy, EnemyBorthType type) {
    switch (type) {
    case EnemyBorthType::RunToPoint: return std::make_unique<RunToPoint>(enemy);
    case EnemyBorthType::JumpToPoint: return std::make_unique<JumpToPoint>(enemy);
    case EnemyBorthType::CrawlToPoint: return std::make_unique<CrawlToPoint>(enemy);
    case EnemyBorthType::DrillToPoint: return std::make_unique<DrillToPoint>(enemy);
    case EnemyBorthType::Relax: return std::make_unique<RelaxBorth>(enemy);
    case EnemyBorthType::Immediately: return std::make_unique<ImmediatelyBorth>(enemy);
    case EnemyBorthType::Direct: return std::make_unique<DirectBorth>(enemy);
    case EnemyBorthType::BurroweToPoint: break;
    }
    utils::Debugger::LogError("{0}出场方式暂时没有逻辑处理", type);
    // Borth tests for this null at each step, so such an enemy gets no entrance at all.
    return nullptr;
}

void Borth::OnEnter() {
    UnitState::OnEnter();
    // Made anew at each entry, so timers and goals of an earlier entrance don't carry over.
    _borthLogic = BorthFactory::CreateBorthLogic(Owner, Owner->EnemyBorthType);
    if (_borthLogic) _borthLogic->SetBorthState();
}

void Borth::OnUpdate() {
    UnitState::OnUpdate();
    if (_borthLogic) _borthLogic->UpdateBorth();
}

void Borth::OnExit() {
    if (_borthLogic) _borthLogic->ExitBorth();
    UnitState::OnExit();
}

} // namespace Tessar::FSM::Enemy
