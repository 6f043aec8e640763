/*
 * Finds a way on foot with an A* search over a square grid laid around the start. The public
 * FindWay() drops the heights and calls the inner one, which asks physics through IsFree() whether
 * a body fits at a spot and remembers the answer in its map. If the goal can't be reached, the way
 * leads to the spot found nearest to it. A short result for a far goal triggers a second search on
 * a finer grid.
 */
#include "app/players/way_finder.h"

#include <algorithm>
#include <cmath>
#include <queue>
#include <unordered_map>
#include <utility>

#include "foundation/game_const.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"

namespace Tessar {

using platform::Vector2;
using platform::Vector3;

namespace {

// A place on the ground, in steps from the start.
struct Spot {
    int east = 0, north = 0;
    bool operator==(const Spot&) const = default;
    struct Hash {
        // Two spots share a value only if their norths differ by a multiple of 8191.
        size_t operator()(Spot spot) const { return static_cast<size_t>(spot.east * 8191 + spot.north); }
    };
};

struct Reached {
    Spot from;         // where the way comes from
    float length = -1; // of the way; below 0 while there is none
    bool isFree = false, isDone = false;
};

// His body fits there, over what he steps on.
bool IsFree(Vector2 place) {
    // The body is a capsule from 0.5 to 1.8 above zero height: its axis runs from 0.84 to 1.46,
    // and the radius adds 0.34 at both ends. Whatever stays below 0.5 doesn't block.
    constexpr float Radius = 0.34f, Low = 0.5f + Radius, High = 1.8f - Radius;
    const uint32_t obstacles = platform::layers::GetRules().blockedBy[GameLayer::Player];
    platform::physics::Shape body{.center = {place.x, (Low + High) / 2, place.y}, .half = {0, (High - Low) / 2, 0}};
    body.radius = Radius;
    return platform::physics::OverlapAll(body, {.layers = obstacles}).empty();
}

// `patience` is how many spots he thinks of.
std::vector<Vector3> FindWay(Vector2 from, Vector2 to, float step, int patience) {
    std::unordered_map<Spot, Reached, Spot::Hash> ground;
    auto placeOf = [&](Spot spot) {
        return from + Vector2(static_cast<float>(spot.east), static_cast<float>(spot.north)) * step;
    };
    auto left = [&](Spot spot) { return glm::distance(placeOf(spot), to); };
    // Puts the smallest estimate on top of the queue. It compares only the numbers, as Spot has no
    // order.
    auto isLonger = [](auto& a, auto& b) { return a.first > b.first; };
    std::priority_queue<std::pair<float, Spot>, std::vector<std::pair<float, Spot>>, decltype(isLonger)> next(isLonger);
    Spot nearest;
    // The start counts as free without a check, so a hero who touches an obstacle can still get
    // away.
    ground[nearest] = {.from = nearest, .length = 0, .isFree = true};
    next.push({left(nearest), nearest});
    // 0.71 of a step is about half a cell's diagonal, the farthest a goal can lie from its closest
    // spot: 0.355 for steps of 0.5.
    for (int seen = 0; !next.empty() && left(nearest) > step * 0.71f && seen < patience;) {
        Spot here = next.top().second;
        next.pop();
        // A spot is queued again when a shorter way to it turns up; entries left over from longer
        // ways are skipped here.
        if (std::exchange(ground[here].isDone, true)) continue;
        ++seen;
        if (left(here) < left(nearest)) nearest = here;
        float length = ground[here].length;
        for (int east = -1; east <= 1; ++east)
            for (int north = -1; north <= 1; ++north) {
                Spot spot{here.east + east, here.north + north};
                auto [found, isNew] = ground.try_emplace(spot);
                auto& there = found->second;
                // Physics is asked once per spot, when it is first seen.
                if (isNew) there.isFree = IsFree(placeOf(spot));
                float longer = length + step * (east && north ? 1.414f : 1.0f);
                if (!there.isFree || there.isDone || (there.length >= 0 && there.length <= longer)) continue;
                there.from = here;
                there.length = longer;
                next.push({longer + left(spot), spot});
            }
    }
    std::vector<Vector3> way;
    // Follows the links back to the start, which is left out. If nothing nearer than the start was
    // found, the way is empty.
    for (Spot spot = nearest; spot != Spot(); spot = ground[spot].from)
        way.push_back({placeOf(spot).x, 0, placeOf(spot).y});
    std::ranges::reverse(way);
    return way;
}

} // namespace

std::vector<Vector3> FindWay(Vector3 from, Vector3 to) {
    constexpr int WholeCity = 100'000, Corner = 20'000;
    constexpr size_t Few = 6;
    Vector2 start(from.x, from.z), goal(to.x, to.z);
    auto way = FindWay(start, goal, 0.5f, WholeCity);
    // Five steps of 0.5 cover at most about 3.5 units, even diagonally, so fewer than six points
    // can't reach a goal more than 6 units off.
    bool isShutIn = way.size() < Few && glm::distance(start, goal) > static_cast<float>(Few);
    return isShutIn ? FindWay(start, goal, 0.2f, Corner) : way; // there may be a gap between two steps
}

} // namespace Tessar
