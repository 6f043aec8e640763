#pragma once
// Pictures written as text: a few shapes, one over the other. Every picture's file may hold one in place of a PNG.
//
//     {"size": [64, 64], "border": 16, "shapes": [                    // the middle is [0, 0], y goes up
//         {"shape": "Box", "size": [60, 60], "radius": 12, "color": "#2b3a55", "to": "#1c2740"},   // darker downwards
//         {"shape": "Circle", "radius": 10, "line": 3},
//         {"shape": "Line", "points": [[-8, 0], [0, -8], [10, 8]], "line": 5, "color": "#7fe08a"}
//     ]}

// A shape can stand there many times, each a little different, which makes a whole floor of a few lines:
//
//     {"size": [480, 480], "tiled": true, "shapes": [
//         {"color": "#2a2729"},                                                             // the joints
//         {"size": [66, 66], "radius": 5, "color": "#575049", "repeat": [7, 7], "vary": 0.07},  // plates
//         {"shape": "Circle", "radius": 30, "soft": 50, "color": "#00000030", "repeat": [4, 4], "scatter": 60}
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
    Color to{0, 0, 0, -1}; // the colour at the shape's lower end; not given: the same
    bool erase = false;    // takes away what lies below
    Vector2 repeat{1};     // how many stand side by side, and one over the other, about `at`
    Vector2 step{0};       // from one to the next; 0 spreads them evenly over the picture
    float ring = 0;        // those side by side stand around `at` at this distance instead, and look outwards
    float vary = 0;        // each is brighter or darker by up to this part of its colour
    float scatter = 0;     // each is moved by up to this much, both ways
    float spin = 0;        // each is turned by up to so many degrees, both ways
    float grow = 0;        // each is larger or smaller by up to this part
    float chance = 1;      // which part of them is there
    FIELDS(Shape, shape, at, size, radius, points, corners, inner, from, angle, turn, line, soft, color, to, erase,
           repeat, step, ring, vary, scatter, spin, grow, chance)
};

struct Drawing {
    Vector2 size{64};   // units of the canvas
    Vector4 border{0};  // see Sprite, in the same units
    bool tiled = false; // what leaves at one edge comes in at the other, so that the picture can lie beside itself
    int seed = 1;       // of all that is left to chance
    std::vector<Shape> shapes;
    FIELDS(Drawing, size, border, tiled, seed, shapes)

    // Drawn with so many pixels for each unit; the default is sharp on screens up to 2560 wide.
    std::shared_ptr<Sprite> Draw(float density = 2) const;
    void DrawInto(Sprite& sprite, float density = 2) const;
};

} // namespace platform
