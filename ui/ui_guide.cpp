#include "ui/ui_guide.h"

#include <algorithm>

#include "app/data/guide_config.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/key_text.h"
#include "ui/ui_click_listener.h"
#include "ui/widgets.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;

void UIGuide::OnCreate() {
    auto part = [&](const char* path) { return transform()->Find(path); };
    maskBg = part("GuideMask")->gameObject()->GetComponent<platform::Image>();
    guideHand = part("TipAnim");
    guideAnim = part("TipAnim/TipAnim")->gameObject()->GetComponent<platform::Animator>();
    tipBgRect = part("TipAnim/TipBg");
    tipCard = part("TipAnim/TipBg/Card");
    guideText = part("TipAnim/TipBg/TipString")->gameObject()->GetComponent<platform::Text>();
    goOn = part("GoOn")->gameObject()->GetComponent<platform::Text>();
}

void UIGuide::Open() {
    UIBehaviour::Open();
    guideAnim->transform()->rect()->SetAnchoredPosition({0, 0});
    guideAnim->SetEnabled(false);
    guideAnim->gameObject()->GetComponent<DraggingHand>()->to = nullptr;
}

void UIGuide::Close() {
    _followed = nullptr;
    SetMaskClick(nullptr, true);
    UIBehaviour::Close();
}

void UIGuide::SetMaskAlpha(float alpha) { maskBg->color.a = alpha; }

void UIGuide::SetMaskClick(platform::Action click, bool takesPointer) {
    bool hasKeys = static_cast<bool>(click); // else a bright button has its own
    maskBg->gameObject()->GetComponent<ButtonKeys>()->SetEnabled(hasKeys);
    Common::UiClickListener::Get(maskBg->gameObject())->onClick = std::move(click);
    maskBg->takesPointer = takesPointer;
    goOn->gameObject()->SetActive(hasKeys);
    goOn->transform()->SetAsLastSibling(); // a thing from the world may have come to lie there
    if (hasKeys) goOn->text = KeyText::Choose("点击屏幕继续", "点击屏幕或按{Attack}键继续");
}

Ref<Transform> UIGuide::MaskArea() const { return maskBg->transform(); }

void UIGuide::ShowThing(Ref<platform::SceneObject> thing, platform::Vector2 place) {
    auto at = thing->transform();
    at->SetParent(transform());
    auto position = at->position();
    at->SetPosition({position.x, position.y, 0});
    auto rect = thing->GetOrAddComponent<platform::RectTransform>();
    rect->SetAnchoredPosition(place);
}

// A control's own position may be one of its corners.
static platform::Vector3 MiddleOf(const Transform& target) {
    if (!target.rect()) return target.position();
    auto area = target.rect()->rect();
    return target.TransformPoint({area.x + area.width / 2, area.y + area.height / 2, 0});
}

void UIGuide::PlaceHand(Ref<Transform> target) {
    guideHand->SetPosition(MiddleOf(*target));
    guideHand->SetAsLastSibling(); // over what lies above the mask
    _followed = target;
    _followedAt = target->position();
}

// Lists scroll, and windows change their shape. The hand doesn't become the target's child, as the target's neighbours
// would be drawn over it.
void UIGuide::OnFrame() {
    if (!_followed) return;
    auto at = _followed->position();
    guideHand->SetPosition(guideHand->position() + at - _followedAt);
    _followedAt = at;
}

void UIGuide::StepAside() {
    constexpr float HalfWidth = 1.5f; // of portals, crates and tanks
    guideHand->SetPosition(guideHand->position() + platform::Right * HalfWidth);
}

void UIGuide::ShowTip(const std::string& text, const TipTextCfg& cfg) {
    guideText->gameObject()->SetActive(!text.empty());
    if (!text.empty()) guideText->text = text;
    guideHand->rect()->SetAnchoredPosition(guideHand->rect()->anchoredPosition + cfg.guideAnimOffset);
    guideAnim->transform()->SetLocalScale(cfg.guideAnimScale);
    ReachTarget(cfg.guideAnimOffset);
    tipBgRect->rect()->SetAnchoredPosition(cfg.TipBgAchoredPosition);
    tipBgRect->SetLocalEulerAngles(cfg.TipBgRotate);
    guideText->transform()->SetLocalEulerAngles(cfg.TipTextRotate);
    guideText->align = cfg.textAlignment;
    constexpr float Edge = 12;
    float length = guideText->TextSize().x + 2 * Edge;
    tipCard->rect()->SetSizeDelta({tipCard->rect()->size().x, length}); // it lies on its side
    KeepOnScreen();
    KeepBubbleOnScreen();
}

// The bubble may need room far from the target. The finger stays there, else it points at a neighbour, and inside, as
// the key's name stands at the edge.
void UIGuide::ReachTarget(platform::Vector2 offset) {
    constexpr float Far = 100, Reach = 15; // units
    float distance = glm::length(offset);
    if (distance > Far) guideAnim->transform()->rect()->SetAnchoredPosition(offset * (Reach / distance - 1));
}

// Controls at the screen's edge would push the hand and its bubble over it.
void UIGuide::KeepOnScreen() {
    constexpr platform::Vector2 Room(44, 74); // units that they take around the hand's place
    auto half = transform()->rect()->size() * 0.5f - Room;
    auto place = transform()->InverseTransformPoint(guideHand->position());
    auto kept = platform::Vector3(glm::clamp(platform::Vector2(place), -half, half), place.z);
    if (kept == place) return;
    guideHand->SetPosition(transform()->TransformPoint(kept));
    constexpr float Higher = 125; // units: a bubble at the lower edge goes above the control, not over it
    auto* bubble = tipBgRect->rect();
    if (kept.y > place.y) bubble->SetAnchoredPosition(bubble->anchoredPosition + platform::Vector2(0, Higher));
}

// A bubble that would reach over the screen's side moves back, below the hand or, at the screen's foot, above it.
void UIGuide::KeepBubbleOnScreen() {
    constexpr float Margin = 8, Step = 84; // units: to the screen's side; so that it doesn't cover the hand
    auto half = transform()->rect()->size() * 0.5f;
    auto area = tipCard->rect()->rect();
    auto corner = [&](float x, float y) {
        return transform()->InverseTransformPoint(tipCard->TransformPoint({x, y, 0}));
    };
    auto one = corner(area.x, area.y), other = corner(area.x + area.width, area.y + area.height);
    float left = std::min(one.x, other.x), right = std::max(one.x, other.x);
    float shift = std::min(half.x - Margin - right, 0.0f) + std::max(Margin - half.x - left, 0.0f);
    if (shift == 0) return;
    bool roomBelow = std::min(one.y, other.y) - Step > Margin - half.y;
    auto* bubble = tipBgRect->rect();
    bubble->SetAnchoredPosition(bubble->anchoredPosition + platform::Vector2(shift, roomBelow ? -Step : Step));
}

void DraggingHand::OnLateFrame() {
    if (!from || !to) return;
    auto hand = transform()->parent();
    auto place = hand->position() + (MiddleOf(*to) - MiddleOf(*from)) * way;
    transform()->rect()->SetAnchoredPosition(platform::Vector2(hand->InverseTransformPoint(place)));
}

void UIGuide::PlayHand(int animIndex, Ref<Transform> from, Ref<Transform> to) {
    if (animIndex <= 0) return;
    auto hand = guideAnim->gameObject()->GetComponent<DraggingHand>();
    hand->from = from;
    hand->to = to;
    guideAnim->SetEnabled(true);
    guideAnim->Play(std::to_string(animIndex));
}

} // namespace Tessar

RECORD(Tessar::DraggingHand)
RECORD(Tessar::UIGuide)
