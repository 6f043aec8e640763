#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/data/guide_config.h"
#include "app/holds.h"
#include "guide/guide_step.h"
#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace platform {
class Button;
}

namespace Tessar {

enum class TipTextStyle { Left, Right, Attack, Object }; // where the bubble sits beside the hand

// What a hint points at: controls of a panel, or a thing in the world. What the hint moves is put back from here.
struct GuidePropInfo {
    GuidePropInfo(std::string panel, std::vector<std::string> paths)
        : propPanel(std::move(panel)), propPathList(std::move(paths)) {}
    explicit GuidePropInfo(platform::Ref<platform::SceneObject> worldProps) : worldGuideProp(worldProps) {}

    std::string propPanel;                 // empty for a thing in the world
    std::vector<std::string> propPathList; // below the panel
    int GuideItemIndex = 0;                // which of the recorded ones is the target: so far the first
    std::vector<std::pair<platform::Ref<platform::SceneObject>, ParentTransArgs>> propsPreParentMap; // where they hung

    platform::Ref<platform::SceneObject> worldGuideProp;
    platform::Vector3 worldGuidePropPrePos{0};
    int worldGuidePropLayer = 0;
};

// A hint of the tutorial: a hand with a bubble at its target, until the player clicks. The panel "UIGuide" shows it.
class GuideCtrl : public platform::Tracked {
public:
    Tessar::GuideStep GuideStep = Tessar::GuideStep::None;
    bool NeedMask = false;                // only the target stays bright, and open to clicks
    bool PlayerCanInput = false;          // the hero listens meanwhile
    bool NeedPause = false;               // game time stands still
    platform::Action OverrideGuideAction; // what a click does
    Tessar::GuidePropInfo GuidePropInfo{nullptr};
    int guideAnimIndex = -1; // which movement the hand makes; -1 for none
    std::string dragTo;      // where it drags the target then, below the same panel
    Tessar::TipTextStyle TipTextStyle = {};
    std::string guideText;
    bool canHandle = false;     // clicks count
    float handleDelayTimer = 0; // seconds that it has been shown, while they don't

    bool HasTarget() const; // there still is something to point at
    bool HasCamera() const { return TipTextStyle == Tessar::TipTextStyle::Object; } // which was sent there before
    void StartGuide();
    void StayGuide(); // each frame: clicks count after half a second, also while game time stands still
    void ExitGuide();

private:
    void TakePanelTargets();
    void TakeWorldTarget();
    platform::Ref<platform::SceneObject> Target() const;
    void PointAtTarget();
    void ListenToClicks(platform::Ref<platform::SceneObject> target);

    bool _started = false;
    platform::Vector2 _screen{0}; // its size when the target was pointed at, units
    Hold _time{Holds::time}, _controls{Holds::controls};
    platform::Action _gatedAction; // as it was added to the target's button
};

} // namespace Tessar
