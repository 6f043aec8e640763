#include "app/players/way_finder.h"

#include <algorithm>
#include <cmath>
#include <queue>

#include "foundation/game_const.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"

namespace Tessar {

using platform::Vector3;

namespace {

// The ground around the start, step by step.
class Ground {
public:
    Ground(Vector3 start, float step) : start_(start), step_(step), places_((2 * Reach + 1) * (2 * Reach + 1)) {}

    struct Place {
        int from = -1;     // where the way comes from
        float length = -1; // of the way; below 0 while there is none
        enum { Unknown, Free, Blocked, Done } state = Unknown;
    };
    Place& operator[](int index) { return places_[index]; }

    static constexpr int Reach = 220; // steps to each side
    static constexpr int Start = Reach * (2 * Reach + 1) + Reach;
    static constexpr int East = 1, North = 2 * Reach + 1; // to the next one there
    int IndexOf(Vector3 place) const {
        auto steps = [&](float way) {
            return std::clamp(static_cast<int>(std::lround(way / step_)), 1 - Reach, Reach - 1);
        };
        return Start + steps(place.x - start_.x) * East + steps(place.z - start_.z) * North;
    }
    Vector3 PlaceOf(int index) const {
        return {start_.x + static_cast<float>(index % North - Reach) * step_, 0,
                start_.z + static_cast<float>(index / North - Reach) * step_};
    }
    bool IsRim(int index) const {
        return index % North == 0 || index % North == 2 * Reach || index < North || index >= 2 * Reach * North;
    }

private:
    Vector3 start_;
    float step_;
    std::vector<Place> places_;
};

// His body fits there, over what he steps on.
bool IsFree(Vector3 place) {
    constexpr float Radius = 0.34f, Step = 0.5f, Height = 1.8f;
    constexpr float Low = Step + Radius, High = Height - Radius;
    const uint32_t obstacles = platform::layers::GetRules().blockedBy[GameLayer::Player];
    return platform::physics::OverlapAll({.center = place + platform::Up * ((Low + High) / 2),
                                          .half = {0, (High - Low) / 2, 0}, .radius = Radius},
                                         {.layers = obstacles}).empty();
}

std::vector<Vector3> FindWay(Vector3 from, Vector3 to, float step) {
    constexpr int Patience = 30'000; // places that he thinks of
    Ground ground(from, step);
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
        for (int way : {Ground::East, Ground::North, Ground::North + Ground::East, Ground::North - Ground::East})
            for (int place : {here + way, here - way}) {
                auto& there = ground[place];
                if (there.state == Ground::Place::Unknown)
                    there.state = IsFree(ground.PlaceOf(place)) ? Ground::Place::Free : Ground::Place::Blocked;
                if (there.state != Ground::Place::Free) continue;
                bool straight = way == Ground::East || way == Ground::North;
                float length = ground[here].length + step * (straight ? 1.0f : 1.414f);
                if (there.length >= 0 && there.length <= length) continue;
                there.from = here;
                there.length = length;
                next.push({length + left(place), place});
            }
    }
    std::vector<Vector3> path;
    for (int place = nearest; place != Ground::Start; place = ground[place].from) path.push_back(ground.PlaceOf(place));
    std::ranges::reverse(path);
    return path;
}

} // namespace

std::vector<Vector3> FindWay(Vector3 from, Vector3 to) {
    constexpr float Wide = 0.5f, Narrow = 0.2f, There = 1;
    auto left = [&](auto& way) {
        auto end = way.empty() ? from : way.back();
        return glm::distance(platform::Vector2(end.x, end.z), platform::Vector2(to.x, to.z));
    };
    auto way = FindWay(from, to, Wide);
    if (left(way) < There) return way;
    auto careful = FindWay(from, to, Narrow); // out of a corner, or between things that stand close together
    return left(careful) < left(way) ? careful : way;
}

} // namespace Tessar
