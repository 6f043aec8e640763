#include "services/pack_ctrl.h"

#include "app/audio_manager.h"
#include "app/data/difficulty_helper.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/pack_generated.h"
#include "net/proto_read.h"
#include "services/analytics_sdk.h"
#include "services/item_proto_converter.h"
#include "services/package_mgr.h"
#include "units/player.h"

namespace Tessar {

void PackCtrl::Init() {
    GameContext::NetClient->RegisterCallback(Proto::ProtoType::UpdatePack, {this, &PackCtrl::TocUpdatePack});
}

void PackCtrl::TocUpdatePack(const Network::ProtoWrapper& wrapper) {
    if (auto* pack = wrapper.As<Proto::UpdatePackToc>().pack()) UpdatePack(*pack);
}

void PackCtrl::UpdatePack(const Proto::PackPo& packPo) {
    for (auto* item : Each(packPo.items())) UpdateItem(*item);
}

std::shared_ptr<ItemVo> PackCtrl::UpdateItem(const Proto::ItemPo& itemPo) {
    auto item = ItemProtoConverter::ToItemVo(itemPo);
    PackageMgr::Instance().UpdatePackageItem(item);
    return item;
}

void PackCtrl::TakeUpdate(const Proto::UpdateItemPo& update) {
    PackageMgr::Instance().SetPurse({update.gold(), update.diamond(), update.tzCoin(), update.yzCoin()});
    for (auto* item : Each(update.packItems())) UpdateItem(*item);
}

void PackCtrl::TosSwitchWeapon() {
    GameContext::NetClient->Request<Proto::SwitchWeaponTos>({this, &PackCtrl::TocSwitchWeapon});
    int difficulty = DifficultyHelper::GetCurCityDifficulty();
    if (difficulty > 0) AnalyticsSdk::eventCustom("switch_weapon_in_city_" + std::to_string(difficulty), true);
}

void PackCtrl::TocSwitchWeapon(const Network::ProtoWrapper& wrapper) {
    auto& answer = wrapper.As<Proto::SwitchWeaponToc>();
    if (answer.result() != Proto::SwitchWeaponResultPo::Success)
        return utils::Debugger::LogError("切换武器同步失败：{0}", Proto::EnumNameSwitchWeaponResultPo(answer.result()));
    auto hero = GameContext::hero;
    if (!hero) return;
    AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::SwitchWeaponClip);

    auto& weapons = *hero->WeaponCtrl;
    std::vector<std::pair<int, platform::Ref<WeaponBase>>> moved; // by the slot that each comes into
    for (auto* move : Each(answer.updateWeapons())) {
        int from = move->srcCellId();
        if (!weapons.HasWeapon(from)) continue;
        moved.emplace_back(move->targetCellId(), weapons.GetWeaponList()[from]);
        weapons.UninstallWeapon(from, false);
    }
    for (auto& [slot, weapon] : moved) weapons.InstallWeapon(slot, weapon);
    hero->TriggerSkill(TriggerSkillType::SwitchWeaponPost, {platform::Ref<Unit>(hero)});
}

} // namespace Tessar
