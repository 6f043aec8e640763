#pragma once
// The two forms of the start panel.

#include <string>

#include "platform/scene/component.h"

namespace platform {
class InputField;
}

namespace Tessar {

class LoginView : public platform::Component {
public:
    platform::Ref<platform::InputField> _account, _password;

    void OnCreate() override; // with the account that played last
    void OnClick();           // log in
    void OnGuest();
    void OnResiger(); // to the other form
    std::string GetAccount() const;
    std::string GetPassword() const;
    FIELDS_OF(LoginView, platform::Component, _account, _password)
    METHODS(LoginView, OnClick, OnGuest, OnResiger)
};

class RegView : public platform::Component {
public:
    platform::Ref<platform::InputField> _account, _password, _confirm;

    void OpenRegView(); // with nothing in it
    void OnRegisterClick();
    FIELDS_OF(RegView, platform::Component, _account, _password, _confirm)
    METHODS(RegView, OnRegisterClick)
};

} // namespace Tessar
