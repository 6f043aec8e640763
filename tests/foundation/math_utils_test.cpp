/*
 * Checks the helpers for angles, turning, facings, number packing and scene queries against worked
 * results. Facings on the ground are in radians with 0 along x and pi/2 along z, while object
 * rotations are in degrees with 0 along z, so some cases convert between the two. The last test
 * needs a World, as it looks at real objects.
 */
#include <gmock/gmock.h>

#include "foundation/math_utils.h"
#include "platform/physics/character_controller.h"
#include "platform/render/camera.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using platform::Pi;
using platform::Vector3;

TEST(MathUtils, BringsAnglesIntoRange) {
    struct {
        float angle, within180, easy;
    } cases[] = {
        {540, 180, 180}, {-190, 170, 170}, {-180, -180, 180},   {-30, -30, 330},
        {360, 0, 0},     {725, 5, 5},      {-1e-9f, -1e-9f, 0},
    };
    for (auto& c : cases) {
        EXPECT_FLOAT_EQ(MathUtils::to180(c.angle), c.within180) << c.angle;
        // This range runs from 0 up to but not including 360. The tiny negative angle plus 360
        // rounds to 360 in single precision, which still has to come out as 0.
        EXPECT_FLOAT_EQ(MathUtils::GetEasyAngle(c.angle), c.easy) << c.angle;
    }
    EXPECT_FLOAT_EQ(MathUtils::GetEasyRadian(-Pi / 2), 1.5f * Pi);
    // A full turn in radians is kept, where 360 degrees becomes 0.
    EXPECT_FLOAT_EQ(MathUtils::GetEasyRadian(6.2831855f), 6.2831855f);
}

TEST(MathUtils, ArcsMayCrossZero) {
    EXPECT_TRUE(MathUtils::IsInArc(10, 350, 20));
    EXPECT_FALSE(MathUtils::IsInArc(180, 350, 20));
    EXPECT_TRUE(MathUtils::IsInArc(20, 10, 20));
    // From (1, 1) the point (5, 0) lies at about -14 degrees, within 30 of heading 0 but not of
    // 180.
    EXPECT_TRUE(MathUtils::IsInArcFOV(1, 1, 60, 0, 5, 0));
    EXPECT_FALSE(MathUtils::IsInArcFOV(1, 1, 60, 180, 5, 0));
}

TEST(MathUtils, TurnsTheShorterWayAndStopsAtTheGoal) {
    struct {
        float from, to, result;
    } cases[] = {
        {0, 1, Pi / 6}, {1, 0, 1 - Pi / 6}, {0.1f, 6.2f, 6.2f}, {0, 0.5f, 0.5f}, {0.2f, 5, 0.2f - Pi / 6},
    };
    // 60 degrees a second for 0.5 seconds is pi/6, about 0.52. From 0.1 to 6.2 the short way
    // through zero is about 0.18, so the goal is reached; from 0.2 to 5 it runs backwards, and the
    // result stays negative.
    for (auto& c : cases)
        EXPECT_FLOAT_EQ(MathUtils::TurnTo(c.from, c.to, 60, 0.5f), c.result) << c.from << " to " << c.to;
}

TEST(MathUtils, FacingsAgreeWithHeadings) {
    float facing = MathUtils::RotationToFacing({0, 90, 0}); // looks along x
    EXPECT_NEAR(facing, 0, 1e-6);
    EXPECT_FLOAT_EQ(MathUtils::GroundAngle({1, 5, 1}, {1, 0, 3}), Pi / 2);
    Vector3 ahead = MathUtils::RotateRootMotion(facing, {0, 1, 2});
    EXPECT_EQ(ahead, Vector3(2, 1, 0));
}

TEST(MathUtils, PacksNumbersForTheServer) {
    EXPECT_EQ(MathUtils::PackFloat(1.239f), 123);
    EXPECT_EQ(MathUtils::PackFloat(-1.239f), -123);
    // In double precision 0.29f times 100 falls just below 29 and would be cut to 28.
    EXPECT_EQ(MathUtils::PackFloat(0.29f), 29); // single precision throughout
    EXPECT_FLOAT_EQ(MathUtils::UpackFloat(123), 1.23f);
    EXPECT_FLOAT_EQ(MathUtils::UnpackTimeFloat(1500), 1.5f);
    // Halves go away from zero, not to the even neighbour.
    EXPECT_EQ(MathUtils::RoundToInt(-0.5f), -1);
    EXPECT_EQ(MathUtils::RoundToInt(2.5f), 3);
}

TEST(MathUtils, LooksAtTheScene) {
    World world;
    auto object = platform::SceneObject::Create("x");
    auto transform = object->transform();
    EXPECT_TRUE(MathUtils::IsTransformActive(transform));
    transform->SetPosition({-99999, 0, -99999});
    EXPECT_TRUE(MathUtils::IsTransformActive(transform));
    // x and z alone were not enough; all three coordinates have to hold this value.
    transform->SetPosition({-99999, -99999, -99999});
    EXPECT_FALSE(MathUtils::IsTransformActive(transform));
    transform->SetPosition({0, 0, 0});
    object->SetActive(false);
    EXPECT_FALSE(MathUtils::IsTransformActive(transform));
    EXPECT_FALSE(MathUtils::IsTransformActive(nullptr));

    auto floor = platform::SceneObject::Create("floor");
    floor->AddComponent<platform::BoxCollider>();
    floor->transform()->SetPosition({0, -50, 0});
    auto unit = platform::SceneObject::Create("unit")->AddComponent<platform::CharacterController>();
    EXPECT_TRUE(MathUtils::CheckGround({0, 0, 0}, unit));
    EXPECT_FALSE(MathUtils::CheckGround({5, 0, 0}, unit));
    floor->GetComponent<platform::BoxCollider>()->SetTrigger(true);
    EXPECT_FALSE(MathUtils::CheckGround({0, 0, 0}, unit));

    platform::SceneObject::Create("camera")->AddComponent<platform::Camera>();
    EXPECT_TRUE(MathUtils::IsInCamera({0, 0, 10}));
    EXPECT_FALSE(MathUtils::IsInCamera({100, 0, 10}));
}

} // namespace
} // namespace Tessar
