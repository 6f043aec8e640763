#pragma once
// Named axes and buttons, either of the controls on the screen or of real hardware.

#include <map>
#include <memory>
#include <string>

#include "foundation/singleton.h"
#include "platform/core/math.h"

namespace Tessar {

// An axis that a control on the screen moves. Some of it has no caller yet.
class VirtualAxis {
public:
    explicit VirtualAxis(std::string name) : Name(std::move(name)) {}
    float GetValue() const { return Value_; }
    float GetValueRaw() const { return Value_; }
    void Update(float value) { Value_ = value; }
    void Remove(); // unregisters its name

    std::string Name;

private:
    float Value_ = 0;
};

// A button on the screen. What happens to it in one frame shows in the next.
class VirtualButton {
public:
    explicit VirtualButton(std::string name) : Name(std::move(name)) {}
    void Pressed();
    void Released();
    bool GetButton() const { return enabled && Pressed_; }
    bool GetButtonDown() const;
    bool GetButtonUp() const;
    void Remove(); // unregisters its name

    bool enabled = true; // a disabled one reports nothing
    std::string Name;

private:
    int LastPressedFrame_ = -5, ReleasedFrame_ = -5;
    bool Pressed_ = false;
};

class VirtualInput {
public:
    virtual ~VirtualInput() = default;
    virtual float GetAxis(const std::string& name, bool raw) = 0;
    virtual void SetAxis(const std::string& name, float value) = 0;
    virtual void SetAxisZero(const std::string& name) = 0;
    virtual void SetAxisPositive(const std::string& name) = 0;
    virtual void SetAxisNegative(const std::string& name) = 0;
    virtual bool GetButton(const std::string& name) = 0;
    virtual bool GetButtonDown(const std::string& name) = 0;
    virtual bool GetButtonUp(const std::string& name) = 0;
    virtual void SetButtonDown(const std::string& name) = 0;
    virtual void SetButtonUp(const std::string& name) = 0;
    virtual platform::Vector3 MousePosition() = 0;

    bool AxisExists(const std::string& name) const { return VirtualAxes_.contains(name); }
    bool ButtonExists(const std::string& name) const { return VirtualButtons_.contains(name); }
    // A later control takes the place of an earlier one of the same name.
    void RegisterVirtualAxis(std::shared_ptr<VirtualAxis> axis) { VirtualAxes_[axis->Name] = axis; }
    void RegisterVirtualButton(std::shared_ptr<VirtualButton> button) { VirtualButtons_[button->Name] = button; }
    void UnRegisterVirtualAxis(const std::string& name) { VirtualAxes_.erase(name); }
    void UnRegisterVirtualButton(const std::string& name) { VirtualButtons_.erase(name); }
    std::shared_ptr<VirtualAxis> VirtualAxisReference(const std::string& name) const; // or null
    void SetVirtualMousePositionX(float f) { virtualMousePosition.x = f; }
    void SetVirtualMousePositionY(float f) { virtualMousePosition.y = f; }
    void SetVirtualMousePositionZ(float f) { virtualMousePosition.z = f; }

protected:
    platform::Vector3 virtualMousePosition{0};
    std::map<std::string, std::shared_ptr<VirtualAxis>> VirtualAxes_;
    std::map<std::string, std::shared_ptr<VirtualButton>> VirtualButtons_;
};

// Answers from the registered controls. Throws std::out_of_range for a name that nobody registered, but for GetAxis.
class MobileInput : public VirtualInput {
public:
    float GetAxis(const std::string& name, bool raw) override;
    void SetAxis(const std::string& name, float value) override;
    void SetAxisZero(const std::string& name) override { SetAxis(name, 0); }
    void SetAxisPositive(const std::string& name) override { SetAxis(name, 1); }
    void SetAxisNegative(const std::string& name) override { SetAxis(name, -1); }
    bool GetButton(const std::string& name) override { return Button(name).GetButton(); }
    bool GetButtonDown(const std::string& name) override { return Button(name).GetButtonDown(); }
    bool GetButtonUp(const std::string& name) override { return Button(name).GetButtonUp(); }
    void SetButtonDown(const std::string& name) override { Button(name).Pressed(); }
    void SetButtonUp(const std::string& name) override { Button(name).Released(); }
    platform::Vector3 MousePosition() override { return virtualMousePosition; }

private:
    VirtualButton& Button(const std::string& name) const;
};

// Answers from keyboard, mouse and gamepad, which cannot be set.
class StandaloneInput : public VirtualInput {
public:
    float GetAxis(const std::string& name, bool raw) override;
    void SetAxis(const std::string&, float) override {}
    void SetAxisZero(const std::string&) override {}
    void SetAxisPositive(const std::string&) override {}
    void SetAxisNegative(const std::string&) override {}
    bool GetButton(const std::string& name) override;
    bool GetButtonDown(const std::string& name) override;
    bool GetButtonUp(const std::string& name) override;
    void SetButtonDown(const std::string&) override {}
    void SetButtonUp(const std::string&) override {}
    platform::Vector3 MousePosition() override;
};

} // namespace Tessar
