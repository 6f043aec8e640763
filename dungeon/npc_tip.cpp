#include "dungeon/npc_tip.h"

#include "platform/core/time.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"

namespace Tessar {

void NpcTip::OnCreate() { uiHUD = UI::Panel<UIHUD>(); }

void NpcTip::OnFrame() {
    if (!uiHUD || roleTexts.empty()) return;
    _timer += platform::time::Delta();
    if (_timer > interval) {
        _timer = 0;
        _show = !_show;
        if (!_show) return Hide();
        _selectIndex = (_selectIndex + 1) % static_cast<int>(roleTexts.size());
        hudIndex = uiHUD->ShowTalkHud(roleTexts[_selectIndex].tip, {1, 1, 1, 1});
    }
    if (!_show) return;
    if (auto role = roleTexts[_selectIndex].role) uiHUD->MoveTalkHud(hudIndex, role->transform()->position());
}

void NpcTip::OnDisable() {
    Hide();
    _show = false;
}

void NpcTip::Hide() {
    if (uiHUD && hudIndex >= 0) uiHUD->HideTalkHud(hudIndex);
    hudIndex = -1;
}

} // namespace Tessar

RECORD(Tessar::NpcTip::RoleText)
RECORD(Tessar::NpcTip)
