#include "dungeon/npc_tip.h"

#include "dungeon/room.h"
#include "dungeon/room_manager.h"
#include "platform/core/time.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"

namespace Tessar {

void NpcTip::OnCreate() { uiHUD = UI::Panel<UIHUD>(); }

// Else his bubble would hang at the edge of the screen, over keys and map.
bool NpcTip::IsSeen(const platform::Transform& speaker) const {
    auto room = RoomManager::Instance().curRoom;
    bool here = !room || !room->gameObject() || transform()->IsChildOf(room->transform());
    return here && uiHUD->CheckIsInScreen(speaker.position() + platform::Up);
}

void NpcTip::OnFrame() {
    if (!uiHUD || roleTexts.empty()) return;
    _timer += platform::time::Delta();
    if (_timer > interval) {
        _timer = 0;
        _show = !_show;
        Hide();
        if (_show) _selectIndex = (_selectIndex + 1) % static_cast<int>(roleTexts.size());
    }
    if (!_show) return;
    auto& [role, tip] = roleTexts[_selectIndex];
    if (!role || !IsSeen(*role->transform())) return Hide();
    if (hudIndex < 0) hudIndex = uiHUD->ShowTalkHud(tip, {1, 1, 1, 1});
    uiHUD->MoveTalkHud(hudIndex, role->transform()->position());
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
