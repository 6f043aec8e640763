/*
 * Drives a cat that keeps near the hero through a small state machine. Consider is the hub: it
 * turns the cat to him and then picks Follow or Idle, and both lead back to it. Idle is a machine
 * of its own that draws between a short stroll and an animation. States ask for a change by
 * setting triggers on the shared controller, and the transitions made in CatFSM::Init answer them.
 * A hero must exist while the cat is driven, as his position is read without a test.
 */
#include "enemies/pets/cat.h"

#include "app/game_context.h"
#include "combat/property.h"
#include "dungeon/room.h"
#include "dungeon/room_manager.h"
#include "enemies/behaviour/plans.h"
#include "foundation/engine_wrappers.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "units/player.h"
#include "units/unit_fsm.h"
#include "units/unit_physics.h"

namespace Tessar {

using platform::Vector3;

namespace FSM {
namespace {

using platform::Make;
using platform::random::Range;
using Param = CatBehaveParam;
using State = CatBehave;

float DistanceToHero(const Cat& cat) {
    return platform::Distance(cat.transform()->position(), GameContext::hero->transform()->position());
}

bool Likely() { return platform::random::Value() > 0.5f; }

class CatState : public UnitState<Cat> {
protected:
    void StartMoving() {
        Owner->Physics->SetAutoPathEnable(true);
        Owner->SetAniBool("Move", true);
    }
    void StopMoving() {
        Owner->Physics->SetAutoPathEnable(false);
        Owner->SetAniBool("Move", false);
    }
};

// Looks at the hero, and makes up its mind.
class CatConsider : public CatState {
public:
    void OnEnter() override {
        CatState::OnEnter();
        // Following starts at 3 to 3.5 units and ends at 2 to 2.5. The gap of at least 0.5 keeps
        // the cat from switching back and forth at one distance.
        _beginFollowDis = Range(3.0f, 3.5f);
    }
    void OnUpdate() override {
        CatState::OnUpdate();
        Vector3 toHero = GameContext::hero->transform()->position() - Owner->transform()->position();
        toHero.y = 0;
        // On the hero's very spot there is no direction to turn to, so the cat waits here without
        // deciding until one of them moves.
        if (platform::Length(toHero) < 0.01f) return;
        TurnBy(*Owner, toHero, -1);
        // Gives it 0.3 seconds to turn before it decides.
        if (StateTimer < 0.3f) return;
        bool far = DistanceToHero(*Owner) >= _beginFollowDis;
        Owner->FSM->SetTrigger(far ? Param::Follow : Param::Idle, true);
    }

private:
    float _beginFollowDis = 0;
};

class CatFollow : public CatState {
public:
    void OnEnter() override {
        CatState::OnEnter();
        StartMoving();
        followDis = Range(2.0f, 2.5f);
    }
    void OnUpdate() override {
        CatState::OnUpdate();
        Vector3 hero = GameContext::hero->transform()->position();
        constexpr float LeftBehind = 14;
        // Too far behind, or outside his room, the cat is set down 1 to 2 units from him instead
        // of running all the way.
        if (DistanceToHero(*Owner) > LeftBehind || !IsInCurrentRoom()) {
            Owner->transform()->SetPosition(hero + RandomStep(1, 2));
            Owner->Physics->StopPath(); // the old way led from elsewhere
        }
        Owner->Physics->AutoPath(hero);
        if (DistanceToHero(*Owner) <= followDis) Owner->FSM->SetTrigger(Param::Consider, true);
    }
    void OnExit() override {
        StopMoving();
        CatState::OnExit();
    }

private:
    bool IsInCurrentRoom() const {
        Vector3 at = Owner->transform()->position();
        if (RoomManager::Exists() && RoomManager::Instance().curRoom) {
            // The range packs two intervals: x to y are the limits along the x axis, z to w those
            // along the z axis.
            auto range = RoomManager::Instance().GetPositionRange(true);
            if (at.x < range.x || at.x > range.y || at.z < range.z || at.z > range.w) return false;
        }
        // Checked with or without a room: a height difference of 1 or more counts as elsewhere, so
        // a cat that has fallen is fetched back too.
        return std::abs(at.y - GameContext::hero->transform()->position().y) < 1;
    }
    float followDis = 0; // where it has caught up with him
};

struct CatIdleDecision : CatState {
    void OnEnter() override {
        CatState::OnEnter();
        // Decides on entry and stays no longer than the trigger takes, so each visit to Idle draws
        // anew.
        Owner->FSM->SetTrigger(Likely() ? Param::IdleAnim : Param::IdleMove, true);
    }
};

struct CatIdleAnim : CatState {
    void OnEnter() override {
        CatState::OnEnter();
        Owner->SetAniInt("IdleType", Likely() ? 1 : 2);
        Owner->SetAniBool("Idle", true);
    }
    void OnUpdate() override {
        CatState::OnUpdate();
        // A time limit beside OnAnimationEnd, which sets the same trigger. Without it, an
        // animation that never reports its end would keep the cat here.
        if (StateTimer >= 3) Owner->FSM->SetTrigger(Param::Consider, true);
    }
    void OnExit() override {
        Owner->SetAniBool("Idle", false);
        CatState::OnExit();
    }
};

struct CatIdleMove : CatState {
    void OnEnter() override {
        CatState::OnEnter();
        StartMoving();
        Vector3 goal = GameContext::hero->transform()->position() + RandomStep(2, 3);
        // The point lies 2 to 3 units from the hero and is fitted into curRoom with a margin of 1.
        // It is set once, so the cat doesn't follow him during the stroll.
        Owner->Physics->AutoPath(InsideRoom(Owner->curRoom, goal, 1));
    }
    void OnUpdate() override {
        CatState::OnUpdate();
        // The stroll ends after a second whether or not the goal is reached.
        if (StateTimer >= 1) Owner->FSM->SetTrigger(Param::Consider, true);
    }
    void OnExit() override {
        StopMoving();
        CatState::OnExit();
    }
};

class CatFSM : public UnitFSM<Cat> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSMCtrl* ctrl) override {
        FSMBase::Init(ctrl);
        auto* consider = AddState<CatConsider>(State::Consider);
        auto* idle = AddState<UnitFSM<Cat>>(State::Idle);
        auto* follow = AddState<CatFollow>(State::Follow);
        DefaultState(consider);
        // The nested machine gets the same controller, so the triggers its states set also reach
        // the transitions of the outer one. That is how an idle state can leave Idle altogether
        // through Consider.
        idle->Init(ctrl);
        auto* decision = idle->AddState<CatIdleDecision>(State::IdleDecision);
        idle->AddState<CatIdleMove>(State::IdleMove);
        idle->AddState<CatIdleAnim>(State::IdleAnim);
        idle->DefaultState(decision);

        auto on = [ctrl](int trigger) { return ConditionTrigger(ctrl->MakeTrigger(trigger)); };
        consider->MakeTransition(State::Follow)->Condition = on(Param::Follow);
        consider->MakeTransition(State::Idle)->Condition = on(Param::Idle);
        follow->MakeTransition(State::Consider)->Condition = on(Param::Consider);
        idle->MakeTransition(State::Consider)->Condition = on(Param::Consider);
        decision->MakeTransition(State::IdleMove)->Condition = on(Param::IdleMove);
        decision->MakeTransition(State::IdleAnim)->Condition = on(Param::IdleAnim);
    }
};

} // namespace
} // namespace FSM

void Cat::InitComponents() {
    Unit::InitComponents();
    SetAnimator();
    propertyMgr = std::make_unique<Property::PetPropertyMgr>();
    propertyMgr->InitByUnitId(1002);
    auto events = gameObject()->GetOrAddComponent<EngineNative::AnimationEventWrapper>();
    events->AnimationEndAction = {this, &Cat::OnAnimationEnd};
}

void Cat::OnAnimationEnd() { FSM->SetTrigger(CatBehaveParam::Consider, true); }

void Cat::InitFSM() {
    FSM = std::make_unique<FSM::FSMCtrl>();
    // The state machine is put in its layer before Start, which needs something to run.
    FSM->SetLayerFSM(0, platform::Make<FSM::CatFSM>(0, this));
    FSM->Start();
}

// While it can't be seen it does nothing.
void Cat::DoUpdate() {
    if (gameObject()->activeInHierarchy()) Unit::DoUpdate();
}

void Cat::DoFixedUpdate() {
    if (gameObject()->activeInHierarchy()) Unit::DoFixedUpdate();
}

} // namespace Tessar
