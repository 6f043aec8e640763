#pragma once

#include "foundation/ui_behaviour.h"

namespace platform {
class InputField;
}

namespace Tessar {

// Where the player types a gift code. What he typed stays there.
class UIGiftCode : public UIBehaviour {
public:
    platform::Ref<platform::InputField> codeField;

    void Submit();
    FIELDS_OF(UIGiftCode, UIBehaviour, codeField)
    METHODS(UIGiftCode, Submit)
};

} // namespace Tessar
