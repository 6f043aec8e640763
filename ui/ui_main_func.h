#pragma once

#include <string>

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"
#include "ui/widgets.h"

namespace platform {
class Text;
}

namespace Tessar {

// The menu over the main screen, with the settings. Game time stands still while it is open: every way out of it lets
// time run again.
class UIMainFunc : public UIBehaviour {
public:
    ButtonGroup graphicsBtnGroup, controlBtnGroup; // the index of a button is the value of the setting
    platform::Ref<platform::Text> _accountText;
    platform::Ref<Common::DragBar> bgmBar, effectBar;
    platform::Ref<platform::SceneObject> _quitBtn, _quitCopyBtn, _resetPlayerPosBtn;
    platform::Ref<platform::SceneObject> _mailRedPoint; // a gift waits there

    void UpdateQuitBtn(); // shows the way out that suits the scene
    // Keeps a setting and sends it to the server; false when it has that value already.
    bool CheckSetting(const char* key, int showValue, int defaultValue);

    void OnClose();
    void SwitchAccount();
    void OpenGiftCode();
    void OpenMail();
    void QuitGame();
    void QuitCopy();
    void ResetPlayerPos();

    void Open(const std::any& extraParam) override;
    using UIBehaviour::Open;
    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(UIMainFunc, UIBehaviour, graphicsBtnGroup, controlBtnGroup, _accountText, bgmBar, effectBar, _quitBtn,
              _quitCopyBtn, _resetPlayerPosBtn, _mailRedPoint)
    METHODS(UIMainFunc, OnClose, SwitchAccount, OpenGiftCode, OpenMail, QuitGame, QuitCopy, ResetPlayerPos)

private:
    void ShowSettings();
    void ChooseGraphics(int index);
    void ChooseControl(int index);
    void SetBgm(float volume);
    void SetEffect(float volume);
};

} // namespace Tessar
