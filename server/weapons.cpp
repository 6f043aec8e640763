/*
 * Answers a player's requests to move, switch, level up and refit weapons and weapon parts. Each
 * Answer looks up the items, returns through Refuse with a result code at the first check that
 * fails, and only then moves items, takes gold and fills the answer. Items are owned by the list
 * they lie in, so a move takes the pointer out of one list and pushes it into another, with cellId
 * rewritten on the way. The answer carries copies or oids, so it shares no item with the player.
 */
#include <algorithm>

#include "combat/weapons/weapon_ctrl.h"
#include "server/answers.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

// Any type other than Equip means the pack. The list is returned by reference, so two calls with
// types of the same side give the same address, which the weapon move uses to spot a move within
// one list.
ItemList& ListOf(Player& player, WeaponPosTypePo type) {
    return type == WeaponPosTypePo::Equip ? player.Carried() : player.Pack();
}

// Cells count from 0, so the limit itself is already out of range. The lists are not indexed by
// cell; a cell is just the number an item carries, and this check keeps that number within what
// the hand or the pack can hold.
bool IsCell(WeaponPosTypePo type, int cell) {
    return cell >= 0 && cell < (type == WeaponPosTypePo::Equip ? WeaponCtrl::Slots : PackageMgr::CellLimit);
}

std::unique_ptr<WeaponMovePoT> Move(int oid, WeaponPosTypePo srcType, int srcCell, WeaponPosTypePo targetType,
                                    int targetCell) {
    auto move = std::make_unique<WeaponMovePoT>();
    move->oid = oid;
    move->srcType = srcType;
    move->srcCellId = srcCell;
    move->targetType = targetType;
    move->targetCellId = targetCell;
    return move;
}

} // namespace

MoveWeaponTocT Answer(Player& player, const MoveWeaponTosT& tos) {
    MoveWeaponTocT toc;
    if (!tos.weapon) return Refuse(toc, MoveWeaponResultPo::NoData);
    auto& asked = *tos.weapon;
    auto &from = ListOf(player, asked.srcType), &to = ListOf(player, asked.targetType);
    auto* weapon = Player::Find(from, asked.oid);
    // The client must also name the cell where the weapon lies now. If the weapon has moved since,
    // the request rests on an old picture and is refused.
    if (!weapon || !weapon->weapon || weapon->cellId != asked.srcCellId)
        return Refuse(toc, MoveWeaponResultPo::NotValidWeapon);
    int target = asked.targetCellId; // below 0: any free cell of the pack
    if (target < 0 && asked.targetType == WeaponPosTypePo::Pack) target = player.FreeCell();
    // This also catches a negative cell asked for in the hand, and a pack in which FreeCell found
    // nothing.
    if (!IsCell(asked.targetType, target)) return Refuse(toc, MoveWeaponResultPo::NotValidCell);
    if (&from == &to && target == asked.srcCellId) return Refuse(toc, MoveWeaponResultPo::TargetIsSameCell);

    auto* other = Player::At(to, target);
    // Slot 0 of the carried weapons must not become empty. A weapon may leave it only in exchange
    // for another, so moving it to an empty pack cell or to an empty second slot is refused.
    bool leavesHand = asked.srcType == WeaponPosTypePo::Equip && asked.srcCellId == 0;
    if (!other && leavesHand) return Refuse(toc, MoveWeaponResultPo::MainWeaponError);
    // Whatever lies in the target cell would go to the source cell, which may be a weapon slot, so
    // only a weapon can be exchanged.
    if (other && !other->weapon) return Refuse(toc, MoveWeaponResultPo::NotValidCell);

    auto moving = Player::Take(from, asked.oid);
    moving->cellId = target;
    toc.srcWeapon = Move(asked.oid, asked.srcType, asked.srcCellId, asked.targetType, target);
    // An exchange: the weapon from pack cell 5 goes to slot 1, and the one from slot 1 gets cell
    // 5. Both are out of their lists before either is put back, which also makes it work when both
    // lists are the same.
    if (other) {
        auto replaced = Player::Take(to, other->oid);
        replaced->cellId = asked.srcCellId;
        toc.replaceWeapon = Move(replaced->oid, asked.targetType, target, asked.srcType, asked.srcCellId);
        from.push_back(std::move(replaced));
    }
    to.push_back(std::move(moving));
    return toc;
}

SwitchWeaponTocT Answer(Player& player, const SwitchWeaponTosT&) {
    SwitchWeaponTocT toc;
    // Both pointers are fetched before any cell changes; a lookup by cell after the first change
    // would find two weapons in slot 1. The weapons stay where they are in the list and just trade
    // numbers.
    auto *main = Player::At(player.Carried(), 0), *second = Player::At(player.Carried(), 1);
    if (!main) return Refuse(toc, SwitchWeaponResultPo::NoMainWeapon);
    if (!second) return Refuse(toc, SwitchWeaponResultPo::NoSecondWeapon);
    main->cellId = 1;
    second->cellId = 0;
    toc.updateWeapons.push_back(Move(main->oid, WeaponPosTypePo::Equip, 0, WeaponPosTypePo::Equip, 1));
    toc.updateWeapons.push_back(Move(second->oid, WeaponPosTypePo::Equip, 1, WeaponPosTypePo::Equip, 0));
    return toc;
}

WeaponComposeTocT Answer(Player& player, const WeaponComposeTosT& tos) {
    WeaponComposeTocT toc;
    auto* weapon = player.FindWeapon(tos.srcOid);
    // FindWeapon gives null for an unknown oid, and Row may find no table row; both end as
    // NoWeapon.
    auto* row = weapon ? player.Row(*weapon) : nullptr;
    if (!row) return Refuse(toc, WeaponComposeResultPo::NoWeapon);
    if (tos.composeOids.empty()) return Refuse(toc, WeaponComposeResultPo::NoComposeWeapons);
    // The next level is itself an item row, so a nextLvId that leads to no row means the top
    // level.
    if (!player.tables.Item(row->nextLvId)) return Refuse(toc, WeaponComposeResultPo::WeaponFullLevel);
    auto materials = player.Weigh(tos.composeOids, *weapon);
    if (!materials.valid) return Refuse(toc, WeaponComposeResultPo::ComposeMaterialsError);
    if (player.Info().gold < materials.cost) return Refuse(toc, WeaponComposeResultPo::GoldNotEnough);

    // Nothing refuses from here on. With 500 gold and a cost of 120, the player keeps 380, and the
    // answer reports both numbers.
    player.Info().gold -= materials.cost;
    std::vector<std::unique_ptr<ItemPoT>> used;
    // All materials leave the pack before SaveParts sees the first of them, so their cells no
    // longer count as taken by then. They are kept in `used` until the end, since SaveParts still
    // needs them whole.
    for (int oid : tos.composeOids) used.push_back(Player::Take(player.Pack(), oid));
    for (auto& material : used) player.SaveParts(*material);
    player.Climb(*weapon, weapon->weapon->composeExp, materials.exp);
    toc.srcOid = tos.srcOid;
    // Copied after Climb, so that the client gets the weapon as it is now.
    toc.weaponItem = std::make_unique<ItemPoT>(*weapon);
    toc.deleteOids = tos.composeOids;
    toc.costGold = materials.cost;
    toc.leftGold = player.Info().gold;
    return toc;
}

PartInlayTocT Answer(Player& player, const PartInlayTosT& tos) {
    PartInlayTocT toc;
    auto* part = Player::Find(player.Pack(), tos.partOid);
    auto* weapon = player.FindWeapon(tos.weaponOid);
    if (!part || !part->part) return Refuse(toc, PartInlayResultPo::NotValidPart);
    if (!weapon) return Refuse(toc, PartInlayResultPo::NotValidWeapon);
    // Holes count from 0: a weapon with 3 holes takes cells 0, 1 and 2, and one with none refuses
    // every cell.
    if (tos.targetCellId < 0 || tos.targetCellId >= weapon->weapon->weaponHole)
        return Refuse(toc, PartInlayResultPo::NotValidInlayCell);
    // Takes a raw or an owning pointer alike. Items without a row share type 0, so two such parts
    // count as the same type.
    auto typeOf = [&](auto& item) {
        auto* row = player.Row(*item);
        return row ? row->pType : 0;
    };
    auto* row = player.Row(*weapon);
    auto* kind = row ? player.tables.Weapon(*row) : nullptr;
    if (kind && kind->petId > 0 && !ItemHelper::WorksOnPets(typeOf(part)))
        return Refuse(toc, PartInlayResultPo::NotValidPart);
    // The part in the target hole is left out of the comparison because it is about to be
    // displaced; a part may thus replace another of its own type.
    if (std::ranges::any_of(weapon->weapon->parts, [&](auto& other) {
            return other->cellId != tos.targetCellId && typeOf(other) == typeOf(part);
        }))
        return Refuse(toc, PartInlayResultPo::HaveSameTypePart);
    if (!player.Single(*part)) return Refuse(toc, PartInlayResultPo::NoPackData); // the rest of its stack has no room

    auto& mounted = weapon->weapon->parts;
    std::unique_ptr<ItemPoT> displaced;
    if (auto* old = Player::At(mounted, tos.targetCellId)) displaced = Player::Take(mounted, old->oid);
    auto taken = Player::Take(player.Pack(), tos.partOid);
    // For a part in the pack cellId is a pack cell, for a mounted one it is the hole. The old cell
    // is noted before it is overwritten, because the displaced part goes there: a part from cell 7
    // put into hole 1 sends the old one from hole 1 to cell 7, so no other free cell is needed.
    int freed = taken->cellId;
    taken->cellId = tos.targetCellId;
    mounted.push_back(std::move(taken));
    if (displaced) {
        displaced->cellId = freed;
        toc.updatePackItems.push_back(Copy(displaced));
        player.Pack().push_back(std::move(displaced));
    }
    toc.partOid = tos.partOid;
    toc.targetCellId = tos.targetCellId;
    toc.weapon = std::make_unique<ItemPoT>(*weapon);
    return toc;
}

PartUpgradeTocT Answer(Player& player, const PartUpgradeTosT& tos) {
    PartUpgradeTocT toc;
    // A weaponOid above 0 means the part is mounted on that weapon; otherwise it is looked for in
    // the pack. The materials come from the pack in both cases.
    auto* weapon = tos.weaponOid > 0 ? player.FindWeapon(tos.weaponOid) : nullptr;
    if (tos.weaponOid > 0 && !weapon) return Refuse(toc, PartUpgradeResultPo::NoPart);
    auto* part = Player::Find(weapon ? weapon->weapon->parts : player.Pack(), tos.partOid);
    auto* row = part && part->part ? player.Row(*part) : nullptr;
    if (!row) return Refuse(toc, PartUpgradeResultPo::NoPart);
    if (!player.tables.Item(row->nextLvId)) return Refuse(toc, PartUpgradeResultPo::AlreadyFullLevel);
    auto materials = player.Weigh(tos.materialPartOids, *part);
    if (!materials.valid) return Refuse(toc, PartUpgradeResultPo::MaterialPartInvalid);
    if (player.Info().gold < materials.cost) return Refuse(toc, PartUpgradeResultPo::GoldNotEnough);
    // Asked last, once the materials and the gold are known to suffice, so that a stack is not
    // split for an upgrade that is refused anyway.
    if (!player.Single(*part)) return Refuse(toc, PartUpgradeResultPo::NoData);

    player.Info().gold -= materials.cost;
    for (int oid : tos.materialPartOids) Player::Take(player.Pack(), oid);
    player.Climb(*part, part->part->exp, materials.exp);
    toc.weaponOid = tos.weaponOid;
    toc.addExp = materials.exp;
    toc.gold = player.Info().gold;
    toc.upgradePart = std::make_unique<ItemPoT>(*part);
    toc.deleteOids = tos.materialPartOids;
    return toc;
}

PartUnloadTocT Answer(Player& player, const PartUnloadTosT& tos) {
    PartUnloadTocT toc;
    auto* weapon = player.FindWeapon(tos.weaponOid);
    if (!weapon) return Refuse(toc, PartUnloadResultPo::NoWeapon);
    if (!Player::Find(weapon->weapon->parts, tos.partOid)) return Refuse(toc, PartUnloadResultPo::NoPart);
    // The cell is found before the part is taken off, so a full pack leaves the weapon as it was.
    int cell = player.FreeCell();
    if (cell < 0) return Refuse(toc, PartUnloadResultPo::PackFull);
    auto part = Player::Take(weapon->weapon->parts, tos.partOid);
    part->cellId = cell;
    toc.weapon = std::make_unique<ItemPoT>(*weapon);
    // Copied once the new cell is set and before the part is moved into the pack, as the pointer
    // is empty after that.
    toc.partInPack = Copy(part);
    player.Pack().push_back(std::move(part));
    return toc;
}

} // namespace Tessar::Server
