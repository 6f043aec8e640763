#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <tuple>

namespace Tessar {

struct ItemCo;
struct ItemVo;
struct WeaponCo;

// How an item that was found or bought during a run reaches the player.
struct ItemHelper {
    static void GetItem(const std::shared_ptr<ItemVo>& itemVo);       // the server decides, if there is one
    static void GetItemClient(const std::shared_ptr<ItemVo>& itemVo); // without it
    // What the server was asked for and hasn't answered yet, oldest first. It will take cells of the pack, too.
    static inline std::deque<std::shared_ptr<ItemVo>> underWay;
    static inline std::deque<int> goldUnderWay;                    // the same of gold; below 0 he pays
    static bool HasRoomFor(const std::shared_ptr<ItemVo>& itemVo); // drugs need none
    // Two drugs raise a limit by one point. With an account that lasts for good, up to twice what he began with.
    static constexpr int MoreHp = 3006, MoreShield = 3007;
    static int HighestLimit(int first) { return 2 * first; }
    static bool CanRaiseLimit(int itemId);
    static void RaiseLimit(int itemId); // as the server has done already; nothing for other items
    // What the item becomes with so much experience, which pays for each level. `row` finds rows by their ids, or null.
    static int Climb(int itemId, int& exp, const std::function<const ItemCo*(int)>& row);
    // Whether the one may be used up to upgrade the other. Weapons with ★ take only such weapons, and only they do.
    // `kindOf` finds a weapon's kind, or null.
    static bool IsMaterial(const ItemCo& item, const ItemCo& upgraded,
                           const std::function<const WeaponCo*(const ItemCo&)>& kindOf);
    static bool Stacks(const ItemCo& row); // several of them may share a cell of the pack
    // Sorts the pack: weapons first, then by kind; the best in front.
    static std::tuple<bool, int, int, int> PlaceInPack(const ItemCo* row, int itemId);
    // A weapon that calls a pet hands its parts on to it. One kind works for the hero alone: a pet takes his hits.
    static constexpr int PetProtect = 24;
    static bool WorksOnPets(int partType) { return partType != PetProtect; }
    static int GetWeaponHole(int weaponQuality); // part slots
};

} // namespace Tessar
