/*
 * Runs tweens in a small world and checks values and callbacks after frames of a chosen length.
 * World frames move the tweens on, and the actions made by Tell write words into told, which shows
 * their order. A frame without a given length lasts 0.02 seconds: five of them make half of a
 * tween of 0.2. Tweens start from the value their target has at that moment, so tests reset it
 * before they begin a new one.
 */
#include "platform/tween/tween.h"

#include <gmock/gmock.h>

#include "platform/scene/object.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;

struct TweenTest : testing::Test {
    World world;
    Ref<Transform> object = SceneObject::Create("x")->transform();
    std::vector<std::string> told;
    // The action keeps the fixture's address and a copy of the word, as it runs frames after this
    // call has returned.
    Action Tell(std::string word) {
        return [this, word] { told.push_back(word); };
    }
};

TEST_F(TweenTest, EasesKeepTheirEndsAndMeetInTheMiddle) {
    // Walks through the enum by number, which needs InOutBounce to be its last value and no gaps
    // before it.
    for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i) {
        auto ease = static_cast<Ease>(i);
        SCOPED_TRACE(i);
        EXPECT_EQ(Eased(ease, 0), 0);
        EXPECT_EQ(Eased(ease, 1), 1);
        EXPECT_EQ(Eased(ease, NAN), 0);
        // Hold is exempt from the checks of a smooth course; its ends and NAN are checked above.
        if (ease == Ease::Hold) continue;
        EXPECT_NEAR(Eased(ease, 0.001f), 0, 0.05f); // no jump at either end
        EXPECT_NEAR(Eased(ease, 0.999f), 1, 0.05f);
        // From InSine on the eases come in threes of In, Out and InOut. Remainder 2 picks the
        // InOut ones, which must be halfway at half the time.
        bool both = i >= static_cast<int>(Ease::InSine) && (i - static_cast<int>(Ease::InSine)) % 3 == 2;
        EXPECT_TRUE(!both || std::abs(Eased(ease, 0.5f) - 0.5f) < 1e-3f);
    }
    EXPECT_FLOAT_EQ(Eased(Ease::InQuad, 0.5f), 0.25f);
    // The mirror of InQuad: 1 - 0.5 * 0.5 = 0.75.
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
    // The first fall of the bounce already touches the goal here, long before the end.
    EXPECT_FLOAT_EQ(Eased(Ease::OutBounce, 1 / 2.75f), 1);
}

TEST_F(TweenTest, ReachesItsGoalInTimeAndThenTells) {
    auto tween = tween::MoveLocal(object, {10, 0, 0}, 0.2f).OnComplete(Tell("there"));
    world.Frames(5);
    EXPECT_NEAR(object->localPosition().x, 5, 1e-4);
    world.Frames(4);
    EXPECT_TRUE(told.empty());
    world.Frame();
    EXPECT_EQ(object->localPosition().x, 10);
    EXPECT_THAT(told, ElementsAre("there"));
    EXPECT_FALSE(tween);
    // An ended tween must not write its goal over a position that is set later.
    object->SetLocalPosition({0, 0, 0});
    world.Frame();
    EXPECT_EQ(object->localPosition().x, 0);
}

TEST_F(TweenTest, LoopsAndTheirEndWhenKilled) {
    struct Case {
        Loop loop;
        float afterOneAndAHalf, completed;
    } cases[] = {{Loop::Restart, 1.5f, 2}, {Loop::YoYo, 1.5f, 1}};
    for (auto [loop, half, completed] : cases) {
        object->SetLocalScale({1, 1, 1});
        tween::Scale(object, 2, 0.1f).SetLoops(tween::Endless, loop);
        // One and a half rounds of 0.1. Halfway between 1 and 2 is 1.5, whether the value rises
        // again or is on its way back.
        world.Frame(0.15f);
        EXPECT_NEAR(object->localScale().x, half, 1e-4);
        // Together 1.45 seconds, so round 15 is half done and YoYo is on its way up to 2.
        // Completing still gives 1, where a whole there and back ends.
        world.Frames(100, 0.013f);
        tween::Kill(object->gameObject(), true);
        EXPECT_EQ(object->localScale().x, completed);
    }
    object->SetLocalScale({1, 1, 1});
    tween::Scale(object, 2, 0.1f).SetLoops(2, Loop::YoYo).OnComplete(Tell("back"));
    // The first frame alone outlasts both rounds of 0.1; the second shows that the action is not
    // called again.
    world.Frames(2, 0.5f);
    EXPECT_EQ(object->localScale().x, 1);
    EXPECT_THAT(told, ElementsAre("back"));
}

struct Lamp : Component {
    float power = 0;
    Color color;
    FIELDS_OF(Lamp, Component, power, color)
};
// Inherits its members, so the test below shows that a member pointer of Lamp also works on a
// derived component.
struct RedLamp : Lamp {
    FIELDS_OF(RedLamp, Lamp)
};

TEST_F(TweenTest, ChangesAnyMember) {
    auto lamp = object->gameObject()->AddComponent<RedLamp>();
    tween::To(lamp, &Lamp::power, 4, 1);
    tween::Color(lamp, {1, 0, 0, 1}, 1);
    world.Frame(0.5f);
    EXPECT_EQ(lamp->power, 2);
    // A new Color is white, so halfway to red green and blue are at 0.5.
    EXPECT_EQ(lamp->color, (Color{1, 0.5f, 0.5f, 1}));
    // Without true the values stay where they stand. Fade goes on from there and changes alpha
    // alone.
    tween::Kill(lamp);
    tween::Fade(lamp, 0, 1);
    world.Frame(0.5f);
    EXPECT_EQ(lamp->color, (Color{1, 0.5f, 0.5f, 0.5f}));
}

TEST_F(TweenTest, FollowsTheClockItIsToldTo) {
    time::SetScale(0);
    tween::Delay(0.1f, Tell("scaled"));
    tween::Delay(0.1f, Tell("unscaled")).SetUnscaled();
    // Ten frames are 0.2 unscaled seconds but no scaled time at all, so the first delay waits
    // until the scale is 1 again.
    world.Frames(10);
    EXPECT_THAT(told, ElementsAre("unscaled"));
    time::SetScale(1);
    world.Frames(10);
    EXPECT_THAT(told, ElementsAre("unscaled", "scaled"));
}

TEST_F(TweenTest, SequencePartsTakeTurnsFromWhereTheValueThenStands) {
    // The wait fills 0 to 0.1, the first scale 0.1 to 0.2 and the joined move 0.1 to 0.3. The next
    // Append waits for the longer of the two, so the scale goes back between 0.3 and 0.4, from the
    // 3 it has by then and not from the 1 it had when this was built.
    tween::Sequence()
        .Wait(0.1f)
        .Append(tween::Scale(object, 3, 0.1f))
        .Join(tween::MoveLocal(object, {1, 0, 0}, 0.2f).OnComplete(Tell("moved")))
        .Append(tween::Scale(object, 1, 0.1f))
        .Call(Tell("end"));
    world.Frame(0.1f);
    EXPECT_EQ(object->localScale().x, 1);
    world.Frame(0.05f);
    EXPECT_NEAR(object->localScale().x, 2, 1e-4);
    world.Frame(0.15f);
    EXPECT_NEAR(object->localScale().x, 3, 1e-4);
    EXPECT_EQ(object->localPosition().x, 1);
    world.Frame(0.05f);
    EXPECT_NEAR(object->localScale().x, 2, 1e-4);
    world.Frame(0.05f);
    EXPECT_THAT(told, ElementsAre("moved", "end"));
}

TEST_F(TweenTest, OneLongFrameLeavesNothingOut) {
    tween::Sequence()
        .Call(Tell("a"))
        .Append(tween::Scale(object, 2, 1))
        .Call(Tell("b"))
        .Wait(1)
        .Call(Tell("c"))
        .SetLoops(2);
    // A round takes 2 seconds, so this one frame covers both. The calls must still come in order,
    // and twice.
    world.Frame(60);
    EXPECT_THAT(told, ElementsAre("a", "b", "c", "a", "b", "c"));
    EXPECT_EQ(object->localScale().x, 2);
}

TEST_F(TweenTest, ASequenceGoesBackThroughItsParts) {
    tween::Sequence()
        .Append(tween::Scale(object, 2, 0.1f))
        .Append(tween::Scale(object, 4, 0.1f))
        .SetLoops(tween::Endless, Loop::YoYo);
    // One there and back takes 0.4 seconds, from 1 over 2 to 4 and by the same steps down again,
    // so these are two of them.
    float expected[] = {2, 4, 2, 1, 2, 4, 2, 1};
    for (float scale : expected) {
        world.Frame(0.1f);
        EXPECT_NEAR(object->localScale().x, scale, 1e-3);
    }
}

TEST_F(TweenTest, KillingStopsOrCompletes) {
    tween::MoveLocal(object, {1, 0, 0}, 1).OnComplete(Tell("moved"));
    auto sequence = tween::Sequence().Append(tween::Scale(object, 2, 1)).Call(Tell("scaled"));
    auto other = tween::Delay(1, Tell("other"));
    world.Frames(2);
    tween::Kill(object, true); // all that belong to the object, whatever part of it they lead to
    EXPECT_THAT(told, ElementsAre("moved", "scaled"));
    EXPECT_EQ(object->localPosition().x, 1);
    EXPECT_EQ(object->localScale().x, 2);
    EXPECT_FALSE(sequence);
    // The delay leads to no object, so killing by object leaves it alone. KillAll then ends it
    // without completing, and ten more seconds add nothing to told.
    EXPECT_TRUE(other);
    tween::KillAll();
    world.Frames(2, 5);
    EXPECT_EQ(told.size(), 2u);
}

TEST_F(TweenTest, EndsSilentlyWithItsObject) {
    LogCapture log;
    auto other = SceneObject::Create("y")->transform();
    tween::MoveLocal(object, {1, 0, 0}, 1).OnComplete(Tell("moved"));
    // The object goes while its scale is still under way. This sequence has another target left
    // and runs on to its call; the next one has none and ends without calling, as does the tween
    // of nullptr.
    tween::Sequence().Append(tween::Scale(object, 2, 0.1f)).Append(tween::Scale(other, 2, 0.1f)).Call(Tell("both"));
    tween::Sequence().Append(tween::Scale(object, 2, 0.1f)).Call(Tell("alone"));
    tween::MoveLocal(nullptr, {1, 0, 0}, 0.1f).OnComplete(Tell("nothing"));
    world.Frames(2);
    object->gameObject()->Destroy();
    world.Frames(20, 0.1f);
    EXPECT_THAT(told, ElementsAre("both")); // for the one that is left
    EXPECT_EQ(other->localScale().x, 2);
    // The message is built only if the check fails, and then there is an errors[0] to read.
    EXPECT_TRUE(log.errors.empty()) << log.errors[0];
}

TEST_F(TweenTest, AThrowingActionEndsOnlyItself) {
    LogCapture log;
    tween::Sequence().Call([] { throw std::runtime_error("bang"); }).Call(Tell("after"));
    // The inner delay is added while tweens are being run, and must still get its turn.
    tween::Delay(0, [this] { tween::Delay(0, Tell("next")); });
    world.Frames(3);
    EXPECT_TRUE(log.HasError("tween threw: bang"));
    EXPECT_THAT(told, ElementsAre("after", "next"));
}

TEST_F(TweenTest, AnActionMayKillItsOwnSequence) {
    // Declared before it is filled because the action refers to it. The kill comes from inside a
    // running part, and the part after it must not run.
    tween::Sequence sequence;
    sequence.Call([&] { sequence.Kill(); }).Call(Tell("never"));
    world.Frames(3);
    EXPECT_TRUE(told.empty());
}

} // namespace
} // namespace platform

RECORD(platform::Lamp)
RECORD(platform::RedLamp)
