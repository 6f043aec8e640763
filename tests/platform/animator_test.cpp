/*
 * Plays small JSON controllers and clips frame by frame on an object with two child transforms,
 * and checks the resulting poses, events, parameters and logged faults. The fixture writes the
 * content into a World, builds the object, then hands the loaded controller to the animator before
 * each test. From there a test changes parameters or calls a state by name, lets frames pass, and
 * reads the children or the list that the receivers filled. Nothing moves between frames, so the
 * expected numbers follow from the frame lengths. A last test evaluates a bare curve.
 */
#include "platform/animation/animator.h"

#include <gmock/gmock.h>

#include "platform/render/renderer.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes each clip event it gets, in order, under a short word. The clips name these methods as
// text in their "call" entries, so a renamed method needs the same change in METHODS and in the
// JSON below.
struct Receiver : Component {
    std::vector<std::string> told;
    std::function<void()> onHit;
    void StepLeft() { told.push_back("left"); }
    void StepRight() { told.push_back("right"); }
    void Hit() {
        // Noted before onHit runs, so the call still counts when onHit throws, changes the state
        // or destroys the object.
        told.push_back("hit");
        if (onHit) onHit();
    }
    void HitEnd() { told.push_back("end"); }
    METHODS(Receiver, StepLeft, StepRight, Hit, HitEnd)
    FIELDS_OF(Receiver, Component)
};
// Its HitEnd hides the inherited one without being virtual, and only this method is listed again.
// An event must therefore look up the class's own methods first and then those of its base. The
// two fields are there for clips to move.
struct SecondReceiver : Receiver {
    float glow = 0.5f;
    Color color;
    void HitEnd() { told.push_back("own end"); }
    METHODS(SecondReceiver, HitEnd)
    FIELDS_OF(SecondReceiver, Receiver, glow, color)
};

// Transitions without "from" can start in other states, as Hit does from Run. The "!Dead"
// condition makes Dead win when both are asked for in one frame. The second layer begins in Free,
// which has no clip and so leaves the pose alone.
constexpr const char* Controller = R"({
    "parameters": {"Speed": 0, "Rate": 1, "Dead": false, "Hit": "trigger"},
    "layers": [{
        "states": [{"name": "Idle"}, {"name": "Run", "clip": "run.anim", "speedParameter": "Rate"},
                   {"name": "Hit", "clip": "hit.anim", "blend": 0.1}, {"name": "Dead"}],
        "transitions": [{"from": "Idle", "to": "Run", "when": ["Speed > 0.1"]},
                        {"from": "Run", "to": "Idle", "when": ["Speed <= 0.1"]},
                        {"to": "Hit", "when": ["Hit", "!Dead"]}, {"from": "Hit", "to": "Idle", "exitTime": 1},
                        {"to": "Dead", "when": ["Dead"]}]
    }, {"states": [{"name": "Free"}, {"name": "Wave", "clip": "wave.anim"}]}]
})";

struct AnimatorTest : testing::Test {
    // Must stay the first member: members are built in the order they are declared, and the
    // controller below is loaded from these files. In hit.anim the events stand in reverse order
    // of time and one part names a child that does not exist, both on purpose of the tests that
    // play it.
    World world{{
        {"Assets/Res/run.anim",
         R"({"loop": true, "length": 0.4, "parts": [{"path": "Leg", "rotation": [[0, [0, 0, 0]], [0.4, [90, 0, 0]]]}],
            "events": [{"time": 0.2, "call": "StepLeft"}, {"time": 0.4, "call": "StepRight"}]})"},
        {"Assets/Res/hit.anim",
         R"({"length": 0.2, "parts": [{"path": "Leg", "position": [[0, [0, 0, 0]], [0.2, [0, 2, 0]]]},
                                        {"path": "Nothing", "scale": [2, 2, 2]}],
            "events": [{"time": 0.2, "call": "HitEnd"}, {"time": 0, "call": "Hit"}]})"},
        {"Assets/Res/wave.anim", R"({"loop": true, "parts": [{"path": "Arm", "scale": [3, 3, 3]}], "length": 1})"},
        {"Assets/Res/other.anim", R"({"length": 1, "parts": [{"path": "Arm", "position": [5, 0, 0]}]})"},
        {"Assets/Res/c.controller", Controller},
    }};
    Ref<SceneObject> object = SceneObject::Create("x");
    Ref<Transform> leg = SceneObject::Create("Leg", object->transform())->transform();
    Ref<Transform> arm = SceneObject::Create("Arm", object->transform())->transform();
    Ref<Animator> animator = object->AddComponent<Animator>();
    Ref<Receiver> receiver = object->AddComponent<Receiver>();
    std::shared_ptr<const AnimatorController> controller = assets::Load<AnimatorController>("Assets/Res/c.controller");

    void SetUp() override {
        // A rest position other than zero, so that a return to rest can be told from a pose of
        // zero.
        leg->SetLocalPosition({0, 1, 0});
        animator->SetController(controller);
    }
    void Run() {
        // Speed has to be set as well, or the condition "Speed <= 0.1" would lead from Run
        // straight back to Idle.
        animator->SetFloat("Speed", 1);
        animator->Play("Run");
    }
    // Hands out what was told and leaves the list empty, so each check sees only what came since
    // the last one.
    std::vector<std::string> Told() { return std::exchange(receiver->told, {}); }
};

TEST_F(AnimatorTest, ParametersLeadFromStateToState) {
    EXPECT_TRUE(animator->IsInState("Idle"));
    animator->SetFloat("Speed", 1);
    world.Frame(0.1f);
    EXPECT_TRUE(animator->IsInState("Run"));
    // The change of state and the clip's progress fall in the same frame: 0.1 s of 0.4 s is 0.25,
    // and a quarter of 90 degrees is 22.5.
    EXPECT_NEAR(animator->NormalizedTime(), 0.25f, 1e-4);
    EXPECT_NEAR(leg->localEulerAngles().x, 22.5f, 0.01f);
    animator->SetFloat("Rate", 2);
    // At a rate of 2 the 0.4 s count as 0.8 s, which is two whole passes on top of 0.25.
    world.Frame(0.4f);
    EXPECT_NEAR(animator->NormalizedTime(), 2.25f, 1e-4); // loops count on
    animator->SetTrigger("Hit");
    // Half of the state's blend of 0.1 s, so the transition still runs. The next frame brings it
    // to 0.15 s, past the blend but short of the clip's end at 0.2 s.
    world.Frame(0.05f);
    EXPECT_TRUE(animator->IsInState("Hit"));
    EXPECT_TRUE(animator->InTransition());
    EXPECT_FALSE(animator->GetBool("Hit")); // used up
    world.Frame(0.1f);
    EXPECT_FALSE(animator->InTransition());
    world.Frame(0.1f); // over after half of this frame, so two steps on
    EXPECT_TRUE(animator->IsInState("Run"));
    EXPECT_NEAR(leg->localPosition().y, 1, 1e-4); // no clip moves it any more
    animator->SetBool("Dead", true);
    // Hit is refused because Dead is already true, so only the transition to Dead is open.
    animator->SetTrigger("Hit");
    world.Frames(3);
    EXPECT_TRUE(animator->IsInState("Dead"));
    EXPECT_TRUE(animator->HasParameter("Dead"));
    EXPECT_FALSE(animator->HasParameter("dead"));
    // Setting a name that the controller does not declare creates no parameter, and reading it
    // gives 0.
    animator->SetFloat("nothing", 1);
    EXPECT_EQ(animator->GetFloat("nothing"), 0);
}

TEST_F(AnimatorTest, PosesPassOver) {
    Run();
    world.Frame(0.2f);
    EXPECT_NEAR(leg->localEulerAngles().x, 45, 0.01f);
    animator->Play("Hit");
    world.Frame(0.05f);
    // Run turned the leg to 45 degrees and hit.anim has no rotation, so halfway through the blend
    // 22.5 are left. In position the clip stands at 0.5 after a quarter of its length and is mixed
    // evenly with the rest height 1, which gives 0.75.
    EXPECT_NEAR(leg->localEulerAngles().x, 22.5f, 0.5f); // half way back to rest
    EXPECT_NEAR(leg->localPosition().y, (1 + 0.5f) / 2, 1e-3f);
    EXPECT_FALSE(animator->InTransition()); // it was called by name
    // The third argument is a normalized time. Even a frame of no length then shows the last key,
    // without blending.
    animator->Play("Hit", 0, 1);            // to its end, at once
    world.Frame(0);
    EXPECT_NEAR(leg->localPosition().y, 2, 1e-4);
}

TEST_F(AnimatorTest, LaterLayersLieOverEarlierOnes) {
    Run();
    animator->Play("Wave", 1);
    world.Frame(0.2f);
    EXPECT_NEAR(leg->localEulerAngles().x, 45, 0.01f);
    EXPECT_EQ(arm->localScale().x, 3);
    animator->Play("Free", 1);
    world.Frame();
    // Free has no clip, so the arm falls back to its rest scale instead of keeping the last value
    // of Wave.
    EXPECT_EQ(arm->localScale().x, 1);
    LogCapture log;
    // A layer out of range is ignored without a message, which is why the log below holds just the
    // one about Jump. Neither call changes the state.
    animator->Play("Wave", 2); // no such layer
    animator->Play("Jump");
    EXPECT_THAT(log.others, ElementsAre(testing::HasSubstr("Jump")));
    EXPECT_TRUE(animator->IsInState("Run"));
}

TEST_F(AnimatorTest, EachEventComesOncePerPassHoweverLongTheFrames) {
    // Frames far shorter than the clip, uneven to it, and one that spans four passes at once. Each
    // round plays 1.6 s, four passes of 0.4 s with a left and a right step in each.
    for (float frame : {0.02f, 0.033f, 0.25f, 1.6f}) {
        SCOPED_TRACE(frame);
        Run();
        Told();
        // The last frame is cut to what is left of 1.6 s: with 0.25 there are six full frames and
        // one of 0.1. The bound of 1.59 keeps rounding errors in the sum from adding another
        // frame.
        for (float passed = 0; passed < 1.59f; passed += frame) world.Frame(std::min(frame, 1.6f - passed));
        EXPECT_THAT(Told(), ElementsAre("left", "right", "left", "right", "left", "right", "left", "right"));
    }
    // With Speed at 1 the long frame would go from Hit through Idle into Run and add steps to the
    // list.
    animator->SetFloat("Speed", 0);
    animator->Play("Hit");
    world.Frame(3);
    // Events arrive by their time, not by their order in the file.
    EXPECT_THAT(Told(), ElementsAre("hit", "end"));
    animator->Play("Hit", 0, 1);
    world.Frame();
    EXPECT_THAT(Told(), IsEmpty()); // stood at its end from the start
}

TEST_F(AnimatorTest, AStateLeftEarlyTellsNothingMore) {
    animator->Play("Hit");
    world.Frame(0.1f);
    // Leaves Hit at 0.1 s, before its event at 0.2, and stays in Run for 0.1 s, before the first
    // step there. So "hit" is all that was told.
    Run();
    world.Frame(0.1f);
    EXPECT_THAT(Told(), ElementsAre("hit"));
    // An event of the state may itself lead elsewhere, or end everything.
    receiver->onHit = [this] { animator->Play("Idle"); };
    animator->Play("Hit");
    world.Frame(1);
    EXPECT_THAT(Told(), ElementsAre("hit"));
    receiver->onHit = [this] { object->SetActive(false); };
    animator->Play("Hit");
    world.Frame(1);
    object->SetActive(true);
    receiver->onHit = [this] { object->Destroy(); };
    animator->Play("Hit");
    auto* raw = receiver.get();
    raw->told.clear();
    // The object outlives the frame of no length and is gone after the next one. The list is
    // cleared through the raw pointer before either of them.
    world.Frame(0);
    EXPECT_TRUE(object);
    world.Frame();
    EXPECT_FALSE(object);
}

TEST_F(AnimatorTest, AllReceiversHearAnEventAndMayThrow) {
    LogCapture log;
    auto second = object->AddComponent<SecondReceiver>();
    // Thrown inside the event call. It has to end up in the log without keeping the second
    // receiver from its call or the first one from the later "end".
    receiver->onHit = [] { throw std::runtime_error("ouch"); };
    animator->Play("Hit");
    world.Frame(1);
    EXPECT_THAT(Told(), ElementsAre("hit", "end"));
    EXPECT_THAT(second->told, ElementsAre("hit", "own end")); // inherited ones, too
    EXPECT_TRUE(log.HasError("ouch"));
}

TEST_F(AnimatorTest, AnInactiveObjectForgetsWhatItDid) {
    animator->SetFloat("Speed", 1);
    animator->SetFloat("Rate", 3);
    world.Frame(0.1f);
    object->SetActive(false);
    // Calls on an inactive object leave no trace: after waking, Rate is back at the controller's
    // 1, neither 3 nor 4, and the state is the first one, not Hit.
    animator->SetFloat("Rate", 4);
    animator->Play("Hit");
    EXPECT_EQ(animator->CurrentState(), "");
    object->SetActive(true);
    EXPECT_EQ(animator->GetFloat("Speed"), 0);
    EXPECT_EQ(animator->GetFloat("Rate"), 1);
    EXPECT_TRUE(animator->IsInState("Idle"));
    world.Frame();
    EXPECT_NEAR(leg->localEulerAngles().x, 0, 1e-3);
}

TEST_F(AnimatorTest, StandsStillWhileHeld) {
    Run();
    // Comparing with "greater" works across the clip's end too, since normalized time counts the
    // passes instead of starting again at 0.
    auto goesOn = [&] {
        float before = animator->NormalizedTime();
        world.Frame();
        return animator->NormalizedTime() > before;
    };
    EXPECT_TRUE(goesOn());
    animator->speed = 0;
    EXPECT_FALSE(goesOn());
    animator->speed = 1;
    time::SetScale(0);
    EXPECT_FALSE(goesOn());
    time::SetScale(1);
    // Unlike an inactive object, a disabled animator keeps its place and goes on from there.
    animator->SetEnabled(false);
    EXPECT_FALSE(goesOn());
    animator->SetEnabled(true);
    EXPECT_TRUE(goesOn());
}

TEST_F(AnimatorTest, OverridesSwapClipsByName) {
    auto own = AnimatorController::MakeOverride(controller);
    // The key is the name of the clip to replace, here taken from run.anim. The state Run itself,
    // with its transitions and speed, stays as it was.
    own->SetClip("run", assets::Load<AnimationClip>("Assets/Res/other.anim"));
    animator->SetFloat("Speed", 1);
    world.Frame(0.1f);
    animator->SetController(own); // keeps state and parameters
    EXPECT_EQ(animator->GetFloat("Speed"), 1);
    world.Frame(0.1f);
    EXPECT_TRUE(animator->IsInState("Run"));
    EXPECT_EQ(arm->localPosition().x, 5);
    // other.anim has no part for the leg, so the rotation that run.anim gave it a frame ago is
    // taken back.
    EXPECT_NEAR(leg->localEulerAngles().x, 0, 1e-3);
    std::vector<std::string> names;
    for (auto& clip : own->AllClips()) names.push_back(clip->name);
    // The replacement stands in the place of the replaced clip and under its own name.
    EXPECT_THAT(names, ElementsAre("other", "hit", "wave"));

    auto twin = SceneObject::Instantiate(object);
    // A copy shares the controller but begins with the controller's own parameter values, not the
    // current ones of its model.
    EXPECT_EQ(twin->GetComponent<Animator>()->controller.get(), own);
    EXPECT_EQ(twin->GetComponent<Animator>()->GetFloat("Speed"), 0);

    own->SetClip("run", nullptr);
    animator->SetController(own);
    world.Frame(0.01f);
    EXPECT_EQ(arm->localPosition().x, 0);

    world.Write("Assets/Res/d.controller", R"({"layers": [{"states": [{"name": "Borth"}]}]})");
    animator->SetController(assets::Load<AnimatorController>("Assets/Res/d.controller"));
    EXPECT_TRUE(animator->IsInState("Borth")); // another one starts anew
    EXPECT_FALSE(animator->HasParameter("Speed"));
}

TEST_F(AnimatorTest, ClipsMoveDescribedFields) {
    auto second = arm->gameObject()->AddComponent<SecondReceiver>();
    // "glow" and "color" reach the fields of a component on the part's object by their declared
    // names. At 0.5 s color and glow are halfway, 0.5 and 2, while "active" holds true until its
    // key at 0.9.
    world.Write("Assets/Res/f.anim",
                R"({"length": 1, "parts": [{"path": "Arm", "color": [[0, "#000000"], [1, "#ffffff"]],
        "active": [[0, true], [0.9, false]], "fields": [{"name": "glow", "value": [[0, 0], [1, 4]]}]}]})");
    auto player = object->AddComponent<Animation>();
    player->clip = AssetRef<AnimationClip>("f.anim");
    EXPECT_FALSE(player->IsPlaying());
    player->Play();
    world.Frame(0.5f);
    EXPECT_FLOAT_EQ(second->glow, 2);
    EXPECT_FLOAT_EQ(second->color.g, 0.5f);
    EXPECT_TRUE(arm->gameObject()->activeSelf());
    EXPECT_TRUE(player->IsPlaying());
    world.Frame(0.5f);
    EXPECT_FALSE(arm->gameObject()->activeSelf());
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(AnimatorTest, ClipsFitFiguresOfAllSizesAndLieOverOthers) {
    auto hand = SceneObject::Create("Hand", arm)->transform();
    hand->SetLocalPosition({0, 3, 0});
    arm->gameObject()->AddComponent<MeshRenderer>();
    // The clip gives no length of its own; 0.1 s is half of the 0.2 s it takes from hit.anim. The
    // offset is added to where the hand rests, so z 0.5 joins y 3. "Hand" is found although it
    // lies below Arm, and a field starting with an underscore reaches the renderer's material.
    world.Write("Assets/Res/g.anim",
                R"({"over": "hit.anim", "parts": [{"path": "Hand", "offset": [[0, [0, 0, 0]], [0.2, [0, 0, 1]]]},
        {"path": "Arm", "fields": [{"name": "_DissolveThreshold", "value": 0.25}]}]})");
    auto player = object->AddComponent<Animation>();
    player->clip = AssetRef<AnimationClip>("g.anim");
    player->Play();
    world.Frame(0.1f);
    EXPECT_LT(Distance(hand->localPosition(), {0, 3, 0.5f}), 1e-4f);
    EXPECT_NEAR(leg->localPosition().y, 1, 1e-4); // as in the other one
    EXPECT_THAT(Told(), IsEmpty());               // but without its events
    EXPECT_EQ(arm->gameObject()->GetComponent<MeshRenderer>()->material()->GetFloat(PropertyId("_DissolveThreshold")),
              0.25f);
}

TEST_F(AnimatorTest, ALayerMayRunOnlyDuringStatesOfTheFirst) {
    // The second layer leaves its first state only while the first layer is in Aim. Move stays
    // true throughout, so the state of the first layer alone decides here.
    world.Write("Assets/Res/e.controller", R"({"parameters": {"Move": false}, "layers": [
        {"states": [{"name": "Stand"}, {"name": "Aim"}]},
        {"during": ["Aim"], "states": [{"name": "Off", "blend": 0.1}, {"name": "Step", "clip": "wave.anim"}],
         "transitions": [{"to": "Step", "when": ["Move"]}]}]})");
    animator->SetController(assets::Load<AnimatorController>("Assets/Res/e.controller"));
    animator->SetBool("Move", true);
    world.Frame();
    EXPECT_TRUE(animator->IsInState("Off", 1));
    animator->Play("Aim");
    world.Frame();
    EXPECT_TRUE(animator->IsInState("Step", 1));
    animator->Play("Stand");
    world.Frame();
    EXPECT_TRUE(animator->IsInState("Off", 1));
    EXPECT_TRUE(animator->InTransition(1));
    // One default frame is 0.02 s, a fifth of the blend of 0.1 s, so the scale went a fifth of the
    // way from 3 to 1.
    EXPECT_NEAR(arm->localScale().x, 2.6f, 0.01f); // passes over to no clip at all
    world.Frames(5);
    EXPECT_FALSE(animator->InTransition(1));
    EXPECT_EQ(arm->localScale().x, 1);
}

TEST_F(AnimatorTest, FaultsInContentAreNamed) {
    LogCapture log;
    // The event at 2 s lies past the length of 1 s, and the second key is earlier than the first.
    // Paths in messages count from 0, and a single load reports all of this instead of stopping at
    // the first fault.
    world.Write("Assets/Res/bad.anim", R"({"length": 1, "events": [{"time": 2, "call": "Jump"}],
        "parts": [{"position": [[1, [0, 0, 0]], [0.5, [0, 0, 0]]]}]})");
    assets::Load<AnimationClip>("Assets/Res/bad.anim");
    EXPECT_TRUE(log.HasError("\"Jump\""));
    EXPECT_TRUE(log.HasError("behind the end"));
    EXPECT_TRUE(log.HasError("parts/0/position/1"));
    world.Write("Assets/Res/bad.controller", R"({"parameters": {"a": "b"}, "layers": [{"states": [{"name": "X"}],
        "transitions": [{"to": "Y"}, {"to": "X", "when": ["a = 1"]}, {"to": "X", "when": ["missing"]}]}]})");
    animator->SetController(assets::Load<AnimatorController>("Assets/Res/bad.controller"));
    EXPECT_TRUE(log.HasError("no state \"Y\""));
    EXPECT_TRUE(log.HasError("expected a condition"));
    EXPECT_TRUE(log.HasError("no parameter \"missing\""));
    EXPECT_TRUE(log.HasError("a is a number"));
    world.Frames(2); // and does no harm
}

TEST(CurveTest, IsHeldOutsideItsKeys) {
    // An ease belongs to the key it leads to: between 2 and 4 the value stays at 20 and jumps to 0
    // at 4, while 1.5 lies on a straight line at 15. Before the first key and after the last their
    // values hold, and a curve without keys gives 0.
    Curve curve{{{1, 10}, {2, 20}, {4, 0, Ease::Hold}}};
    EXPECT_EQ(curve.LastTime(), 4);
    for (auto [time, value] : {std::pair{0.0f, 10.0f}, {1.5f, 15.0f}, {2, 20}, {3.9f, 20}, {4, 0}, {9, 0}})
        EXPECT_FLOAT_EQ(curve.Evaluate(time), value) << time;
    EXPECT_EQ(Curve().Evaluate(1), 0);
}

} // namespace
} // namespace platform

RECORD(platform::Receiver)
RECORD(platform::SecondReceiver)
