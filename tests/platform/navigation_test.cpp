/*
 * Asks for ways over navigation planes while planes and obstacles are added, moved, switched off
 * and destroyed. FindPath must answer for the scene as it is at the call. An empty path means that
 * no mesh serves the request, whereas a goal that is blocked gives a path to a place near it.
 * LengthOf and DepthIn measure the result, so the tests ask for short and clear ways and not for
 * certain corners.
 */
#include <gmock/gmock.h>

#include "platform/core/random.h"
#include "platform/navigation/navigation.h"
#include "platform/scene/object.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using navigation::FindPath;
using testing::IsEmpty;
using testing::Not;

struct NavigationTest : testing::Test {
    World world;
    // Made before anything that a test adds, which makes it the older plane wherever there are
    // two.
    Ref<NavigationPlane> plane = SceneObject::Create("plane")->AddComponent<NavigationPlane>();

    Ref<NavigationObstacle> AddObstacle(Vector3 position, Vector3 size, float heading = 0) {
        auto object = SceneObject::Create("obstacle");
        object->place().SetPosition(position);
        object->place().SetEulerAngles({0, heading, 0});
        auto obstacle = object->AddComponent<NavigationObstacle>();
        obstacle->SetSize(size);
        return obstacle;
    }
};

// Gives 0 for an empty path, so a test that expects a short way has to rule that out separately.
float LengthOf(const std::vector<Vector3>& path) {
    float length = 0;
    for (size_t i = 1; i < path.size(); ++i) length += Distance(path[i - 1], path[i]);
    return length;
}

// How deep a way gets into an upright box.
float DepthIn(const std::vector<Vector3>& path, const NavigationObstacle& obstacle) {
    // Starting from 0 means that a way outside the box gives exactly 0, never less. An empty path
    // gives 0 too.
    float deepest = 0;
    for (size_t i = 1; i < path.size(); ++i)
        for (float t = 0; t <= 1; t += 0.01f) {
            // Works in the obstacle's own space, so its heading counts. The depth is the distance
            // to the nearest side: in a box of 6 by 1, the point (1, 0, 0.2) is 2 from one side
            // and 0.3 from the other, which gives 0.3.
            Vector3 local = obstacle.transform()->InverseTransformPoint(Lerp(path[i - 1], path[i], t));
            deepest = std::max(
                deepest, std::min(obstacle.size.x / 2 - std::abs(local.x), obstacle.size.z / 2 - std::abs(local.z)));
        }
    return deepest;
}

TEST_F(NavigationTest, TheMeshMovesWithItsPlane) {
    auto path = FindPath({-5, 0, -5}, {5, 0, 5});
    ASSERT_GE(path.size(), 2u);
    EXPECT_NEAR(Distance(path.front(), {-5, 0, -5}), 0, 0.01);
    EXPECT_NEAR(Distance(path.back(), {5, 0, 5}), 0, 0.01);

    plane->transform()->SetPosition({100, 2, 0});
    // The old places are now far from the mesh, and the answer is no way at all rather than one
    // from the nearest ground.
    EXPECT_THAT(FindPath({-5, 0, -5}, {5, 0, 5}), IsEmpty());
    path = FindPath({95, 2, -5}, {105, 2, 5});
    ASSERT_THAT(path, Not(IsEmpty()));
    EXPECT_NEAR(Distance(path.back(), {105, 2, 5}), 0, 0.01);

    plane->gameObject()->SetActive(false);
    EXPECT_THAT(FindPath({95, 2, -5}, {105, 2, 5}), IsEmpty());
}

TEST_F(NavigationTest, AWidePlaneLeadsFromEndToEndAndComesBeforeAnOlderOne) {
    Ref<NavigationPlane> wide = SceneObject::Create("wide")->AddComponent<NavigationPlane>();
    wide->size = {100, 100};
    // Reaches from z = -20 to 20 on a plane that ends at 50, so the way must go round one of its
    // ends.
    auto wall = AddObstacle({-18, 0, 0}, {2, 1, 40});
    Vector3 from{-45, 0, 3}, to{45, 0, -3}, beyondTheOlder{17, 0, 0};
    auto around = FindPath(from, to);
    ASSERT_THAT(around, Not(IsEmpty()));
    EXPECT_NEAR(Distance(around.back(), to), 0, 0.01);
    EXPECT_LE(DepthIn(around, *wall), 0);
    // Both planes lie under the start, but the goal is meant to be out of the older one's reach,
    // so a path that ends there exactly was found on the newer one.
    EXPECT_NEAR(Distance(FindPath({}, beyondTheOlder).back(), beyondTheOlder), 0, 0.01);
}

TEST_F(NavigationTest, APlaneWithoutRoomForAUnitHasNoWays) {
    plane->size = {0.5f, 0.5f};
    LogCapture log;
    EXPECT_THAT(FindPath({0, 0, 0}, {0.1f, 0, 0}), IsEmpty());
    EXPECT_TRUE(log.HasError("no navigation mesh"));
}

TEST_F(NavigationTest, AWayLeadsAroundAnObstacleWhileItIsOn) {
    // Turned by 45 degrees, its long side lies square across the diagonal from (-3, -3) to (3, 3)
    // and blocks the straight way.
    auto crate = AddObstacle({0, 0, 0}, {6, 1, 1}, 45);
    Vector3 from{-3, 0, -3}, to{3, 0, 3};
    auto around = FindPath(from, to);
    EXPECT_EQ(DepthIn(around, *crate), 0);
    EXPECT_GT(LengthOf(around), Distance(from, to) + 0.1f);
    crate->SetEnabled(false);
    EXPECT_NEAR(LengthOf(FindPath(from, to)), Distance(from, to), 0.01);
    crate->SetEnabled(true);
    EXPECT_EQ(DepthIn(FindPath(from, to), *crate), 0);
    // Moving it off the way must open the ground just as switching it off did.
    crate->transform()->SetPosition({0, 0, 10});
    EXPECT_NEAR(LengthOf(FindPath(from, to)), Distance(from, to), 0.01);
}

TEST_F(NavigationTest, WhatStoodBesideABrokenCrateIsStillInTheWay) {
    for (bool isFirst : {false, true}) {
        // The two boxes end at 0.575 and begin at 0.825, a gap of only 0.25, so the ground that
        // they block for a unit runs together.
        auto one = AddObstacle({0, 0, 0}, {1.15f, 1, 1.15f}), other = AddObstacle({1.4f, 0, 0}, {1.15f, 1, 1.15f});
        auto left = isFirst ? other : one, broken = isFirst ? one : other;
        float at = left->transform()->position().x;
        // Searches once with both in place, so that the switch below changes ground that is
        // already in use.
        FindPath({-5, 0, 0}, {5, 0, 0}, 0.65f);
        broken->SetEnabled(false);
        // Nine ways cross the place of the one that is left, from one unit before its middle to
        // one unit behind.
        for (float x = -1; x <= 1; x += 0.25f) {
            auto path = FindPath({at + x, 0, -5}, {at + x, 0, 5}, 0.65f);
            EXPECT_EQ(DepthIn(path, *left), 0) << x;
        }
        one->gameObject()->Destroy();
        other->gameObject()->Destroy();
    }
}

TEST_F(NavigationTest, AGoalThatCantBeReachedIsApproached) {
    auto rock = AddObstacle({5, 0, 0}, {2, 1, 2});
    // The goal lies inside the rock, whose near side is at x = 4, so the way ends shortly before
    // that side.
    auto path = FindPath({-5, 0, 0}, {4.5f, 0, 0});
    ASSERT_THAT(path, Not(IsEmpty()));
    EXPECT_EQ(DepthIn(path, *rock), 0);
    EXPECT_NEAR(path.back().x, 3.7f, 0.5f);

    // Two walls stand at x = -12 and -4 and two at z = -4 and 4; being 9 long, they overlap at the
    // corners and leave no gap.
    for (float side : {-4.f, 4.f}) { // a pen around the goal
        AddObstacle({-8 + side, 0, 0}, {1, 1, 9});
        AddObstacle({-8, 0, side}, {9, 1, 1});
    }
    path = FindPath({0, 0, 0}, {-8, 0, 0});
    ASSERT_THAT(path, Not(IsEmpty()));
    // The near wall's outer side is at x = -3.5, which is 4.5 from the goal, and the way stops a
    // little before it.
    EXPECT_NEAR(Distance(path.back(), {-8, 0, 0}), 5, 0.6f);
}

TEST_F(NavigationTest, WaysAreShortAndClearAmongManyObstacles) {
    std::vector<Ref<NavigationObstacle>> obstacles;
    // Ten columns 3 apart and eight rows 3.6 apart, each box turned 17 degrees further than the
    // one before.
    for (int i = 0; i < 80; ++i) // more than there are kinds of ground
        obstacles.push_back(AddObstacle({(i % 10) * 3 - 13.5f, 0, (i / 10) * 3.6f - 12.6f}, {1, 1, 1}, i * 17.f));
    // Switches off 27 of the 80, so that ground given back lies among ground still blocked.
    for (size_t i = 0; i < obstacles.size(); i += 3) obstacles[i]->SetEnabled(false);
    for (int i = 0; i < 200; ++i) {
        // Both ends lie beyond the outermost rows at z = -12.6 and 12.6, so each way crosses the
        // whole field.
        Vector3 from{random::Range(-15.f, 15.f), 0, -14.8f}, to{random::Range(-15.f, 15.f), 0, 14.8f};
        auto path = FindPath(from, to);
        ASSERT_THAT(path, Not(IsEmpty()));
        EXPECT_NEAR(Distance(path.back(), to), 0, 0.5);
        // For a straight distance of 30 this allows 35.5, enough for bends around boxes but not
        // for a detour around the field.
        EXPECT_LT(LengthOf(path), Distance(from, to) * 1.15f + 1);
        for (auto& obstacle : obstacles)
            EXPECT_TRUE(!obstacle->Enabled() || DepthIn(path, *obstacle) == 0) << DepthIn(path, *obstacle);
    }
}

} // namespace
} // namespace platform
