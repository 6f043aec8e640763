/*
 * Drives a character controller through small scenes of boxes and checks where it ends up and
 * which hits it reports. The fixture puts a hero on a floor at the origin; a test adds boxes,
 * pushes the hero with Move or Walk and compares its position. Within a test each step starts
 * where the one before left the hero, and settings changed on the way stay changed.
 */
#include <gmock/gmock.h>

#include "platform/core/random.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/physics.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct CharacterControllerTest : testing::Test {
    World world;
    Ref<CharacterController> hero = MakeUnit("hero", {0, 0, 0});
    std::vector<std::string> hits;

    // The box is 2 high and centred at y = -1, so the ground is at y = 0 and reaches 30 units from
    // the origin along x and z.
    CharacterControllerTest() { MakeBox("floor", {0, -1, 0}, {60, 2, 60}); }

    static Ref<CharacterController> MakeUnit(std::string name, Vector3 position) {
        auto object = SceneObject::Create(std::move(name));
        object->place().SetPosition(position);
        // The collider and the controller each hold their own radius and center, so both are given
        // the same values.
        auto capsule = object->AddComponent<CapsuleCollider>();
        capsule->SetRadius(0.2f);
        capsule->SetCenter({0, 1, 0});
        auto unit = object->AddComponent<CharacterController>();
        unit->radius = 0.2f;
        unit->center = {0, 1, 0};
        unit->stepOffset = 0.5f;
        unit->slopeLimit = 60;
        return unit;
    }
    static Ref<BoxCollider> MakeBox(std::string name, Vector3 position, Vector3 size, Vector3 angles = {}) {
        auto object = SceneObject::Create(std::move(name));
        object->place().SetPosition(position);
        object->place().SetEulerAngles(angles);
        auto box = object->AddComponent<BoxCollider>();
        box->SetSize(size);
        return box;
    }
    Vector3 At() const { return hero->transform()->position(); }
    void PutAt(Vector3 position) { hero->transform()->SetPosition(position); }
    // Walks as units do, pushed onto the ground at each move.
    void Walk(Vector3 direction, float distance, float speed = 0.13f) {
        // The last move is cut to what is left: 10 units at 0.13 are 76 full moves and one of
        // about 0.12. The push downwards follows the stepOffset that the test has set by then.
        for (; distance > 0; distance -= speed)
            hero->Move(direction * std::min(speed, distance) - Vector3{0, hero->stepOffset, 0});
    }
    void ListenToHits() {
        // Replaces any handler set before. Names collect in hits until a test clears it.
        hero->onHit = Delegate<void(const ControllerHit&)>(
            [this](const ControllerHit& hit) { hits.push_back(hit.collider->gameObject()->name()); });
    }
};

// The tolerance holds for each axis by itself. The parameters end in an underscore because one
// named x would also replace the member in At().x.
#define EXPECT_AT(x_, y_, z_, error)                                                                                   \
    {                                                                                                                  \
        EXPECT_NEAR(At().x, x_, error);                                                                                \
        EXPECT_NEAR(At().y, y_, error);                                                                                \
        EXPECT_NEAR(At().z, z_, error);                                                                                \
    }

TEST_F(CharacterControllerTest, WalksExactlyItsWayOnOpenGround) {
    Walk(Forward, 10);
    EXPECT_AT(0, 0, 10, 0.003f);
    hero->Move({1, 2, 0}); // up into the air, where it stays
    hero->Move({1, 0, 0});
    EXPECT_AT(2, 2, 10, 0.003f);
    // The square of this length is around 1e-50, too small for a float, so a direction worked out
    // by dividing by the length would not be a number. The position must survive that.
    hero->Move({1e-25f, -1e-25f, 0}); // what rounding leaves over
    EXPECT_AT(2, 2, 10, 0.003f);
    hero->SetEnabled(false);
    hero->Move({1, 0, 0});
    EXPECT_AT(2, 2, 10, 0.003f);
}

TEST_F(CharacterControllerTest, StopsAtAWallAndSlidesAlongIt) {
    MakeBox("wall", {0, 2, 5}, {60, 4, 1});
    Walk(Forward, 10);
    // The wall's near side is at z = 5 - 0.5 = 4.5, and the hero's radius of 0.2 keeps its middle
    // at 4.3.
    EXPECT_AT(0, 0, 4.3f, 0.005f);
    Walk(Normalize(Vector3{1, 0, 1}), 5);
    // The wall takes only the part of the walk that leads into it; the part along x, 5 * 0.707 =
    // 3.54, remains.
    EXPECT_AT(5 * std::sqrt(0.5f), 0, 4.3f, 0.02f);
    MakeBox("side", {8, 2, 0}, {1, 4, 60}, {0, 20, 0}); // a sharp corner holds it
    Walk(Normalize(Vector3{1, 0, 1}), 20);
    Vector3 corner = At();
    Walk(Normalize(Vector3{1, 0, 1}), 5);
    // The place of the corner is not worked out. What counts is that five more units of pushing
    // neither creep nor jitter out of it.
    EXPECT_NEAR(Distance(At(), corner), 0, 0.01);
}

// As when the hero boards a vehicle in a corner full of furniture.
TEST_F(CharacterControllerTest, StaysInsideWhenItGrowsWhereThereIsNoRoom) {
    MakeBox("north", {0, 1, 12}, {26, 2, 1});
    MakeBox("east", {12.5f, 1, 0}, {1, 2, 23});
    MakeBox("lamp", {11, 0.8f, 10.5f}, {1, 1.6f, 1});
    MakeBox("plant", {9.5f, 0.8f, 9.8f}, {1, 1.6f, 1});
    PutAt({10.18f, 0, 11.15f});
    // The hero's middle is about 0.35 from the wall's side at z = 11.5 and as far from the lamp's
    // nearest corner. That is enough for a radius of 0.2, but with 1.2 it overlaps both at once
    // and can't be pushed clear of one without the other.
    hero->radius = 1.2f;
    for (int i = 0; i < 10; ++i) Walk(Right, 0.13f);
    // The inner sides of the two walls are at x = 12 and z = 11.5, so beyond either the hero would
    // have been squeezed out of the room.
    EXPECT_LT(At().x, 12);
    EXPECT_LT(At().z, 11.5f);
    hero->radius = 0.2f;
    Walk(-Right, 12);
    Walk(-Forward, 5);
    EXPECT_LT(At().x, 5) << "it is free again";
}

TEST_F(CharacterControllerTest, ClimbsWhatIsLowOrFlatEnough) {
    struct Case {
        const char* name;
        float height, slope; // of a step, or of a ramp
        float stepOffset, slopeLimit;
        bool climbs;
    };
    // A case has either a height or a slope, the other being 0. The kerb shows that a step within
    // stepOffset is climbed even with a slope limit of 0, which does stop the ramp of 30 degrees.
    for (auto& c : {Case{"step", 0.3f, 0, 0.5f, 60, true}, Case{"high step", 0.6f, 0, 0.5f, 60, false},
                    Case{"kerb", 0.08f, 0, 0.1f, 0, true}, Case{"step for small feet", 0.3f, 0, 0.1f, 0, false},
                    Case{"ramp", 0, 30, 0.5f, 60, true}, Case{"steep ramp", 0, 70, 0.5f, 60, false},
                    Case{"ramp without climbing", 0, 30, 0.1f, 0, false}})
        for (float speed : {0.02f, 0.13f}) {
            PutAt({0, 0, 0});
            hero->stepOffset = c.stepOffset;
            hero->slopeLimit = c.slopeLimit;
            float turn = glm::radians(c.slope);
            float rise = std::sin(turn), run = std::cos(turn);
            // The ramp is a box 2 high and 6 deep, placed so that its upper front edge lies on the
            // floor. For 30 degrees its centre is at y = 1.5 - 0.87 = 0.63 and z = 2 + 2.6 + 0.5 =
            // 5.1. The step also begins at z = 2, and its top is at c.height, as the box is 2
            // high.
            auto thing = c.slope > 0 // its upper side meets the floor at z = 2
                             ? MakeBox(c.name, {0, 3 * rise - run, 2 + 3 * run + rise}, {8, 2, 6}, {-c.slope, 0, 0})
                             : MakeBox(c.name, {0, c.height - 1, 4}, {8, 2, 4});
            Walk(Forward, 4, speed);
            // A hero that is held up stays near z = 2, while one that climbs gets most of the 4
            // units, so 3.5 tells them apart.
            EXPECT_EQ(At().z > 3.5f, c.climbs) << c.name << " " << speed << " " << At().z;
            if (c.climbs)
                EXPECT_NEAR(At().y, c.slope > 0 ? (At().z - 2) * std::tan(turn) : c.height, 0.1f)
                    << c.name << " " << speed;
            else EXPECT_LT(At().y, 0.2f) << c.name << " " << speed;
            // Otherwise the next round would meet this box as well as its own.
            thing->gameObject()->Destroy();
        }
}

TEST_F(CharacterControllerTest, GetsOutWhenADoorClosesOnIt) {
    PutAt({0.1f, 0, 0});
    MakeBox("door", {0, 1, 0}, {0.4f, 2, 3});
    // Even a move of no length has to resolve the overlap. The door reaches from x = -0.2 to 0.2
    // and the hero stands right of its middle, so the shortest way out ends at 0.2 + 0.2 = 0.4.
    hero->Move({0, 0, 0});
    EXPECT_AT(0.4f, 0, 0, 0.01f);
}

TEST_F(CharacterControllerTest, GoesThroughTriggersIgnoredOnesAndItsOwnParts) {
    auto wall = MakeBox("wall", {0, 2, 3}, {60, 4, 1});
    MakeBox("zone", {0, 2, 1}, {60, 4, 1})->SetTrigger(true);
    // The tank encloses the hero from the start and would hold it at once if it weren't its child.
    MakeBox("tank", {0, 2, 0}, {2, 3, 2})->transform()->SetParent(hero->transform());
    hero->Ignore(wall);
    Walk(Forward, 5);
    EXPECT_AT(0, 0, 5, 0.01f);
    hero->Ignore(wall, false);
    Walk(-Forward, 5);
    // The wall counts again, now from behind: its far side is at z = 3.5, plus the radius of 0.2.
    EXPECT_AT(0, 0, 3.7f, 0.01f);
}

TEST_F(CharacterControllerTest, OtherControllersAreInTheWayUnlessTheyDontDetectCollisions) {
    auto other = MakeUnit("other", {0, 0, 2});
    // With the collider off, only the controller itself can be in the way.
    other->gameObject()->GetComponent<CapsuleCollider>()->SetEnabled(false);
    Walk(Forward, 3);
    // Two radii of 0.2 lie between the middles: 2 - 0.4 = 1.6.
    EXPECT_AT(0, 0, 1.6f, 0.03f);
    other->detectCollisions = false;
    Walk(Forward, 3);
    EXPECT_GT(At().z, 4);
}

TEST_F(CharacterControllerTest, TellsWhatItRanInto) {
    ListenToHits();
    auto crate = MakeBox("crate", {0, 0.5f, 1}, {1, 1, 1});
    MakeBox("wall", {0, 2, 3}, {60, 4, 1});
    // The walk forwards must not be mixed with steps up or down, which could add hits of their
    // own.
    hero->stepOffset = 0;
    hero->Move({0, 0, 0.1f});
    EXPECT_THAT(hits, IsEmpty());
    hero->Move({0, 0, 1});
    EXPECT_THAT(hits, ElementsAre("crate"));
    hero->Move({0, -0.1f, 0});
    EXPECT_THAT(hits, ElementsAre("crate", "floor"));
    // Destroys the collider from within the report about it, so the move under way must cope with
    // losing what it has just hit.
    hero->onHit = Delegate<void(const ControllerHit&)>([&](const ControllerHit&) { crate->gameObject()->Destroy(); });
    hero->Move({0, 0, 0.1f});
    ListenToHits();
    hits.clear();
    // With the crate gone, the wall behind it is the first thing in the way.
    hero->Move({0, 0, 5});
    EXPECT_THAT(hits, ElementsAre("wall"));
}

TEST_F(CharacterControllerTest, AHitHandlerMayMoveOthers) {
    MakeBox("wall", {0, 2, 3}, {60, 4, 1});
    auto pet = MakeUnit("pet", {-5, 0, 0});
    std::vector<std::string> told;
    pet->onHit = Delegate<void(const ControllerHit&)>(
        [&](const ControllerHit& hit) { told.push_back("pet " + hit.collider->gameObject()->name()); });
    hero->onHit = Delegate<void(const ControllerHit&)>([&](const ControllerHit& hit) {
        told.push_back("hero " + hit.collider->gameObject()->name());
        pet->Move({0, -0.1f, 5});
    });
    hero->Move({0, -0.1f, 5});
    // The pet's whole move runs inside each of the hero's two hits, so its reports come between
    // them. The hero's move must go on unharmed by the inner one.
    EXPECT_THAT(told, ElementsAre("hero wall", "pet wall", "pet floor", "hero floor", "pet wall", "pet floor"));
}

TEST_F(CharacterControllerTest, NeverEndsInsideASolid) {
    // A fixed seed gives the same props and headings in each run, so a failing move can be
    // repeated.
    random::Seed(5);
    std::vector<Ref<BoxCollider>> props;
    for (int i = 0; i < 60; ++i)
        props.push_back(MakeBox("prop", {random::Range(-8.f, 8.f), 0.5f, random::Range(-8.f, 8.f)},
                                {1, random::Range(0.2f, 2.f), 1}, {0, random::Range(0.f, 360.f), 0}));
    // The tallest prop ends at y = 1.5, so the hero starts clear of them all and sinks at up to
    // 0.5 a move.
    PutAt({0, 3, 0});
    float heading = 0, travelled = 0;
    for (int i = 0; i < 4000; ++i) {
        if (i % 40 == 0) heading = random::Range(0.f, 360.f);
        // Turns back to the middle: at x = 9, z = 0 the heading becomes -90 degrees, which is
        // along -x.
        if (Length(Vector2{At().x, At().z}) > 8) heading = glm::degrees(std::atan2(-At().x, -At().z));
        Vector3 before = At();
        hero->Move(AngleAxis(heading, Up) * Vector3{0, -0.5f, 0.13f});
        travelled += Distance(before, At());
        EXPECT_GT(At().y, -0.01f);
        // Thinner than the hero by its skin and 2 mm more, so that mere touching doesn't count as
        // being inside. The hero's own collider is found too and is the one allowed.
        physics::Shape inner{At() + Vector3{0, 1, 0}, {}, {0, 0.8f, 0}, 0.2f - hero->skin - 0.002f};
        for (auto& solid : physics::OverlapAll(inner))
            EXPECT_EQ(solid->gameObject(), hero->gameObject()) << solid->gameObject()->name() << " after move " << i;
        if (HasFailure()) break;
    }
    // A hero stuck in one place would pass the checks above, so it must also cover half of the 520
    // units asked for.
    EXPECT_GT(travelled, 4000 * 0.13f * 0.5f);
}

} // namespace
} // namespace platform
