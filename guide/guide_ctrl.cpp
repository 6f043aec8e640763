/*
 * Shows a hint and later puts back what it moved. StartGuide takes the holds on controls and time,
 * records where each target hangs, lifts it into the overlay or the UI layer, points the hand at
 * it and listens for the click. StayGuide then runs each frame and opens the gate for clicks after
 * a short delay. ExitGuide undoes the changes from what GuidePropInfo recorded, so nothing else
 * may clear propsPreParentMap in between.
 */
#include "guide/guide_ctrl.h"

#include "app/game_context.h"
#include "foundation/engine_extensions.h"
#include "foundation/game_const.h"
#include "guide/guide_factory.h"
#include "platform/core/time.h"
#include "platform/ui/button.h"
#include "platform/ui/rect_transform.h"
#include "ui/hud_place.h"
#include "ui/ui.h"
#include "ui/ui_click_listener.h"
#include "ui/ui_guide.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;

bool GuideCtrl::HasTarget() const { return !GuidePropInfo.propPanel.empty() || GuidePropInfo.worldGuideProp; }

void GuideCtrl::StartGuide() {
    _started = true;
    _controls.Set(!PlayerCanInput);
    if (auto hero = GameContext::hero; PlayerCanInput && hero && !hero->EnableInput()) hero->SetEnableInput(true);
    UI::Open(UI::UIGuide);
    auto panel = UI::Panel<Tessar::UIGuide>();
    if (!panel) return;
    panel->SetMaskAlpha(NeedMask ? 0.5f : 0);

    // Target picks by position, so entries from an earlier start would give it the wrong thing.
    GuidePropInfo.propsPreParentMap.clear();
    TakePanelTargets();
    TakeWorldTarget();
    PointAtTarget();
    auto target = Target();
    ListenToClicks(target);
    auto place = dragTo.empty() ? nullptr : UI::Get(GuidePropInfo.propPanel)->transform()->Find(dragTo);
    panel->PlayHand(guideAnimIndex, target ? target->transform() : nullptr, place);

    _time.Set(NeedPause);
    canHandle = false;
    handleDelayTimer = 0;
}

void GuideCtrl::TakePanelTargets() {
    auto& info = GuidePropInfo;
    if (info.propPanel.empty()) return;
    auto panel = UI::Get(info.propPanel);
    if (!panel) panel = UI::Open(info.propPanel);
    if (!panel) return;
    auto overlay = UI::Get(UI::UIGuide)->transform();
    for (auto& path : info.propPathList) {
        auto prop = panel->transform()->Find(path);
        if (!prop) continue; // the hand then points at the middle of the screen
        // Recorded before SetParent below, which changes both the parent and the index.
        info.propsPreParentMap.push_back({prop->gameObject(), {prop->parent(), prop->SiblingIndex()}});
        if (NeedMask) prop->SetParent(overlay); // above the mask
    }
}

void GuideCtrl::TakeWorldTarget() {
    auto& info = GuidePropInfo;
    if (!info.worldGuideProp) return;
    auto prop = info.worldGuideProp->transform();
    info.propsPreParentMap.push_back({info.worldGuideProp, {prop->parent(), prop->SiblingIndex()}});
    // Kept because the thing is moved while it is shown; PointAtTarget works from this place, also
    // when it runs again after a resize.
    info.worldGuidePropPrePos = prop->position();
    info.worldGuidePropLayer = info.worldGuideProp->layer();
    EngineExtensions::SetLayerRecursively(info.worldGuideProp, GameLayer::UI);
}

Ref<SceneObject> GuideCtrl::Target() const {
    auto& props = GuidePropInfo.propsPreParentMap;
    size_t index = static_cast<size_t>(GuidePropInfo.GuideItemIndex);
    // A negative index becomes a huge size_t and so gives null as well.
    return index < props.size() ? props[index].first : nullptr;
}

void GuideCtrl::PointAtTarget() {
    auto panel = UI::Panel<Tessar::UIGuide>();
    auto area = panel->MaskArea();
    _screen = area->rect()->size();
    auto target = Target();
    bool inWorld = target && target == GuidePropInfo.worldGuideProp;
    if (inWorld) {
        auto place = PlaceOnScreen(area, GuidePropInfo.worldGuidePropPrePos, "未能获取屏幕坐标：{0}");
        panel->ShowThing(target, place.value_or(platform::Vector2(0)));
    }
    if (target) panel->PlaceHand(target->transform());
    if (inWorld && HasCamera()) panel->StepAside();
    panel->ShowTip(guideText, GuideFactory::GetTipTextCfg(TipTextStyle));
}

void GuideCtrl::ListenToClicks(Ref<SceneObject> target) {
    Ref<GuideCtrl> self = this;
    auto action = OverrideGuideAction;
    // The old action is copied into the lambda; reading the field there would call the lambda
    // itself again. Clicks are dropped until canHandle is true.
    OverrideGuideAction = [self, action] {
        if (self && self->canHandle && action) action();
    };
    auto panel = UI::Panel<Tessar::UIGuide>();
    auto button = target ? target->GetComponent<platform::Button>() : nullptr;
    if (button) {
        _gatedAction = OverrideGuideAction;
        button->AddListener(_gatedAction);
        panel->SetMaskClick(nullptr, NeedMask); // a bright button lies above the mask, others below it
        return;
    }
    // Without a mask the click also reaches the target's own listener, except at InlayPart1, where
    // the target is to be dragged.
    auto passedOn = target && !NeedMask && GuideStep != Tessar::GuideStep::InlayPart1
                        ? target->GetComponent<Common::UiClickListener>()
                        : nullptr;
    panel->SetMaskClick(
        [click = OverrideGuideAction, passedOn] {
            click();
            if (passedOn && passedOn->onClick) passedOn->onClick();
        },
        true);
}

void GuideCtrl::StayGuide() {
    constexpr float Delay = 0.5f; // seconds, so that nobody clicks a hint away before he has seen it
    auto panel = UI::Panel<Tessar::UIGuide>();
    bool reshaped = panel && panel->MaskArea()->rect()->size() != _screen; // by a player who draws at his window
    if (reshaped && Target()) PointAtTarget();
    if (canHandle) return;
    handleDelayTimer += platform::time::UnscaledDelta();
    // With frames of 0.2 seconds the sum goes 0.2, 0.4, 0.6, and the third frame opens the gate.
    canHandle = handleDelayTimer > Delay;
}

void GuideCtrl::ExitGuide() {
    // A second call, or one before StartGuide, must not touch anything, since places recorded
    // earlier may be out of date.
    if (!std::exchange(_started, false)) return;
    auto target = Target();
    // The button may live on after the hint, so the same action that was added is taken off.
    if (auto button = target ? target->GetComponent<platform::Button>() : nullptr) button->RemoveListener(_gatedAction);

    auto world = GuidePropInfo.worldGuideProp;
    if (world && world->transform()->rect()) world->RemoveComponent(world->GetComponent<platform::RectTransform>());
    for (auto& [prop, place] : GuidePropInfo.propsPreParentMap) {
        if (!prop) continue; // gone meanwhile
        // Parent first, since the index counts among the children of the old parent. Without a
        // mask a panel's control still hangs there.
        if (prop->transform()->parent() != place.parent) prop->transform()->SetParent(place.parent);
        prop->transform()->SetSiblingIndex(place.index);
    }
    if (world) {
        // After the parent is back, so that the change of parent can't shift it.
        world->transform()->SetPosition(GuidePropInfo.worldGuidePropPrePos);
        EngineExtensions::SetLayerRecursively(world, GuidePropInfo.worldGuidePropLayer);
    }
    UI::Close(UI::UIGuide);
    _time.Release();
    _controls.Release();
}

} // namespace Tessar
