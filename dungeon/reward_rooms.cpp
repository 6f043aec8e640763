#include "dungeon/reward_rooms.h"

#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/data/room_tables.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon_helper.h"
#include "foundation/debugger.h"
#include "platform/animation/animator.h"
#include "ui/key_text.h"
#include "ui/ui_main.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar {

// ---- one crate

void CrateRoom::Generate() {
    EventRoom::Generate();
    auto body = ElementGo ? ElementGo->transform()->Find("Crate") : nullptr;
    if (!body) return utils::Debugger::LogError("房间中找不到Crate!");
    curCrate = body->gameObject()->GetOrAddComponent<Crate>();
    curCrate->Init();
    curCrate->ResetCrate(crateType);
    curCrate->DropId = Property->data->dropId;
    curCrate->Opened = {this, &EventRoom::Given};
    curCrate->SetEnabled(false);
    if (complete) curCrate->StandOpen();

    if (!RoomHelper::IsTeaching()) return;
    PlaceRobot(LocalCenter() * 1.2f + platform::Vector3(0, 1, 0),
               KeyText::Choose("点击拾取按钮\n获得武器", "按{Attack}键拾取\n获得武器"));
}

void CrateRoom::Enter() {
    EventRoom::Enter();
    if (curCrate) curCrate->SetEnabled(true);
}

void CrateRoom::Exit() {
    EventRoom::Exit();
    if (curCrate) curCrate->SetEnabled(false);
}

// ---- one of three

void CrateSelectRoom::Generate() {
    EventRoom::Generate();
    if (complete) return; // they stay shut
    auto level = DifficultyHelper::GetCurLevelDifficultyCo();
    int groupId = level ? level->weaponDropGroupID : Property->data->dropId;
    auto group = DataLoader::Instance().GetDropGroup(groupId);
    if (!group) return utils::Debugger::LogError("未找到掉落组{0}", groupId);
    auto own = DropManager::HeroWeapons();
    auto goods = DropManager::Instance().RandomDropGroupGoods(*group, Crates, own);

    for (int i = 0; i < Crates; ++i) {
        auto path = "Crate_" + std::to_string(i + 1);
        auto zone = _collisionWrappers[i] = AddTo<EngineNative::TriggerWrapper>(path);
        if (!zone) continue;
        zone->ExtraParam = i;
        zone->TriggerEnterAction = {this, &CrateSelectRoom::TriggerEnter};
        zone->TriggerExitAction = {this, &CrateSelectRoom::TriggerExit};
        if (auto animator = Get<platform::Animator>(path)) animator->Play("open");
        if (i >= static_cast<int>(goods.size())) continue;
        auto item = DataLoader::Instance().GetItem(goods[i].itemId);
        if (!item) {
            utils::Debugger::LogError("Item {0} 未配置", goods[i].itemId);
            continue;
        }
        auto crate = zone->transform();
        _crateItems[i] = DropManager::Instance().DropItemCo(item, crate->position(), false);
        if (!_crateItems[i]) continue;
        _crateItems[i]->transform()->SetParent(crate);
        _crateItems[i]->transform()->SetLocalPosition({0, 0.6f, 0});
    }
}

void CrateSelectRoom::TriggerEnter(const std::any& extraParam, platform::Ref<platform::Collider> other) {
    if (!GameUtil::CheckPlayer(other, false)) return;
    _selectIndex = std::any_cast<int>(extraParam);
    if (_crateItems[_selectIndex]) Offer(HandleType::CrateSelect, {this, &CrateSelectRoom::Select});
    else TakeBack();
}

void CrateSelectRoom::TriggerExit(const std::any& extraParam, platform::Ref<platform::Collider> other) {
    bool atNext = std::any_cast<int>(extraParam) != _selectIndex;
    if (atNext || !GameUtil::CheckPlayer(other, false)) return;
    _selectIndex = -1;
    TakeBack();
}

void CrateSelectRoom::Select() {
    int chosen = _selectIndex;
    if (chosen < 0) return;
    TakeBack();
    Given();
    for (int i = 0; i < Crates; ++i) {
        if (_collisionWrappers[i]) _collisionWrappers[i]->SetEnabled(false);
        auto item = std::exchange(_crateItems[i], nullptr);
        if (i == chosen) {
            if (item) item->PickUp();
            continue;
        }
        if (item && item->gameObject()) item->gameObject()->SetActive(false);
        if (auto animator = Get<platform::Animator>("Crate_" + std::to_string(i + 1))) animator->Play("close");
    }
}

} // namespace Tessar
