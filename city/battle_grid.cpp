/*
 * Gives the kinds of battle ground their shared parts: an object in the middle and a trigger that
 * reports the hero. The report goes to the owner's EnterBattle, which looks the ground up by block
 * and cell.
 */
#include "city/battle_grid.h"

#include "city/city_area_battle_ctrl.h"
#include "foundation/engine_wrappers.h"
#include "units/game_util.h"

namespace Tessar::OpenCity {

using platform::Ref;
using platform::SceneObject;

void ICityBattleGrid::MakeObject(const std::string& name, platform::Vector3 middle) {
    battleGridObj = SceneObject::Create(name, owner.Holder("Area_" + std::to_string(areaBlock.id)));
    battleGridObj->transform()->SetPosition(middle);
}

void ICityBattleGrid::WatchTrigger() {
    // Needs enterCheckTrigger to be set already.
    enterCheckTrigger->GetOrAddComponent<EngineNative::TriggerWrapper>()->TriggerEnterAction = {
        this, &ICityBattleGrid::OnTrigger};
}

void ICityBattleGrid::OnTrigger(const std::any&, Ref<platform::Collider> other) {
    if (!GameUtil::CheckPlayer(other, false)) return;
    // Only plain road waits while he is newly arrived; the other kinds report at once.
    if (battleGridType == BattleGridType::NormalBattleGrid && owner.HeroArrives()) return;
    owner.EnterBattle(areaBlock, pt);
}

} // namespace Tessar::OpenCity
