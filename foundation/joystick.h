#pragma once

#include <array>
#include <map>
#include <string>

#include "foundation/scene_singleton.h"

namespace Tessar {

// Reads the sticks and buttons once per frame, from the screen and from hardware. Outlives scene loads.
// Some of it has no caller yet.
class Joystick : public SceneSingleton<Joystick> {
public:
    struct InputButton {
        bool down = false, stay = false, up = false;
        void Clear() { *this = {}; }
    };
    struct Input {
        platform::Vector3 leftDirection{0}, rightDirection{0}; // along the ground as the camera sees it; length 1 or 0
        InputButton button1, button2, button3, button4, button5, button6, button7;
    };
    enum Key { INVALID, BUTTON1, BUTTON2, BUTTON3, BUTTON4, BUTTON5, BUTTON6, BUTTON7, BUTTON_NUM };
    enum class KeyAction { Down, Stay, Up };

    static bool IsEnable() { return Exist() && Instance().ActiveAndEnabled(); }
    bool GetVbtnEnabled(int i) const { return vbtnEnabledMap.contains(i) && vbtnEnabledMap.at(i); }
    void SetVbtnEnabled(int i, bool value) { vbtnEnabledMap[i] = value; } // whether the slot is read
    void EnableButton(const std::string& name, int index); // makes the button on the screen and reads it into a slot

    // Either from the screen or from hardware.
    static bool GetButtonDown(const std::string& name);
    static bool GetButton(const std::string& name);
    static bool GetButtonUp(const std::string& name);
    static float GetAxis(const std::string& name);

    void SetButton(Key key, KeyAction action, bool value);
    Input GetInput() const { return input_; } // as read last
    void DoUpdate();

    std::array<std::string, BUTTON_NUM> btns = {"",        "Button1", "Button2", "Button3",
                                                "Button4", "Button5", "Button6", "Button7"}; // names of the slots

    bool Global() const override { return true; }
    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(Joystick, platform::Component)

private:
    Input input_;
    std::map<int, bool> vbtnEnabledMap;
};

} // namespace Tessar
