/*
 * A static front for two input objects that live side by side in one singleton. Each call goes
 * through Input(), which follows a pointer to one of them, so callers such as Joystick hold no
 * input themselves and meet the other one with their next call after a switch. What is registered
 * or set goes to the input that is current at that moment.
 */
#pragma once

#include "foundation/virtual_input.h"

namespace Tessar {

// Hands every question on to the current input: the controls on the screen, until SwitchInput() is called.
// It can answer more than the game asks so far.
class InputManager : public Singleton<InputManager> {
public:
    static void SwitchInput(); // from the screen to the hardware or back

    static bool AxisExists(const std::string& name) { return Input().AxisExists(name); }
    static bool ButtonExists(const std::string& name) { return Input().ButtonExists(name); }
    // Taken by value and moved on, so handing over the pointer costs no second reference count.
    static void RegisterVirtualAxis(std::shared_ptr<VirtualAxis> axis) { Input().RegisterVirtualAxis(std::move(axis)); }
    static void RegisterVirtualButton(std::shared_ptr<VirtualButton> button) {
        Input().RegisterVirtualButton(std::move(button));
    }
    static void UnRegisterVirtualAxis(const std::string& name) { Input().UnRegisterVirtualAxis(name); }
    static void UnRegisterVirtualButton(const std::string& name) { Input().UnRegisterVirtualButton(name); }
    static std::shared_ptr<VirtualAxis> VirtualAxisReference(const std::string& name) {
        return Input().VirtualAxisReference(name);
    }

    static float GetAxis(const std::string& name, bool raw = false) { return Input().GetAxis(name, raw); }
    // The same as GetAxis() with `raw` set to true.
    static float GetAxisRaw(const std::string& name) { return Input().GetAxis(name, true); }
    static void SetAxis(const std::string& name, float value) { Input().SetAxis(name, value); }
    static void SetAxisZero(const std::string& name) { Input().SetAxisZero(name); }
    static void SetAxisPositive(const std::string& name) { Input().SetAxisPositive(name); }
    static void SetAxisNegative(const std::string& name) { Input().SetAxisNegative(name); }

    static bool GetButton(const std::string& name) { return Input().GetButton(name); }
    static bool GetButtonDown(const std::string& name) { return Input().GetButtonDown(name); }
    static bool GetButtonUp(const std::string& name) { return Input().GetButtonUp(name); }
    static void SetButtonDown(const std::string& name) { Input().SetButtonDown(name); }
    static void SetButtonUp(const std::string& name) { Input().SetButtonUp(name); }

    static platform::Vector3 mousePosition() { return Input().MousePosition(); }
    static void SetVirtualMousePositionX(float f) { Input().SetVirtualMousePositionX(f); }
    static void SetVirtualMousePositionY(float f) { Input().SetVirtualMousePositionY(f); }
    static void SetVirtualMousePositionZ(float f) { Input().SetVirtualMousePositionZ(f); }

private:
    // The only place where the pointer is followed. It is read anew for each call, so a reference
    // from here should not be kept across SwitchInput().
    static VirtualInput& Input() { return *Instance().Input_; }

    MobileInput TouchInput_;
    StandaloneInput HardwareInput_;
    // Points into this same object, so a copied manager would still lead to the inputs of the
    // first one.
    VirtualInput* Input_ = &TouchInput_;
};

// Moves the pointer only: nothing registered or set is carried over here, and a second call leads
// back to the first input. It is inline because the header may be included by several sources,
// which would otherwise each define it.
inline void InputManager::SwitchInput() {
    auto& self = Instance();
    if (self.Input_ == &self.TouchInput_) self.Input_ = &self.HardwareInput_;
    else self.Input_ = &self.TouchInput_;
}

} // namespace Tessar
