/*
 * Checks the ways that FindWay returns, first in a small corner built of boxes and then between
 * random places of a city. A way is a list of points. In the corner it has to lead out through the
 * only opening; in the city its last point has to be near the goal.
 */
#include "app/players/way_finder.h"

#include "app/transition_helper.h"
#include "platform/core/random.h"
#include "platform/physics/collider.h"
#include "platform/scene/object.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/world.h"
#include "units/walk.h"

namespace Tessar {
namespace {

using platform::Vector3;

// Height is left out: only x and z are compared, and the end may be up to 1 unit off. An empty way
// leads nowhere.
bool LeadsTo(const std::vector<Vector3>& way, Vector3 goal) {
    return !way.empty() && glm::distance(platform::Vector2(way.back().x, way.back().z), {goal.x, goal.z}) < 1;
}

TEST(WayFinderTest, LeadsOutOfACornerThroughANarrowGap) {
    World world;
    auto put = [](Vector3 center, Vector3 size) {
        auto prop = platform::SceneObject::Create("Prop");
        prop->transform()->SetPosition(center);
        prop->AddComponent<platform::BoxCollider>()->SetSize(size);
    };
    put({0, 1, -1}, {4, 2, 0.4f}); // the gap is in front of him, 0.8 wide
    put({-1.8f, 1, 0.5f}, {0.4f, 2, 3});
    put({1.8f, 1, 0.5f}, {0.4f, 2, 3});
    // This wall reaches from -2 to -0.15 and the next from 0.65 to 2, which leaves the 0.8 between
    // them.
    put({-1.075f, 1, 2}, {1.85f, 2, 0.4f});
    put({1.325f, 1, 2}, {1.35f, 2, 0.4f});
    world.Frame();
    // The second goal lies behind the back wall. Even then the way must first go forward, out of
    // the gap and past z = 2.5.
    for (Vector3 goal : {Vector3(0, 0, 12), Vector3(0, 0, -12)}) {
        auto way = FindWay(Vector3(0), goal);
        ASSERT_FALSE(way.empty());
        EXPECT_TRUE(std::ranges::any_of(way, [](auto& place) { return place.z > 2.5f; })) << "he stays in the corner";
    }
}

using CityWaysTest = InTheHall;

TEST_F(CityWaysTest, LeadFromAnywhereToAnywhere) {
    TransitionHelper::ToNewCity(5);
    ASSERT_TRUE(StandsFreeIn(SceneType::City));
    // These places were all reached on foot from the hero, so a way between any two of them can be
    // expected.
    auto places = Walk::From(hero->transform()->position(), 150).places;
    auto any = [&] { return places[static_cast<size_t>(platform::random::Range(0, static_cast<int>(places.size())))]; };
    for (int i = 0; i < 20; ++i) {
        auto from = any(), to = any();
        EXPECT_TRUE(LeadsTo(FindWay(from, to), to))
            << "from " << from.x << " " << from.z << " to " << to.x << " " << to.z;
    }
}

} // namespace
} // namespace Tessar
