/*
 * Sends the player's item requests and applies the answers to the pack, the purse, the hero's
 * weapons and the open panels. Incoming item records pass through UpdateItem, which converts them
 * and puts them into PackageMgr, except for a weapon that goes straight to the hero. The answers
 * for found items and gold each take one entry from the front of a queue in ItemHelper, so they
 * must arrive in the order of the requests. The handlers look at the result first and touch pack
 * or purse only on success.
 */
#include "services/pack_ctrl.h"

#include <algorithm>

#include "app/data/item_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/drop_manager.h"
#include "dungeon/drop_object.h"
#include "foundation/debugger.h"
#include "guide/guide_finds.h"
#include "net/net_proxy.h"
#include "net/proto/pack_generated.h"
#include "net/proto_read.h"
#include "services/analytics_sdk.h"
#include "services/item_helper.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "ui/ui.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_main.h"
#include "ui/ui_pack.h"
#include "units/player.h"

namespace Tessar {

using utils::Debugger;

namespace {

constexpr platform::Color White{1, 1, 1, 1}, Yellow{1, 0.92f, 0.016f, 1};

void Tip(std::string text, const platform::Color& color = White) { UIHUDTip::Show(std::move(text), color, 20); }

// At the hero's feet, where it waits for room.
void LayDown(const std::shared_ptr<ItemVo>& item) {
    // Nothing happens when the queue held no item for the answer, or the hero is gone.
    if (!item || !GameContext::hero) return;
    auto& drops = DropManager::Instance();
    drops.AddDropObject(drops.DropItemCo(item, GameContext::hero->transform()->position(), true));
}

// An item without a config yields an empty name, so the tips can use the result unchecked.
std::string NameOf(const ItemVo& item) { return item.config ? item.config->name : std::string(); }

} // namespace

// ---- news of items

void PackCtrl::Init() {
    // Only pushes are registered here; an answer's handler goes along with its request.
    GameContext::NetClient->RegisterCallback(Proto::ProtoType::UpdatePack, {this, &PackCtrl::TocUpdatePack});
}

void PackCtrl::TocUpdatePack(const Network::ProtoWrapper& wrapper) {
    if (auto* pack = wrapper.As<Proto::UpdatePackToc>().pack()) UpdatePack(*pack);
}

void PackCtrl::UpdatePack(const Proto::PackPo& packPo) {
    for (auto* item : Each(packPo.items())) UpdateItem(*item);
}

// The converted item is returned as well, so that callers can show its name or its upgrade without
// looking it up.
std::shared_ptr<ItemVo> PackCtrl::UpdateItem(const Proto::ItemPo& itemPo) {
    auto item = ItemProtoConverter::ToItemVo(itemPo);
    PackageMgr::Instance().UpdatePackageItem(item);
    return item;
}

void PackCtrl::TakeUpdate(const Proto::UpdateItemPo& update) {
    PackageMgr::Instance().SetPurse({update.gold(), update.diamond(), update.tzCoin(), update.yzCoin()});
    for (auto* item : Each(update.packItems())) UpdateItem(*item);
}

void PackCtrl::SyncCheckRedPoint() {
    auto main = UI::Panel<UIMain>();
    if (!main) return;
    auto& pack = PackageMgr::Instance();
    main->SetPackFullObJ(pack.PackageFull());
    main->SetPackRedPoint(pack.CheckWeaponAllReadPoint(pack.CarriedWeapons()));
}

// ---- found in a run

void PackCtrl::TosGetItem(const ItemVo& item) {
    // This only sends. Unlike TosGetGold it puts nothing into the queue from which TocGetItem
    // takes its entry.
    GameContext::NetClient->Request<Proto::GetItemTos>(
        {this, &PackCtrl::TocGetItem}, [&](auto& builder) { return ItemProtoConverter::ToItemPo(builder, item); });
}

void PackCtrl::TocGetItem(Answer wrapper) {
    using Result = Proto::GetItemResultPo;
    auto& answer = wrapper.As<Proto::GetItemToc>();
    auto& underWay = ItemHelper::underWay; // answers come in the order of their questions
    std::shared_ptr<ItemVo> asked;
    // Taken out before the result is examined, so that a refused request uses up its entry too.
    // Otherwise every later answer would be matched with the wrong item.
    if (!underWay.empty()) {
        asked = underWay.front();
        underWay.pop_front();
    }
    if (answer.result() == Result::PackFull) {
        LayDown(asked);
        Tip("背包已满");
        return AnalyticsSdk::PackFull();
    }
    if (answer.result() != Result::Success) return Debugger::LogError("获取物品失败 ： {0}", answer.result());
    if (!answer.item()) { // used on the spot
        // The answer carries no item in this case, so the id comes from the one that was asked
        // for.
        if (asked) ItemHelper::RaiseLimit(asked->itemId);
        return;
    }
    // The item goes into the pack first; the tip then uses the name of what was stored.
    if (answer.weaponPosType() == Proto::WeaponPosTypePo::Pack)
        return Tip("获得：" + NameOf(*UpdateItem(*answer.item())));

    auto hero = GameContext::hero;
    if (!hero || answer.weaponPosType() != Proto::WeaponPosTypePo::Equip) return;
    auto weapon = ItemProtoConverter::ToItemVo(*answer.item());
    // A weapon put straight into the hero's slots doesn't pass through PackageMgr. Its cellId is
    // the slot, which is also the one redrawn below.
    hero->WeaponCtrl->UpdateWeapon(weapon);
    Tip("获得：" + NameOf(*weapon));
    GuideToNewWeapon();
    if (auto pack = UI::Panel<UIPack>(); pack && pack->IsOpen()) pack->ShowSlot(weapon->cellId);
}

void PackCtrl::TosGetGold(int gold) {
    // Kept until the answer comes, since TocGetGold needs the payments that the server's total
    // doesn't include yet.
    ItemHelper::goldUnderWay.push_back(gold);
    GameContext::NetClient->Request<Proto::GetGoldTos>({this, &PackCtrl::TocGetGold}, gold);
}

void PackCtrl::TocGetGold(Answer wrapper) {
    auto& answer = wrapper.As<Proto::GetGoldToc>();
    auto& underWay = ItemHelper::goldUnderWay;
    // As with items, a failed request must take its entry along.
    if (!underWay.empty()) underWay.pop_front();
    if (answer.result() != Proto::GetGoldResultPo::Success)
        return Debugger::LogError("获取金币失败：{0}", answer.result());
    if (answer.addGold() > 0) Tip(fmt::format("金币：+{}", answer.addGold()), Yellow);
    int gold = answer.totalGold(); // before what he has paid since
    // Only payments still under way are deducted; gains wait for their own answer. With a total of
    // 100 and -30 and +20 under way, the purse shows 70. With a total of 20 and -30 under way it
    // shows 0, not -10.
    for (int change : underWay) gold += std::min(change, 0);
    PackageMgr::Instance().SetPurse({.gold = std::max(gold, 0)});
}

// ---- given away

void PackCtrl::SetCount(int oid, int left) {
    auto& pack = PackageMgr::Instance();
    // `left` is what remains, not what was taken away. At 0 or below the item goes and the part
    // selection is closed; otherwise the shared item is changed in place and announced to the
    // pack. An oid that the pack doesn't know is ignored.
    if (left <= 0) {
        pack.RemovePackageItemByOid(oid);
        if (auto panel = UI::Panel<UIPack>()) panel->UIPartSelectPanel->CloseSelectPanel();
    } else if (auto item = pack.GetItemByOid(oid)) {
        item->itemNum = left;
        pack.UpdatePackageItem(item);
    }
}

void PackCtrl::TosDiscardItem(int oid, int num) {
    GameContext::NetClient->Request<Proto::DiscardItemTos>({this, &PackCtrl::TocDiscardItem}, oid, num);
    // Counted when the request is sent, whatever the server answers.
    AnalyticsSdk::DropPackGoods();
}

void PackCtrl::TocDiscardItem(Answer wrapper) {
    auto& answer = wrapper.As<Proto::DiscardItemToc>();
    if (answer.result() != Proto::DiscardItemResultPo::Success)
        return Debugger::LogError("丢弃物品失败：{0}", answer.result());
    SetCount(answer.oid(), answer.leftNum());
}

void PackCtrl::TosSellItem(int oid, int num) {
    GameContext::NetClient->Request<Proto::SellItemTos>({this, &PackCtrl::TocSellItem}, oid, num);
}

void PackCtrl::TocSellItem(Answer wrapper) {
    auto& answer = wrapper.As<Proto::SellItemToc>();
    if (answer.result() != Proto::SellItemResultPo::Success)
        return Debugger::LogError("出售物品失败：{0}", answer.result());
    Tip(fmt::format("出售成功，获得：{}金币", answer.sellGold()));
    SetCount(answer.itemOid(), answer.itemNum());
    // The server's balance replaces the purse; sellGold is used only for the tip, so the gain
    // isn't added twice.
    PackageMgr::Instance().SetPurse({.gold = answer.leftGold()});
}

// ---- the award of the second day

void PackCtrl::TosGetDay2Award() {
    GameContext::NetClient->Request<Proto::GetDay2AwardTos>({this, &PackCtrl::TocGetDay2Award});
}

void PackCtrl::TocGetDay2Award(Answer wrapper) {
    using Result = Proto::GetDay2AwardResultPo;
    auto& answer = wrapper.As<Proto::GetDay2AwardToc>();
    // From milliseconds to hours: 5,400,000 gives 1.5, and 1,800,000 gives 0.5, which gets the
    // text for less than an hour.
    float hours = static_cast<float>(answer.leftTime()) * 0.001f / 3600;
    switch (answer.result()) {
    case Result::Success: break;
    case Result::NotReachTime:
        return Tip(hours >= 1 ? fmt::format("{}小时后再获取神秘奖励", platform::ToInt(hours))
                              : "不到1小时即可获取神秘奖励");
    case Result::AlreadyGet: return Tip("奖励已领取");
    case Result::PackFull: return Tip("背包已满");
    default: return Debugger::LogError("领取奖励失败：{0}", answer.result());
    }
    if (!answer.item()) return;
    auto award = UpdateItem(*answer.item());
    // The award is in the pack by now; without a config or a hero only the falling item is left
    // out.
    if (!award->config || !GameContext::hero) return;
    // It also falls to the ground, for show: the pack has it already.
    auto& drops = DropManager::Instance();
    auto shown = drops.DropItemCo(award->config, GameContext::hero->transform()->position(), true);
    shown->isEffectItem = true;
    // Picking it up sends no request and adds nothing to the pack. The name is copied into the
    // action, because that runs after this function has ended.
    shown->PickUpAction = [name = NameOf(*award)](platform::Ref<DropObject> drop) {
        drop->Dispose();
        Tip("获得：" + name);
    };
    drops.AddDropObject(shown);
}

// ---- order

void PackCtrl::TosArrangePack() {
    GameContext::NetClient->Request<Proto::ArrangePackTos>({this, &PackCtrl::TocArrangePack});
}

void PackCtrl::TocArrangePack(Answer wrapper) {
    auto& answer = wrapper.As<Proto::ArrangePackToc>();
    if (answer.result() != Proto::ArrangePackResultPo::Success)
        return Debugger::LogError("整理背包失败：{0}", answer.result());
    auto& pack = PackageMgr::Instance();
    std::vector<std::shared_ptr<ItemVo>> items;
    // The items are collected before the pack is emptied, as they can't be found by oid
    // afterwards. What the answer doesn't list isn't put back.
    for (auto* cell : Each(answer.packCells()))
        if (auto item = pack.GetItemByOid(cell->oid())) {
            item->cellId = cell->cellId();
            items.push_back(item);
        }
    // Emptying first lets items trade cells: when those in cells 2 and 5 change places, neither
    // overwrites the other.
    pack.RemoveAll();
    for (auto& item : items) pack.UpdatePackageItem(item);
}

} // namespace Tessar
