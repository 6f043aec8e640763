/*
 * Turns the touches on a stick into two registered axes and a knob that moves with the finger.
 * Begin makes the axes and measures the range, and until then touches and releases change nothing.
 * Down and drag go through GetLocalPoint to Move, while up and disabling go to Release, which
 * zeroes the axes and recentres the knob.
 */
#include "foundation/virtual_joystick.h"

#include "foundation/input_manager.h"
#include "platform/ui/canvas.h"

namespace Tessar {

using platform::PointerEvent;
using platform::Vector2;

void VirtualJoystick::Begin() {
    VirtualAxisX_ = std::make_shared<VirtualAxis>(horizontalName);
    VirtualAxisY_ = std::make_shared<VirtualAxis>(VerticalName);
    InputManager::RegisterVirtualAxis(VirtualAxisX_);
    InputManager::RegisterVirtualAxis(VirtualAxisY_);
    range = joystickRange->size().x / 2;
    originPoint_ = joystickRange->transform()->localPosition();
}

void VirtualJoystick::End() {
    for (auto& axis : {VirtualAxisX_, VirtualAxisY_})
        if (axis) axis->Remove();
}

void VirtualJoystick::PointUp() {
    for (auto& axis : {VirtualAxisX_, VirtualAxisY_})
        if (axis) axis->Update(0);
}

void VirtualJoystick::PlaceKnob(Vector2 localPoint) {
    auto knob = joystick->transform();
    knob->SetLocalPosition({localPoint, knob->localPosition().z});
}

void VirtualJoystick::Move(Vector2 localPoint) {
    if (!VirtualAxisX_) return; // it begins in the next frame
    Vector2 way = localPoint - originPoint_, direction = platform::Normalize(way);
    // With a range of 50, a finger 60 right and 80 up is 100 away: its direction is (0.6, 0.8), so
    // the knob stops at (30, 40) from the middle.
    PlaceKnob(platform::Length(way) <= range ? localPoint : originPoint_ + direction * range);
    VirtualAxisX_->Update(direction.x); // a finger near the middle counts as much as one at the rim
    VirtualAxisY_->Update(direction.y);
}

Vector2 VirtualJoystick::GetLocalPoint(const PointerEvent& event) const {
    auto parent = joystick->transform()->parent()->rect();
    // A point that cannot be converted counts as the middle.
    return platform::ui::ScreenToLocal(parent, event.position).value_or(originPoint_);
}

void VirtualJoystick::OnPointerDown(const PointerEvent& event) { Move(GetLocalPoint(event)); }

void VirtualJoystick::OnDrag(const PointerEvent& event) {
    if (joystick->gameObject()->activeSelf()) Move(GetLocalPoint(event));
}

void VirtualJoystick::OnPointerUp(const PointerEvent&) {
    if (joystick->gameObject()->activeSelf()) Release();
}

void VirtualJoystick::Release() {
    // Before Begin the middle is still (0, 0), and placing the knob there would move it from where
    // the scene put it.
    if (!VirtualAxisX_) return;
    PointUp();
    PlaceKnob(originPoint_);
}

void LeftVirtualJoystick::OnStart() {
    // The names must be set before the base starts, since Begin registers the axes under them.
    horizontalName = "LeftHorizontal";
    VerticalName = "LeftVertical";
    VirtualJoystick::OnStart();
}

void RightVirtualJoystick::OnStart() {
    horizontalName = "RightHorizontal";
    VerticalName = "RightVertical";
    VirtualJoystick::OnStart();
}

void JoystickThrough::OnPointerDown(const PointerEvent& event) {
    if (OnDownAction) OnDownAction(event);
    if (target) target->OnPointerDown(event);
}

void JoystickThrough::OnPointerUp(const PointerEvent& event) {
    if (target) target->OnPointerUp(event);
}

void JoystickThrough::OnDrag(const PointerEvent& event) {
    if (target) target->OnDrag(event);
}

} // namespace Tessar

RECORD(Tessar::VirtualJoystick)
RECORD(Tessar::LeftVirtualJoystick)
RECORD(Tessar::RightVirtualJoystick)
RECORD(Tessar::JoystickThrough)
