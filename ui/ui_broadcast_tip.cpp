/*
 * Takes one announcement at a time from the queue and moves it through the strip with a tween on
 * unscaled time. OnFrame starts the next text only when isShowingMesaage is false; the end of the
 * tween clears that flag and closes the panel if nothing waits.
 */
#include "ui/ui_broadcast_tip.h"

#include "platform/tween/tween.h"
#include "platform/ui/text.h"
#include "ui/ui.h"

namespace Tessar {

namespace tween = platform::tween;

namespace {
constexpr float CharWidth = 25, Height = 50; // units
constexpr float MessageSpeed = 40;           // units a second

// From the middle of the strip to its ends, where texts come in and go out.
float HalfOf(const platform::Text& text) { return text.transform()->parent()->rect()->size().x / 2; }
} // namespace

void UIBroadcastTip::OnFrame() {
    if (isShowingMesaage || broadMessageQueue.empty()) return;
    isShowingMesaage = true;
    auto message = std::move(broadMessageQueue.front());
    broadMessageQueue.pop();
    Scroll("通知：" + message);
}

void UIBroadcastTip::Scroll(const std::string& message) {
    float start = HalfOf(*broadTipText);
    // The text travels its own width and that of the strip. With 10 letters, the prefix included,
    // and a strip of 600, that is 250 + 600 = 850 units, or 21.25 seconds at 40 a second.
    float width = static_cast<float>(platform::CountLetters(message)) * CharWidth, way = width + 2 * start;
    auto rect = broadTipText->rectTransform();
    broadTipText->text = message;
    rect->SetSize({width, Height});
    rect->SetAnchoredPosition({start, 0});
    platform::Ref<UIBroadcastTip> self = this;
    tween::MoveLocal(broadTipText->transform(), tween::Axis::X, broadTipText->transform()->localPosition().x - way,
                     way / MessageSpeed)
        .SetUnscaled()
        .OnComplete([self] {
            // The panel may be destroyed before the tween ends.
            if (!self) return;
            self->isShowingMesaage = false;
            if (self->broadMessageQueue.empty()) UI::Close(UI::UIBroadcastTip);
        });
}

// Drops the announcements still waiting and resets the flag, which the killed tween might
// otherwise leave set, so that no later text would start.
void UIBroadcastTip::Close() {
    tween::Kill(broadTipText); // the next text begins anew
    isShowingMesaage = false;
    broadMessageQueue = {};
    broadTipText->transform()->SetLocalPosition({HalfOf(*broadTipText), 0, 0});
    UIBehaviour::Close();
}

} // namespace Tessar

RECORD(Tessar::UIBroadcastTip)
