#include "ui/ui_dialog.h"

#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "ui/ui.h"

namespace Tessar {

void UIDialog::OnCreate() {
    auto wire = [this](const char* path, platform::Action action) {
        auto child = transform()->Find(path);
        if (auto button = child ? child->gameObject()->GetComponent<platform::Button>() : nullptr) button->AddListener(action);
    };
    wire("Btns/ButtonOK", {this, &UIDialog::OnOK});
    wire("Btns/ButtonCancel", {this, &UIDialog::OnCancel});
}

void UIDialog::ShowTip(const std::string& text, platform::Action ok, platform::Action cancel, bool showTwo) {
    actionOK = std::move(ok);
    actionCancel = std::move(cancel);
    if (auto label = transform()->Find("Text")) label->gameObject()->GetComponent<platform::Text>()->text = text;
    if (auto button = transform()->Find("Btns/ButtonCancel")) button->gameObject()->SetActive(showTwo);
}

void UIDialog::Choose(const platform::Action& action) {
    platform::Action chosen = action; // may open the next message
    Close();
    if (chosen) chosen();
}

void UIDialog::Show(const std::string& text, platform::Action ok, platform::Action cancel, bool showTwo) {
    UI::Open(UI::Dialog);
    if (auto dialog = UI::GetBehaviour<UIDialog>(UI::Dialog))
        dialog->ShowTip(text, std::move(ok), std::move(cancel), showTwo);
}

} // namespace Tessar

RECORD(Tessar::UIDialog)
