/*
 * Checks the life of scene objects: the order of component callbacks, destruction, transforms,
 * templates, scene loads and routines. Teller components append their callbacks to the global list
 * told, and the fixture's Told() returns and empties it, so a check sees what happened since the
 * last one. Creation, enabling, disabling and destruction report at once, while start and frame
 * callbacks, scene changes and resumed routines need world.Frame(). Destroyed objects read as null
 * immediately but are released at the end of the frame, and several tests work in the span
 * between.
 */
#include <gmock/gmock.h>

#include "platform/assets/template.h"
#include "platform/scene/scene.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;

// Shared by the tests in this process, which is why SetUp clears what an earlier one may have
// left.
std::vector<std::string> told;

struct Teller : Component {
    std::string word;
    Ref<SceneObject> friendObject;
    Ref<Teller> friendTeller;

    void Tell(const std::string& what) { told.push_back(word + what); }
    void OnCreate() override { Tell(" create"); }
    void OnEnable() override { Tell(" enable"); }
    void OnStart() override { Tell(" start"); }
    void OnFrame() override { Tell(" frame"); }
    void OnDisable() override { Tell(" disable"); }
    void OnDestroy() override { Tell(" destroy"); }
    // The fields listed here are the ones that the templates and scenes below fill in by name.
    FIELDS_OF(Teller, Component, word, friendObject, friendTeller)
};

struct SceneTest : testing::Test {
    World world;
    std::vector<std::string> Told() { return std::exchange(told, {}); }
    void SetUp() override { told.clear(); }
    // The object is inactive while the word is set, because OnCreate runs as soon as a component
    // is added to an active object. Otherwise the first two entries would be " create" and "
    // enable" without the word.
    Ref<Teller> MakeTeller(std::string word, Ref<Transform> parent = nullptr) {
        auto object = SceneObject::Create(word, parent);
        object->SetActive(false);
        auto teller = object->AddComponent<Teller>();
        teller->word = word;
        object->SetActive(true);
        return teller;
    }
};

TEST_F(SceneTest, CallbacksComeInOrderAndOnce) {
    auto a = MakeTeller("a");
    EXPECT_THAT(Told(), ElementsAre("a create", "a enable"));
    world.Frame();
    EXPECT_THAT(Told(), ElementsAre("a start", "a frame"));
    a->SetEnabled(false);
    world.Frame();
    a->SetEnabled(true);
    world.Frame();
    // No frame while disabled, and no second create or start after enabling again.
    EXPECT_THAT(Told(), ElementsAre("a disable", "a enable", "a frame"));
    a->gameObject()->Destroy();
    a->gameObject()->Destroy();
    // The second Destroy adds nothing, and both callbacks have run before the next frame.
    EXPECT_THAT(Told(), ElementsAre("a disable", "a destroy"));
    world.Frame();
    EXPECT_TRUE(Told().empty());
}

TEST_F(SceneTest, ComponentSwitchedOffWhereItIsMadeNeverRuns) {
    auto object = SceneObject::Create("x");
    object->AddComponent<Teller>()->SetEnabled(false);
    world.Frame();
    // Create and enable ran inside AddComponent, before it could be switched off. Start waits for
    // the next frame and so is left out.
    EXPECT_THAT(Told(), ElementsAre(" create", " enable", " disable"));
}

TEST_F(SceneTest, DestroyedObjectsReadDeadAtOnceButLastUntilTheFrameEnds) {
    auto parent = MakeTeller("p");
    auto child = MakeTeller("c", parent->transform());
    Ref<Transform> place = child->transform();
    // The Ref compares equal to null after Destroy, so a plain pointer shows that the memory is
    // still there. It must not be used once the frame has ended.
    auto* raw = child.get();
    parent->gameObject()->Destroy();
    EXPECT_TRUE(child == nullptr);
    EXPECT_TRUE(place == nullptr);
    EXPECT_EQ(raw->word, "c");
    EXPECT_EQ(child->word, "c");
    world.Frame();
    EXPECT_THROW(child->Tell("!"), NullReference);
}

struct Bomb : Component {
    void OnFrame() override { throw std::runtime_error("bang"); }
    FIELDS_OF(Bomb, Component)
};

// Takes another object with it when it becomes inactive.
struct Taker : Component {
    Ref<SceneObject> taken;
    void OnDisable() override { taken->Destroy(); }
    FIELDS_OF(Taker, Component, taken)
};

TEST_F(SceneTest, AChildDestroyedWhileItsParentBecomesInactiveIsDisabledToo) {
    auto parent = SceneObject::Create("parent");
    auto taker = parent->AddComponent<Taker>();
    taker->taken = MakeTeller("c", parent->transform())->gameObject();
    // Drops the create and enable entries of the child.
    Told();
    // The taker destroys the child while the parent is still passing its change of state down the
    // tree. The child must get both callbacks, once each.
    parent->SetActive(false);
    EXPECT_THAT(Told(), ElementsAre("c disable", "c destroy"));
}

TEST_F(SceneTest, AThrowingCallbackEndsOnlyItself) {
    LogCapture log;
    SceneObject::Create("bomb")->AddComponent<Bomb>();
    MakeTeller("a");
    world.Frame();
    EXPECT_TRUE(log.HasError("Bomb threw: bang"));
    // Contains, since the entries for create, enable and start are in the list too.
    EXPECT_THAT(Told(), testing::Contains("a frame"));
}

TEST_F(SceneTest, TransformsFollowTheirParents) {
    auto parent = SceneObject::Create("p")->transform();
    parent->SetPosition({1, 0, 0});
    parent->SetEulerAngles({0, 90, 0});
    parent->SetLocalScale({2, 2, 2});
    auto child = SceneObject::Create("c", parent)->transform();
    child->SetLocalPosition({0, 0, 1});
    // The local (0, 0, 1) is scaled to (0, 0, 2), turned by 90 degrees to (2, 0, 0) and moved by
    // (1, 0, 0).
    EXPECT_LT(Distance(child->position(), {3, 0, 0}), 1e-5f); // forward turned clockwise looks to the right
    child->SetParent(nullptr);
    EXPECT_LT(Distance(child->position(), {3, 0, 0}), 1e-5f);
    EXPECT_NEAR(child->eulerAngles().y, 90, 1e-3);
    // With false the local values are kept instead of the place in the world: the child's own 90
    // degrees now come on top of the parent's 90.
    child->SetParent(parent, false);
    EXPECT_NEAR(child->eulerAngles().y, 180, 1e-3);
    parent->SetPosition({0, 5, 0});
    EXPECT_NEAR(child->position().y, 5, 1e-5);
    // A zero vector has no direction, so the rotation must stay as it was.
    child->SetForward({0, 0, 0});
    EXPECT_NEAR(child->eulerAngles().y, 180, 1e-3);
}

TEST_F(SceneTest, PartsOfATreeAreFoundParentsFirst) {
    auto root = SceneObject::Create("root");
    auto arm = MakeTeller("arm", root->transform());
    auto hand = MakeTeller("hand", arm->transform());
    auto hat = MakeTeller("hat", root->transform());
    arm->gameObject()->SetActive(false);
    EXPECT_THAT(root->GetComponentsInChildren<Teller>(true), ElementsAre(arm, hand, hat));
    // The hand is active itself but lies below the inactive arm, so it is left out as well.
    EXPECT_THAT(root->GetComponentsInChildren<Teller>(), ElementsAre(hat));
    EXPECT_THAT(root->GetComponentsInChildren<Transform>(true),
                ElementsAre(root->transform(), arm->transform(), hand->transform(), hat->transform()));
    EXPECT_THAT(root->GetComponentsInChildren<Transform>(), ElementsAre(root->transform(), hat->transform()));
}

TEST_F(SceneTest, TemplatesBuildOnOthersAndCopiesLeadIntoThemselves) {
    world.Write("Assets/Res/base.prefab", R"({"name": "base", "tag": "Enemy",
        "Teller": {"word": "b", "friendObject": "Arm/Hand"}, "children": [{"name": "Arm", "children": [
            {"name": "Hand", "Teller": {"word": "h", "friendTeller": "../.."}}]}]})");
    // Children are matched by name: Arm gets a position and keeps its Hand from the base, while
    // Hat is added. In the same way Teller gets a new word but keeps its friendObject.
    world.Write("Assets/Res/boss.prefab", R"({"base": "base.prefab", "name": "boss", "Teller": {"word": "boss"},
        "children": [{"name": "Arm", "position": [1, 2, 3]}, {"name": "Hat"}]})");
    auto boss = assets::Load<Template>("Assets/Res/boss.prefab");
    ASSERT_TRUE(boss);
    // Loading a template runs no callbacks; they come with the copy.
    EXPECT_TRUE(Told().empty());
    auto copy = boss->Instantiate();
    EXPECT_THAT(Told(), ElementsAre("boss create", "boss enable", "h create", "h enable"));
    EXPECT_EQ(copy->name(), "boss");
    EXPECT_EQ(copy->tag(), "Enemy");
    auto hand = copy->transform()->Find("Arm/Hand");
    ASSERT_TRUE(hand);
    EXPECT_TRUE(copy->transform()->Find("Hat"));
    EXPECT_EQ(copy->GetComponent<Teller>()->friendObject, hand->gameObject());
    // From Hand, "../.." leads past Arm to the root, and the Ref then takes the Teller found
    // there.
    EXPECT_EQ(hand->gameObject()->GetComponent<Teller>()->friendTeller, copy->GetComponent<Teller>());
    // Hand has no position of its own, so it stands where Arm was put, at (1, 2, 3).
    EXPECT_FLOAT_EQ(hand->position().y, 2);
    auto twin = SceneObject::Instantiate(copy); // of the live one
    // References within the copied tree must lead to the twin's parts and not back to the
    // original's.
    EXPECT_EQ(twin->GetComponent<Teller>()->friendObject, twin->transform()->Find("Arm/Hand")->gameObject());
}

TEST_F(SceneTest, ASceneLoadKeepsOnlySurvivingObjects) {
    world.Write("Assets/Scenes/next.scene", R"({"objects": [{"name": "new", "Teller": {"word": "new"}}]})");
    MakeTeller("old");
    auto keeper = MakeTeller("keeper");
    keeper->gameObject()->KeepAcrossScenes();
    // Uses up the start callbacks, so that a second start of the keeper would show in the list
    // below.
    world.Frame();
    Told();
    scenes::AddLoadedHandler([](Scene& scene) { told.push_back("loaded " + scene.name()); });
    EXPECT_TRUE(scenes::Load("next"));
    // Load has accepted the scene, but the change waits for the next frame.
    EXPECT_EQ(scenes::Current().name(), "");
    world.Frame();
    // The old scene is cleared before the new objects are made, and the loaded handler runs ahead
    // of their start.
    EXPECT_THAT(Told(), ElementsAre("old disable", "old destroy", "new create", "new enable", "loaded next",
                                    "new start", "keeper frame", "new frame"));
    EXPECT_EQ(scenes::FindActive("new"), scenes::Current().GetRootObject("new"));
    LogCapture log;
    EXPECT_FALSE(scenes::Load("nowhere"));
    EXPECT_TRUE(log.HasError("nowhere"));
}

TEST_F(SceneTest, ALaterLoadTakesThePlaceOfAnEarlierOne) {
    for (auto* name : {"first", "second"})
        world.Write("Assets/Scenes/" + std::string(name) + ".scene", R"({"objects": []})");
    scenes::AddLoadedHandler([](Scene& scene) { told.push_back(scene.name()); });
    auto first = scenes::LoadInBackground("first");
    // Holds the first scene back over a frame. It is released just before the second load is asked
    // for, so both could become current in the next frame, and the later request has to win.
    first->allowActivation = false;
    world.Frame();
    first->allowActivation = true;
    scenes::Load("second");
    world.Frames(2);
    EXPECT_THAT(Told(), ElementsAre("second"));
}

struct Walker : Component {
    std::vector<int> steps;
    Routine Walk(int count, float pause) {
        for (int i = 0; i < count; ++i) {
            steps.push_back(i);
            co_await Seconds{pause};
        }
    }
    // Destroy doesn't cut the routine off: it runs on to its next wait, and there it ends with its
    // object.
    Routine DestroyItself() {
        co_await NextFrame{};
        gameObject()->Destroy();
        steps.push_back(99); // still there until the frame ends
        co_await NextFrame{};
        steps.push_back(100);
    }
    FIELDS_OF(Walker, Component)
};

TEST_F(SceneTest, RoutinesWaitAndEndWithTheirObject) {
    auto walker = SceneObject::Create("w")->AddComponent<Walker>();
    walker->StartRoutine(walker->Walk(9, 0.05f));
    EXPECT_THAT(walker->steps, ElementsAre(0)); // up to its first wait at once
    world.Frames(2);
    EXPECT_THAT(walker->steps, ElementsAre(0));
    // Three frames make 0.06 s, the first moment past the pause of 0.05 s.
    world.Frame();
    EXPECT_THAT(walker->steps, ElementsAre(0, 1));
    walker->SetEnabled(false); // goes on
    world.Frames(3);
    EXPECT_THAT(walker->steps, ElementsAre(0, 1, 2));
    // Unlike disabling the component, making the object inactive ends its routines, and they don't
    // resume when it is active again.
    walker->gameObject()->SetActive(false);
    walker->gameObject()->SetActive(true);
    world.Frames(9);
    EXPECT_THAT(walker->steps, ElementsAre(0, 1, 2));
    auto id = walker->StartRoutine(walker->Walk(9, 0));
    walker->StopRoutine(id);
    world.Frame();
    // The last 0 was added inside StartRoutine; after the stop no 1 may follow.
    EXPECT_THAT(walker->steps, ElementsAre(0, 1, 2, 0));
    walker->steps.clear();
    walker->StartRoutine(walker->DestroyItself());
    auto* raw = walker.get();
    EXPECT_TRUE(raw->steps.empty());
    world.Frame();
    EXPECT_TRUE(walker == nullptr);
    // One more frame, to show that nothing resumes the routine after its walker has gone.
    world.Frame();
}

TEST_F(SceneTest, WaitsInARowLoseNothingByLongFrames) {
    auto walker = SceneObject::Create("w")->AddComponent<Walker>();
    walker->StartRoutine(walker->Walk(99, 0.05f));
    world.Frames(30, 1 / 30.0f);
    // A pause of 0.05 s is one and a half of these frames. The time left over must count towards
    // the next wait, giving about 21 steps in a second. Waits counted anew from the frame they
    // begin in would take two frames each and give about 16.
    EXPECT_NEAR(static_cast<double>(walker->steps.size()), 1 + 1 / 0.05, 1);
    walker->steps.clear();
    world.Frame(1);
    world.Frames(5, 0.01f);
    // The long frame spans 20 pauses, yet it must not release a burst of 20 steps.
    EXPECT_LE(walker->steps.size(), 3u) << "a halt isn't made up for";
}

struct Restless : Component {
    struct Local { // does something when its routine is released
        std::function<void()> act;
        ~Local() { act(); }
    };
    // StartRoutine runs this up to the wait, so the local exists from then on, and its destructor
    // calls atEnd when the suspended routine is released.
    Routine Hold(std::function<void()> atEnd) {
        Local local{std::move(atEnd)};
        co_await Seconds{99};
    }
    // Has no end of its own; it counts frames until it is stopped or its component goes.
    Routine Count(int* count) {
        for (;;) {
            co_await NextFrame{};
            ++*count;
        }
    }
    int* count = nullptr;
    void OnDestroy() override {
        // Starts a routine at the last possible moment, when the component is already being taken
        // down.
        if (count) StartRoutine(Count(count));
    }
    FIELDS_OF(Restless, Component)
};

TEST_F(SceneTest, AnEndingRoutineMayStopAndStartOthers) {
    auto component = SceneObject::Create("x")->AddComponent<Restless>();
    int stopped = 0, started = 0;
    auto other = component->StartRoutine(component->Count(&stopped));
    auto holding = component->StartRoutine(component->Hold([&] {
        component->StopRoutine(other);
        component->StartRoutine(component->Count(&started));
    }));
    component->StopRoutine(holding);
    world.Frames(4);
    // The stopped routine is released during the first frame, after the other one has counted
    // once. The newly started one then counts in the remaining three.
    EXPECT_EQ(stopped, 1);
    EXPECT_EQ(started, 3);
}

TEST_F(SceneTest, ARoutineThatARemovedComponentStartsEndsWithIt) {
    auto object = SceneObject::Create("x");
    auto component = object->AddComponent<Restless>();
    int count = 0;
    component->count = &count;
    object->RemoveComponent(component);
    world.Frames(3);
    EXPECT_EQ(count, 0);
}

TEST_F(SceneTest, ADestroyedObjectGoesNowhereAnyMore) {
    auto object = SceneObject::Create("x"), parent = SceneObject::Create("p");
    object->Destroy();
    // The object can still be called until the frame ends, but neither a new parent nor the
    // surviving scene may take it in.
    object->transform()->SetParent(parent->transform());
    object->KeepAcrossScenes();
    EXPECT_EQ(parent->transform()->ChildCount(), 0);
    EXPECT_TRUE(scenes::Surviving().Roots().empty());
}

} // namespace
} // namespace platform

RECORD(platform::Restless)
RECORD(platform::Taker)
RECORD(platform::Teller)
RECORD(platform::Bomb)
RECORD(platform::Walker)
