#pragma once

#include <string>

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"

namespace platform {
class Animator;
class Image;
class Text;
} // namespace platform

namespace Tessar {

struct TipTextCfg;

// Shows how something is dragged to its place, again and again.
class DraggingHand : public platform::Component {
public:
    float way = 0;                               // how far it has come, from 0 to 1; the animation tells
    platform::Ref<platform::Transform> from, to; // null while it drags nothing

    void OnLateFrame() override;
    FIELDS_OF(DraggingHand, platform::Component, way)
};

// Shows a hint of the tutorial, see GuideCtrl.
class UIGuide : public UIBehaviour {
public:
    void SetMaskAlpha(float alpha);
    // A click anywhere but on what lies above the mask, and a line that says so. Without `takesPointer` clicks go
    // through to what is below.
    void SetMaskClick(platform::Action click, bool takesPointer);
    platform::Ref<platform::Transform> MaskArea() const;

    void ShowThing(platform::Ref<platform::SceneObject> thing, platform::Vector2 place); // out of the world
    void PlaceHand(platform::Ref<platform::Transform> target); // and it stays there, wherever that goes
    void StepAside();                                          // of a large thing, which would cover hand and words
    void ShowTip(const std::string& text, const TipTextCfg& cfg);
    // The hand moves, if the number is above 0, and drags something from one place to the other.
    void PlayHand(int animIndex, platform::Ref<platform::Transform> from, platform::Ref<platform::Transform> to);

    void OnCreate() override;
    void OnFrame() override;
    using UIBehaviour::Open;
    void Open() override;
    void Close() override;
    FIELDS_OF(UIGuide, UIBehaviour)

private:
    void ReachTarget(platform::Vector2 offset);
    void KeepOnScreen();
    void KeepBubbleOnScreen();

    platform::Ref<platform::Image> maskBg;
    platform::Ref<platform::Transform> guideHand, tipBgRect; // the hand with its bubble; the bubble
    platform::Ref<platform::Transform> tipCard;              // what is seen of that
    platform::Ref<platform::Transform> _followed;            // what the hand points at, if anything
    platform::Vector3 _followedAt = {};                      // where that was in the last frame
    platform::Ref<platform::Animator> guideAnim;
    platform::Ref<platform::Text> guideText, goOn; // what the hint says; how it is answered, where no button does that
};

} // namespace Tessar
