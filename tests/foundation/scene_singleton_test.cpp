/*
 * Tests scene components that keep to one instance at a time. Instance finds the component or
 * makes it on a new object, AwakeInit runs once for it, and a second one is turned away along with
 * its object. EnemyPool goes with its scene, while RootMaster declares itself Global and stays
 * through a scene change.
 */
#include <gmock/gmock.h>

#include "foundation/scene_singleton.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

struct EnemyPool : SceneSingleton<EnemyPool> {
    void AwakeInit() override { ++inits; }
    int inits = 0;
    FIELDS_OF(EnemyPool, platform::Component)
};
struct RootMaster : SceneSingleton<RootMaster> {
    bool Global() const override { return true; }
    FIELDS_OF(RootMaster, platform::Component)
};

// Asks for the pool before the pool's own creation callback.
struct Eager : platform::Component {
    // Keeps the count seen at this moment, to show whether the pool was already initialised.
    void OnCreate() override { inits = EnemyPool::Instance().inits; }
    int inits = 0;
    FIELDS_OF(Eager, platform::Component)
};

class SceneSingletonTest : public testing::Test {
protected:
    void LoadScene() {
        world.Write("Assets/Scenes/empty.scene", R"({"objects": []})");
        ASSERT_TRUE(platform::scenes::Load("empty"));
        world.Frame();
    }
    World world;
};

TEST_F(SceneSingletonTest, IsMadeWhenMissingAndGoesWithItsScene) {
    EXPECT_FALSE(EnemyPool::Exist());
    platform::Ref<EnemyPool> first(&EnemyPool::Instance());
    EXPECT_EQ(first->gameObject()->name(), "EnemyPool");
    EXPECT_EQ(first->inits, 1);
    platform::Ref<RootMaster> root(&RootMaster::Instance());
    LoadScene();
    EXPECT_FALSE(EnemyPool::Exist());
    EXPECT_EQ(root, &RootMaster::Instance());
    EXPECT_EQ(EnemyPool::Instance().inits, 1);
}

TEST_F(SceneSingletonTest, ASecondOneDestroysItsOwnObject) {
    auto object = platform::SceneObject::Create("a"), other = platform::SceneObject::Create("b");
    auto first = object->AddComponent<EnemyPool>();
    EXPECT_EQ(other->AddComponent<EnemyPool>(), nullptr);
    // The object the second component was added to is gone too, so this reference turns null.
    EXPECT_EQ(other, nullptr);
    EXPECT_EQ(first, &EnemyPool::Instance());
    object->Destroy();
    EXPECT_FALSE(EnemyPool::Exist());
}

TEST_F(SceneSingletonTest, IsInitialisedOnceForWhoAsksBeforeItsCreation) {
    // Dormant, so the pool does not register until the copy is made; there Eager comes first and
    // asks for it early.
    auto object = platform::SceneObject::CreateDormant("a");
    object->AddComponent<Eager>();
    object->AddComponent<EnemyPool>();
    auto copy = platform::SceneObject::Instantiate(object);
    EXPECT_EQ(copy->GetComponent<Eager>()->inits, 1);
    EXPECT_EQ(copy->GetComponent<EnemyPool>(), &EnemyPool::Instance());
    // The early request ran AwakeInit, and the pool's own creation callback did not repeat it.
    EXPECT_EQ(EnemyPool::Instance().inits, 1);
    object->Destroy();
}

} // namespace
} // namespace Tessar

RECORD(Tessar::EnemyPool)
RECORD(Tessar::RootMaster)
RECORD(Tessar::Eager)
