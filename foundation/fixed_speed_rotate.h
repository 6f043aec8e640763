#pragma once

#include "platform/scene/component.h"

namespace Tessar {

enum class Space { World, Self };
ENUM_NAMES(Space, World, Self)

// Turns its object about the forward axis, for ever.
class FixedSpeedRotate : public platform::Component {
public:
    int speed = 360; // quarters of the degrees a second
    Space relativeTo = Space::Self;

    void OnFrame() override;
    FIELDS_OF(FixedSpeedRotate, platform::Component, speed, relativeTo)
};

} // namespace Tessar
