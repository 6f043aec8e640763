#pragma once

#include <string>

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"

namespace platform {
class Text;
}

namespace Tessar {

// A message with an OK button and, if wanted, a Cancel button. It closes before it runs the button's action.
class UIDialog : public UIBehaviour {
public:
    platform::Ref<platform::SceneObject> btnOK, btnCancel;
    platform::Ref<platform::Text> tipText;

    void ShowTip(const std::string& text, platform::Action actionOK, platform::Action actionCancel,
                 bool showTwo = true);

    // Opens the panel with a message.
    static void Show(const std::string& text, platform::Action actionOK = {}, platform::Action actionCancel = {},
                     bool showTwo = false);

    // Opens it with a question of which both answers count: the key that goes back gives none.
    static void ShowChoice(const std::string& text, platform::Action yes, platform::Action no);

    // Opens it with the only way on that is left: until the player takes it, no other message replaces this one, and
    // nothing hides or covers it.
    static void ShowLast(const std::string& text, platform::Action actionOK);
    bool IsLast() const { return isLast && IsOpen(); }

    void OnOK() { Choose(actionOK); }
    void OnCancel() { Choose(actionCancel); }
    FIELDS_OF(UIDialog, UIBehaviour, btnOK, btnCancel, tipText)
    METHODS(UIDialog, OnOK, OnCancel)

private:
    void Choose(const platform::Action& action);

    platform::Action actionOK, actionCancel;
    bool isLast = false;
};

} // namespace Tessar
