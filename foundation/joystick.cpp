/*
 * Merges the controls on the screen with the hardware into one Input record per update. While the
 * component is enabled, UpdateManager calls DoUpdate(), which fills the enabled slots and turns
 * both sticks into ground directions. Others, such as InputCtrl, then take a copy with GetInput().
 * A slot needs a name and its switch before it is read, and EnableButton() sets both.
 */
#include "foundation/joystick.h"

#include <cmath>

#include "foundation/input_manager.h"
#include "foundation/update_manager.h"
#include "platform/input/input.h"
#include "platform/render/camera.h"

namespace Tessar {

using platform::Vector3;

namespace {

// Indexed by Key, so the order must follow that enum. Slot 0 stands for INVALID and must not be
// followed.
constexpr Joystick::InputButton Joystick::Input::*Slots[] = {nullptr,
                                                             &Joystick::Input::button1,
                                                             &Joystick::Input::button2,
                                                             &Joystick::Input::button3,
                                                             &Joystick::Input::button4,
                                                             &Joystick::Input::button5,
                                                             &Joystick::Input::button6,
                                                             &Joystick::Input::button7};

// Into `direction`; false when there is no camera to see it by.
bool ReadStick(const std::string& horizontal, const std::string& vertical, Vector3& direction) {
    float h = Joystick::GetAxis(horizontal), v = Joystick::GetAxis(vertical);
    direction = {0, 0, 0};
    // A dead zone that both axes must be in: 0.05 with 0.08 counts as rest, but 0.05 with 0.5 is a
    // push. Rest needs no camera.
    if (std::abs(h) <= 0.1f && std::abs(v) <= 0.1f) return true;
    auto camera = platform::Camera::Main();
    if (!camera) return false;
    Vector3 seen = camera->transform()->forward() * v + camera->transform()->right() * h;
    // Flattening drops the camera's tilt, and normalising drops how far the stick is pushed: 0.2
    // and 1 to the right give the same direction.
    direction = platform::Normalize(platform::ProjectOnPlane(seen, platform::Up));
    return true;
}

} // namespace

void Joystick::EnableButton(const std::string& name, int index) {
    InputManager::RegisterVirtualButton(std::make_shared<VirtualButton>(name));
    SetVbtnEnabled(index, true);
    // The index should be 1 to 7: at() throws above that, and DoUpdate() starts at slot 1.
    btns.at(index) = name;
}

bool Joystick::GetButtonDown(const std::string& name) {
    return InputManager::GetButtonDown(name) || platform::input::GetButtonDown(name);
}
bool Joystick::GetButton(const std::string& name) {
    return InputManager::GetButton(name) || platform::input::GetButton(name);
}
bool Joystick::GetButtonUp(const std::string& name) {
    return InputManager::GetButtonUp(name) || platform::input::GetButtonUp(name);
}
float Joystick::GetAxis(const std::string& name) {
    // Added rather than chosen between, so 0.5 from one and -0.5 from the other cancel out.
    return InputManager::GetAxis(name) + platform::input::GetAxis(name);
}

void Joystick::SetButton(Key key, KeyAction action, bool value) {
    // Keeps INVALID and BUTTON_NUM away from the table, where they have no member to lead to.
    if (key < BUTTON1 || key > BUTTON7) return;
    InputButton& button = input_.*Slots[key];
    if (action == KeyAction::Down) button.down = value;
    else if (action == KeyAction::Stay) button.stay = value;
    else button.up = value;
}

void Joystick::DoUpdate() {
    for (int slot = BUTTON1; slot < BUTTON_NUM; ++slot) {
        const std::string& name = btns[slot];
        // A slot that is skipped keeps its state, so what SetButton() wrote lasts there. In a slot
        // that is read, the next update overwrites it.
        if (name.empty() || !GetVbtnEnabled(slot)) continue;
        input_.*Slots[slot] = {GetButtonDown(name), GetButton(name), GetButtonUp(name)};
    }
    if (ReadStick("LeftHorizontal", "LeftVertical", input_.leftDirection))
        ReadStick("RightHorizontal", "RightVertical", input_.rightDirection);
}

void Joystick::OnEnable() { UpdateManager::Instance().AddHandler({this, &Joystick::DoUpdate}, gameObject()); }
void Joystick::OnDisable() {
    // Asks first, so that Instance() is reached only while there is a manager. The handler must
    // name the same object and method as in OnEnable().
    if (UpdateManager::Exists()) UpdateManager::Instance().RemoveHandler({this, &Joystick::DoUpdate});
}

} // namespace Tessar

RECORD(Tessar::Joystick)
