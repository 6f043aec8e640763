/*
 * Copies the four money texts of UIMain on each frame and keeps no amounts itself; until that
 * panel is made, the texts stay as they are.
 */
#include "ui/purse.h"

#include "platform/ui/text.h"
#include "ui/ui.h"
#include "ui/ui_main.h"

namespace Tessar {

void Purse::OnFrame() {
    auto main = UI::Panel<UIMain>();
    if (!main) return;
    gold->text = main->_goldTxt->text;
    diamond->text = main->_diamondTxt->text;
    tzCoin->text = main->_tzCoinTxt->text;
    yzCoin->text = main->_yzCoinTxt->text;
}

} // namespace Tessar

RECORD(Tessar::Purse)
