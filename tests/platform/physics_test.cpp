/*
 * Checks trigger contacts, shape overlaps, rays and sweeps against colliders built in code.
 * Toucher components write what they hear into one shared list; Step empties it, runs one frame
 * and returns it, so an expectation sees the contacts of that frame alone. Ray and sweep tests ask
 * physics directly and need no frame. The overlap test compares physics::Overlap with a slow
 * search for the least distance. The order of names matters: within a pair, and among equally
 * distant hits, the older collider comes first.
 */
#include <gmock/gmock.h>

#include "platform/core/random.h"
#include "platform/physics/contacts.h"
#include "platform/physics/physics.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// It is enough that one of two rows names the other: Unit lists Bullet under "touches" while
// Bullet's row doesn't list Unit, and the two still meet. Still and Wall lack "moves", so a pair
// made of these alone brings no contact.
constexpr const char* Layers = R"({"layers": [
    {"number": 0, "name": "Still"},
    {"number": 1, "name": "Unit", "moves": true, "blockedBy": ["Still", "Wall"], "touches": ["Still", "Bullet"]},
    {"number": 2, "name": "Bullet", "moves": true, "touches": ["Bullet", "Wall"]},
    {"number": 3, "name": "Wall"},
    {"number": 4, "name": "Other", "moves": true}
]})";
// The values must equal the "number" entries above, for they go to SetLayer and are shifted into
// layer masks: 1 << Unit is 2.
enum { Still, Unit, Bullet, Wall, Other };

std::vector<std::string> told;

// Writes down its contacts as "hero+zone", "hero=zone" and "hero-zone".
struct Toucher : Component {
    std::function<void()> onEnter, onExit;
    void Tell(char what, Ref<Collider> other) {
        told.push_back(gameObject()->name() + what + other->gameObject()->name());
    }
    void OnTriggerEnter(Ref<Collider> other) override {
        Tell('+', other);
        // Runs after Tell, so the line is written even if the callback switches off or destroys
        // one of the two objects.
        if (onEnter) onEnter();
    }
    void OnTriggerStay(Ref<Collider> other) override { Tell('=', other); }
    void OnTriggerExit(Ref<Collider> other) override {
        Tell('-', other);
        if (onExit) onExit();
    }
    // Solid contacts have marks of their own, '!' here and '.' at the end, so that they can't pass
    // for trigger contacts in an expected list.
    void OnCollisionEnter(const Collision& collision) override {
        Tell('!', collision.collider);
        collisions.push_back(collision);
    }
    void OnCollisionExit(const Collision& collision) override { Tell('.', collision.collider); }
    std::vector<Collision> collisions;
    FIELDS_OF(Toucher, Component)
};

struct PhysicsTest : testing::Test {
    World world{{{"Assets/Settings/Layers.asset", Layers}}};
    // The list is global and outlives the fixture, so lines of the test before would otherwise
    // still stand in it.
    void SetUp() override { told.clear(); }
    // Returns a copy, which stays as it is when the next step clears the list.
    std::vector<std::string> Step() {
        told.clear();
        world.Frame();
        return told;
    }
    // Layer, position and Toucher are in place before the collider is added. T must be a collider
    // type, as SetTrigger is called on it. The collider is returned, and its object is reached
    // through gameObject().
    template <class T> Ref<T> Make(std::string name, int layer, Vector3 position, bool trigger = false) {
        auto object = SceneObject::Create(std::move(name));
        object->SetLayer(layer);
        object->place().SetPosition(position);
        object->AddComponent<Toucher>();
        auto collider = object->AddComponent<T>();
        collider->SetTrigger(trigger);
        return collider;
    }
    // Solid and on the Wall layer unless told otherwise, which is what the ray tests need: a ray
    // passes over triggers by default.
    Ref<BoxCollider> MakeBox(std::string name, Vector3 position, Vector3 size, int layer = Wall, bool trigger = false) {
        auto box = Make<BoxCollider>(std::move(name), layer, position, trigger);
        box->SetSize(size);
        return box;
    }
    static Ref<Toucher> On(Ref<Collider> collider) { return collider->gameObject()->GetComponent<Toucher>(); }
};

// ---- contacts

TEST_F(PhysicsTest, AContactBeginsGoesOnAndEndsForBothSides) {
    // The zone is made first and is thus the older one, so its side is told first in each of the
    // lists below. The hero starts 5 away, which gives a step without contact before the first
    // one.
    Make<BoxCollider>("zone", Still, {0, 0, 0}, true);
    auto hero = Make<CapsuleCollider>("hero", Unit, {5, 0, 0});
    EXPECT_THAT(Step(), IsEmpty());
    hero->transform()->SetPosition({0, 0, 0});
    EXPECT_THAT(Step(), ElementsAre("zone+hero", "hero+zone"));
    EXPECT_THAT(Step(), ElementsAre("zone=hero", "hero=zone"));
    On(hero)->SetEnabled(false); // it hears of contacts all the same
    EXPECT_THAT(Step(), ElementsAre("zone=hero", "hero=zone"));
    hero->transform()->SetPosition({5, 0, 0});
    EXPECT_THAT(Step(), ElementsAre("zone-hero", "hero-zone"));
}

TEST_F(PhysicsTest, TheLayerTableSaysWhoMeetsWhom) {
    struct Case {
        int layerA;
        bool triggerA;
        int layerB;
        bool triggerB;
        bool meet;
    };
    // Two trigger volumes meet if both are on moving layers (Bullet with Bullet), but not if one
    // stands still (Bullet with a trigger on Wall). Bullet and Still don't name each other, nor do
    // Unit and Other, so these pairs stay silent although they overlap.
    for (auto& c : {Case{Unit, false, Still, true, true}, Case{Unit, false, Still, false, false},  // two solids
                    Case{Still, true, Still, false, false}, Case{Still, true, Still, true, false}, // nothing that moves
                    Case{Bullet, true, Unit, false, true}, // named by the other side only
                    Case{Bullet, true, Wall, false, true}, Case{Bullet, true, Wall, true, false}, // a still volume
                    Case{Bullet, true, Bullet, true, true}, Case{Bullet, true, Still, false, false},
                    Case{Unit, false, Other, true, false}}) {
        // The shapes overlap in the same way in every case, so only layers and trigger flags can
        // decide the outcome.
        auto a = Make<SphereCollider>("a", c.layerA, {0, 0, 0}, c.triggerA);
        auto b = Make<BoxCollider>("b", c.layerB, {0.5f, 0, 0}, c.triggerB);
        EXPECT_EQ(!Step().empty(), c.meet) << c.layerA << c.triggerA << c.layerB << c.triggerB;
        // Both must go before the next case, or a contact that goes on would be told there and
        // make a silent case fail. Destroying them brings no exit lines either.
        a->gameObject()->Destroy();
        b->gameObject()->Destroy();
    }
}

TEST_F(PhysicsTest, SwitchingOffEndsAContactInSilenceAndSwitchingOnBeginsItAgain) {
    auto zone = Make<BoxCollider>("zone", Still, {0, 0, 0}, true);
    auto hero = Make<CapsuleCollider>("hero", Unit, {0, 0, 0});
    // Age counts from the last switching on, not from creation. Once the zone has been off and on
    // again the hero is the older one and is told first; after the hero's own switching the zone
    // leads again.
    auto enter = ElementsAre("zone+hero", "hero+zone"), enterAfterHero = ElementsAre("hero+zone", "zone+hero");
    EXPECT_THAT(Step(), enter);

    zone->gameObject()->SetActive(false);
    EXPECT_THAT(Step(), IsEmpty());
    zone->gameObject()->SetActive(true);
    EXPECT_THAT(Step(), enterAfterHero);
    hero->SetEnabled(false);
    // No step falls between off and on, yet the contact must begin anew with '+' and not go on
    // with '='.
    hero->SetEnabled(true); // between two steps
    EXPECT_THAT(Step(), enter);
    hero->gameObject()->SetLayer(Other);
    EXPECT_THAT(Step(), IsEmpty());
    hero->gameObject()->SetLayer(Unit);
    EXPECT_THAT(Step(), enter);
    // Takes away only the collider. The object and its Toucher remain, so the silence that follows
    // comes from the missing collider. The next "hero" is a second object.
    hero->gameObject()->RemoveComponent(hero);
    EXPECT_THAT(Step(), IsEmpty());
    hero = Make<CapsuleCollider>("hero", Unit, {0, 0, 0});
    EXPECT_THAT(Step(), enter);
    zone->gameObject()->Destroy();
    EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(PhysicsTest, AHandlerMaySwitchOffWhatElseWasTouched) {
    auto zone = Make<BoxCollider>("first", Still, {0, 0, 0}, true);
    auto second = Make<BoxCollider>("second", Still, {0, 0, 0}, true);
    Make<CapsuleCollider>("hero", Unit, {0, 0, 0});
    // The hero touches both zones in the same step, and this callback runs while contacts are
    // being told. The pair with "second" must then be dropped, although it was overlapping when
    // the step began.
    On(zone)->onEnter = [&] { second->gameObject()->SetActive(false); };
    EXPECT_THAT(Step(), ElementsAre("first+hero", "hero+first"));
    second->gameObject()->SetActive(true);
    // The contact with "first" merely goes on, so its callback doesn't run again and "second"
    // stays on. Having just been switched on, "second" is younger than the hero and is told after
    // it.
    EXPECT_THAT(Step(), ElementsAre("first=hero", "hero=first", "hero+second", "second+hero"));

    auto third = Make<BoxCollider>("third", Still, {0, 0, 0}, true);
    // The object destroys itself inside its own handler. The step after that must tell neither '='
    // nor '-' for it.
    On(third)->onEnter = [&] { third->gameObject()->Destroy(); };
    EXPECT_THAT(Step(), testing::Contains("third+hero"));
    EXPECT_THAT(Step(), ElementsAre("first=hero", "hero=first", "hero=second", "second=hero"));
}

TEST_F(PhysicsTest, WhatIsLeftIsToldBeforeWhatIsEntered) {
    Make<BoxCollider>("near", Still, {0, 0, 0}, true);
    Make<BoxCollider>("far", Still, {3, 0, 0}, true);
    auto hero = Make<CapsuleCollider>("hero", Unit, {3, 0, 0});
    // The result isn't needed: this step only establishes the contact with "far", so that there is
    // one to leave.
    Step();
    hero->transform()->SetPosition({0, 0, 0});
    // The exit comes first although "near" is older than "far": age orders neither exits against
    // entries nor the other way round.
    EXPECT_THAT(Step(), ElementsAre("far-hero", "hero-far", "near+hero", "hero+near"));
}

TEST_F(PhysicsTest, CollidersFollowTheirObjectsAndSizes) {
    auto zone = Make<BoxCollider>("zone", Still, {0, 0, 0}, true);
    auto hero = Make<SphereCollider>("hero", Unit, {3, 0, 0});
    hero->SetRadius(0.1f);
    // Switching the zone off and on drops the old contact in silence. Without it, a pair that just
    // parted would still tell its '-' lines, and meets would return true for shapes that are
    // apart.
    auto meets = [&] {
        zone->SetEnabled(false);
        zone->SetEnabled(true);
        return !Step().empty();
    };
    EXPECT_FALSE(meets());
    // Half of 7 is 3.5, which reaches the hero at 3. Turned by 90 degrees about y, the long side
    // runs along z and only 0.1 is left along x.
    zone->SetSize({7, 1, 0.2f});
    EXPECT_TRUE(meets());
    zone->transform()->SetEulerAngles({0, 90, 0});
    EXPECT_FALSE(meets());
    zone->transform()->SetEulerAngles({0, 0, 0});
    zone->SetSize({1, 1, 1});
    zone->SetCenter({1, 0, 0});
    EXPECT_FALSE(meets());
    // The scale stretches the centre as well as the size. Before, the box spans 0.5 to 1.5 along
    // x; three times that is 1.5 to 4.5, which holds the hero at 3.
    zone->transform()->SetLocalScale({3, 1, 1});
    EXPECT_TRUE(meets());
    auto holder = SceneObject::Create("holder");
    zone->transform()->SetParent(holder->transform());
    // Moves only the parent; the zone must follow to -7.5 to -4.5.
    holder->place().SetPosition({-9, 0, 0});
    EXPECT_FALSE(meets());
}

TEST_F(PhysicsTest, VeryLargeCollidersAreMetEverywhere) {
    MakeBox("land", {0, 0, 0}, {300, 1, 300}, Still, true);
    // Inside the land, which reaches 150 each way, but about 198 from the origin and so outside
    // the giant's radius of 120.
    auto hero = Make<CapsuleCollider>("hero", Unit, {140, 0, -140});
    auto giant = Make<SphereCollider>("giant", Bullet, {0, 0, 0}, true);
    giant->SetRadius(120);
    EXPECT_THAT(Step(), ElementsAre("land+hero", "hero+land"));
    // About 85 from the origin, now within both. The giant was made after the hero, so the hero's
    // side is told first.
    hero->transform()->SetPosition({60, 0, 60});
    EXPECT_THAT(Step(), ElementsAre("land=hero", "hero=land", "hero+giant", "giant+hero"));
    hero->transform()->SetPosition({400, 0, 0});
    EXPECT_THAT(Step(), ElementsAre("land-hero", "hero-land", "hero-giant", "giant-hero"));
}

// ---- shapes

// The least distance of two shapes by trying out points of one against the other; negative when they overlap.
float TriedOutDistance(const physics::Shape& a, const physics::Shape& b) {
    float least = 1e9f;
    constexpr int Steps = 12;
    for (int i = 0; i <= Steps; ++i)
        for (int j = 0; j <= (a.half.x > 0 ? Steps : 0); ++j)
            for (int k = 0; k <= (a.half.z > 0 ? Steps : 0); ++k) {
                // Maps the steps 0, 6 and 12 to -1, 0 and 1. Where a half size is 0 the loops over
                // j and k make a single pass, since further points would coincide.
                Vector3 part = Vector3(j, i, k) * (2.f / Steps) - 1.f;
                Vector3 point = a.center + a.rotation * (part * a.half);
                // In b's own frame its box lies along the axes, so each axis can be compared with
                // the half size by itself.
                Vector3 local = glm::inverse(b.rotation) * (point - b.center);
                Vector3 beyond = glm::abs(local) - b.half;
                // For a point within the box this is minus the way to the nearest face; outside it
                // is 0, and the length of the positive parts counts instead. Both radii come off
                // afterwards, as a shape is a box, line or point thickened by its radius.
                float inside = std::min(std::max({beyond.x, beyond.y, beyond.z}), 0.f);
                least = std::min(least, Length(glm::max(beyond, 0.f)) + inside - a.radius - b.radius);
            }
    return least;
}

TEST_F(PhysicsTest, NothingIsTooFarAwayForAStep) {
    // Near 1e12 neighbouring floats lie 65536 apart, so the size of a box is lost in rounding. At
    // most two pairs share a place, with two lines each, hence the limit of four.
    for (int layer : {int(Still), int(Unit)})
        for (float place : {1e12f, -1e12f}) Make<BoxCollider>("lost", layer, {place, 0, place}, layer == Still);
    EXPECT_THAT(Step(), testing::SizeIs(testing::Le(4u))); // it comes to an end
}

TEST(Shapes, OverlapAgreesWithTriedOutDistances) {
    // A fixed seed gives the same 3000 pairs in each run, so the number in a failure message leads
    // back to its pair.
    random::Seed(5);
    auto anyVector = [](float reach) {
        return Vector3{random::Range(-reach, reach), random::Range(-reach, reach), random::Range(-reach, reach)};
    };
    auto any = [&] {
        physics::Shape shape{anyVector(2), FromEuler(anyVector(360)), {}, 0};
        Vector3 size{random::Range(0.3f, 1.2f), random::Range(0.3f, 1.2f), random::Range(0.3f, 1.2f)};
        int kind = random::Range(0, 3);
        if (kind == 0) shape.half = size;
        else shape.radius = size.x;
        // Kind 0 is a box without radius, kind 1 a capsule with its line along y, and what is left
        // has only a radius and is a sphere.
        if (kind == 1) shape.half.y = size.y;
        return shape;
    };
    int apart = 0, together = 0;
    for (int i = 0; i < 3000; ++i) {
        auto a = any(), b = any();
        float distance = TriedOutDistance(a, b);
        // Half sizes stay within 1.2, so tried points are at most 0.2 apart, and a point on a face
        // lies within about 0.14 of one. Below 0.15 the sign of the tried distance proves nothing.
        if (std::abs(distance) < 0.15f) continue; // closer than the points that are tried
        ++(distance > 0 ? apart : together);
        EXPECT_EQ(physics::Overlap(a, b), distance < 0) << i << " " << distance;
        EXPECT_EQ(physics::Overlap(b, a), distance < 0) << i;
    }
    // Keeps the test from passing on pairs that nearly all fall on one side or are skipped.
    EXPECT_GT(apart, 300);
    EXPECT_GT(together, 300);
}

// ---- rays and sweeps

std::vector<std::string> NamesOf(const std::vector<physics::Hit>& hits) {
    std::vector<std::string> names;
    for (auto& hit : hits) names.push_back(hit.collider->gameObject()->name());
    return names;
}

TEST_F(PhysicsTest, ARaySeesSolidsAsTheyStand) {
    MakeBox("zone", {0, 0, 2}, {1, 1, 1}, Still, true);
    auto wall = MakeBox("wall", {0, 0, 5}, {1, 1, 1});
    MakeBox("far", {0, 0, 9}, {1, 1, 1});
    // The direction has length 3, yet the distance must come out in world units: the wall's near
    // face is at 5 - 0.5 = 4.5.
    auto hit = physics::Raycast({0, 0, 0}, {0, 0, 3}, 20);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, wall);
    EXPECT_NEAR(hit->distance, 4.5, 1e-3);
    EXPECT_NEAR(Distance(hit->point, {0, 0, 4.5f}), 0, 1e-3);
    EXPECT_NEAR(Distance(hit->normal, {0, 0, -1}), 0, 1e-3);

    EXPECT_THAT(NamesOf(physics::RaycastAll({0, 0, 0}, Forward, 20)), ElementsAre("wall", "far"));
    EXPECT_THAT(NamesOf(physics::RaycastAll({0, 0, 0}, Forward, 20, {.triggers = true})),
                ElementsAre("zone", "wall", "far"));
    EXPECT_FALSE(physics::Raycast({0, 0, 0}, Forward, 4.4f));
    // The mask holds only the Unit bit while the boxes are on Still and Wall. The wall is found
    // with the same mask once its layer is changed below.
    EXPECT_FALSE(physics::Raycast({0, 0, 0}, Forward, 20, {.layers = 1 << Unit}));
    // A direction of zero length gives no hit.
    EXPECT_FALSE(physics::Raycast({0, 0, 0}, {0, 0, 0}, 20));

    wall->gameObject()->SetLayer(Unit); // each at once, without a step
    EXPECT_TRUE(physics::Raycast({0, 0, 0}, Forward, 20, {.layers = 1 << Unit}));
    wall->transform()->SetPosition({3, 0, 5});
    EXPECT_THAT(NamesOf(physics::RaycastAll({0, 0, 0}, Forward, 20)), ElementsAre("far"));
    wall->transform()->SetPosition({0, 0, 5});
    wall->SetEnabled(false);
    EXPECT_THAT(NamesOf(physics::RaycastAll({0, 0, 0}, Forward, 20)), ElementsAre("far"));
}

TEST_F(PhysicsTest, WhatHoldsTheStartIsSeenOnlyWhenAskedFor) {
    auto own = Make<CapsuleCollider>("own", Unit, {0, 0, 0});
    MakeBox("wall", {0, 0, 3}, {1, 1, 1});
    EXPECT_THAT(NamesOf(physics::RaycastAll({0, 0, 0}, Forward, 9)), ElementsAre("wall"));
    EXPECT_EQ(physics::Raycast({0, 0, 0}, Forward, 9, {.atStart = true})->collider, own);
    // The box reaches 1 to each side, so it overlaps "own" at the start, which is left out just as
    // for a ray.
    EXPECT_THAT(NamesOf(physics::BoxCastAll({0, 0, 0}, {1, 1, 1}, {}, Forward, 9)), ElementsAre("wall"));
    // With atStart the collider at the start must come first whichever way the sweep goes, even if
    // it leads away from the shape.
    for (Vector3 direction : {Forward, -Forward, Right, Up})
        EXPECT_EQ(NamesOf(physics::BoxCastAll({0, 0, 0.2f}, {1, 1, 1}, {}, direction, 9, {.atStart = true}))[0], "own");
    EXPECT_THAT(physics::OverlapAll({.center = {0, 0, 0}, .radius = 3}).size(), 2u);
}

TEST_F(PhysicsTest, EquallyFarHitsComeByAge) {
    for (const char* name : {"1", "2", "3", "4"}) MakeBox(name, {0, 0, 5}, {1, 1, 1});
    EXPECT_THAT(NamesOf(physics::RaycastAll({0, 0, 0}, Forward, 9)), ElementsAre("1", "2", "3", "4"));
    // The single-hit calls must settle a tie as the list does, or a caller would get different
    // colliders from the two.
    EXPECT_EQ(physics::Raycast({0, 0, 0}, Forward, 9)->collider->gameObject()->name(), "1");
    EXPECT_EQ(physics::SphereCast({0, 0, 0}, 0.3f, Forward, 9)->collider->gameObject()->name(), "1");
}

TEST_F(PhysicsTest, SweepsStopWhereTheShapeTouches) {
    auto floor = MakeBox("floor", {0, -1, 0}, {40, 2, 40});
    // The floor's top is at 0, so the ball's centre stops at 0.5 after 4.5. The point is where it
    // touches the floor, not its centre.
    auto ball = physics::SphereCast({1, 5, 2}, 0.5f, -Up, 100);
    ASSERT_TRUE(ball);
    EXPECT_EQ(ball->collider, floor);
    EXPECT_NEAR(ball->distance, 4.5, 5e-3);
    EXPECT_NEAR(Distance(ball->point, {1, 0, 2}), 0, 0.01);
    EXPECT_FALSE(physics::SphereCast({1, 5, 2}, 0.5f, -Up, 4.4f));
    EXPECT_NEAR(physics::Raycast({1, 1, 2}, -Up, 16385)->distance, 1, 0.01); // a long way past it
    // The size given is half the edge length: turned by 45 degrees, the lowest edge lies √2, about
    // 1.41, below the centre, which leaves 3 - 1.41 = 1.59 to travel.
    auto box = physics::BoxCastAll({0, 3, 0}, {1, 1, 1}, AngleAxis(45, Forward), -Up, 100);
    ASSERT_EQ(box.size(), 1u);
    EXPECT_NEAR(box[0].distance, 3 - std::sqrt(2.f), 0.02);
}

} // namespace
} // namespace platform

// Stands outside the namespaces and so needs the qualified name; members of the unnamed namespace
// can be reached through platform.
RECORD(platform::Toucher)
