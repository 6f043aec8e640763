// Weapons and their parts: how they move, grow and change hands.

#include <algorithm>
#include <set>

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/item_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "city/city_area_block_manager.h"
#include "city/city_vo.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "guide/guide_finds.h"
#include "net/net_proxy.h"
#include "net/proto/pack_generated.h"
#include "net/proto_read.h"
#include "services/analytics_sdk.h"
#include "services/item_helper.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_pack.h"
#include "units/player.h"

namespace Tessar {

using Proto::WeaponPosTypePo;
using utils::Debugger;

namespace {

// An empty text shows nothing; TextOf gives one for a weapon upgrade result it doesn't know.
void Tip(const std::string& text) {
    if (!text.empty()) TipHelper::ShowTip(text, {1, 1, 1, 1});
}

// The difficulty becomes part of the event's name: "switch_weapon_in_city_" at difficulty 3 is
// sent as "switch_weapon_in_city_3". At 0 or below nothing is sent.
void CountInCity(const char* event) {
    int difficulty = DifficultyHelper::GetCurCityDifficulty();
    if (difficulty > 0) AnalyticsSdk::eventCustom(event + std::to_string(difficulty), true);
}

// Null while there is no hero, which can be so when a late answer arrives; callers have to test
// it.
WeaponCtrl* WeaponsOfHero() { return GameContext::hero ? GameContext::hero->WeaponCtrl.get() : nullptr; }

// The hero's, or one in the pack; null when there is none.
std::shared_ptr<ItemVo> FindWeapon(int oid) {
    // The hero's slots are searched first, then the pack. An item that isn't a weapon counts as
    // not found, so callers may use its `weapon` data without another test.
    auto* weapons = WeaponsOfHero();
    int slot = weapons ? weapons->GetWeaponIndexByOid(oid) : -1;
    auto item = slot >= 0 ? weapons->ItemAt(slot) : PackageMgr::Instance().GetItemByOid(oid);
    return item && item->weapon ? item : nullptr;
}

// The pack panel shows these weapon slots anew.
void ShowSlots(const std::set<int>& slots) {
    auto pack = UI::Panel<UIPack>();
    if (!pack) return;
    // A closed panel needs no new slots, but its red point is brought up to date either way.
    if (pack->IsOpen()) {
        pack->ItemInfoPanel->HideInfoPanel();
        for (int slot : slots) pack->ShowSlot(slot);
    }
    pack->CheckRedPoint();
}

// Changes what a part slot holds, null for nothing, wherever the weapon is. In the hero's hands it works at once.
void SetPart(const std::shared_ptr<ItemVo>& weapon, int slot, const std::shared_ptr<ItemVo>& part) {
    // Works in three steps: the old part's effect is removed, the weapon's record is changed, then
    // the new part is built and installed. The weapon must have its `weapon` data, as those from
    // FindWeapon do.
    auto& parts = weapon->weapon->parts;
    // The slot may come straight from an answer, so it is checked before it is used as an index.
    if (slot < 0 || slot >= static_cast<int>(parts.size()))
        return Debugger::LogError("weapon {0} has no part slot {1}", weapon->itemId, slot);
    auto* weapons = WeaponsOfHero();
    // -1 means that the weapon lies in the pack. Then only its record changes, and no part object
    // is made.
    int index = weapons ? weapons->GetWeaponIndexByOid(weapon->oid) : -1;
    bool inHand = weapons && weapons->HasWeapon(index);
    // This must precede the change of the record, since the second branch needs the old part's
    // oid. Hand slots come first in the numbering, so a weapon on the back has WeaponNum
    // subtracted: slot WeaponNum is back weapon 0.
    if (inHand) weapons->weaponList[static_cast<size_t>(index)]->UninstallPart(slot);
    else if (index >= 0 && parts[static_cast<size_t>(slot)])
        weapons->PackWeaponUninstallPart(index - WeaponCtrl::WeaponNum, parts[static_cast<size_t>(slot)]->oid);

    parts[static_cast<size_t>(slot)] = part;
    // For a mounted part cellId means the slot on the weapon, no longer a cell of the pack.
    if (part) part->cellId = slot;
    auto installed = part && index >= 0 ? PartHelper::CreatePart(part->itemId) : nullptr;
    // The record is already changed here; leaving early omits only the installed object, as when a
    // slot is emptied.
    if (!installed) return;
    installed->itemVo = part;
    if (inHand) weapons->weaponList[static_cast<size_t>(index)]->InstallPart(slot, std::move(installed));
    else weapons->PackWeaponInstallPart(index - WeaponCtrl::WeaponNum, part, std::move(installed));
}

int SlotOfPart(const ItemVo& weapon, int partOid) { // -1 when it isn't there
    auto& parts = weapon.weapon->parts;
    auto found = std::ranges::find_if(parts, [=](auto& part) { return part && part->oid == partOid; });
    return found == parts.end() ? -1 : static_cast<int>(found - parts.begin());
}

// After a change of its parts.
void ShowWeapon(const std::shared_ptr<ItemVo>& weapon) {
    auto pack = UI::Panel<UIPack>();
    if (!pack) return;
    auto& info = *pack->ItemInfoPanel;
    // Compared by oid, not by pointer, because converted records are new objects for the same
    // weapon.
    if (info.showItemVo && info.showItemVo->oid == weapon->oid) info.ShowWeaponParts(weapon);
    pack->CheckRedPoint();
}

void RemoveUsed(const flatbuffers::Vector<int>* oids) {
    for (int oid : Each(oids)) PackageMgr::Instance().RemovePackageItemByOid(oid);
}

// What the upgrade grew into takes its place in the panel where it was made. By now the player may have left, or look
// at something else there, for which the materials have changed.
void ShowUpgraded(const std::shared_ptr<ItemVo>& item) {
    auto pack = UI::Panel<UIPack>();
    if (!pack || !pack->UIPartUpgradePanel->gameObject()->activeSelf()) return;
    auto shown = pack->UIPartUpgradePanel->upgradeItem;
    // If the panel shows this oid or nothing, it gets the new object; if it shows another item, it
    // is opened again with that one.
    pack->UIPartUpgradePanel->OpenUpgradePanel(shown && shown->oid != item->oid ? shown : item);
}

} // namespace

// ---- from place to place

namespace {

struct WeaponPlace {
    WeaponPosTypePo type;
    int cell; // of the pack, or the hero's weapon slot

    // Kind and number both count, so pack cell 0 and weapon slot 0 are different places.
    bool operator==(const WeaponPlace&) const = default;
    bool IsThere() const {
        if (type != WeaponPosTypePo::Equip && type != WeaponPosTypePo::Pack) return false; // a kind we don't know
        // Must hold before WeaponAt is called, which uses the number as an index into the pack
        // without checking it.
        return cell >= 0 && cell < (type == WeaponPosTypePo::Equip ? WeaponCtrl::Slots : PackageMgr::CellLimit);
    }
};

// Null when there is none.
std::shared_ptr<ItemVo> WeaponAt(WeaponPlace place, const WeaponCtrl& weapons) {
    return place.type == WeaponPosTypePo::Equip
               ? weapons.ItemAt(place.cell)
               : PackageMgr::Instance().playerPackageItems[static_cast<size_t>(place.cell)];
}

// A weapon on its way: one from a hand keeps its body, if it goes to the other.
struct MovingWeapon {
    WeaponPlace from, to;
    std::shared_ptr<ItemVo> item{};
    platform::Ref<WeaponBase> body{};
};

void UninstallWeapon(MovingWeapon& moving, WeaponCtrl& weapons) {
    // There are three origins: a pack cell, a slot on the back and a hand. Only a weapon from a
    // hand leaves a body in `moving`.
    int cell = moving.from.cell;
    if (moving.from.type == WeaponPosTypePo::Pack) return PackageMgr::Instance().RemovePackageItemByIndex(cell);
    if (cell >= WeaponCtrl::WeaponNum) return weapons.PackWeaponUninstall(cell - WeaponCtrl::WeaponNum);
    // Fetched before the slot is emptied, so that InstallWeapon can put the same body into the
    // other hand.
    moving.body = weapons.weaponList[static_cast<size_t>(cell)];
    weapons.UninstallWeapon(cell, false);
}

void InstallWeapon(const MovingWeapon& moving, WeaponCtrl& weapons) {
    // The new cell is written first, because UpdatePackageItem and UpdateWeapon get just the item
    // and no cell.
    int cell = moving.item->cellId = moving.to.cell;
    bool toHand = moving.to.type == WeaponPosTypePo::Equip && cell < WeaponCtrl::WeaponNum;
    if (toHand && moving.body) return weapons.InstallWeapon(cell, moving.body);
    // A body that goes to the back or the pack isn't used again, so it is destroyed here. A weapon
    // that comes to a hand without one is set up from its record by UpdateWeapon.
    if (moving.body) moving.body->gameObject()->Destroy();
    if (moving.to.type == WeaponPosTypePo::Pack) PackageMgr::Instance().UpdatePackageItem(moving.item);
    else weapons.UpdateWeapon(moving.item);
}

// Each from a place of its own to a place of its own, where no other stays.
bool FindRoom(const std::vector<MovingWeapon>& moving, const WeaponCtrl& weapons) {
    // A target is good if it is empty or if another weapon in the list leaves it. Slot 0 to 1
    // together with 1 to 0 passes; 0 to 1 alone fails while 1 is occupied; two weapons bound for 1
    // fail because that target is counted twice.
    return std::ranges::all_of(moving, [&](auto& weapon) {
        bool isFreed = std::ranges::find(moving, weapon.to, &MovingWeapon::from) != moving.end();
        return std::ranges::count(moving, weapon.from, &MovingWeapon::from) == 1 &&
               std::ranges::count(moving, weapon.to, &MovingWeapon::to) == 1 &&
               (isFreed || !WeaponAt(weapon.to, weapons));
    });
}

// `dropped` is the cell of the pack panel over which the first one was let go, -1 for none.
void MoveWeapons(std::vector<MovingWeapon> moving, int dropped) {
    auto* weapons = WeaponsOfHero();
    if (!weapons) return;
    // Everything is checked before the first weapon is taken out, so a refused move leaves pack
    // and slots as they were.
    for (auto& weapon : moving) {
        if (!weapon.from.IsThere() || !weapon.to.IsThere())
            return Debugger::LogError("a weapon can't be moved from cell {0} to {1}", weapon.from.cell, weapon.to.cell);
        weapon.item = WeaponAt(weapon.from, *weapons);
        if (!weapon.item) Debugger::LogError("找不到武器数据信息");
    }
    // Dropped before FindRoom looks, so that only real weapons claim or free a place. The others
    // can still move.
    std::erase_if(moving, [](auto& weapon) { return !weapon.item; });
    if (!FindRoom(moving, *weapons)) return Debugger::LogError("two weapons can't be in one place");
    for (auto& weapon : moving) UninstallWeapon(weapon, *weapons); // both, before either finds its place taken
    auto& pack = PackageMgr::Instance();
    std::set<int> slots;
    for (auto& weapon : moving) {
        // Only the first weapon gets the cell; exchange leaves -1 for the next. With `dropped` at
        // 4 the first is installed with 4, the second with -1.
        pack.targetDragCellIndex = std::exchange(dropped, -1);
        InstallWeapon(weapon, *weapons);
        for (auto& place : {weapon.from, weapon.to})
            if (place.type == WeaponPosTypePo::Equip) slots.insert(place.cell);
    }
    // Cleared, so that no later update of the pack takes the cell for its own.
    pack.targetDragCellIndex = -1;
    ShowSlots(slots);
    bool hasPet = std::ranges::any_of(moving, [](auto& weapon) {
        return weapon.item->itemId == GameConst::GuidePetWeaponId && weapon.to.type == WeaponPosTypePo::Equip;
    });
    if (hasPet) FollowHint(GuideStep::EquipPet);
}

} // namespace

void PackCtrl::TosMoveWeapon(int srcWeaponOid, WeaponPosTypePo srcType, int srcCellId, WeaponPosTypePo dstWeaponType,
                             int dstCellId, int tagCellIndex) {
    // Kept in PackageMgr until the answer, whose moves name source and target but not the panel
    // cell under the pointer.
    PackageMgr::Instance().targetDragCellIndex = tagCellIndex;
    GameContext::NetClient->Request<Proto::MoveWeaponTos>({this, &PackCtrl::TocMoveWeapon}, [&](auto& builder) {
        return Proto::CreateWeaponMovePo(builder, srcWeaponOid, srcType, srcCellId, dstWeaponType, dstCellId);
    });
    // The events below concern only weapons meant for the hero, and are counted on sending, before
    // the server has agreed.
    if (dstWeaponType != WeaponPosTypePo::Equip) return;
    if (srcType == WeaponPosTypePo::Pack) AnalyticsSdk::ReplaceWeapon();
    if (dstCellId == WeaponCtrl::MainWeaponIndex) CountInCity("move_main_weapon_in_city_");
}

void PackCtrl::TocMoveWeapon(Answer wrapper) {
    auto& answer = wrapper.As<Proto::MoveWeaponToc>();
    auto& pack = PackageMgr::Instance();
    int dropped = std::exchange(pack.targetDragCellIndex, -1); // whatever became of the move
    if (answer.result() != Proto::MoveWeaponResultPo::Success)
        return Debugger::LogError("移动武器数据失败:{0}", answer.result());
    std::vector<MovingWeapon> moving;
    // The moved weapon must stay in front, since the drop cell belongs to the first of the list.
    // The second record exists only when another weapon has to make way.
    for (auto* move : {answer.srcWeapon(), answer.replaceWeapon()})
        if (move) moving.push_back({{move->srcType(), move->srcCellId()}, {move->targetType(), move->targetCellId()}});
    MoveWeapons(std::move(moving), dropped);
}

namespace {

struct SlotMove {
    int from, to;
};

// Those that can be done: no weapon may be taken out that then has no place.
std::vector<SlotMove> MovesOf(const Proto::SwitchWeaponToc& answer, const WeaponCtrl& weapons) {
    std::vector<SlotMove> moves;
    auto refuse = [](SlotMove move) {
        Debugger::LogError("a weapon can't be moved from slot {0} to {1}", move.from, move.to);
    };
    for (auto* entry : Each(answer.updateWeapons())) {
        SlotMove move{entry->srcCellId(), entry->targetCellId()};
        // An entry for an empty slot is no error; it is passed over without a message.
        if (!weapons.HasWeapon(move.from)) continue;
        bool isSlot = move.to >= 0 && move.to < WeaponCtrl::WeaponNum;
        // No slot may be the source or the target of two moves, or one weapon would be taken out
        // twice or put on top of another.
        bool twice =
            std::ranges::any_of(moves, [&](auto& other) { return other.from == move.from || other.to == move.to; });
        if (!isSlot || twice) refuse(move);
        else moves.push_back(move);
    }
    auto isTaken = [&](SlotMove move) { // by a weapon that stays
        return weapons.HasWeapon(move.to) && std::ranges::find(moves, move.to, &SlotMove::from) == moves.end();
    };
    // The search starts again after each refusal, because a weapon that now stays can block
    // another. If 1 to -1 was refused above, then 0 to 1 falls here, as the weapon in 1 stays. A
    // plain exchange of 0 and 1 passes. Each round removes one move, so the loop ends.
    for (auto blocked = moves.begin(); (blocked = std::ranges::find_if(moves, isTaken)) != moves.end();) {
        refuse(*blocked);
        moves.erase(blocked);
    }
    return moves;
}

void SwitchWeapons(Player& hero, const std::vector<SlotMove>& moves) {
    AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::SwitchWeaponClip);
    auto& weapons = *hero.WeaponCtrl;
    std::vector<platform::Ref<WeaponBase>> moved;
    // All are taken out before any is put in, so that two weapons can trade slots. `moved` holds
    // their bodies meanwhile, in the same order as `moves`.
    for (auto& move : moves) {
        moved.push_back(weapons.GetWeaponList()[move.from]);
        weapons.UninstallWeapon(move.from, false);
    }
    for (size_t i = 0; i < moves.size(); ++i) weapons.InstallWeapon(moves[i].to, moved[i]);
    // Fired after the weapons are in their new slots, so that skills find the finished state.
    hero.TriggerSkill(TriggerSkillType::SwitchWeaponPost, {.unit = &hero});
    std::set<int> slots;
    // Both ends are drawn again, as a slot that was left may now be empty.
    for (auto& move : moves) slots.insert({move.from, move.to});
    ShowSlots(slots);
}

} // namespace

void PackCtrl::TosSwitchWeapon() {
    CountInCity("switch_weapon_in_city_");
    GameContext::NetClient->Request<Proto::SwitchWeaponTos>({this, &PackCtrl::TocSwitchWeapon});
}

void PackCtrl::TocSwitchWeapon(Answer wrapper) {
    auto& answer = wrapper.As<Proto::SwitchWeaponToc>();
    if (answer.result() != Proto::SwitchWeaponResultPo::Success)
        return Debugger::LogError("切换武器同步失败：{0}", answer.result());
    // The hero may be gone when the answer comes; then nothing is left to switch.
    if (auto hero = GameContext::hero) SwitchWeapons(*hero, MovesOf(answer, *hero->WeaponCtrl));
}

// ---- weapons that grow

void PackCtrl::TosUpgradeWeapon(int scrOid, const std::vector<int>& materialOids) {
    GameContext::NetClient->Request<Proto::WeaponComposeTos>({this, &PackCtrl::TocUpgradeWeapon}, scrOid, materialOids);
    CountInCity("update_weapon_in_city_");
}

namespace {

const char* TextOf(Proto::WeaponComposeResultPo result) {
    using enum Proto::WeaponComposeResultPo;
    // Without a default case the compiler can point out a new result that has no text. A number
    // unknown to this enum can still arrive, hence the return below.
    switch (result) {
    case Success: return "合成成功";
    case NoWeapon: return "武器不存在";
    case NoComposeWeapons: return "不存在组合的武器";
    case WeaponFullLevel: return "武器等级已满";
    case ComposeMaterialsError: return "升级材料错误";
    case GoldNotEnough: return "金币不足";
    }
    return "";
}

} // namespace

void PackCtrl::TocUpgradeWeapon(Answer wrapper) {
    auto& answer = wrapper.As<Proto::WeaponComposeToc>();
    // Shown before the result is tested, so that the player also learns why an upgrade failed.
    Tip(TextOf(answer.result()));
    if (answer.result() != Proto::WeaponComposeResultPo::Success) return;
    PackageMgr::Instance().SetPurse({.gold = answer.leftGold()});
    // Gold and materials are settled even if the answer brings no weapon.
    RemoveUsed(answer.deleteOids());

    // A new item, with the very parts that the old one has: they are built in.
    auto old = FindWeapon(answer.srcOid());
    if (!answer.weaponItem()) return;
    // The clone brings the built-in parts, and the answer's values are then written over it. The
    // old item stays untouched until TakeUpgraded puts the new one in its place. If the old one
    // can't be found, a fresh item is filled instead.
    auto item = old ? old->Clone() : std::make_shared<ItemVo>();
    ItemProtoConverter::ToItemVo(*answer.weaponItem(), *item);
    // Only a record that turned out to be a weapon with a known config may replace anything.
    if (item->config && item->weapon) TakeUpgraded(answer.srcOid(), item);
}

void PackCtrl::TakeUpgraded(int oid, const std::shared_ptr<ItemVo>& item) {
    auto* weapons = WeaponsOfHero();
    // Looked up by the old weapon's oid, since that is what the slot still holds.
    int slot = weapons ? weapons->GetWeaponIndexByOid(oid) : -1;
    // The slot where the weapon really is goes before the cell in the answer; ReplaceWeapon is
    // told nothing but the item.
    if (slot >= 0) item->cellId = slot;
    if (slot >= 0) weapons->ReplaceWeapon(item); // the next level has a model and values of its own
    else PackageMgr::Instance().UpdatePackageItem(item);

    auto pack = UI::Panel<UIPack>();
    if (!pack) return;
    if (slot >= 0) pack->ShowSlot(slot);
    ShowUpgraded(item);
    auto shown = pack->ItemInfoPanel->showItemVo;
    if (shown && shown->oid == item->oid) pack->ShowEquipInfo(item);
    pack->CheckRedPoint();
}

// ---- parts

void PackCtrl::TosInlayPart(int partOid, int weaponOid, int targetCellId) {
    GameContext::NetClient->Request<Proto::PartInlayTos>({this, &PackCtrl::TocInlayPart}, partOid, weaponOid,
                                                         targetCellId);
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    // Counted only inside a city that has area blocks.
    if (city && !city->AreaBlocks.empty()) AnalyticsSdk::InlayPart(city->Difficulty);
}

void PackCtrl::TocInlayPart(Answer wrapper) {
    auto& answer = wrapper.As<Proto::PartInlayToc>();
    if (answer.result() != Proto::PartInlayResultPo::Success)
        return Debugger::LogError("组件镶嵌失败 : {0}", answer.result());
    auto* weaponPo = answer.weapon();
    // The player's own weapon is changed; the one in the answer serves only to find it and to read
    // the new part.
    auto weapon = weaponPo ? FindWeapon(weaponPo->oid()) : nullptr;
    if (!weapon || !weaponPo->weapon()) return;
    Each parts(weaponPo->weapon()->parts());
    auto mounted =
        std::find_if(parts.begin(), parts.end(), [&](auto* part) { return part->cellId() == answer.targetCellId(); });
    // If the answer's weapon has no part at the target slot, nothing is changed, and the part
    // stays in the pack.
    if (mounted == parts.end()) return;

    SetPart(weapon, answer.targetCellId(), ItemProtoConverter::ToItemVo(**mounted));
    // The mounted part leaves the pack before the replaced one comes in, so that the freed cell is
    // empty should it be reused.
    PackageMgr::Instance().RemovePackageItemByOid(answer.partOid());
    for (auto* item : Each(answer.updatePackItems())) UpdateItem(*item); // the one that was there before
    ShowWeapon(weapon);
    FollowHint(GuideStep::InlayPart1);
}

void PackCtrl::TosUpgradePart(int weaponOid, int partOid, const std::vector<int>& materialOids) {
    GameContext::NetClient->Request<Proto::PartUpgradeTos>({this, &PackCtrl::TocUpgradePart}, weaponOid, partOid,
                                                           materialOids);
    int difficulty = DifficultyHelper::GetCurCityDifficulty();
    if (difficulty > 0) AnalyticsSdk::PartUngrade(difficulty);
}

namespace {

const char* TextOf(Proto::PartUpgradeResultPo result) {
    using enum Proto::PartUpgradeResultPo;
    switch (result) {
    case Success: return "组件升级成功";
    case NoData: return "组件升级失败 : 数据不存在";
    case NoPart: return "组件升级失败 : 组件不存在";
    case MaterialPartInvalid: return "组件升级失败 : 升级材料不存在";
    case GoldNotEnough: return "组件升级失败 : 金币不足";
    case AlreadyFullLevel: return "组件升级失败 : 组件已经升至满级";
    }
    // A result without a case still gets a text here, unlike a weapon upgrade, which shows no tip
    // then.
    return "组件升级失败 : ";
}

} // namespace

void PackCtrl::TocUpgradePart(Answer wrapper) {
    auto& answer = wrapper.As<Proto::PartUpgradeToc>();
    Tip(TextOf(answer.result()));
    if (answer.result() != Proto::PartUpgradeResultPo::Success)
        return Debugger::LogError("组件升级失败:{0}", answer.result());
    PackageMgr::Instance().SetPurse({.gold = answer.gold()});
    RemoveUsed(answer.deleteOids());
    if (!answer.upgradePart()) return;
    // At 0 the part lies in the pack: UpdateItem puts the new values into its cell and returns the
    // item for the panel. Above 0 it is mounted, and the overload for a weapon and its part takes
    // over.
    if (answer.weaponOid() <= 0) return ShowUpgraded(UpdateItem(*answer.upgradePart()));

    TakeUpgraded(FindWeapon(answer.weaponOid()), ItemProtoConverter::ToItemVo(*answer.upgradePart()));
}

void PackCtrl::TakeUpgraded(const std::shared_ptr<ItemVo>& weapon, const std::shared_ptr<ItemVo>& part) {
    // The part is searched by the oid of the upgraded one, so this works only where the upgrade
    // keeps the oid. A missing weapon, which FindWeapon reports as null, ends here too.
    int slot = weapon ? SlotOfPart(*weapon, part->oid) : -1;
    if (slot < 0) return;
    // Exchanged through SetPart, so that a weapon the hero carries loses the old part's effect and
    // gets the new one at once.
    SetPart(weapon, slot, part);
    ShowWeapon(weapon);
    ShowUpgraded(part);
}

void PackCtrl::TosUnloadPart(int weaponOid, int partOid) {
    GameContext::NetClient->Request<Proto::PartUnloadTos>({this, &PackCtrl::TocUnloadPart}, weaponOid, partOid);
}

void PackCtrl::TocUnloadPart(Answer wrapper) {
    auto& answer = wrapper.As<Proto::PartUnloadToc>();
    if (answer.result() != Proto::PartUnloadResultPo::Success) {
        Debugger::LogError("组件卸下失败:{0}", answer.result());
        return Tip("组件卸下失败");
    }
    // Both records are needed: one names the weapon, the other is the part with its new cell in
    // the pack.
    if (!answer.weapon() || !answer.partInPack()) return;
    auto weapon = FindWeapon(answer.weapon()->oid());
    int slot = weapon ? SlotOfPart(*weapon, answer.partInPack()->oid()) : -1;
    // A null part empties the slot. This comes before the part enters the pack, so that it isn't
    // in two places at once.
    if (slot >= 0) SetPart(weapon, slot, nullptr);
    // The server has already moved the part, so it goes into the pack even when the weapon or its
    // slot wasn't found here.
    UpdateItem(*answer.partInPack());
    if (auto pack = UI::Panel<UIPack>()) pack->UIPartSelectPanel->CloseSelectPanel();
    if (weapon) ShowWeapon(weapon);
}

} // namespace Tessar
