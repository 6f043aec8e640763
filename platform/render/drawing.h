#pragma once
// Pictures written as text: a few shapes, one over the other. Every picture's file may hold one in place of a PNG.
//
//     {"size": [64, 64], "border": 16, "shapes": [                    // the middle is [0, 0], y goes up
//         {"shape": "Box", "size": [60, 60], "radius": 12, "color": "#2b3a55", "to": "#1c2740"},   // darker downwards
//         {"shape": "Circle", "radius": 10, "line": 3},
//         {"shape": "Line", "points": [[-8, 0], [0, -8], [10, 8]], "line": 5, "color": "#7fe08a"}
//     ]}

#include <optional>

#include "platform/render/sprite.h"

namespace platform {

enum class ShapeKind { Box, Circle, Line, Polygon, Arc, Star };
ENUM_NAMES(ShapeKind, Box, Circle, Line, Polygon, Arc, Star)

struct Shape {
    ShapeKind shape = ShapeKind::Box;
    Vector2 at{0};               // its middle; Line, Polygon: added to the points
    Vector2 size{0};             // Box; 0 is the whole picture
    float radius = 0;            // Circle, Arc, Star: of the whole; Box, Polygon: of the rounded corners
    std::vector<Vector2> points; // Line, Polygon
    int corners = 5;             // Star
    float inner = 0.45f;         // Star: how far in the notches reach, as a part of the radius
    float from = 0, angle = 90;  // Arc: where it begins and how far it goes, degrees clockwise from the top
    float turn = 0;              // degrees clockwise, about `at`
    float line = 0;              // thickness of the outline; 0 fills the shape. Line and Arc: 0 is a thin one
    float soft = 0;              // how far the edge fades, for shadows and glows
    Color color;
    Color to{0, 0, 0, -1};       // the colour at the shape's lower end; not given: the same
    bool erase = false;          // takes away what lies below
    FIELDS(Shape, shape, at, size, radius, points, corners, inner, from, angle, turn, line, soft, color, to, erase)
};

struct Drawing {
    Vector2 size{64};  // units of the canvas
    Vector4 border{0}; // see Sprite, in the same units
    std::vector<Shape> shapes;
    FIELDS(Drawing, size, border, shapes)

    // Drawn with so many pixels for each unit; the default is sharp on screens up to 2560 wide.
    std::shared_ptr<Sprite> Draw(float density = 2) const;
    void DrawInto(Sprite& sprite, float density = 2) const;
};

} // namespace platform
