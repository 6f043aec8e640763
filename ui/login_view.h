#pragma once
// The two forms of the start panel.

#include <string>

#include "foundation/engine_object.h"

namespace platform {
class InputField;
}

namespace Tessar {

class UIStart;

class LoginView : public EngineNative::EngineObject {
public:
    LoginView(UIStart& panel, platform::Ref<platform::SceneObject> form) : panel_(&panel) { SetGameObject(form); }
    void Init(); // with the account that played last
    void Show(bool show) { gameObject()->SetActive(show); }

    void OnClick();    // log in
    void OnGuest();
    void OnResiger();  // to the other form
    std::string GetAccount() const;
    std::string GetPassword() const;

private:
    platform::Ref<UIStart> panel_;
    platform::Ref<platform::InputField> _account, _password;
};

class RegView : public EngineNative::EngineObject {
public:
    RegView(UIStart& panel, platform::Ref<platform::SceneObject> form);
    void Show(bool show) { gameObject()->SetActive(show); }

    void OpenRegView();     // with nothing in it
    void OnRegisterClick();

private:
    void Leave();

    platform::Ref<UIStart> panel_;
    platform::Ref<platform::InputField> _account, _password, _confirm;
};

} // namespace Tessar
