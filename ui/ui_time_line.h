#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

// The button that skips a cutscene.
class UITimeLine : public UIBehaviour {
public:
    void OnCreate() override;
    FIELDS_OF(UITimeLine, UIBehaviour)
};

} // namespace Tessar
