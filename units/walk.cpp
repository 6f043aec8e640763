/*
 * Explores walkable ground by a flood fill from a start, testing each grid cell with a ray for the
 * floor and a body shape for obstacles. FreePlaceNear runs that fill around candidate places to
 * tell open ones from enclosed ones. Both rely on the physics scene as it is at the moment of the
 * call.
 */
#include "units/walk.h"

#include <cmath>
#include <set>

#include "foundation/game_const.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"

namespace Tessar {

using platform::Vector3;
namespace physics = platform::physics;

namespace {

constexpr float StepHeight = 0.5f, HeadHeight = 1.8f; // as in UnitPhysics

uint32_t Obstacles() { return platform::layers::GetRules().blockedBy[GameLayer::Player]; }

// The ground below or a little above a place; nothing over a hole.
std::optional<float> GroundAt(Vector3 place) {
    constexpr float Above = 1, Depth = 2.5f;
    constexpr float Aside = 0.017f; // a ray falls through the seam of two floors
    // The ray starts 1 above and is 2.5 long, so from height 0 it finds ground between 1 and -1.5.
    auto hit = physics::Raycast(place + Vector3(Aside, Above, Aside), -platform::Up, Depth, {.layers = Obstacles()});
    return hit ? std::optional(hit->point.y) : std::nullopt;
}

bool IsFree(Vector3 place, float radius) {
    // Whoever is wide isn't kept off by what a step takes; a round lower end would reach below that.
    float low = StepHeight + 0.05f, high = std::max(HeadHeight, low + 0.1f);
    physics::Shape body{.center = place + Vector3(0, (low + high) / 2, 0), .half = {0, (high - low) / 2, 0}};
    body.radius = radius;
    // Without this mask a floor or slope that reaches into the body would count as an obstacle.
    uint32_t layers = Obstacles() & ~(1u << GameLayer::Ground);
    return physics::OverlapAll(body, {.layers = layers}).empty();
}

} // namespace

Walk Walk::From(Vector3 start, float reach, float radius) {
    Walk walk;
    auto ground = GroundAt(start);
    if (!ground || !IsFree({start.x, *ground, start.z}, radius)) return walk;
    walk.places.push_back({start.x, *ground, start.z});
    std::set<std::pair<int, int>> seen{{0, 0}};
    std::vector<std::pair<int, int>> cells{{0, 0}};
    int farthest = static_cast<int>(reach / Step);
    // The list is also the queue: it grows while it is read, and cells[i] must stay the grid
    // position of places[i].
    for (size_t i = 0; i < walk.places.size(); ++i) {
        for (auto [x, z] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            std::pair next{cells[i].first + x, cells[i].second + z};
            // A cell is tried once, at the height of the neighbour that came first, even if it
            // turns out blocked.
            if (std::max(std::abs(next.first), std::abs(next.second)) > farthest || !seen.insert(next).second) continue;
            // Taking the neighbour's height lets the fill follow slopes and stairs far from the
            // start's level.
            Vector3 place(start.x + static_cast<float>(next.first) * Step, walk.places[i].y,
                          start.z + static_cast<float>(next.second) * Step);
            if (auto height = GroundAt(place)) {
                place.y = *height;
                if (!IsFree(place, radius)) continue;
                walk.places.push_back(place);
                cells.push_back(next);
            } else if (IsFree(place, radius)) {
                // Holes don't join the queue, so nothing is explored across them.
                walk.holes.push_back(place);
            }
        }
    }
    return walk;
}

std::optional<Vector3> Walk::FreePlaceNear(Vector3 middle) {
    constexpr float Farthest = 15, Room = 3;
    auto isOpen = [&](Vector3 place) {
        for (auto& reached : From(place, Room).places)
            if (std::max(std::abs(reached.x - place.x), std::abs(reached.z - place.z)) > Room - Step) return true;
        return false;
    };
    // Reach 0 yields just the place itself, set on its ground; isOpen has shown that it exists.
    if (isOpen(middle)) return From(middle, 0).places.front();
    for (float distance = Step; distance <= Farthest; distance += Step) {
        // Keeps neighbours on a ring about 0.8 apart: 4 places at distance 0.5, 120 at 15.
        int count = static_cast<int>(8 * distance);
        for (int i = 0; i < count; ++i) {
            float angle = 2 * platform::Pi * static_cast<float>(i) / static_cast<float>(count);
            Vector3 place = middle + Vector3(std::sin(angle), 0, std::cos(angle)) * distance;
            if (isOpen(place)) return From(place, 0).places.front();
        }
    }
    return {};
}

} // namespace Tessar
