#pragma once

#include <string>

#include "foundation/ui_behaviour.h"

namespace Tessar {

// A message with an OK button and, if wanted, a Cancel button. It closes before it runs the button's action.
class UIDialog : public UIBehaviour {
public:
    void OnCreate() override;
    void ShowTip(const std::string& text, platform::Action actionOK, platform::Action actionCancel, bool showTwo = true);

    // Opens the panel with a message.
    static void Show(const std::string& text, platform::Action actionOK = {}, platform::Action actionCancel = {},
                     bool showTwo = false);
    FIELDS_OF(UIDialog, UIBehaviour)

private:
    void Choose(const platform::Action& action);
    void OnOK() { Choose(actionOK); }
    void OnCancel() { Choose(actionCancel); }

    platform::Action actionOK, actionCancel;
};

} // namespace Tessar
