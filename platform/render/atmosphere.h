#pragma once
// What fills a place besides its light. scene/surroundings.h has the rest.

#include "platform/scene/component.h"

namespace platform {

// Lies in the depth, below an arena.
struct Haze : Component {
    Color color;
    float top = 0, bottom = -6; // heights between which it grows, until it hides everything

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(Haze, Component, color, top, bottom)
};

// The room around its object: it is lit, and all other places are half as bright, but for those who act there.
struct LitRoom : Component {
    Vector2 size{15}; // from west to east, and from south to north

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(LitRoom, Component, size)
};

const Haze* ActiveHaze();       // the latest one; null for none
const LitRoom* ActiveLitRoom(); // likewise

} // namespace platform
