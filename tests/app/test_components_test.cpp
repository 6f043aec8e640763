/*
 * Follows a test projectile from its delay through its flight to its collision. Only an object
 * tagged Breakable may shatter, while the projectile is used up by any hit. The collision is built
 * by hand and passed to OnCollisionEnter, so no real contact is needed.
 */
#include <gmock/gmock.h>

#include "app/test_components.h"
#include "platform/physics/collider.h"
#include "platform/physics/contacts.h"
#include "platform/physics/fractured_object.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using namespace platform;

TEST(TestComponents, AProjectileWaitsFliesAndShattersWhatIsBreakable) {
    World world;
    LogCapture log;
    auto shot = SceneObject::Create("shot")->AddComponent<ShootTest>();
    shot->delay = 0.03f;
    shot->SetDirection({1, 0, 0});
    // Two frames are shorter than the delay, so it hasn't moved yet.
    world.Frames(2);
    EXPECT_EQ(shot->transform()->position().x, 0);
    world.Frames(10);
    EXPECT_NEAR(shot->transform()->position().x, 1, 1e-4);

    auto vase = SceneObject::Create("vase");
    auto pieces = SceneObject::Create("pieces", vase->transform());
    pieces->AddComponent<FracturedObject>();
    auto chunk = SceneObject::Create("chunk", pieces->transform())->AddComponent<RigidBody>();
    chunk->SetKinematic(true);
    Collision hit{vase->AddComponent<BoxCollider>(), {{{1, 2, 3}, {0, 1, 0}}}};
    // Copied before the hit, because the hit destroys the first projectile.
    auto second = SceneObject::Instantiate(shot->gameObject())->GetComponent<ShootTest>();
    shot->OnCollisionEnter(hit);
    // Without the tag the chunk stays fixed.
    EXPECT_TRUE(chunk->isKinematic);
    EXPECT_TRUE(shot == nullptr);
    vase->SetTag("Breakable");
    second->OnCollisionEnter(hit);
    world.Frames(5);
    // The hit is at x = 1 and the chunk at 0, so the push goes towards negative x.
    EXPECT_LT(chunk->transform()->position().x, -0.05f); // away from where it was struck
    EXPECT_FALSE(vase->GetComponent<BoxCollider>()->Enabled());
}

} // namespace
} // namespace Tessar
