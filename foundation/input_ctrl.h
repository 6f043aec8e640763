#pragma once

#include <map>

#include "foundation/joystick.h"
#include "foundation/singleton.h"

namespace Tessar {

// The keys of the game. Each is also the name of its button on the screen, and the number of its slot.
enum class InputKeyEnum { Attack = 1, SwitchWeapon = 2, Skill1 = 3, Skill2 = 4 };
ENUM_NAMES(InputKeyEnum, Attack, SwitchWeapon, Skill1, Skill2)

// What the player wants in this frame, as the hero reads it.
class InputCtrl : public Singleton<InputCtrl> {
public:
    void Init(); // when a hero begins
    void Reset();
    void DoUpdate(); // takes what was read in the previous frame
    Joystick::InputButton GetButton(InputKeyEnum key) const { return _checkKeys.at(key); } // only after Init

    platform::Vector3 direction{0}; // to move in, along the ground; length 1 or 0
    bool FixDirection = false;      // keeps `direction` as somebody has set it, whatever the stick says

private:
    platform::Ref<Joystick> joystick;
    std::map<InputKeyEnum, Joystick::InputButton> _checkKeys;
};

} // namespace Tessar
