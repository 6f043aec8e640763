/*
 * Runs particle systems for a number of frames and checks how many particles live and whether the
 * system still plays. Make builds a short system with two bursts, and the tests count frames of
 * 0.02 s against its times.
 */
#include "platform/particles/particle_system.h"

#include <gmock/gmock.h>

#include "tests/support/world.h"

namespace platform {
namespace {

struct ParticlesTest : testing::Test {
    World world;
    Ref<SceneObject> object = SceneObject::Create("x");
    Ref<ParticleSystem> Make(Ref<Transform> parent = nullptr) {
        auto system = SceneObject::Create("p", parent)->AddComponent<ParticleSystem>();
        system->duration = 0.1f;
        system->lifetime = 0.2f;
        // Five particles come at the start and three after 0.06 s; with a lifetime of 0.2 s they
        // are gone by 0.2 and 0.26 s.
        system->bursts = {{0, 5}, {0.06f, 3}};
        return system;
    }
};

TEST_F(ParticlesTest, BurstsComeInTimeAndDieOut) {
    auto system = Make();
    world.Frame();
    EXPECT_EQ(system->Count(), 5);
    world.Frames(3);
    EXPECT_EQ(system->Count(), 8);
    EXPECT_TRUE(system->IsPlaying());
    world.Frames(7);
    // Eleven frames are 0.22 s, so the first five have died and the later three have not.
    EXPECT_EQ(system->Count(), 3);
    world.Frames(5);
    EXPECT_FALSE(system->IsPlaying());
    system->Play();
    world.Frame(5); // a long frame still brings all of them
    EXPECT_EQ(system->Count(), 8);
}

TEST_F(ParticlesTest, LoopsUntilItIsToldNotTo) {
    auto system = Make();
    system->bursts.clear();
    system->rate = 100;
    system->looping = true;
    world.Frames(100);
    // 100 a second, each living 0.2 s, keeps about 20 alive.
    EXPECT_NEAR(system->Count(), 20, 2);
    system->looping = false;
    world.Frames(5);
    // After 0.1 s no more need to come, but the last ones still live, and that counts as playing.
    EXPECT_TRUE(system->IsPlaying());
    world.Frames(11);
    EXPECT_FALSE(system->IsPlaying());
}

TEST_F(ParticlesTest, CallsReachTheWholeTree) {
    auto outer = Make(object->transform()), inner = Make(outer->transform());
    inner->looping = true;
    world.Frame();
    outer->Stop();
    world.Frames(20);
    EXPECT_FALSE(outer->IsPlaying());
    outer->Restart();
    world.Frame();
    EXPECT_EQ(inner->Count(), 5);
    outer->Clear();
    // Clear takes the particles away down the tree but doesn't stop the systems.
    EXPECT_EQ(inner->Count(), 0);
    EXPECT_TRUE(outer->IsPlaying());
    object->SetActive(false);
    object->SetActive(true); // as new
    world.Frame();
    EXPECT_EQ(inner->Count(), 5);
    // With time standing still nothing ages, so even 100 frames leave the count as it is.
    time::SetScale(0);
    world.Frames(100);
    EXPECT_EQ(inner->Count(), 5);
}

} // namespace
} // namespace platform
