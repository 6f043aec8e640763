#pragma once

#include "foundation/ui_behaviour.h"

namespace platform {
class Animator;
}

namespace Tessar {

// Covers the screen while a scene changes. Opening it starts to cover; what is to happen unseen runs once it has.
class UIMask : public UIBehaviour {
public:
    void SetHideMaskAction(platform::Action action = nullptr); // runs it when covered, then uncovers
    void ShowDirecMask(bool direcMask);                        // black at once, without waiting for the animation
    void CloseMask(platform::Action closed = nullptr);         // uncovers after a moment, then runs the action

    void ForgetActions();                                      // the scene that they were for is being left

    bool bringsHero = true; // he appears when it has opened, unless the present scene brings him in another way

    // Told by the two animations at their ends.
    void ShowMaskEnd();
    void HideMask();

    using UIBehaviour::Open;
    void Open() override;
    void Close() override;
    void OnCreate() override;
    FIELDS_OF(UIMask, UIBehaviour)
    METHODS(UIMask, ShowMaskEnd, HideMask)

private:
    platform::Ref<platform::Animator> animator;
    platform::Ref<platform::SceneObject> backGround;
    platform::Action hideMaskCallBack, closedAction;
};

} // namespace Tessar
