#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

// The menu over the main screen. It has no buttons yet.
class UIMainFunc : public UIBehaviour {
public:
    void UpdateQuitBtn() {} // shows the way out that suits the scene
    FIELDS_OF(UIMainFunc, UIBehaviour)
};

} // namespace Tessar
