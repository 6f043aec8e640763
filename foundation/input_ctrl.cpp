/*
 * Copies the joystick's last reading into the keys and direction that the hero asks for. Init()
 * must come first, as it finds the joystick and ties each key to a slot.
 */
#include "foundation/input_ctrl.h"

namespace Tessar {

void InputCtrl::Init() {
    FixDirection = false;
    joystick = &Joystick::Instance();
    _checkKeys.clear();
    for (auto& key : EnumNamesOf(InputKeyEnum{})) {
        joystick->EnableButton(key.name, key.value);
        // Gives each key an entry, without which at() in GetButton() would throw.
        _checkKeys[static_cast<InputKeyEnum>(key.value)] = {};
    }
    Reset();
}

void InputCtrl::Reset() {
    if (!FixDirection) direction = {0, 0, 0};
}

void InputCtrl::DoUpdate() {
    // Comes before the check, so the direction does not linger when there is no joystick.
    Reset();
    if (!joystick) return; // no hero has begun yet
    auto input = joystick->GetInput();
    if (!FixDirection) direction = input.leftDirection;
    _checkKeys[InputKeyEnum::Attack] = input.button1;
    _checkKeys[InputKeyEnum::SwitchWeapon] = input.button2;
    _checkKeys[InputKeyEnum::Skill1] = input.button3;
    _checkKeys[InputKeyEnum::Skill2] = input.button4;
}

} // namespace Tessar
