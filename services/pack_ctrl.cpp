#include "services/pack_ctrl.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/data/difficulty_helper.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/pack_generated.h"
#include "net/proto_read.h"
#include "services/analytics_sdk.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "ui/ui_hud_tip.h"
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

void PackCtrl::TosGetItem(const ItemVo& item) {
    auto build = [&](flatbuffers::FlatBufferBuilder& builder) { return ItemProtoConverter::ToItemPo(builder, item); };
    GameContext::NetClient->Request<Proto::GetItemTos>({this, &PackCtrl::TocGetItem}, build);
}

void PackCtrl::TocGetItem(const Network::ProtoWrapper& wrapper) {
    constexpr int TipSize = 20;
    auto& answer = wrapper.As<Proto::GetItemToc>();
    if (answer.result() == Proto::GetItemResultPo::PackFull) {
        UIHUDTip::Show("背包已满", {}, TipSize);
        return AnalyticsSdk::eventCustom("pack_full", true);
    }
    if (answer.result() != Proto::GetItemResultPo::Success)
        return utils::Debugger::LogError("获取物品失败 ： {0}", Proto::EnumNameGetItemResultPo(answer.result()));
    if (!answer.item()) return;
    if (answer.weaponPosType() == Proto::WeaponPosTypePo::Pack) {
        auto item = UpdateItem(*answer.item());
        if (item->config) UIHUDTip::Show("获得：" + item->config->name, {}, TipSize);
    } else if (answer.weaponPosType() == Proto::WeaponPosTypePo::Equip && GameContext::hero) {
        GameContext::hero->WeaponCtrl->UpdateWeapon(ItemProtoConverter::ToItemVo(*answer.item()));
    }
}

void PackCtrl::TosGetGold(int gold) {
    GameContext::NetClient->Request<Proto::GetGoldTos>({this, &PackCtrl::TocGetGold}, gold);
}

void PackCtrl::TocGetGold(const Network::ProtoWrapper& wrapper) {
    auto& answer = wrapper.As<Proto::GetGoldToc>();
    if (answer.result() != Proto::GetGoldResultPo::Success)
        return utils::Debugger::LogError("获取金币失败：{0}", Proto::EnumNameGetGoldResultPo(answer.result()));
    UIHUDTip::Show("金币：+" + std::to_string(answer.addGold()), {1, 0.92f, 0.016f, 1}, 20);
    PackageMgr::Instance().SetPurse({.gold = answer.totalGold()});
}

void PackCtrl::TosGetDay2Award() {
    GameContext::NetClient->Request<Proto::GetDay2AwardTos>({this, &PackCtrl::TocGetDay2Award});
}

void PackCtrl::TocGetDay2Award(const Network::ProtoWrapper& wrapper) {
    using Result = Proto::GetDay2AwardResultPo;
    auto& toc = wrapper.As<Proto::GetDay2AwardToc>();
    auto tell = [](const std::string& text) { UIHUDTip::Show(text, platform::Color(1, 1, 1, 1), 20); };
    switch (toc.result()) {
    case Result::Success: break;
    case Result::NotReachTime: {
        float hours = static_cast<float>(toc.leftTime()) * 0.001f / 3600;
        return tell(hours >= 1 ? fmt::format("{}小时候后再获取神秘奖励", platform::ToInt(hours)) : "不到1小时候即可获取神秘奖励");
    }
    case Result::AlreadyGet: return tell("奖励已领取");
    case Result::PackFull: return tell("背包已满");
    default: return utils::Debugger::LogError("领取奖励失败：{0}", toc.result());
    }
    if (!toc.item()) return utils::Debugger::LogError("GetDay2Award: the answer lacks its item");
    auto item = UpdateItem(*toc.item());
    if (item->config) tell("获得：" + item->config->name);
}

void PackCtrl::TosSwitchWeapon() {
    GameContext::NetClient->Request<Proto::SwitchWeaponTos>({this, &PackCtrl::TocSwitchWeapon});
    int difficulty = DifficultyHelper::GetCurCityDifficulty();
    if (difficulty > 0) AnalyticsSdk::eventCustom("switch_weapon_in_city_" + std::to_string(difficulty), true);
}

namespace {

struct SlotMove {
    int from, to;
};

// Those that can be done: no weapon may be taken out that then has no place.
std::vector<SlotMove> MovesOf(const Proto::SwitchWeaponToc& answer, const WeaponCtrl& weapons) {
    std::vector<SlotMove> moves;
    auto refuse = [](SlotMove move) {
        utils::Debugger::LogError("a weapon can't be moved from slot {0} to {1}", move.from, move.to);
    };
    for (auto* entry : Each(answer.updateWeapons())) {
        SlotMove move{entry->srcCellId(), entry->targetCellId()};
        if (!weapons.HasWeapon(move.from)) continue;
        bool isSlot = move.to >= 0 && move.to < WeaponCtrl::WeaponNum;
        bool twice = std::ranges::any_of(moves, [&](auto& other) { return other.from == move.from || other.to == move.to; });
        if (!isSlot || twice) refuse(move);
        else moves.push_back(move);
    }
    auto isTaken = [&](SlotMove move) { // by a weapon that stays
        return weapons.HasWeapon(move.to) && std::ranges::find(moves, move.to, &SlotMove::from) == moves.end();
    };
    for (auto blocked = moves.begin(); (blocked = std::ranges::find_if(moves, isTaken)) != moves.end();) {
        refuse(*blocked);
        moves.erase(blocked);
    }
    return moves;
}

} // namespace

void PackCtrl::TocSwitchWeapon(const Network::ProtoWrapper& wrapper) {
    auto& answer = wrapper.As<Proto::SwitchWeaponToc>();
    if (answer.result() != Proto::SwitchWeaponResultPo::Success)
        return utils::Debugger::LogError("切换武器同步失败：{0}", Proto::EnumNameSwitchWeaponResultPo(answer.result()));
    auto hero = GameContext::hero;
    if (!hero) return;
    AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::SwitchWeaponClip);

    auto& weapons = *hero->WeaponCtrl;
    auto moves = MovesOf(answer, weapons);
    std::vector<platform::Ref<WeaponBase>> moved;
    for (auto& move : moves) {
        moved.push_back(weapons.GetWeaponList()[move.from]);
        weapons.UninstallWeapon(move.from, false);
    }
    for (size_t i = 0; i < moves.size(); ++i) weapons.InstallWeapon(moves[i].to, moved[i]);
    hero->TriggerSkill(TriggerSkillType::SwitchWeaponPost, {.unit = hero});
}

} // namespace Tessar
