/*
 * Lets short messages float up and fade. ShowTip only queues them; OnFrame takes one out when the
 * interval has passed, and Rise puts it on a plate, either an idle one or a new copy of the hidden
 * Tip child. The tween started there hands the plate back at its end.
 */
#include "ui/ui_hud_tip.h"

#include "platform/core/time.h"
#include "platform/tween/tween.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/ui.h"

namespace Tessar {

namespace tween = platform::tween;

void UIHUDTip::Show(std::string text, const platform::Color& color, int size) {
    UI::Open(UI::HUD_TIP);
    if (auto panel = UI::Panel<UIHUDTip>()) panel->ShowTip(std::move(text), color, size);
}

void UIHUDTip::OnCreate() {
    tipTemplate = transform()->Find("Tip")->gameObject();
    tipTemplate->SetActive(false);
}

void UIHUDTip::ShowTip(std::string text, const platform::Color& color, int size) {
    // Compared with the newest waiting text only, so one that has already risen can be queued
    // again.
    if (!hudTipQueue.empty() && hudTipQueue.back().hudTipStr == text) return; // he clicks again and again
    hudTipQueue.push({std::move(text), color, size});
}

void UIHUDTip::OnFrame() {
    showTipIntervalTimer += platform::time::UnscaledDelta();
    if (hudTipQueue.empty() || showTipIntervalTimer < showTipInterval) return;
    // They would rise across the banner's words, unless time stands still: then the pack or a menu covers it.
    if (UI::IsOpened(UI::BattleResult) && platform::time::Scale() > 0) return;
    // Reset only when a tip really goes, so after a wait for the banner the next one rises at
    // once.
    showTipIntervalTimer = 0;
    auto tip = std::move(hudTipQueue.front());
    hudTipQueue.pop();
    Rise(tip);
}

void UIHUDTip::Rise(const HudTipInfo& tip) {
    if (tips.empty()) tips.push_back(platform::SceneObject::Instantiate(tipTemplate, transform()));
    auto plate = tips.front();
    tips.erase(tips.begin());
    plate->SetActive(true);
    auto text = plate->GetComponentInChildren<platform::Text>();
    text->color = tip.hudStrColor;
    text->text = tip.hudTipStr;
    text->fontSize = tip.fontSize;
    platform::Ref<platform::RectTransform> rect = plate->transform()->rect();
    // Read from the template, since a reused plate still stands where its last rise ended.
    auto start = tipTemplate->transform()->rect()->anchoredPosition;
    rect->SetAnchoredPosition(start);
    rect->SetSizeDelta({rect->sizeDelta.x, static_cast<float>(tip.fontSize) * 1.5f});
    auto group = plate->GetComponent<platform::CanvasGroup>();
    group->alpha = 1;

    // size() counts bytes: 30 of them give 0.8 + 0.9 = 1.7 s, which by default means 187 units and
    // a fade from 1.3 s on. A FadeTime above 0.8 could make that delay negative.
    float seconds = 0.8f + 0.03f * static_cast<float>(tip.hudTipStr.size()); // long ones take longer to read
    platform::Ref<UIHUDTip> self = this;
    tween::Sequence()
        .Append(tween::MoveAnchored(rect, tween::Axis::Y, start.y + MoveSpeed * seconds, seconds))
        .Join(tween::To(group, &platform::CanvasGroup::alpha, 0, FadeTime).SetDelay(seconds - FadeTime))
        .Call([self, plate] {
            // The panel may be gone before the tween ends.
            if (!self) return;
            plate->SetActive(false);
            self->tips.push_back(plate);
        })
        .SetUnscaled();
}

} // namespace Tessar

RECORD(Tessar::UIHUDTip)
