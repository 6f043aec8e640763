#pragma once
// The ways in which a surface can be drawn. Materials name one of them.

#include <string_view>
#include <vector>

#include "platform/core/math.h"

namespace platform {

// The number by which materials know a property such as "_hit"; the same each time.
int PropertyId(std::string_view name);

struct ShaderKind {
    enum class Style {
        Lit,     // with light, shadow and a bright rim
        Plain,   // just its colours
        Orb,     // white-hot inside, for bullets
        Glowing, // adds its light to what is behind it
        Ghost,   // see-through, brightest along the edges
        Icon,    // a round badge with a picture on it
        Blob,    // a soft dark spot, for shadows under feet
        Mark,    // lies on the ground and is lit like it: paint, plants, dark strips along walls
        Pool,    // a pool of light: makes what lies below brighter, up to twice, and keeps its structure
    };
    struct Property {
        std::string_view name;
        Vector4 value; // at first; numbers have theirs in x, textures an offset and a scale
        int id = PropertyId(name);
    };

    std::string_view name;
    Style style;
    bool outline; // a dark line around its shape
    int renderQueue;
    std::vector<Property> properties;

    const Property* Find(int property) const; // null when it has none
};

const ShaderKind* FindShaderKind(std::string_view name);

} // namespace platform
