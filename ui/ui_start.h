#pragma once

#include <string>

#include "foundation/ui_behaviour.h"
#include "platform/core/math.h"
#include "platform/scene/object.h"

namespace platform {
class Text;
}

// The login over its scene: holds the forms, and tells for a moment what they have to say.
class UIStart : public UIBehaviour {
public:
    platform::Ref<platform::Text> tip;
    platform::Ref<platform::SceneObject> login, regView; // the forms; one of them shows

    void ShowTip(const std::string& text, const platform::Color& color);
    void ShowForm(bool registration);

    // At the game's start. At his own server the player goes on at once, unless he has used an account, and sees the
    // forms only if something goes wrong.
    void Begin();
    static inline std::string Notice;       // to be read first
    static inline bool AsksForName = false; // others play at that server, too
    void ShowForms();                       // if they are hidden

    using UIBehaviour::Open;
    void Open() override;
    void OnCreate() override;
    void ShowLogin() { ShowForm(false); }
    void ShowRegistration() { ShowForm(true); }
    FIELDS_OF(UIStart, UIBehaviour, tip, login, regView)
    METHODS(UIStart, ShowLogin)
};
