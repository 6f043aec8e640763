/*
 * Runs the login and registration forms: checks what was typed, remembers it, and sends it after
 * the login server is reached. Login, guest play and registration share Connect, which takes the
 * request as a function and runs it when the connection succeeds. Clicks are counted before the
 * checks, and for login and registration once more after them.
 */
#include "ui/login_view.h"

#include "foundation/game_const.h"
#include "platform/outside/vault.h"
#include "platform/prefs/prefs.h"
#include "platform/ui/input_field.h"
#include "services/analytics_sdk.h"
#include "services/login_ctrl.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_start.h"

namespace Tessar {

using Login::LoginCtrl;

namespace {

constexpr char PasswordName[] = "Password";

void Count(const char* event) { AnalyticsSdk::eventCustom(event, true); }
void Tell(const char* text) { TipHelper::ShowTip(text, platform::Color(1, 1, 1, 1)); }

// A password is kept only where the system guards it.
void Remember(const std::string& account, const std::string& password) {
    platform::prefs::SetString(GamePlayerPrefs::Account, account);
    platform::prefs::Flush();
    // Where the system has no vault the password is dropped, and the account alone is remembered.
    if (auto vault = platform::outside::vault) vault->Write(PasswordName, password);
}

// Goes on with `send` once the login server is reached. The form may be gone by then.
void Connect(std::function<void()> send) {
    // The callback is set before connecting, so that even an immediate answer finds it. A later
    // call replaces it, and with it the request that was waiting.
    LoginCtrl::Instance().connectCallback = [send](bool connected) {
        if (connected) return send();
        // The panel is looked up when the answer comes, since it may have closed by then.
        if (auto start = UI::Panel<UIStart>()) start->ShowTip("连接失败，请重试", platform::Color(1, 0, 0, 1));
    };
    LoginCtrl::Instance().ConnectServer();
}

} // namespace

void LoginView::OnCreate() {
    _account->text = platform::prefs::GetString(GamePlayerPrefs::Account);
    if (auto vault = platform::outside::vault) _password->text = vault->Read(PasswordName);
}

std::string LoginView::GetAccount() const { return _account->text; }
std::string LoginView::GetPassword() const { return _password->text; }

void LoginView::OnClick() {
    Count("click_login_btn");
    if (GetAccount().empty() || GetPassword().empty()) return Tell("用户名和密码不能为空");
    Count("click_login_real");
    Remember(GetAccount(), GetPassword());
    // The reference is tested before use because the form can vanish while connecting. The fields
    // are read at that moment, not at the click.
    Connect([form = platform::Ref(this)] {
        if (form) LoginCtrl::Instance().TosAccountLogin(form->GetAccount(), form->GetPassword());
    });
}

void LoginView::OnGuest() {
    Count("guest_login_btn");
    platform::prefs::Remove(GamePlayerPrefs::Account); // he goes on as a guest the next time, too
    platform::prefs::Flush();
    Connect([] { LoginCtrl::Instance().TosGuestLogin(); });
}

void LoginView::OnResiger() {
    auto start = UI::Panel<UIStart>();
    // The form is emptied before it is shown, so nothing typed earlier reappears.
    start->regView->GetComponent<RegView>()->OpenRegView();
    start->ShowRegistration();
    Count("open_resiger_view");
}

void RegView::OpenRegView() {
    for (auto& field : {_account, _password, _confirm}) field->text.clear();
}

void RegView::OnRegisterClick() {
    Count("click_resiger_btn");
    if (_account->text.empty() || _password->text.empty() || _confirm->text.empty()) return Tell("账号或密码为空");
    if (_password->text != _confirm->text) return Tell("两次输入的密码不一样");
    Count("click_resiger_real");
    Connect([form = platform::Ref(this)] {
        if (!form) return;
        // Unlike in a login, the account is remembered after the connection succeeds, so a failed
        // one leaves the stored account as it was.
        Remember(form->_account->text, form->_password->text);
        LoginCtrl::Instance().TosAccountRegister(form->_account->text, form->_password->text);
    });
}

} // namespace Tessar

RECORD(Tessar::LoginView)
RECORD(Tessar::RegView)
