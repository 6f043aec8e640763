#pragma once
// The grid of a dungeon layer. Its x is the world's x, its y the world's z.

#include <span>
#include <string>

#include "platform/core/fields.h"
#include "platform/core/math.h"

namespace Tessar {

struct RoomConst {
    static constexpr float RoomSize = 15; // world units on a side of each cell
};

// Up is +y on the grid and +z in the world.
enum class Direction { None, Up, Right, Down, Left };
ENUM_NAMES(Direction, None, Up, Right, Down, Left)

// A cell of a dungeon layer.
struct Point {
    int x = 0, y = 0;

    static const Point Zero, Up, Right, Down, Left, UpRight, UpLeft, DownRight, DownLeft;

    constexpr bool operator==(const Point&) const = default;
    constexpr Point operator+(Point o) const { return {x + o.x, y + o.y}; }
    constexpr Point operator-(Point o) const { return {x - o.x, y - o.y}; }
    constexpr Point operator*(int n) const { return {x * n, y * n}; }
    constexpr Point operator/(int n) const { return {x / n, y / n}; } // towards zero
    // These hold only when they hold for both coordinates: of two points, neither may be the greater one.
    constexpr bool operator>(Point o) const { return x > o.x && y > o.y; }
    constexpr bool operator<(Point o) const { return x < o.x && y < o.y; }
    constexpr bool operator>=(Point o) const { return x >= o.x && y >= o.y; }
    constexpr bool operator<=(Point o) const { return x <= o.x && y <= o.y; }
    std::string ToString() const; // "[3,-1]"

    static Point GetDirectionOffset(Direction dir); // one step; (0, 0) for None
    static Direction GetReverse(Direction dir);
    static platform::Vector3 GetVector(Direction dir); // one step in the world
    static Direction RandomDirection();                // never None
    static Point RandomDirectionPoint();               // a step there

    // For groups of one to four cells.
    static int RimCount(std::span<const Point> points, Point point);   // the others in its row or column
    static platform::Vector2 GetCentre(std::span<const Point> points); // in cells; of an L, between its two ends
    static float GetThreeRotate(std::span<const Point> points, platform::Vector2 centre); // degrees, of an L of three
};

inline constexpr Point Point::Zero{0, 0}, Point::Up{0, 1}, Point::Right{1, 0}, Point::Down{0, -1}, Point::Left{-1, 0},
    Point::UpRight{1, 1}, Point::UpLeft{-1, 1}, Point::DownRight{1, -1}, Point::DownLeft{-1, -1};

} // namespace Tessar
