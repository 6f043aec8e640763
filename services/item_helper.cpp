/*
 * Decides what becomes of an item the player receives, and holds the rules for limits, upgrades
 * and order in the pack. In network mode GetItem notes the item as under way and asks the server;
 * otherwise GetItemClient deals with it at once. There a drug acts on the hero, a weapon goes to a
 * free slot if it can, and other things go into the pack.
 */
#include "services/item_helper.h"

#include <algorithm>

#include "app/data/affix_config.h"
#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/player_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/dungeon.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "guide/guide_finds.h"
#include "guide/guide_manager.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/player_vo.h"
#include "ui/tip_helper.h"
#include "units/player.h"

namespace Tessar {

namespace {

void UseDrug(int id) {
    // These two raise a maximum through a permanent buff and return before the drug table is
    // consulted.
    if (id == ItemHelper::MoreHp || id == ItemHelper::MoreShield)
        return Buff::BuffHelper::AddPermanentBuff(id == ItemHelper::MoreHp ? Buff::BuffType::ST_HpMax
                                                                           : Buff::BuffType::ST_EsMax,
                                                  {"1"}, SceneMain::Instance().Dungeon.get(), GameContext::hero);
    auto drug = DataLoader::Instance().GetDrug(id);
    if (!drug) return utils::Debugger::LogError("Drug'{0}'不存在", id);
    auto& hero = *GameContext::hero;
    // A negative cost is a gain: a drug with 20 health passes -20. The three effects are
    // independent, so one drug can give several.
    if (drug->Hpadd > 0) hero.CostHealth(-drug->Hpadd);
    if (drug->shield > 0) hero.CostShild(-drug->shield);
    if (drug->energy > 0) hero.RecoverEp(drug->energy);
}

} // namespace

void ItemHelper::GetItem(const std::shared_ptr<ItemVo>& itemVo) {
    if (!itemVo || !itemVo->config) return;
    if (!GameContext::game->config.networkMode) return GetItemClient(itemVo);
    // Noted before the request is sent, so the item is already listed whenever the answer comes.
    underWay.push_back(itemVo);
    PackCtrl::Instance().TosGetItem(*itemVo);
}

bool ItemHelper::HasRoomFor(const std::shared_ptr<ItemVo>& itemVo) {
    // A drug is used at once and takes no cell, so a full pack doesn't stand in its way. An item
    // that is null or has no config is judged like one for the pack.
    bool isDrug = itemVo && itemVo->config && itemVo->config->gType == ItemType::Drug;
    if (isDrug) return !GameContext::hero || GameContext::hero->IsAlive(); // it would be lost on the dead
    return !PackageMgr::Instance().PackageFull();
}

void ItemHelper::GetItemClient(const std::shared_ptr<ItemVo>& itemVo) {
    int kind = itemVo->config->gType;
    // Zero means that the item has no id of its own yet; one that it already has is kept.
    if (itemVo->oid == 0) itemVo->oid = PackageMgr::Instance().NewOid();
    bool lesson = itemVo->itemId == GameConst::GuidePetWeaponId && GameContext::game->config.needGuide &&
                  !GuideManager::Instance().GetGuideStepState(GuideStep::EquipPet); // he learns to equip it himself
    if (kind != ItemType::Drug && (kind != ItemType::Weapon || lesson))
        return PackageMgr::Instance().AddPackageItem(itemVo);
    if (!GameContext::hero) return;
    if (kind == ItemType::Drug) return UseDrug(itemVo->config->id);
    auto& run = SceneMain::Instance().Dungeon;
    if (run && run->HasFixedWeapon()) return;
    auto& weapons = *GameContext::hero->WeaponCtrl;
    // Finds the lowest empty slot: with 0 taken and 1 empty it stops at 1. If it reaches
    // OpenSlots, all are taken and the weapon goes into the pack.
    int slot = 0;
    while (slot < WeaponCtrl::OpenSlots && weapons.ItemAt(slot)) ++slot;
    if (slot == WeaponCtrl::OpenSlots) return PackageMgr::Instance().AddPackageItem(itemVo);
    // The slot has to be set first, since UpdateWeapon receives nothing but the item.
    itemVo->cellId = slot;
    weapons.UpdateWeapon(itemVo);
    GuideToNewWeapon();
}

// With no player data or hero config there is no ceiling to compare with, and the answer is yes.
// Any id other than MoreHp is judged as the shield.
bool ItemHelper::CanRaiseLimit(int itemId) {
    auto& player = GameContext::playerData;
    auto config = GameContext::hero ? GameContext::hero->playerConfig : nullptr;
    if (!player || !config) return true;
    auto& first = config->playerProperty;
    return itemId == MoreHp ? player->hp < HighestLimit(first.hp) : player->es < HighestLimit(first.shild);
}

void ItemHelper::RaiseLimit(int itemId) {
    // The id is tested here because CanRaiseLimit would take a foreign one for the shield, and the
    // player data because it answers yes without them.
    if ((itemId != MoreHp && itemId != MoreShield) || !GameContext::playerData || !CanRaiseLimit(itemId)) return;
    bool isHp = itemId == MoreHp;
    ++(isHp ? GameContext::playerData->hp : GameContext::playerData->es);
    if (!GameContext::hero) return;
    auto& hero = *GameContext::hero;
    auto& stats = hero.propertyMgr->UnitProperty;
    // The player data were raised above; the hero in play has his own maximum, which has to rise
    // before the extra health point is given so that there is room for it. A dead hero gets only
    // the higher limit.
    ++(isHp ? stats.hpMax : stats.esMax);
    if (isHp && hero.IsAlive()) hero.CostHealth(-1);
    hero.CostShild(0);
    TipHelper::ShowTip(isHp ? "生命上限+1" : "护盾上限+1", {0, 1, 0, 1});
}

// Levels an item up as far as exp reaches, returns the id it ends at and leaves the rest in exp.
// With 250 and costs of 100, 120 and 200, it climbs two levels and keeps 30. A missing next row, a
// row that names itself or a cost of zero or less ends the climb; as each step costs something,
// even rows in a circle can't keep it going.
int ItemHelper::Climb(int itemId, int& exp, const std::function<const ItemCo*(int)>& row) {
    for (auto* now = row(itemId); now; now = row(itemId)) {
        if (!row(now->nextLvId) || now->nextLvId == now->id || now->lvUpExp <= 0 || exp < now->lvUpExp) break;
        exp -= now->lvUpExp;
        itemId = now->nextLvId;
    }
    return itemId;
}

// Only weapons and parts can be used up, and only for an item of the same type. Between weapons,
// both or neither must have stars; a weapon whose kind isn't found counts as having none.
bool ItemHelper::IsMaterial(const ItemCo& item, const ItemCo& upgraded,
                            const std::function<const WeaponCo*(const ItemCo&)>& kindOf) {
    constexpr int NeverUsedUp = 1007; // the kind of the first pistol
    if (item.gType != upgraded.gType) return false;
    if (item.gType != ItemType::Weapon) return item.gType == ItemType::Part;
    auto hasStars = [&](const ItemCo& weapon) {
        auto* kind = kindOf(weapon);
        return kind && !kind->tempAffixIds.empty();
    };
    return item.pType != NeverUsedUp && hasStars(item) == hasStars(upgraded);
}

bool ItemHelper::Stacks(const ItemCo& row) { return row.gType != ItemType::Weapon && row.gType != ItemType::Key; }

// Quality gives the number of holes directly within 0 to 6: 4 gives 4, 9 gives 6 and -1 gives 0.
int ItemHelper::GetWeaponHole(int weaponQuality) { return std::clamp(weaponQuality, 0, 6); }

// A sort key compared from left to right. Weapons come first because false is less than true, then
// items go by type. Quality is negated so that the higher leads: 5 becomes -5 and stands before
// -3. The item id settles ties, and a missing row counts as type and quality 0.
std::tuple<bool, int, int, int> ItemHelper::PlaceInPack(const ItemCo* row, int itemId) {
    int kind = row ? row->gType : 0;
    return {kind != ItemType::Weapon, kind, row ? -row->quality : 0, itemId};
}

} // namespace Tessar
