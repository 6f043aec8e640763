#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

struct ItemVo;

// The player's pack and purse, as the server last told.
class PackageMgr : public Singleton<PackageMgr> {
public:
    using Item = std::shared_ptr<ItemVo>;
    using ItemEvent = platform::Delegate<void(const Item&)>;
    static constexpr int CellLimit = 100;

    PackageMgr();

    // Read these; SetPurse changes them.
    int gold;
    int diamond = 0;
    int tzCoin = 0; // challenge medals
    int yzCoin = 0; // brave medals
    // What a change doesn't name stays as it is. The panels that show the purse follow.
    struct Purse {
        std::optional<int> gold{}, diamond{}, tzCoin{}, yzCoin{};
    };
    void SetPurse(const Purse& change);

    std::array<Item, CellLimit> playerPackageItems; // by cell, null where it is empty
    int targetDragCellIndex = -1;                   // where the player dropped a weapon in the pack panel, or -1

    // The hero's weapons: hand slots, then carried ones.
    std::function<std::vector<Item>()> CarriedWeapons;

    bool PackageFull() const;
    int FreeCell() const; // the first one, -1 when there is none
    int NewOid() const;   // for an item that is found offline; else the server gives it

    // Handlers get each item that was added offline, has left its cell, or was stored while the pack panel exists.
    void SetAddItemEvent(ItemEvent addEvent, bool clearOther) { Set(AddItemAction, std::move(addEvent), clearOther); }
    void SetRemoveItemEvent(ItemEvent removeEvent, bool clearOther) {
        Set(RemoveItemAction, std::move(removeEvent), clearOther);
    }
    void SetUpdateItemEvent(ItemEvent updateEvent, bool clearOther) {
        Set(UpdateItemAction, std::move(updateEvent), clearOther);
    }

    void UpdatePackageItem(const Item& itemVo); // into the cell that the server gave it
    void AddPackageItem(const Item& itemVo);    // offline: onto a stack or into the first free cell
    void RemovePackageItemByIndex(int CellIndex);
    void RemovePackageItemByOid(int oid);
    void RemoveAll();
    void Clear(); // the same, without asking how many there are

    Item GetItemByOid(int oid) const; // null when there is none
    int GetItemCountByType(int itemType) const;

    static bool IsMaterial(const ItemVo& item, const ItemVo& upgraded); // the one may be used up for the other
    // Whether the pack holds enough to upgrade a carried weapon, a part, or any of these weapons with their parts.
    bool CheckWeaponCanUpgrade(const ItemVo& weaponVo) const;
    bool CheckPartRedPoint(const ItemVo* partVo) const;
    bool CheckWeaponAllReadPoint(const std::vector<Item>& weaponVos) const;

private:
    using Event = std::vector<ItemEvent>;
    static void Set(Event& event, ItemEvent handler, bool clearOther);
    static void Raise(const Event& event, const Item& item);
    void GuideTo(const ItemVo& item);
    bool CanPayFor(const ItemVo& upgraded, int bestQuality) const; // by materials that are no better

    Event AddItemAction, RemoveItemAction, UpdateItemAction;
};

} // namespace Tessar
