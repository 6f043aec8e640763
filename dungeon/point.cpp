#include "dungeon/point.h"

#include <algorithm>
#include <fmt/core.h>

#include "foundation/random_mananger.h"

namespace Tessar {

std::string Point::ToString() const { return fmt::format("[{},{}]", x, y); }

Point Point::GetDirectionOffset(Direction dir) {
    switch (dir) {
    case Direction::Up: return Up;
    case Direction::Right: return Right;
    case Direction::Down: return Down;
    case Direction::Left: return Left;
    default: return Zero;
    }
}

Direction Point::GetReverse(Direction dir) {
    switch (dir) {
    case Direction::Up: return Direction::Down;
    case Direction::Right: return Direction::Left;
    case Direction::Down: return Direction::Up;
    case Direction::Left: return Direction::Right;
    default: return dir;
    }
}

platform::Vector3 Point::GetVector(Direction dir) {
    Point step = GetDirectionOffset(dir);
    return {static_cast<float>(step.x), 0, static_cast<float>(step.y)};
}

Direction Point::RandomDirection() { return static_cast<Direction>(RandomMananger::Instance().Next(1, 5)); }

// ---- so far nothing calls these

Point Point::RandomDirectionPoint() { return GetDirectionOffset(RandomDirection()); }

int Point::RimCount(std::span<const Point> points, Point point) {
    return static_cast<int>(std::ranges::count_if(
        points, [=](Point other) { return other != point && (other.x == point.x || other.y == point.y); }));
}

platform::Vector2 Point::GetCentre(std::span<const Point> points) {
    if (points.empty() || points.size() > 4) return platform::Vector2(0);
    platform::Vector2 sum(0);
    for (Point point : points)
        if (points.size() == 4 || RimCount(points, point) != 2)
            sum += platform::Vector2(static_cast<float>(point.x), static_cast<float>(point.y));
    return sum / (points.size() == 3 ? 2.0f : static_cast<float>(points.size()));
}

float Point::GetThreeRotate(std::span<const Point> points, platform::Vector2 centre) {
    auto found = std::ranges::find_if(points, [=](Point point) { return RimCount(points, point) == 2; });
    Point corner = found == points.end() ? Zero : *found;
    float x = static_cast<float>(corner.x), y = static_cast<float>(corner.y);
    if (x > centre.x && y < centre.y) return 270;
    if (x > centre.x && y > centre.y) return 180;
    if (x < centre.x && y > centre.y) return 90;
    return 0;
}

} // namespace Tessar
