#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

// Where a stage training is chosen. There is nothing to choose from yet.
class UIDifficultySelect : public UIBehaviour {
public:
    void UpdateDifficulty() {} // after a training was completed
    FIELDS_OF(UIDifficultySelect, UIBehaviour)
};

} // namespace Tessar
