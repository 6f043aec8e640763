/*
 * Moves items and gold into and out of a player's possession: finding, discarding, selling, the
 * award of the second day, and sorting the pack. A new item comes from Player::Make and then goes
 * to a free slot on the hero or through Player::Store into the pack. Discarding and selling share
 * Remove, which also rescues the parts mounted on a weapon that goes. Gold changes through
 * Player::Plus, which keeps it from going below zero or overflowing.
 */
#include <algorithm>

#include "combat/weapons/weapon_ctrl.h"
#include "foundation/game_const.h"
#include "server/answers.h"
#include "services/item_helper.h"
#include "services/item_vo.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr size_t MostAffixes = 16; // of a weapon
constexpr int64_t Day = 24 * 60 * 60 * 1000;

// Takes some pieces away. Gives the number left, or nothing when there is no such item.
std::optional<int> Remove(Player& player, int oid, int count) {
    auto* item = Player::Find(player.Pack(), oid);
    if (!item || count < 1) return {};
    // Asking for more than there is takes all: 8 from a stack of 5 takes 5 and leaves 0.
    item->itemNum -= std::min(count, item->itemNum);
    int left = item->itemNum;
    if (left == 0) {
        // The weapon leaves the pack before its parts are saved, so that its own cell is free for
        // one of them.
        auto gone = Player::Take(player.Pack(), oid);
        player.SaveParts(*gone);
    }
    return left;
}

} // namespace

GetItemTocT Answer(Player& player, const GetItemTosT& tos) {
    GetItemTocT toc;
    if (!tos.item) return Refuse(toc, GetItemResultPo::NoData);
    auto* row = player.tables.Item(tos.item->itemId);
    // At most one full stack: with a numMax of 99, a request for 500 gives 99, and one for 0 or -3
    // gives 1. An unknown item gets 1 just to keep the clamp valid, and is refused next.
    int count = std::clamp(tos.item->itemNum, 1, row ? std::max(row->numMax, 1) : 1);
    if (!row || row->gType == ItemType::Gold || row->gType == ItemType::Charge)
        return Refuse(toc, GetItemResultPo::Invalid);
    if (row->gType == ItemType::Drug) {
        player.UseDrug(row->id, count);
        return toc;
    }

    auto item = player.Make(row->id, count);
    // The affix that the client names replaces the one Make drew at random.
    if (item->key && tos.item->key) item->key->affixId = tos.item->key->affixId;
    // An empty or overlong list is passed over, and the weapon keeps the affixes from its table
    // row.
    if (item->weapon && tos.item->weapon && !tos.item->weapon->affixIds.empty() &&
        tos.item->weapon->affixIds.size() <= MostAffixes)
        item->weapon->affixIds = tos.item->weapon->affixIds;
    bool lesson = player.IsNovice() && row->id == GameConst::GuidePetWeaponId; // he learns to equip it himself
    // A weapon goes to the lowest free slot on the hero, and into the pack only when all open
    // slots are taken.
    if (item->weapon && !lesson)
        for (int cell = 0; cell < WeaponCtrl::OpenSlots; ++cell) {
            if (Player::At(player.Carried(), cell)) continue;
            item->cellId = cell;
            // Copied first, because the move below leaves item empty.
            toc.item = Copy(item);
            toc.weaponPosType = WeaponPosTypePo::Equip;
            player.Carried().push_back(std::move(item));
            return toc;
        }
    auto* stored = player.Store(std::move(item));
    if (!stored) return Refuse(toc, GetItemResultPo::PackFull);
    // After stacking this is the older stack with its oid and new total: 3 pieces onto 7 are
    // reported as 10.
    toc.item = std::make_unique<ItemPoT>(*stored);
    toc.weaponPosType = WeaponPosTypePo::Pack;
    return toc;
}

GetGoldTocT Answer(Player& player, const GetGoldTosT& tos) {
    GetGoldTocT toc;
    // A negative amount is a payment, allowed down to nothing: with 600 gold, -600 passes and -601
    // is refused.
    if (tos.gold < -player.Info().gold) return Refuse(toc, GetGoldResultPo::Invalid); // what he pays in a run
    toc.addGold = tos.gold;
    toc.totalGold = player.Info().gold = Player::Plus(player.Info().gold, tos.gold);
    return toc;
}

DiscardItemTocT Answer(Player& player, const DiscardItemTosT& tos) {
    DiscardItemTocT toc;
    auto left = Remove(player, tos.oid, tos.num);
    if (!left) return Refuse(toc, DiscardItemResultPo::Invalid);
    toc.oid = tos.oid;
    toc.leftNum = *left;
    toc.gold = player.Info().gold;
    return toc;
}

SellItemTocT Answer(Player& player, const SellItemTosT& tos) {
    SellItemTocT toc;
    auto* item = Player::Find(player.Pack(), tos.itemOid);
    auto* row = item ? player.Row(*item) : nullptr;
    if (!row) return Refuse(toc, SellItemResultPo::NoItem);
    // Kept now, because Remove destroys the item when its last piece goes. The row belongs to the
    // tables and outlives it.
    int before = item->itemNum;
    auto left = Remove(player, tos.itemOid, tos.itemNum);
    if (!left) return Refuse(toc, SellItemResultPo::NoItem);
    toc.itemOid = tos.itemOid;
    toc.itemNum = *left;
    // Pays for the pieces that really went: at a price of 20, selling 8 from a stack of 5 gives 20
    // * 5 = 100. The product is taken in 64 bits, so that it can't overflow before Plus limits it.
    toc.sellGold = Player::Plus(0, int64_t(row->sellPrice) * (before - *left));
    toc.leftGold = player.Info().gold = Player::Plus(player.Info().gold, toc.sellGold);
    return toc;
}

// On the second day the player finds something in the hall: one of the better parts.
GetDay2AwardTocT Answer(Player& player, const GetDay2AwardTosT&) {
    GetDay2AwardTocT toc;
    if (player.state.day2AwardGet) return Refuse(toc, GetDay2AwardResultPo::AlreadyGet);
    // In milliseconds: ten hours after the start, 86400000 - 36000000 = 50400000 are left.
    toc.leftTime = player.state.createTime + Day - player.Now();
    if (toc.leftTime > 0) return Refuse(toc, GetDay2AwardResultPo::NotReachTime);
    toc.leftTime = 0;

    std::vector<int> candidates;
    for (auto& row : player.tables.items.rows)
        if (row->gType == ItemType::Part && row->quality >= 2) candidates.push_back(row->id);
    if (candidates.empty()) return Refuse(toc, GetDay2AwardResultPo::Invalid);
    auto* stored = player.Store(player.Make(candidates[player.Random(static_cast<int>(candidates.size()))], 1));
    if (!stored) return Refuse(toc, GetDay2AwardResultPo::PackFull);
    // Set only once the part is stored, so that a full pack leaves the award for a later try.
    player.state.day2AwardGet = true;
    toc.item = std::make_unique<ItemPoT>(*stored);
    return toc;
}

ArrangePackTocT Answer(Player& player, const ArrangePackTosT&) {
    ArrangePackTocT toc;
    std::ranges::stable_sort(player.Pack(), {},
                             [&](auto& item) { return ItemHelper::PlaceInPack(player.Row(*item), item->itemId); });
    // The place in the list and the cell are separate things, so the sorted items get their cells
    // anew, from 0 without gaps. The stable sort keeps items of equal rank in their former order.
    for (int cell = 0; auto& item : player.Pack()) {
        item->cellId = cell++;
        toc.packCells.push_back(std::make_unique<SimplePackCellT>());
        toc.packCells.back()->oid = item->oid;
        toc.packCells.back()->cellId = item->cellId;
    }
    return toc;
}

} // namespace Tessar::Server
