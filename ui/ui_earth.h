#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

// What stands around the world globe: the way back.
class UIEarth : public UIBehaviour {
public:
    void BackToHall();
    FIELDS_OF(UIEarth, UIBehaviour)
    METHODS(UIEarth, BackToHall)
};

} // namespace Tessar
