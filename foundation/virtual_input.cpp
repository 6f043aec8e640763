/*
 * Answers questions about named axes and buttons in two ways: from the controls registered on the
 * screen, or from the platform's own input. A press or release stamps the button with the current
 * frame, and the Down and Up queries compare that stamp with the frame in which they are asked.
 * Controls are found by name, so they must be registered before anyone sets them.
 */
#include "foundation/virtual_input.h"

#include <stdexcept>

#include "foundation/input_manager.h"
#include "platform/core/time.h"
#include "platform/input/input.h"

namespace Tessar {

void VirtualAxis::Remove() { InputManager::UnRegisterVirtualAxis(Name); }

void VirtualButton::Pressed() {
    Pressed_ = true;
    LastPressedFrame_ = platform::time::Frame();
}

void VirtualButton::Released() {
    Pressed_ = false;
    ReleasedFrame_ = platform::time::Frame();
}

// Pressed in frame 100, it answers true throughout frame 101 and false from 102 on, so a reader
// sees it whether it runs before or after the pointer event.
bool VirtualButton::GetButtonDown() const { return enabled && platform::time::Frame() == LastPressedFrame_ + 1; }
bool VirtualButton::GetButtonUp() const { return enabled && platform::time::Frame() == ReleasedFrame_ + 1; }

void VirtualButton::Remove() { InputManager::UnRegisterVirtualButton(Name); }

std::shared_ptr<VirtualAxis> VirtualInput::VirtualAxisReference(const std::string& name) const {
    auto axis = VirtualAxes_.find(name);
    return axis == VirtualAxes_.end() ? nullptr : axis->second;
}

float MobileInput::GetAxis(const std::string& name, bool) {
    auto axis = VirtualAxisReference(name);
    return axis ? axis->GetValue() : 0;
}

void MobileInput::SetAxis(const std::string& name, float value) {
    auto axis = VirtualAxisReference(name);
    if (!axis) throw std::out_of_range("no axis \"" + name + "\" on the screen");
    axis->Update(value);
}

// The map shares ownership of the button, so use the reference at once and do not keep it past an
// unregistering.
VirtualButton& MobileInput::Button(const std::string& name) const {
    auto button = VirtualButtons_.find(name);
    if (button == VirtualButtons_.end()) throw std::out_of_range("no button \"" + name + "\" on the screen");
    return *button->second;
}

float StandaloneInput::GetAxis(const std::string& name, bool raw) {
    return raw ? platform::input::GetAxisRaw(name) : platform::input::GetAxis(name);
}
bool StandaloneInput::GetButton(const std::string& name) { return platform::input::GetButton(name); }
bool StandaloneInput::GetButtonDown(const std::string& name) { return platform::input::GetButtonDown(name); }
bool StandaloneInput::GetButtonUp(const std::string& name) { return platform::input::GetButtonUp(name); }
platform::Vector3 StandaloneInput::MousePosition() { return {platform::input::PointerPosition(), 0}; }

} // namespace Tessar
