/*
 * Turns pointer and key input into values, choices and repeated actions. DragBar keeps its value
 * in the bar's fill and reports it at the release; ButtonGroup marks the chosen button but leaves
 * the choosing to its listener; ButtonKeys gathers answers in OnFrame and clicks in OnLateFrame;
 * ExButton counts frame time while pressed.
 */
#include "ui/widgets.h"

#include <algorithm>

#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/touch_point.h"

namespace Tessar::Common {

void DragBar::SetValue(float value) {
    if (!bar) return;
    bar->fillAmount = value;
    if (!knob) return;
    // Both anchors sit at the value and the offset is zero, so the knob keeps its place when its
    // parent is resized: 0.25 is a quarter along the parent.
    knob->SetAnchors({value, 0.5f}, {value, 0.5f});
    knob->SetAnchoredPosition({});
}

void DragBar::Follow(const platform::PointerEvent& event) {
    auto point = bar ? platform::ui::ScreenToLocal(bar->rectTransform(), event.position) : std::nullopt;
    if (!point) return;
    auto area = bar->rectTransform()->rect();
    // The local x is measured from the area's left edge: with x at -100 and width 200, a point at
    // 50 gives 150 / 200 = 0.75. A bar without width gives 0 instead of a division by zero.
    SetValue(area.width > 0 ? std::clamp((point->x - area.x) / area.width, 0.0f, 1.0f) : 0);
}

void DragBar::OnPointerDown(const platform::PointerEvent& event) {
    if (!bar) return;
    originValue = bar->fillAmount;
    Follow(event);
}

void DragBar::OnPointerUp(const platform::PointerEvent&) {
    if (bar && bar->fillAmount != originValue && OnValueChange) OnValueChange(bar->fillAmount);
}

} // namespace Tessar::Common

void ButtonGroup::OnSelectBtn(platform::Ref<platform::RectTransform> btn) {
    selectBtn = btn;
    if (selectBg && btn) selectBg->SetAnchoredPosition(btn->anchoredPosition);
    for (auto& button : buttons)
        if (auto chosen = button->transform()->Find("Chosen")) chosen->gameObject()->SetActive(button == btn);
}

void ButtonGroup::Select(int index) {
    if (index >= 0 && index < static_cast<int>(buttons.size())) OnSelectBtn(buttons[static_cast<size_t>(index)]);
}

void ButtonGroup::Listen(platform::Delegate<void(int)> clicked) {
    for (int i = 0; i < static_cast<int>(buttons.size()); ++i)
        buttons[static_cast<size_t>(i)]->gameObject()->GetOrAddComponent<platform::Button>()->AddListener(
            [clicked, i] { clicked(i); });
}

namespace {
platform::Ref<ButtonKeys> answers; // to what was pressed in this frame
}

void ButtonKeys::OnFrame() {
    // Each match overwrites answers, so the last one to run in this frame gets the click in the
    // late pass.
    if (std::ranges::any_of(names, &platform::input::GetButtonDown) && platform::ui::TouchPoint(transform()))
        answers = this;
}

void ButtonKeys::OnLateFrame() {
    if (answers != this) return;
    answers = nullptr;
    for (auto* component : gameObject()->Components())
        if (auto* clicked = dynamic_cast<platform::PointerClickHandler*>(component)) return clicked->OnPointerClick({});
}

void ExButton::SetAction(platform::Action action, platform::Action release, platform::Action down) {
    buttonAction = std::move(action);
    buttonRelease = std::move(release);
    buttonDown = std::move(down);
}

void ExButton::OnPointerDown(const platform::PointerEvent&) {
    isDown = true;
    pressTimer = 0;
    if (buttonDown) buttonDown();
}

void ExButton::Release() { // also when the pointer passes over without a press
    if (!isDown) return;
    isDown = false;
    pressTimer = 0;
    if (buttonRelease) buttonRelease();
}

void ExButton::OnFrame() {
    constexpr float Interval = 0.2f; // seconds
    if (!isDown) return;
    pressTimer += platform::time::Delta();
    if (pressTimer < Interval) return;
    // A timer at 0.25 s keeps 0.05 for the next repeat; one at 1 s keeps 0.2, which lets the next
    // frame repeat once more.
    pressTimer = std::min(pressTimer - Interval, Interval); // a long frame gives one repeat, not a burst
    if (buttonAction) buttonAction();
}

RECORD(Tessar::Common::DragBar)
RECORD(ButtonGroup)
RECORD(ButtonKeys)
RECORD(StopsTime)
RECORD(ExButton)
