#include "app/players/way_finder.h"

#include <algorithm>
#include <cmath>
#include <queue>

#include "foundation/game_const.h"
#include "platform/physics/physics.h"

namespace Tessar {

using platform::Vector3;

namespace {

constexpr float Step = 0.5f;
constexpr int Reach = 220; // steps to each side
constexpr int Patience = 30'000; // places that he thinks of

// The ground around the start, step by step.
class Ground {
public:
    explicit Ground(Vector3 start) : start_(start), places_((2 * Reach + 1) * (2 * Reach + 1)) {}

    struct Place {
        int from = -1;     // where the way comes from
        float length = -1; // of the way; below 0 while there is none
        enum { Unknown, Free, Blocked, Done } state = Unknown;
    };
    Place& operator[](int index) { return places_[index]; }

    static constexpr int Start = Reach * (2 * Reach + 1) + Reach;
    static constexpr int East = 1, North = 2 * Reach + 1; // to the next one there
    int IndexOf(Vector3 place) const {
        auto steps = [](float way) {
            return std::clamp(static_cast<int>(std::lround(way / Step)), 1 - Reach, Reach - 1);
        };
        return Start + steps(place.x - start_.x) * East + steps(place.z - start_.z) * North;
    }
    Vector3 PlaceOf(int index) const {
        return {start_.x + static_cast<float>(index % North - Reach) * Step, 0,
                start_.z + static_cast<float>(index / North - Reach) * Step};
    }
    bool IsRim(int index) const {
        return index % North == 0 || index % North == 2 * Reach || index < North || index >= 2 * Reach * North;
    }

private:
    Vector3 start_;
    std::vector<Place> places_;
};

bool IsFree(Vector3 place) {
    constexpr uint32_t Moving = 1u << GameLayer::Enemy | 1u << GameLayer::Player | 1u << GameLayer::Bullet |
                                1u << GameLayer::Pet | 1u << GameLayer::VirtualEnemy | 1u << GameLayer::Cat |
                                1u << GameLayer::Ignore;
    constexpr float Width = 0.35f, OverKerbs = 0.9f;
    return platform::physics::OverlapAll({.center = place + platform::Up * OverKerbs, .radius = Width},
                                         {.layers = ~Moving}).empty();
}

} // namespace

std::vector<Vector3> FindWay(Vector3 from, Vector3 to) {
    Ground ground(from);
    const int goal = ground.IndexOf(to);
    auto left = [&](int place) { return platform::Distance(ground.PlaceOf(place), ground.PlaceOf(goal)); };
    std::priority_queue<std::pair<float, int>, std::vector<std::pair<float, int>>, std::greater<>> next;
    ground[Ground::Start] = {.length = 0, .state = Ground::Place::Free};
    next.push({left(Ground::Start), Ground::Start});
    int nearest = Ground::Start;
    for (int seen = 0; !next.empty() && nearest != goal && seen < Patience;) {
        int here = next.top().second;
        next.pop();
        if (ground[here].state == Ground::Place::Done || ground.IsRim(here)) continue;
        ground[here].state = Ground::Place::Done;
        ++seen;
        if (left(here) < left(nearest)) nearest = here;
        for (int step : {Ground::East, Ground::North, Ground::North + Ground::East, Ground::North - Ground::East})
            for (int place : {here + step, here - step}) {
                auto& there = ground[place];
                if (there.state == Ground::Place::Unknown)
                    there.state = IsFree(ground.PlaceOf(place)) ? Ground::Place::Free : Ground::Place::Blocked;
                if (there.state != Ground::Place::Free) continue;
                bool straight = step == Ground::East || step == Ground::North;
                float length = ground[here].length + Step * (straight ? 1.0f : 1.414f);
                if (there.length >= 0 && there.length <= length) continue;
                there.from = here;
                there.length = length;
                next.push({length + left(place), place});
            }
    }
    std::vector<Vector3> way;
    for (int place = nearest; place != Ground::Start; place = ground[place].from) way.push_back(ground.PlaceOf(place));
    std::ranges::reverse(way);
    return way;
}

} // namespace Tessar
