/*
 * Runs the login screen: picks the form to show, lets a guest in without one and fades out short
 * messages. Begin may leave both forms hidden, so ShowTip brings one back before it writes the
 * message.
 */
#include "ui/ui_start.h"

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "foundation/game_const.h"
#include "net/net_proxy.h"
#include "platform/prefs/prefs.h"
#include "platform/tween/tween.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "ui/login_view.h"
#include "ui/ui_dialog.h"

using namespace Tessar;

void UIStart::OnCreate() {
    tip->gameObject()->SetActive(false);
    ShowLogin();
}

void UIStart::Open() {
    UIBehaviour::Open();
    AudioManager::Instance().PlayBGM(AudioManager::Instance().BGMConfig->LoginId);
    GameContext::curScene = SceneType::None;
    ShowLogin();
    AnalyticsSdk::eventCustom("open_start_ui", true);
}

void UIStart::Begin() {
    bool isGuest = Network::NetProxy::OwnServer && !AsksForName && !platform::prefs::Has(GamePlayerPrefs::Account);
    login->SetActive(!isGuest);
    auto enter = [isGuest, form = login->GetComponent<LoginView>()] {
        if (isGuest) form->OnGuest();
    };
    // The exchange empties Notice, so it is shown once; entering is handed to the dialog as its
    // callback.
    if (Notice.empty()) enter();
    else UIDialog::Show(std::exchange(Notice, {}), enter);
}

void UIStart::ShowForms() {
    if (!login->activeSelf() && !regView->activeSelf()) ShowLogin();
}

void UIStart::ShowForm(bool registration) {
    login->SetActive(!registration);
    regView->SetActive(registration);
}

void UIStart::ShowTip(const std::string& text, const platform::Color& color) {
    namespace tween = platform::tween;
    ShowForms();
    // An earlier tip may still be fading; its tween would hide the new text too soon. Undisturbed,
    // a tip is gone after 1 + 0.3 = 1.3 seconds.
    tween::Kill(tip);
    tip->text = text;
    tip->color = color;
    tip->gameObject()->SetActive(true);
    tween::Sequence().Wait(1).Append(tween::Fade(tip, 0, 0.3f)).Call([shown = tip] {
        shown->gameObject()->SetActive(false);
    });
}

RECORD(UIStart)
