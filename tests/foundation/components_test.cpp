/*
 * Tries the small engine components and helpers one by one on a single object in a test world.
 * Components are attached to that object, frames are run with chosen lengths, and the outcome is
 * read from transforms, texts or strings that callbacks fill. Where physics or an animation isn't
 * the point, the handler is called directly. Several tests also cover what happens without a body,
 * without a callback or after an object has been destroyed.
 */
#include <gmock/gmock.h>

#include "foundation/animation_end_destroy.h"
#include "foundation/engine_extensions.h"
#include "foundation/engine_object.h"
#include "foundation/engine_wrappers.h"
#include "foundation/fixed_speed_rotate.h"
#include "foundation/follow_target.h"
#include "foundation/show_fps.h"
#include "foundation/sprite_atlas_util.h"
#include "foundation/ui_behaviour.h"
#include "platform/physics/contacts.h"
#include "platform/ui/sprite_atlas.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

class ComponentsTest : public testing::Test {
protected:
    // Declared before the object because members are built in order and destroyed in reverse: the
    // object is created in an existing world and let go before it.
    World world;
    Ref<SceneObject> object = SceneObject::Create("object");
};

TEST_F(ComponentsTest, EngineObjectFollowsItsBody) {
    EngineNative::EngineObject logic;
    // Without a body there is nothing to add the component to, and the answer is null.
    EXPECT_EQ(logic.GetOrAddComponent<FollowTarget>(), nullptr);
    logic.SetGameObject(object);
    object->transform()->SetPosition({1, 2, 3});
    auto part = logic.GetOrAddComponent<FollowTarget>();
    EXPECT_EQ(logic.GetComponent<FollowTarget>(), part);
    // Starts with two null entries to show that the call replaces the contents instead of adding
    // to them.
    std::vector<Ref<FollowTarget>> parts{nullptr, nullptr};
    logic.GetComponentsInChildren(true, parts);
    EXPECT_THAT(parts, testing::ElementsAre(part));

    object->Destroy();
    // A destroyed transform compares equal to null, though its last position can still be read.
    EXPECT_EQ(logic.transform(), nullptr);
    EXPECT_EQ(logic.transform()->position(), Vector3(1, 2, 3)); // for the rest of the tick
    EXPECT_EQ(logic.GetComponent<FollowTarget>(), nullptr);
    auto other = SceneObject::Create("other");
    logic.SetGameObject(other);
    EXPECT_EQ(logic.transform(), other->transform());
}

TEST_F(ComponentsTest, LayersAndTagsReachInactiveDescendants) {
    auto child = SceneObject::Create("child", object->transform());
    auto leaf = SceneObject::Create("leaf", child->transform());
    // The leaf lies below a child that is switched off, so a walk over active objects alone would
    // miss it.
    child->SetActive(false);
    EngineExtensions::SetLayerRecursively(object, 9);
    EngineExtensions::SetTagRecursively(object, "Enemy");
    EXPECT_EQ(leaf->layer(), 9);
    EXPECT_EQ(leaf->tag(), "Enemy");
}

TEST_F(ComponentsTest, SetsOneCoordinate) {
    auto child = SceneObject::Create("child", object->transform())->transform();
    object->transform()->SetPosition({10, 10, 10});
    // The child starts at (10, 10, 10) in the world. A local x of 1 makes 11, a world y of 1 stays
    // 1, and z is left alone.
    EngineExtensions::SetPositionX(child, 1, true);
    EngineExtensions::SetPositionY(child, 1, false);
    EXPECT_EQ(child->position(), Vector3(11, 1, 10));
}

TEST_F(ComponentsTest, PanelOpensOnTopAndTellsItsClosing) {
    // One sibling before and one after put the panel in the middle, so index 2 shows that opening
    // moved it to the end.
    SceneObject::Create("panel", object->transform());
    auto panel = SceneObject::Create("panel", object->transform())->AddComponent<UIBehaviour>();
    SceneObject::Create("panel", object->transform());
    // No close action is set yet, and closing has to work without one.
    panel->Close();
    EXPECT_FALSE(panel->IsOpen());
    int closed = 0;
    panel->SetCloseAction([&] { ++closed; });
    panel->Open(std::any(5));
    EXPECT_TRUE(panel->IsOpen());
    EXPECT_EQ(panel->transform()->SiblingIndex(), 2);
    panel->Close();
    // The action runs for each call, even when the panel is closed already, hence the count of 2.
    panel->Close();
    EXPECT_EQ(closed, 2);
}

TEST_F(ComponentsTest, FollowsAndTurns) {
    auto leader = SceneObject::Create("leader");
    object->AddComponent<FollowTarget>()->target = leader->transform();
    object->AddComponent<FixedSpeedRotate>();
    leader->transform()->SetPosition({4, 5, 6});
    leader->transform()->SetEulerAngles({0, 90, 0});
    // An eighth of a second gives 180 degrees, which fits a speed of 1440 a second.
    world.Frame(0.125f);
    EXPECT_EQ(object->transform()->position(), Vector3(4, 5, 6));
    EXPECT_NEAR(object->transform()->eulerAngles().z, 180, 0.01);
    // With its target gone, the follower stays at the last place and must not fail.
    leader->Destroy();
    world.Frame();
    EXPECT_EQ(object->transform()->position(), Vector3(4, 5, 6));
}

TEST_F(ComponentsTest, TriggerWrapperTellsOnlyWhileItIsOn) {
    using Other = Ref<platform::Collider>;
    object->AddComponent<platform::SphereCollider>()->SetTrigger(true);
    auto wrapper = object->AddComponent<EngineNative::TriggerWrapper>();
    // Passed on with each report as std::any. The action casts it to int, so it has to be stored
    // as exactly that type.
    wrapper->ExtraParam = 7;
    std::string told;
    wrapper->TriggerEnterAction = [&](const std::any& extra, Other other) {
        told += "enter " + other->gameObject()->name() + std::to_string(std::any_cast<int>(extra)) + " ";
    };
    wrapper->TriggerExitAction = [&](const std::any&, Other) { told += "exit "; };
    auto hero = SceneObject::Create("hero");
    hero->AddComponent<platform::SphereCollider>();
    world.Frames(2);
    EXPECT_EQ(told, "enter hero7 ");
    // Switched off before the hero leaves, so the exit is not told.
    wrapper->SetEnabled(false);
    hero->transform()->SetPosition({50, 0, 0});
    world.Frame();
    EXPECT_EQ(told, "enter hero7 ");
}

TEST_F(ComponentsTest, ShowsTheFrameRateEachHalfSecond) {
    auto text = object->AddComponent<platform::Text>();
    auto display = SceneObject::Create("fps")->AddComponent<ShowFPS>();
    display->FpsText = text;
    // Fifteen frames make just half a second, which is not yet enough for a first reading.
    world.Frames(15, 1 / 30.0f);
    EXPECT_EQ(text->text, "");
    world.Frames(16, 1 / 30.0f);
    EXPECT_THAT(text->text, testing::AnyOf("FPS:30", "FPS:29")); // rounded down, and clocks are never exact
    EXPECT_EQ(text->color, (platform::Color{0, 1, 0, 1}));
    // 1.1 seconds at the slower rate, long enough for a reading made of slow frames alone. The
    // colour turns from green to red with it.
    world.Frames(22, 0.05f);
    EXPECT_THAT(text->text, testing::AnyOf("FPS:20", "FPS:19"));
    EXPECT_EQ(text->color, (platform::Color{1, 0, 0, 1}));

    auto empty = SceneObject::Create("fps");
    empty->AddComponent<ShowFPS>();
    // A display without a text to write to switches its own object off.
    world.Frame();
    EXPECT_FALSE(empty->activeSelf());
}

TEST_F(ComponentsTest, TemplatesMayNameComponentsThatNoCodeUses) {
    // Templates name components as strings, so a type that is not registered would come to light
    // only when a template is loaded.
    for (auto* name : {"BlankRaycast", "BaseScript", "FollowTarget", "ShowFPS", "AnimationEventWrapper"})
        EXPECT_NE(platform::FindRecordType(name), nullptr) << name;
}

TEST_F(ComponentsTest, CollisionWrapperTellsAlsoWhileItIsOff) {
    auto wrapper = object->AddComponent<EngineNative::CollisionWrapper>();
    wrapper->SetEnabled(false);
    int told = 0;
    wrapper->CollisionEnterAction = [&](const std::any&, const platform::Collision&) { ++told; };
    wrapper->OnCollisionEnter({});
    // No exit action is set, and the handler has to put up with that.
    wrapper->OnCollisionExit({});
    EXPECT_EQ(told, 1);
}

TEST_F(ComponentsTest, RegistersSpriteAtlasesAndLogsMissingOnes) {
    LogCapture log;
    world.Write("Assets/Res/SpriteAtlas/Style.spriteatlas", R"({"sprites": [{"name": "panel", "size": [4, 4]}]})");
    SpriteAtlasUtil::Register("SpriteAtlas/Style.spriteatlas");
    // A sprite is found by the atlas file's name without its ending, a slash and its own name.
    EXPECT_NE(platform::atlases::FindSprite("Style/panel"), nullptr);
    EXPECT_TRUE(log.errors.empty());
    SpriteAtlasUtil::Register("SpriteAtlas/None.spriteatlas");
    EXPECT_TRUE(log.HasError("no sprite atlas SpriteAtlas/None.spriteatlas"));
}

TEST_F(ComponentsTest, AnimationEventsReachTheirActionsAndTheEndRemovesTheObject) {
    // The trigger comes at 0.05 seconds and the end at 0.1. Three frames of 0.03 reach 0.09, so
    // both objects still exist, and three more take them past the end.
    world.Write("Assets/Res/pop.anim", R"({"length": 0.1, "events": [{"time": 0.05, "call": "AnimationTrigger"},
                                                                     {"time": 0.1, "call": "AnimationEnd"}]})");
    world.Write("Assets/Res/pop.controller", R"({"layers": [{"states": [{"name": "Pop", "clip": "pop.anim"}]}]})");
    std::string told;
    auto wrapper = object->AddComponent<EngineNative::AnimationEventWrapper>();
    wrapper->AnimationTriggerAction = [&] { told += "trigger "; };
    object->AddComponent<platform::Animator>()->SetController(
        platform::assets::Load<platform::AnimatorController>("Assets/Res/pop.controller"));
    object->AddComponent<AnimationEndDestroy>();

    // The same clip on the simpler Animation component: its end has to remove the object as well.
    // It has no wrapper, so its trigger is not told.
    auto simple = SceneObject::Create("simple");
    auto animation = simple->AddComponent<platform::Animation>();
    animation->clip = platform::AssetRef<platform::AnimationClip>("pop.anim");
    animation->Play();
    simple->AddComponent<AnimationEndDestroy>();

    world.Frames(3, 0.03f);
    EXPECT_TRUE(object && simple);
    world.Frames(3, 0.03f);
    EXPECT_FALSE(object || simple);
    EXPECT_EQ(told, "trigger ");
}

} // namespace
} // namespace Tessar
