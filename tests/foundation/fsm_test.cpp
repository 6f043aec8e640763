/*
 * Tests layered state machines by recording which states are entered and left while a controller
 * is ticked with hand-fed time. A build function given to a Machine runs in its Init and registers
 * states, transitions and conditions; Start then enters the default states, and Tick moves the
 * clock before it updates the controller. Steps and machines write to one shared story, which
 * SetUp clears together with the clock. Triggers and parameters live in the controller by id, so
 * layers can share them.
 */
#include <gmock/gmock.h>

#include "foundation/debugger.h"
#include "foundation/fsm.h"
#include "platform/core/time.h"
#include "tests/support/log_capture.h"

namespace Tessar::FSM {
namespace {

using platform::Make;
using testing::ElementsAre;

std::vector<std::string> story; // what the states went through

struct Step : StateBase {
    Step(int id, std::string name) : StateBase(id) { Name = std::move(name); }
    void OnEnter() override {
        StateBase::OnEnter();
        story.push_back("+" + Name);
    }
    void OnExit() override {
        StateBase::OnExit();
        story.push_back("-" + Name);
    }
};

struct Machine : FSMBase {
    explicit Machine(int id = 0, std::string name = "M") {
        Id = id;
        Name = std::move(name);
    }
    void Init(FSMCtrl* ctrl) override {
        FSMBase::Init(ctrl);
        if (build) build(*this, *ctrl);
    }
    void OnExit() override {
        FSMBase::OnExit();
        // Noted after the base call, which leaves the state inside first, so an outer exit reads
        // -inner and then -M. Entries are not noted.
        story.push_back("-" + Name);
    }
    std::function<void(Machine&, FSMCtrl&)> build;
};

class FSMTest : public testing::Test {
protected:
    void SetUp() override {
        platform::time::Reset();
        story.clear();
    }

    // A layer that `build` fills.
    void Layer(int layer, std::function<void(Machine&, FSMCtrl&)> build) {
        auto machine = Make<Machine>();
        machine->build = std::move(build);
        ctrl.SetLayerFSM(layer, std::move(machine));
    }
    void Tick(float seconds = 0.1f) {
        platform::time::BeginFrame(seconds);
        ctrl.OnUpdate();
    }

    FSMCtrl ctrl;
};

TEST_F(FSMTest, TimerConditionSeesTheTimeBeforeTheTick) {
    Layer(0, [](Machine& m, FSMCtrl&) {
        auto* a = m.RegisterState(Make<Step>(1, "a"));
        m.RegisterState(Make<Step>(2, "b"));
        m.DefaultState(a);
        // With ticks of 0.1 the condition sees 0, 0.1 and 0.2 in the first three ticks and 0.3 in
        // the fourth, so the switch comes one tick after the timer itself has passed 0.25.
        a->MakeTransition(2)->Condition = ConditionTimer(0.25f);
    });
    ctrl.Start();
    for (int i = 0; i < 3; ++i) Tick();
    EXPECT_TRUE(ctrl.IsInState(1));
    Tick();
    EXPECT_TRUE(ctrl.IsInState(2));
    EXPECT_FLOAT_EQ(ctrl.GetFSM(0)->GetCurState()->StateTimer, 0.1f); // updated in the tick that entered it
    EXPECT_THAT(story, ElementsAre("+a", "-a", "+b"));
}

TEST_F(FSMTest, TriggerWaitsForItsTransitionAndFiresOnceAcrossLayers) {
    auto build = [](Machine& m, FSMCtrl& ctrl) {
        auto* a = m.RegisterState(Make<None>(1));
        auto* b = m.RegisterState(Make<None>(2));
        m.DefaultState(a);
        a->MakeTransition(2)->Condition = ConditionTimer(0.15f);
        // Both layers get the same trigger for id 7, so the layer that uses it first takes it from
        // the other.
        b->MakeTransition(1)->Condition = ConditionTrigger(ctrl.MakeTrigger(7));
    };
    Layer(0, build);
    Layer(2, build);
    ctrl.Start();
    EXPECT_EQ(ctrl.GetLayerCount(), 3);
    EXPECT_EQ(ctrl.GetFSM(1), nullptr);
    // Set while both layers are in state 1, where nothing reads it; it stays set until a
    // transition out of state 2 uses it.
    ctrl.SetTrigger(7, true);
    Tick();
    Tick();
    Tick(); // both layers reach state 2 here
    EXPECT_TRUE(ctrl.GetFSM(0)->IsInState(2));
    // Layer 0 is updated first, goes back to 1 and consumes the trigger, so layer 2 finds it
    // cleared and stays in 2.
    Tick();
    EXPECT_TRUE(ctrl.GetFSM(0)->IsInState(1));
    EXPECT_TRUE(ctrl.GetFSM(2)->IsInState(2));
    EXPECT_FALSE(ctrl.MakeTrigger(7)->Value);
}

TEST_F(FSMTest, TransitionsCompeteFromTheOutsideInwards) {
    // Each of the four holds as long as its trigger is set.
    enum { OuterAny = 1, InnerAny, ToSibling, OfState };
    Layer(0, [](Machine& outer, FSMCtrl& ctrl) {
        auto* inner = outer.RegisterState(Make<Machine>(10, "inner"));
        outer.RegisterStates(Make<Step>(11, "x"), Make<Step>(12, "y"));
        outer.DefaultState(inner);
        inner->Init(&ctrl);
        auto* s = inner->RegisterState(Make<Step>(20, "s"));
        inner->RegisterStates(Make<Step>(21, "t"), Make<Step>(22, "u"));
        inner->DefaultState(s);
        s->MakeTransition(22)->Condition = ConditionTrigger(ctrl.MakeTrigger(OfState));
        // Here inner acts as a state of outer, so 12 is one of its siblings; the Any below belongs
        // to inner and leads to 21 inside it.
        inner->MakeTransition(12)->Condition = ConditionTrigger(ctrl.MakeTrigger(ToSibling));
        inner->RegisterState(Make<FSM::Any>())->MakeTransition(21)->Condition =
            ConditionTrigger(ctrl.MakeTrigger(InnerAny));
        outer.RegisterState(Make<FSM::Any>())->MakeTransition(11)->Condition =
            ConditionTrigger(ctrl.MakeTrigger(OuterAny));
    });
    // Each case drops the trigger that won the one before, so the next strongest transition shows:
    // outer Any, inner Any, inner's own, then the state's.
    struct {
        std::vector<int> triggers;
        int state;
    } cases[] = {
        {{OfState, ToSibling, InnerAny, OuterAny}, 11},
        {{OfState, ToSibling, InnerAny}, 21},
        {{OfState, ToSibling}, 12},
        {{OfState}, 22},
    };
    ctrl.Start();
    for (auto& c : cases) {
        // A case may leave triggers unused, so they are cleared before leaving and re-entering
        // puts the machine back in its default state.
        ctrl.ResetTriggers();
        ctrl.GetFSM(0)->OnExit();
        ctrl.GetFSM(0)->OnEnter();
        for (int trigger : c.triggers) ctrl.SetTrigger(trigger, true);
        Tick();
        EXPECT_TRUE(ctrl.IsInState(c.state)) << c.state;
        EXPECT_EQ(ctrl.IsInState(10), c.state > 20);
    }
}

TEST_F(FSMTest, ExitRestartsTheMachineAroundAndDoesNothingInALayer) {
    Layer(0, [](Machine& outer, FSMCtrl& ctrl) {
        auto* start = outer.RegisterState(Make<Step>(1, "start"));
        auto* inner = outer.RegisterState(Make<Machine>(2, "inner"));
        outer.RegisterState(Make<FSM::Exit>());
        outer.DefaultState(start);
        start->MakeTransition(2)->Condition = ConditionOK();
        start->MakeTransition(StateBase::Exit)->Condition = ConditionTrigger(ctrl.MakeTrigger(9));
        auto* s = inner->RegisterState(Make<Step>(3, "s"));
        inner->RegisterState(Make<FSM::Exit>());
        inner->DefaultState(s);
        s->MakeTransition(StateBase::Exit)->Condition = ConditionTrigger(ctrl.MakeTrigger(5));
    });
    ctrl.Start();
    Tick();
    ctrl.SetTrigger(5, true);
    Tick();
    // When inner reaches its Exit, outer is left and entered again at its default: -s, -inner and
    // -M are the way out, +start the new beginning.
    EXPECT_THAT(story, ElementsAre("+start", "-start", "+s", "-s", "-inner", "-M", "+start"));

    auto* start = ctrl.GetFSM(0)->GetCurState();
    // An empty condition does not pass, which keeps this transition from firing ahead of the one
    // to Exit.
    start->GetTransition(2)->Condition = {};
    ctrl.SetTrigger(9, true);
    story.clear();
    Tick();
    EXPECT_TRUE(story.empty());
    EXPECT_FALSE(ctrl.MakeTrigger(9)->Value);
    // 0.1 from the tick that re-entered start plus 0.1 from this one: the timer ran on, so the
    // state was not restarted.
    EXPECT_FLOAT_EQ(start->StateTimer, 0.2f);
}

TEST_F(FSMTest, ReplacedTransitionKeepsItsPlace) {
    Layer(0, [](Machine& m, FSMCtrl&) {
        auto* a = m.RegisterState(Make<None>(1));
        m.RegisterStates(Make<None>(2), Make<None>(3));
        m.DefaultState(a);
        a->MakeTransition(2);
        a->MakeTransition(3)->Condition = ConditionOK();
        auto other = std::make_unique<Transition>();
        other->Condition = ConditionOK();
        // Takes the place of the first transition to 2 instead of joining the end, so it is
        // checked ahead of the one to 3, which would pass as well.
        a->AddTransition(std::move(other), 2);
    });
    ctrl.Start();
    Tick();
    EXPECT_TRUE(ctrl.IsInState(2));
}

TEST_F(FSMTest, ConditionsCombineAndConsumeTriggers) {
    Trigger a, b;
    bool open = false;
    Transition t;
    t.Condition = ConditionOr{ConditionTrigger(&a), ConditionTrigger(&b)};
    a.Value = b.Value = true;
    EXPECT_TRUE(t.Check());
    // Check leaves triggers alone; Action consumes both, although one would have been enough for
    // Or.
    t.Action();
    EXPECT_FALSE(a.Value || b.Value);

    t.Condition = ConditionAnd{ConditionTrigger(&a), ConditionFunc([&](const Transition&) { return open; })};
    a.Value = true;
    EXPECT_FALSE(t.Check());
    EXPECT_TRUE(a.Value);
    open = true;
    EXPECT_TRUE(t.Check());
    t.Condition = ConditionNot(ConditionTrigger(&a));
    EXPECT_FALSE(t.Check());
    // With no parts, And passes and Or fails.
    t.Condition = ConditionAnd{};
    EXPECT_TRUE(t.Check());
    t.Condition = ConditionOr{};
    EXPECT_FALSE(t.Check());
}

TEST_F(FSMTest, ComparesParameters) {
    struct {
        Compare compare;
        std::vector<bool> of123;
    } cases[] = {
        {Compare::Equals, {false, true, false}},   {Compare::NotEquals, {true, false, true}},
        {Compare::Bigger, {false, false, true}},   {Compare::Smaller, {true, false, false}},
        {Compare::NotBigger, {true, true, false}}, {Compare::NotSmaller, {false, true, true}},
    };
    for (auto& c : cases)
        for (int value = 1; value <= 3; ++value) {
            ctrl.SetIntParam(4, value);
            // The parameter is the left side and 2 the right, so Bigger holds for 3 alone. Asking
            // again for id 4 returns the existing parameter and does not reset it to 0.
            EXPECT_EQ(ConditionParam<int>(ctrl.MakeIntParam(4, 0), 2, c.compare).Check({}), c.of123[value - 1]);
        }
    ctrl.SetBoolParam(4, true);
    // Bigger fails for bools even with true against false.
    EXPECT_FALSE(ConditionParam<bool>(ctrl.MakeBoolParam(4, false), false, Compare::Bigger).Check({}));
    EXPECT_TRUE(ConditionParam<bool>(ctrl.MakeBoolParam(4, false), false, Compare::NotEquals).Check({}));
}

TEST_F(FSMTest, NamesWhatIsMissing) {
    LogCapture log;
    ctrl.SetTrigger(5, true);
    // Setting an unknown trigger reports it but does not create it.
    EXPECT_TRUE(ctrl.GetTriggers().empty());
    ctrl.SetLayerFSM(-1, nullptr);
    None lonely(1);
    EXPECT_EQ(lonely.MakeTransition(2), nullptr);
    Machine machine;
    EXPECT_EQ(machine.RegisterState(Make<None>(1))->MakeTransition(2), nullptr);
    // In call order: no trigger 5, a negative layer, a state without a machine, and a machine
    // without state 2.
    EXPECT_THAT(log.errors, ElementsAre("不存在TriggerId5", "layer cannot less than 0!", "此状态没有所属的状态机",
                                        "此状态机中没有2状态"));
}

TEST_F(FSMTest, LogsStatesMadeWhileTheSwitchIsOn) {
    StateBase::GLog = true;
    Layer(0, [](Machine& m, FSMCtrl&) { m.DefaultState(m.RegisterState(Make<None>(1))); });
    LogCapture log;
    // The first frame after the reset in SetUp, hence the 1 in the expected text.
    platform::time::BeginFrame(0.1f);
    ctrl.Start();
    StateBase::GLog = false;
    EXPECT_THAT(log.others, ElementsAre(fmt::format("{}, 1帧, 进入：None", ctrl.guid)));
}

} // namespace
} // namespace Tessar::FSM
