#pragma once

#include <memory>
#include <vector>

#include "foundation/ui_behaviour.h"

namespace platform {
class Animator;
}

namespace Tessar {

namespace Util {
class Timer;
}

// Covers the screen while a scene changes. Opening it starts to cover; what is to happen unseen runs once it has.
// Several may ask for it at the same time: whatever one of them waits for happens, even when another opens it anew. Its
// time is the player's, not the game's: who holds that may lie below it.
class UIMask : public UIBehaviour {
public:
    void SetHideMaskAction(platform::Action action = nullptr); // runs it when covered, then uncovers
    void ShowDirecMask(bool direcMask);                        // black at once, without waiting for the animation
    void CloseMask(platform::Action closed = nullptr);         // uncovers after a moment, then runs the action

    void ForgetActions(); // the scene that they were for is being left

    bool bringsHero = true; // he appears once it is gone, unless the present scene brings him in another way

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
    static void RunAll(std::vector<platform::Action>& actions); // each once

    bool _busy = false;                            // covers, or has yet to uncover
    bool _uncovers = false;                        // by itself, once it has covered
    std::vector<platform::Action> _covered, _gone; // still to run when it has covered, and when it is gone
    std::shared_ptr<Util::Timer> _closing;         // until it begins to uncover
};

} // namespace Tessar
