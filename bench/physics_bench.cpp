// A busy place with the game's own layers: 1,000 trigger volumes, 50 units and 400 bullets, all of them moving, and the
// walls and props around them.

#include <benchmark/benchmark.h>
#include <cmath>

#include "app/asset_bundle_loader.h"
#include "foundation/game_const.h"
#include "platform/core/random.h"
#include "platform/engine.h"
#include "platform/navigation/navigation.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/physics.h"
#include "platform/scene/object.h"

namespace {

using namespace platform;
using Tessar::GameLayer;

constexpr float StepSeconds = 0.02f;

// Gives trigger contacts a receiver, so that the cost of delivering them is measured too.
struct Listener : Component {
    int enters = 0;
    void OnTriggerEnter(Ref<Collider>) override { ++enters; }
    FIELDS_OF(Listener, Component)
};

// A scene to be filled by the Add methods and then moved by Move. The engine is the first member,
// so it exists before any object is created and goes after the references to them.
struct Place {
    Engine engine;
    float size; // of the ground on which everything lies
    std::vector<Ref<Transform>> units, bullets;

    explicit Place(float size) : size(size) {
        Tessar::AssetBundleLoader::AnswerAssets();
        random::Seed(1);
    }

    // The argument is the full side of the square, not its half: 100 gives coordinates from -50 to
    // 50.
    Vector3 Anywhere(float within) {
        return {random::Range(-within, within) / 2, 0, random::Range(-within, within) / 2};
    }

    Ref<SceneObject> Add(int layer, Vector3 position) {
        auto object = SceneObject::Create("thing");
        object->SetLayer(layer);
        object->place().SetPosition(position);
        return object;
    }
    // The box stands on the given position: its centre is raised by half its height, so one of 2
    // reaches from 0 to 2. It is turned at random, so few boxes lie along the axes.
    void AddBox(int layer, Vector3 position, Vector3 boxSize, bool trigger) {
        auto object = Add(layer, position);
        object->place().SetEulerAngles({0, random::Range(0.f, 360.f), 0});
        auto box = object->AddComponent<BoxCollider>();
        box->SetSize(boxSize);
        box->SetCenter({0, boxSize.y / 2, 0});
        box->SetTrigger(trigger);
    }
    // The box is 2 high with its centre at -1, so the ground is at height 0. It reaches 10 beyond
    // the area on each side: a size of 100 gives a floor of 120.
    void AddFloor() {
        auto box = Add(GameLayer::Ground, {0, -1, 0})->AddComponent<BoxCollider>();
        box->SetSize({size + 20, 2, size + 20});
    }
    void AddVolumes(int count) {
        for (int i = 0; i < count; ++i) AddBox(GameLayer::Default, Anywhere(size), {2, 2, 2}, true);
    }
    void AddWalls(int count) {
        for (int i = 0; i < count; ++i) AddBox(GameLayer::Wall, Anywhere(size), {1.5f, 2, 1.5f}, false);
    }
    // The first unit of each call is the player and the others are enemies, so 50 make one player
    // and 49 enemies.
    void AddUnits(int count, float within) {
        for (int i = 0; i < count; ++i) {
            auto unit = Add(i == 0 ? GameLayer::Player : GameLayer::Enemy, Anywhere(within));
            auto capsule = unit->AddComponent<CapsuleCollider>();
            capsule->SetCenter({0, 1, 0});
            capsule->SetRadius(0.3f);
            unit->AddComponent<Listener>();
            units.push_back(unit->transform());
        }
    }
    // The count is rounded down to full tens: 405 would give 400.
    void AddBullets(int count, float within) { // in groups of ten, as they are fired
        for (int i = 0; i < count / 10; ++i) {
            auto group = Add(GameLayer::Default, Anywhere(within));
            for (int j = 0; j < 10; ++j) {
                auto bullet = SceneObject::Create("bullet", group->transform());
                bullet->SetLayer(GameLayer::Bullet);
                // Bullets lie up to 2 from the middle of their group along each axis, at height 1,
                // the middle of the units' capsules.
                bullet->place().SetLocalPosition(Vector3{0, 1, 0} + Anywhere(4));
                auto sphere = bullet->AddComponent<SphereCollider>();
                sphere->SetRadius(0.15f);
                sphere->SetTrigger(true);
                bullet->AddComponent<Listener>();
                bullets.push_back(bullet->transform());
            }
        }
    }
    // Each step is 0.1 long and turns by 0.1 radians, so everything goes round a circle of radius
    // 1 in about 63 frames. Nothing drifts away, and the density stays the same however long the
    // benchmark runs.
    void Move(int frame) {
        for (auto* all : {&units, &bullets})
            for (auto& at : *all) at->Translate({0.1f * std::sin(0.1f * frame), 0, 0.1f * std::cos(0.1f * frame)});
    }
};

// Moving the objects isn't counted, finding their new places is.
void RunSteps(benchmark::State& state, Place& place) {
    // Counts on through all rounds, as Move derives the direction from it.
    int frame = 0;
    for (auto _ : state) {
        state.PauseTiming();
        place.Move(++frame);
        state.ResumeTiming();
        // Calls physics alone instead of a whole engine frame, so nothing else is in the time.
        physics::Step(StepSeconds);
    }
}

void StepOfAFight(benchmark::State& state) {
    Place place(100);
    place.AddFloor();
    place.AddVolumes(1000);
    place.AddWalls(700);
    place.AddUnits(50, 40);
    place.AddBullets(400, 40);
    RunSteps(state, place);
}
BENCHMARK(StepOfAFight)->Unit(benchmark::kMicrosecond);

// The same numbers as in StepOfAFight, but the units share 10 by 10 instead of 40 by 40, a
// sixteenth of the area, and the bullet groups 6 by 6. This shows what many close neighbours cost.
void StepOfACrowd(benchmark::State& state) {
    Place place(100);
    place.AddVolumes(1000);
    place.AddWalls(700);
    place.AddUnits(50, 10);
    place.AddBullets(400, 6);
    RunSteps(state, place);
}
BENCHMARK(StepOfACrowd)->Unit(benchmark::kMicrosecond);

// Fifty units walk on among sixty props.
void FiftyMovers(benchmark::State& state) {
    Place place(24);
    place.AddFloor();
    for (int i = 0; i < 60; ++i) place.AddBox(GameLayer::Decorate, place.Anywhere(24), {1, 1, 1}, false);
    place.AddUnits(50, 20);
    std::vector<Ref<CharacterController>> movers;
    for (auto& unit : place.units) {
        auto mover = unit->gameObject()->AddComponent<CharacterController>();
        mover->radius = 0.3f;
        mover->center = {0, 1, 0};
        mover->stepOffset = 0.1f;
        mover->slopeLimit = 0;
        mover->detectCollisions = false;
        movers.push_back(mover);
    }
    int frame = 0;
    for (auto _ : state) {
        // One round moves all fifty, so the reported time is for the fifty together.
        ++frame;
        for (size_t i = 0; i < movers.size(); ++i) {
            // The division is in whole numbers: a unit keeps its heading for 60 frames, about 6
            // units of way, and then turns by one radian. Adding the index sends the units in
            // different directions.
            float heading = static_cast<float>(i) + static_cast<float>(frame / 60);
            // The small step down presses each unit onto the floor, so ground contact is part of
            // every move.
            movers[i]->Move({0.1f * std::sin(heading), -0.1f, 0.1f * std::cos(heading)});
        }
    }
}
BENCHMARK(FiftyMovers)->Unit(benchmark::kMicrosecond);

void Rays(benchmark::State& state) {
    Place place(100);
    place.AddFloor();
    place.AddVolumes(1000);
    place.AddWalls(700);
    place.AddUnits(50, 40);
    int heading = 0;
    for (auto _ : state) {
        ++heading;
        // Turning by a whole radian each time sweeps round the circle without repeating a
        // direction.
        Vector3 direction{std::sin(heading), 0, std::cos(heading)};
        // The layers are a bit mask, so only walls can be hit. They stand from 0 to 2, and the ray
        // runs at 0.5.
        benchmark::DoNotOptimize(physics::Raycast({0, 0.5f, 0}, direction, 12, {.layers = 1 << GameLayer::Wall}));
    }
}
BENCHMARK(Rays);

// The engine comes first because the initializer of the plane already creates an object in the
// scene.
struct Obstacles {
    Engine engine;
    Ref<NavigationPlane> plane = SceneObject::Create("plane")->AddComponent<NavigationPlane>();
    // Stays null when the count is 0, so only use it with obstacles.
    Ref<NavigationObstacle> last;
    explicit Obstacles(int64_t count) {
        random::Seed(1);
        for (int i = 0; i < count; ++i) {
            last = SceneObject::Create("crate")->AddComponent<NavigationObstacle>();
            last->transform()->SetPosition({random::Range(-14.f, 14.f), 0, random::Range(-14.f, 14.f)});
        }
    }
};

void Paths(benchmark::State& state) {
    Obstacles obstacles(state.range(0));
    for (auto _ : state) {
        Vector3 from{random::Range(-15.f, 15.f), 0, random::Range(-15.f, 15.f)};
        // The goal is the start turned by a quarter round the origin: (10, 0, 5) leads to (-5, 0,
        // 10). Both lie equally far from the middle.
        benchmark::DoNotOptimize(navigation::FindPath(from, {-from.z, 0, from.x}));
    }
}
BENCHMARK(Paths)->Arg(0)->Arg(20);

void PathAfterAnObstacleMoved(benchmark::State& state) {
    Obstacles obstacles(20);
    float side = 1;
    for (auto _ : state) {
        // The obstacle jumps between z = -1 and z = 1, close to the straight line from start to
        // goal, so each search meets ground that has just changed. The jump itself is timed too.
        obstacles.last->transform()->SetPosition({0, 0, side = -side});
        benchmark::DoNotOptimize(navigation::FindPath({-15, 0, 0}, {15, 0, 0}));
    }
}
BENCHMARK(PathAfterAnObstacleMoved)->Unit(benchmark::kMicrosecond);

} // namespace

RECORD(Listener)
