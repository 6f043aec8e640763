/*
 * Checks rigid bodies through whole scene objects: boxes fall, collide, are pushed, sit below one
 * another in a hierarchy and are tied by a joint. The fixture holds the World, its static helpers
 * build the objects, world.Frames lets time pass, and the tests then read positions or the
 * collisions a listener has gathered. Expected values come from simple mechanics at 0.02 s a
 * frame, with tolerances wide enough for stepwise integration.
 */
#include <gmock/gmock.h>

#include "platform/physics/contacts.h"
#include "platform/physics/joint.h"
#include "platform/physics/physics.h"
#include "platform/physics/rigid_body.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace platform {
namespace {

// Stores copies of the collisions, so a test can look at their contact points after the frames
// have run.
struct HitListener : Component {
    std::vector<Collision> entered;
    int exits = 0;
    void OnCollisionEnter(const Collision& collision) override { entered.push_back(collision); }
    void OnCollisionExit(const Collision&) override { ++exits; }
    FIELDS_OF(HitListener, Component)
};

struct RigidBodyTest : testing::Test {
    World world;

    // The position is the middle of the box: one 2 high at y -1 has its top at y 0. Without a
    // RigidBody it stays where it is and can serve as a floor.
    static Ref<SceneObject> MakeBox(std::string name, Vector3 position, Vector3 size) {
        auto object = SceneObject::Create(std::move(name));
        object->place().SetPosition(position);
        object->AddComponent<BoxCollider>()->SetSize(size);
        object->AddComponent<HitListener>();
        return object;
    }
    static Ref<RigidBody> MakeCrate(Vector3 position) {
        return MakeBox("crate", position, {1, 1, 1})->AddComponent<RigidBody>();
    }
    static Vector3 At(Ref<RigidBody> body) { return body->transform()->position(); }
};

TEST_F(RigidBodyTest, FallsComesToRestAndTellsWhatItHit) {
    auto floor = MakeBox("floor", {0, -1, 0}, {20, 2, 20});
    auto crate = MakeCrate({0, 3, 0});
    world.Frames(10);
    // Ten frames are 0.2 s, a fall of 0.196. Summing the speed step by step gives 9.81 * 0.02 *
    // 0.02 * 55 = 0.216 instead, which the tolerance covers.
    EXPECT_NEAR(At(crate).y, 3 - 9.81f * 0.2f * 0.2f / 2, 0.05);
    world.Frames(200);
    EXPECT_NEAR(At(crate).y, 0.5, 0.02);
    EXPECT_TRUE(physics::Raycast({0, 0.5f, -5}, Forward, 9)); // seen where it lies

    auto hits = crate->gameObject()->GetComponent<HitListener>();
    ASSERT_FALSE(hits->entered.empty());
    EXPECT_EQ(hits->entered[0].collider->gameObject(), floor);
    ASSERT_FALSE(hits->entered[0].points.empty());
    // The normal points towards the listener's own object: up for the crate, down for the floor
    // below.
    EXPECT_NEAR(hits->entered[0].points[0].normal.y, 1, 0.01);
    EXPECT_NEAR(hits->entered[0].points[0].position.y, 0, 0.05);
    auto floorHits = floor->GetComponent<HitListener>();
    ASSERT_FALSE(floorHits->entered.empty());
    EXPECT_NEAR(floorHits->entered[0].points[0].normal.y, -1, 0.01);

    floor->SetActive(false); // nothing holds it any more
    world.Frames(50);
    // One second of free fall from 0.5 ends near -4.4; a crate left asleep in mid-air would fail
    // here.
    EXPECT_LT(At(crate).y, -2);
}

TEST_F(RigidBodyTest, IsMovedByForcesUnlessKinematic) {
    auto crate = MakeCrate({0, 0, 0});
    crate->SetGravity(false);
    crate->mass = 1;
    crate->AddForce({50, 0, 0}); // during one step of 0.02 s
    world.Frames(50);
    // A force of 50 for 0.02 s gives mass 1 a speed of 1, so one second covers 1. Had the force
    // gone on, it would be about 25.
    EXPECT_NEAR(At(crate).x, 1, 0.05);
    crate->SetVelocity({0, 0, 2});
    world.Frames(50);
    EXPECT_NEAR(At(crate).z, 2, 0.05);

    crate->AddImpulseAt({0, 0, 1}, At(crate) + Vector3{0.5f, 0, 0}); // beside the middle: it turns, too
    world.Frames(5);
    // DeltaAngle allows for the wrap at 360, so a turn of -17 reported as 343 counts as 17.
    EXPECT_GT(std::abs(DeltaAngle(crate->transform()->eulerAngles().y, 0)), 5);

    crate->SetKinematic(true);
    crate->transform()->SetPosition({7, 7, 7});
    crate->AddForce({500, 0, 0});
    world.Frames(5);
    EXPECT_EQ(At(crate), Vector3(7, 7, 7));
    crate->SetKinematic(false);
    world.Frames(5);
    // Gravity is still off, so movement here would mean that the force or an earlier speed came
    // back.
    EXPECT_EQ(At(crate), Vector3(7, 7, 7));
    crate->SetGravity(true);
    crate->transform()->SetPosition({-7, 7, 7}); // a loose one can be put elsewhere as well
    world.Frames(5);
    EXPECT_NEAR(At(crate).x, -7, 0.01);
    EXPECT_LT(At(crate).y, 7);
}

TEST_F(RigidBodyTest, BodiesBelowAnotherMoveByThemselves) {
    MakeBox("floor", {0, -1, 0}, {20, 2, 20});
    auto body = SceneObject::Create("body");
    body->place().SetPosition({0, 2, 0});
    std::vector<Ref<RigidBody>> bones;
    for (float x : {-1.f, 1.f}) {
        auto bone = MakeCrate({x, 2, 0});
        // The second crate hangs below the first, so its own fall must not be added to that of its
        // parent.
        bone->transform()->SetParent(bones.empty() ? body->transform() : bones[0]->transform());
        bones.push_back(bone);
    }
    // SetParent keeps the place in the world, so this is (2, 0, 0).
    auto pose = bones[1]->transform()->localPosition();
    world.Frames(200);
    for (auto& bone : bones) EXPECT_NEAR(At(bone).y, 0.5, 0.03);
    EXPECT_NEAR(At(bones[1]).x - At(bones[0]).x, 2, 0.1);

    for (auto& bone : bones) bone->SetKinematic(true); // back to where it stood
    bones[1]->transform()->SetLocalPosition(pose);
    bones[0]->transform()->SetPosition({5, 2, 0});
    world.Frames(20);
    EXPECT_NEAR(At(bones[0]).y, 2, 1e-4);
    EXPECT_NEAR(Distance(bones[1]->transform()->localPosition(), pose), 0, 1e-4);
}

TEST_F(RigidBodyTest, AJointHoldsTwoLooseBodiesTogether) {
    // Boxes 1 high with middles 1.2 apart leave a gap of 0.2. The anchor lies in its centre at y
    // -0.6, which is 0.6 above b and 0.6 below a.
    auto a = MakeCrate({0, 0, 0}), b = MakeCrate({0, -1.2f, 0});
    auto joint = b->gameObject()->AddComponent<Joint>();
    joint->anchor = {0, 0.6f, 0};
    joint->other = a;
    a->SetVelocity({8, 0, 0});
    world.Frames(100);
    auto gap = [&] {
        return Distance(a->transform()->TransformPoint({0, -0.6f, 0}), b->transform()->TransformPoint({0, 0.6f, 0}));
    };
    EXPECT_LT(gap(), 0.1f);
    EXPECT_GT(At(b).x, 2);
    joint->SetEnabled(false);
    a->SetVelocity({8, 0, 0});
    world.Frames(100);
    EXPECT_GT(gap(), 2);
    joint->SetEnabled(true);
    // Lets the joint take hold again before one of its two bodies goes away.
    world.Frame();
    a->gameObject()->Destroy();
    world.Frames(2);
    EXPECT_TRUE(b);
}

} // namespace
} // namespace platform

RECORD(platform::HitListener)
