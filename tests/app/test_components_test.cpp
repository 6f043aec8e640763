#include <gmock/gmock.h>

#include "app/test_components.h"
#include "platform/physics/breakable.h"
#include "platform/physics/collider.h"
#include "platform/physics/contacts.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using namespace platform;

struct Vase : Component, Breakable {
    Vector3 struck{0};
    void Shatter(Vector3 point) override { struck = point; }
    FIELDS_OF(Vase, Component)
};

TEST(TestComponents, AProjectileWaitsFliesAndShattersWhatIsBreakable) {
    World world;
    LogCapture log;
    auto shot = SceneObject::Create("shot")->AddComponent<ShootTest>();
    shot->delay = 0.03f;
    shot->SetDirection({1, 0, 0});
    world.Frames(2);
    EXPECT_EQ(shot->transform()->position().x, 0);
    world.Frames(10);
    EXPECT_NEAR(shot->transform()->position().x, 1, 1e-4);

    auto vase = SceneObject::Create("vase");
    auto breakable = vase->AddComponent<Vase>();
    Collision hit{vase->AddComponent<BoxCollider>(), {{{1, 2, 3}, {0, 1, 0}}}};
    auto second = SceneObject::Instantiate(shot->gameObject())->GetComponent<ShootTest>();
    shot->OnCollisionEnter(hit);
    EXPECT_EQ(breakable->struck, Vector3(0));
    EXPECT_TRUE(shot == nullptr);
    vase->SetTag("Breakable");
    second->OnCollisionEnter(hit);
    EXPECT_EQ(breakable->struck, Vector3(1, 2, 3));
}

} // namespace
} // namespace Tessar

RECORD(Tessar::Vase)
