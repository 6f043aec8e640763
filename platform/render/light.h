#pragma once

#include "platform/scene/component.h"

namespace platform {

enum class LightKind {
    Sun,  // from everywhere along the object's forward axis; the brightest one casts shadows
    Lamp, // around the object, up to its range
};
ENUM_NAMES(LightKind, Sun, Lamp)

struct Light : Component {
    LightKind kind = LightKind::Sun;
    Color color;
    float intensity = 1;
    float range = 6; // world units; lamps only

    void OnEnable() override;
    void OnDisable() override;

    FIELDS_OF(Light, Component, kind, color, intensity, range)
};

const std::vector<Light*>& ActiveLights();

} // namespace platform
