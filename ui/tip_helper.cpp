/*
 * Walks through a fixed list of hints in a circle from a random place, and passes other short
 * messages on to UIHUDTip.
 */
#include "ui/tip_helper.h"

#include "foundation/random_mananger.h"
#include "ui/ui_hud_tip.h"

namespace Tessar {

const std::array<const char*, 10> TipHelper::tipList = {
    "开放世界中小地图会显示强敌的所在处",
    "在游戏中被地形卡住，可以在设置界面点击【重置位置】按钮",
    "武器强化孔数最高是6格",
    "消灭城市中标注boss会增加关卡进度",
    "极品武器会有额外的词缀效果",
    "武器的强化组件最高能升级到6级",
    "消灭城市的关底boss能进入下一难度",
    "高难度会掉落更好的武器及组件道具",
    "助战僚机也能通过组件来强化",
    "全攻击类组件往往更难通关",
};
int TipHelper::tipIndex = 0;

void TipHelper::Init() { tipIndex = RandomMananger::Instance().Next(static_cast<int>(tipList.size())); }

// Moves on before it reads, so the hint that Init drew comes last in the first round; after index
// 9 follows 0.
std::string TipHelper::GetNextTip() {
    tipIndex = (tipIndex + 1) % static_cast<int>(tipList.size());
    return tipList[static_cast<size_t>(tipIndex)];
}

void TipHelper::ShowTip(std::string text, const platform::Color& color) { UIHUDTip::Show(std::move(text), color, 30); }

} // namespace Tessar
