#include "city/city_area_battle_ctrl.h"

namespace Tessar::OpenCity {

platform::Ref<platform::SceneObject> CityAreaBattleCtrl::BattleRoot() {
    if (!_battleRoot) _battleRoot = platform::SceneObject::Create("CityBattleRoot");
    return _battleRoot;
}

void CityAreaBattleCtrl::ClearBattle() {
    CurBattleArea = nullptr;
    if (_battleRoot) _battleRoot->Destroy();
}

} // namespace Tessar::OpenCity
