#include "ui/ui_hud_tip.h"

#include "ui/ui.h"

namespace Tessar {

void UIHUDTip::Show(std::string text, const platform::Color& color, int size) {
    UI::Open(UI::HUD_TIP);
    if (auto panel = UI::GetBehaviour<UIHUDTip>(UI::HUD_TIP)) panel->ShowTip(std::move(text), color, size);
}

} // namespace Tessar

RECORD(Tessar::UIHUDTip)
