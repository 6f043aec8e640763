#pragma once

#include "platform/scene/component.h"

namespace platform {

// On the main camera: finishes its picture, while enabled, as films do.
struct PostProcess : Component {
    static constexpr float UsualContrast = 0.12f, UsualRichness = 0.12f; // also without it

    float bloom = 0.6f;             // how far bright things shine beyond their edges, 0 to 1
    float vignette = 0.45f;         // darker corners
    float contrast = UsualContrast; // deeper darks and brighter lights
    float richness = UsualRichness; // fuller colours
    FIELDS_OF(PostProcess, Component, bloom, vignette, contrast, richness)
};

} // namespace platform
