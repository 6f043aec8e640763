/*
 * Turns window events into the state of numbered controls and answers queries for named axes and
 * buttons from it. Apply records what is held and the frame in which that changed; Step then moves
 * each axis's smoothed value towards what its controls say. The names are bound at the first
 * query, not at the start, and stay so until Reset. Events arrive before the frame counter moves
 * on, which is why the queries for a change compare with the previous frame.
 */
#include "platform/input/input.h"

#include <SDL.h>
#include <algorithm>
#include <array>
#include <map>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/input/bindings.h"
#include "platform/input/keys.h"
#include "platform/window/window.h"

namespace platform::input {
namespace {

// Everything that can be held down has one number: keys by their scancode, then mouse buttons, then gamepad buttons.
constexpr int FirstMouse = SDL_NUM_SCANCODES, MouseButtons = 8, FirstPad = FirstMouse + MouseButtons;
constexpr int ControlCount = FirstPad + SDL_CONTROLLER_BUTTON_MAX;
constexpr float DeadZone = 0.15f; // sticks rarely rest at 0

struct Control {
    bool held = false;
    // Starts at -5 because the queries compare with Frame() - 1, which is -1 before the first
    // frame; 0 or -1 would report a press that never was.
    int pressed = -5, released = -5; // the frame in which it last happened
};
struct Axis {
    std::vector<int> negative, positive;
    int stick = SDL_CONTROLLER_AXIS_INVALID;
    // The value is the smoothed one that Step moves; Raw works out its target afresh each time.
    float speed = 0, value = 0;
};

std::array<Control, ControlCount> controls;
std::array<float, SDL_CONTROLLER_AXIS_MAX> sticks{};
// std::less<> lets a string_view be looked up without making a string of it.
std::map<std::string, Axis, std::less<>> axes;
std::map<std::string, std::vector<int>, std::less<>> buttons;
bool bound = false;
Vector2 pointer{0};
int pointerNumber = 0; // of the finger or mouse that counts as the pointer
Control pointerButton;
bool keyboardPlays = true;

// Gives the control's number, or -1 for an unknown name. Mouse names are compared first, then the
// prefix "Pad " selects the gamepad, and whatever is left must be a key name that SDL knows.
int FindControl(const std::string& name) {
    static constexpr const char* Mouse[] = {"Mouse Left", "Mouse Right", "Mouse Middle"};
    for (int i = 0; i < 3; ++i)
        if (name == Mouse[i]) return FirstMouse + i;
    if (name.starts_with("Pad ")) {
        auto button = SDL_GameControllerGetButtonFromString(name.c_str() + 4);
        return button == SDL_CONTROLLER_BUTTON_INVALID ? -1 : FirstPad + button;
    }
    auto key = SDL_GetScancodeFromName(name.c_str());
    return key == SDL_SCANCODE_UNKNOWN ? -1 : key;
}

// Unknown names are logged and left out, so the numbers that remain can index the controls without
// a check.
std::vector<int> FindControls(const std::vector<std::string>& names) {
    std::vector<int> found;
    for (auto& name : names) {
        int control = FindControl(name);
        if (control >= 0) found.push_back(control);
        else log::Error("input bindings: there is no key \"{}\"", name);
    }
    return found;
}

void Bind() {
    if (bound) return;
    // Set before loading, so a missing asset isn't asked for again at each query; only Reset
    // allows another try.
    bound = true;
    auto bindings = assets::Load<InputBindings>("Assets/Settings/Input.asset");
    if (!bindings) return;
    for (auto& axis : bindings->axes) {
        auto stick = SDL_GameControllerGetAxisFromString(axis.stick.c_str());
        if (!axis.stick.empty() && stick == SDL_CONTROLLER_AXIS_INVALID)
            log::Error("input bindings: there is no stick \"{}\"", axis.stick);
        // A name that occurs twice keeps its last binding. An empty or unknown stick is stored as
        // invalid, which Raw skips, so the keys still work.
        axes[axis.name] = {FindControls(axis.negative), FindControls(axis.positive), stick, axis.speed};
    }
    for (auto& button : bindings->buttons) buttons[button.name] = FindControls(button.keys);
}

// True when at least one control bound to the button passes the test. The button queries differ in
// nothing but that test.
template <class Test> bool AnyControl(std::string_view name, Test test) {
    Bind();
    auto found = buttons.find(name);
    if (found == buttons.end()) { // told once, then as if it had no keys
        log::Warning("input bindings: there is no button \"{}\"", name);
        found = buttons.emplace(name, std::vector<int>()).first;
    }
    return std::ranges::any_of(found->second, [&](int control) { return test(controls[size_t(control)]); });
}

float Raw(const Axis& axis) {
    auto held = [](int control) { return controls[size_t(control)].held; };
    float value = float(std::ranges::any_of(axis.positive, held)) - float(std::ranges::any_of(axis.negative, held));
    if (axis.stick != SDL_CONTROLLER_AXIS_INVALID) {
        float tilt = sticks[size_t(axis.stick)];
        if (std::abs(tilt) > DeadZone) value += tilt;
    }
    return std::clamp(value, -1.0f, 1.0f);
}

void Set(Control& control, bool down) {
    // A repeated key-down changes nothing, otherwise holding a key would renew its press frame and
    // look like new presses.
    if (control.held == down) return;
    control.held = down;
    (down ? control.pressed : control.released) = time::Frame();
}
void Set(int control, bool down) {
    // Drops numbers outside the table, since event codes come here unchecked.
    if (control >= 0 && control < ControlCount) Set(controls[size_t(control)], down);
}

void MovePointer(const window::Event& event) {
    using Kind = window::Event::Kind;
    // While one pointer is held, events of the others are ignored, so a second finger can neither
    // move it nor release it. Once it is let go, the next event of any pointer takes over.
    if (event.pointer != pointerNumber && pointerButton.held) return; // a further finger
    pointerNumber = event.pointer;
    pointer = event.position;
    if (event.kind != Kind::PointerMove && event.button == 0) Set(pointerButton, event.kind == Kind::PointerDown);
}

} // namespace

float GetAxis(std::string_view name) {
    Bind();
    auto found = axes.find(name);
    return found == axes.end() ? 0 : found->second.value;
}

float GetAxisRaw(std::string_view name) {
    Bind();
    auto found = axes.find(name);
    return found == axes.end() ? 0 : Raw(found->second);
}

bool GetButton(std::string_view name) {
    return AnyControl(name, [](auto& control) { return control.held; });
}
bool GetButtonDown(std::string_view name) {
    // A press taken in while Frame() is 7 is stamped 7 and shows during frame 8 only. A key that
    // goes down and up between two frames still shows here and in GetButtonUp, though GetButton
    // misses it.
    return AnyControl(name, [](auto& control) { return control.pressed == time::Frame() - 1; });
}
bool GetButtonUp(std::string_view name) {
    return AnyControl(name, [](auto& control) { return control.released == time::Frame() - 1; });
}

std::string KeyOf(std::string_view name) {
    Bind();
    auto found = buttons.find(name);
    if (found == buttons.end()) return "";
    // Numbers below FirstMouse are scancodes, so mouse and gamepad bindings are passed over.
    auto key = std::ranges::find_if(found->second, [](int control) { return control < FirstMouse; });
    if (key == found->second.end()) return "";
    auto code = static_cast<SDL_Scancode>(*key);
    std::string label = SDL_GetKeyName(SDL_GetKeyFromScancode(code)); // by this keyboard's layout, once there is one
    return label.empty() ? SDL_GetScancodeName(code) : label;
}
bool KeyboardPlays() { return keyboardPlays; }

Vector2 PointerPosition() { return pointer; }
bool PointerHeld() { return pointerButton.held; }
bool PointerDown() { return pointerButton.pressed == time::Frame() - 1; }

void Apply(const window::Event& event, bool used) {
    using Kind = window::Event::Kind;
    if (event.kind == Kind::KeyDown) keyboardPlays = true;
    // Pointer 0 is the mouse, whose clicks leave the flag alone; higher numbers are fingers.
    if (event.kind == Kind::PointerDown && event.pointer > 0) keyboardPlays = false;
    switch (event.kind) {
    case Kind::KeyDown:
        // The user interface can swallow a press but not a release. Otherwise a key that went down
        // in the game and came up over a text field would stay held.
        if (!used) Set(event.key, true);
        break;
    case Kind::KeyUp: Set(event.key, false); break;
    case Kind::PointerDown:
    case Kind::PointerMove:
    case Kind::PointerUp:
        MovePointer(event);
        // Fingers move the pointer but press no mouse button. The upper bound matters, as a higher
        // button number would run into those of the gamepad.
        if (event.kind != Kind::PointerMove && event.pointer == 0 && event.button < MouseButtons) {
            bool down = event.kind == Kind::PointerDown;
            if (!down || !used) Set(FirstMouse + event.button, down);
        }
        break;
    case Kind::PadDown: Set(FirstPad + event.button, true); break;
    case Kind::PadUp: Set(FirstPad + event.button, false); break;
    case Kind::PadAxis:
        if (event.button >= 0 && event.button < SDL_CONTROLLER_AXIS_MAX) sticks[size_t(event.button)] = event.value;
        break;
    case Kind::FocusLost:
        // Releases that happen while another window has the focus may never arrive, so everything
        // is let go now. Held controls get a release frame and thus show in GetButtonUp.
        for (auto& control : controls) Set(control, false);
        Set(pointerButton, false);
        break;
    default: break;
    }
}

void Step(float seconds) {
    // At a speed of 8 the way from 0 to 1 takes about an eighth of a second. The caller passes
    // unscaled time, so axes also move while game time stands still.
    for (auto& [name, axis] : axes) axis.value = MoveTowards(axis.value, Raw(axis), axis.speed * seconds);
}

void Reset() {
    // Clearing the bindings along with the state makes the next query load the asset again.
    controls = {};
    sticks = {};
    axes.clear();
    buttons.clear();
    bound = false;
    pointer = {};
    pointerNumber = 0;
    pointerButton = {};
    keyboardPlays = true;
}

} // namespace platform::input
