#pragma once
// What the names of axes and buttons stand for, in "Assets/Settings/Input.asset":
//
//     {"class": "InputBindings",
//      "axes": [{"name": "LeftHorizontal", "negative": ["A", "Left"], "positive": ["D", "Right"], "stick": "LeftX"}],
//      "buttons": [{"name": "Attack", "keys": ["Space", "Mouse Left", "Pad A"]}]}
//
// Keys are called as they are labelled ("A", "Left Shift", "Return"), the mouse has "Mouse Left", "Mouse Right" and
// "Mouse Middle", a gamepad "Pad A", "Pad LeftShoulder", "Pad DPUp" and so on, with the sticks LeftX, LeftY,
// RightX and RightY.

#include "platform/assets/asset.h"

namespace platform {

struct AxisBinding {
    std::string name;
    std::vector<std::string> negative, positive; // keys
    std::string stick;                           // of a gamepad, or empty
    float speed = 8;                             // how fast the smoothed value follows, per second
    FIELDS(AxisBinding, name, negative, positive, stick, speed)
};

struct ButtonBinding {
    std::string name;
    std::vector<std::string> keys;
    FIELDS(ButtonBinding, name, keys)
};

struct InputBindings : Asset {
    std::vector<AxisBinding> axes;
    std::vector<ButtonBinding> buttons;
    FIELDS_OF(InputBindings, Asset, axes, buttons)
};

} // namespace platform
