#include "ui/ui_hud_tip.h"

#include "platform/core/time.h"
#include "platform/tween/tween.h"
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
    auto child = transform()->Find("Text");
    if (!child) return;
    tipTemplate = child->gameObject()->GetComponent<platform::Text>();
    child->gameObject()->SetActive(false);
}

void UIHUDTip::OnFrame() {
    if (hudTipQueue.empty()) return;
    showTipIntervalTimer += platform::time::Delta();
    if (showTipIntervalTimer < showTipInterval) return;
    showTipIntervalTimer = 0;
    auto tip = std::move(hudTipQueue.front());
    hudTipQueue.pop();
    Rise(tip);
}

void UIHUDTip::Rise(const HudTipInfo& tip) {
    if (!tipTemplate) return;
    platform::Ref<platform::Text> text;
    if (tips.empty()) {
        text =
            platform::SceneObject::Instantiate(tipTemplate->gameObject(), transform())->GetComponent<platform::Text>();
    } else {
        text = tips.front();
        tips.erase(tips.begin());
    }
    platform::Ref<platform::RectTransform> rect = text->transform()->rect();
    rect->SetAnchoredPosition(tipTemplate->transform()->rect()->anchoredPosition);
    text->color = tip.hudStrColor;
    text->text = tip.hudTipStr;
    text->fontSize = tip.fontSize;
    text->gameObject()->SetActive(true);

    platform::Ref<UIHUDTip> self = this;
    tween::Sequence()
        .Append(tween::MoveAnchored(rect, tween::Axis::Y, MoveY, MoveTime))
        .Append(tween::Fade(text, 0, FadeTime))
        .Call([self, text] {
            text->gameObject()->SetActive(false);
            if (self) self->tips.push_back(text);
        });
}

} // namespace Tessar

RECORD(Tessar::UIHUDTip)
