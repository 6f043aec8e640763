#include "ui/ui_hud.h"

namespace Tessar {

void UIHUD::ShowHudNum(platform::Vector3, int, const platform::Color&, bool, Battle::DamageAttr) {}
void UIHUD::ShowMonsterEs(uint32_t, bool, platform::Vector3, int, int) {}
void UIHUD::UpdateMonsterEsPos(uint32_t, platform::Vector3) {}

} // namespace Tessar

RECORD(Tessar::UIHUD)
