#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

// The banner that tells that a fight is won. It goes by itself.
class UIBattleResult : public UIBehaviour {
public:
    void ShowComplete(bool perfect); // the same for all victories
    void AnimationEnd();
    void OnDisable() override;
    FIELDS_OF(UIBattleResult, UIBehaviour)
    METHODS(UIBattleResult, AnimationEnd)

private:
    platform::RoutineId _closing = {}; // without an animation only
};

} // namespace Tessar
