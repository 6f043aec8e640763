#pragma once

#include <memory>
#include <vector>

namespace Tessar {

struct ItemCo;
struct ItemVo;

// The kinds of items, ItemCo::gType.
struct ItemType {
    static constexpr int Gold = 1, Part = 2, Drug = 3, Weapon = 4, Key = 5, Gift = 6, Charge = 7;
};

struct PartVo {
    int exp = 0; // towards the next level
};

struct KeyVo {
    int affixId = 0;
};

struct WeaponVo {
    std::vector<std::shared_ptr<ItemVo>> parts; // one for each part slot, null where it is empty
    std::vector<int> affixIds;
    int composeExp = 0; // towards the next level
};

// One item, shared by all who show or use it: pack, weapons and panels.
struct ItemVo {
    std::shared_ptr<const ItemCo> config; // null when the table doesn't know the item
    int oid = 0;                          // the server's id of this very item; 0 until it is registered there
    int cellId = 0;                       // in the pack, on the hero, on its weapon or in the shop
    int itemId = 0;
    int itemNum = 0;
    std::shared_ptr<PartVo> part;     // parts only
    std::shared_ptr<WeaponVo> weapon; // weapons only
    std::shared_ptr<KeyVo> key;       // keys only

    void Init(std::shared_ptr<const ItemCo> row); // a fresh item of that row
    std::shared_ptr<ItemVo> Clone() const;        // with the very same part items on a weapon

    int GetItemComposeExp() const; // of weapons and parts, else 0
    void SetItemComposeExp(int exp);

    // Below 0 when this item comes first: the lower quality, then the lower id. Items without a row compare by id
    // alone, so a list that has some can't be sorted by this.
    int CompareTo(const ItemVo& other) const;
};

} // namespace Tessar
