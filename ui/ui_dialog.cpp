/*
 * Fills one message panel and runs the action behind the button that was pressed. The static
 * functions open the panel and pass text and actions to ShowTip, which resets isLast. ShowLast
 * sets it again afterwards, and from then on Show returns early while the panel is open.
 */
#include "ui/ui_dialog.h"

#include "platform/ui/text.h"
#include "ui/ui.h"
#include "ui/widgets.h"

namespace Tessar {

using Names = std::vector<std::string>;

void UIDialog::ShowTip(const std::string& text, platform::Action ok, platform::Action cancel, bool showTwo) {
    isLast = false;
    actionOK = std::move(ok);
    actionCancel = std::move(cancel);
    tipText->text = text;
    btnCancel->SetActive(showTwo);
    // Without a Cancel button, OK answers to Back as well.
    btnOK->GetComponent<ButtonKeys>()->names = showTwo ? Names{"Confirm"} : Names{"Confirm", "Back"};
    btnCancel->GetComponent<ButtonKeys>()->names = {"Back"};
}

void UIDialog::Choose(const platform::Action& action) {
    // action refers to a member that ShowTip would overwrite while it is still running, so a copy
    // is run.
    platform::Action chosen = action; // may open the next message
    Close();
    if (chosen) chosen();
}

void UIDialog::Show(const std::string& text, platform::Action ok, platform::Action cancel, bool showTwo) {
    if (auto dialog = UI::Panel<UIDialog>(); dialog && dialog->IsLast()) return;
    if (auto dialog = UI::Open<UIDialog>()) dialog->ShowTip(text, std::move(ok), std::move(cancel), showTwo);
}

void UIDialog::ShowChoice(const std::string& text, platform::Action yes, platform::Action no) {
    Show(text, std::move(yes), std::move(no), true);
    // If a last message made Show return early, its keys must stay as they are.
    if (auto dialog = UI::Panel<UIDialog>(); dialog && !dialog->IsLast())
        dialog->btnCancel->GetComponent<ButtonKeys>()->names.clear();
}

void UIDialog::ShowLast(const std::string& text, platform::Action ok) {
    auto dialog = UI::Open<UIDialog>();
    if (!dialog) return;
    dialog->ShowTip(text, std::move(ok), {}, false);
    dialog->isLast = true;
}

} // namespace Tessar

RECORD(Tessar::UIDialog)
