#pragma once
// Tables of items and of what the pack knows about them.

#include <string>
#include <vector>

#include "platform/core/fields.h"

namespace Tessar {

// Named constants.
struct GeneralCo {
    int id = 0;
    std::string value; // a decimal number
    FIELDS(GeneralCo, id, value)
};

// Every item, weapon and weapon part.
struct ItemCo {
    int id = 0;
    std::string name;
    int level = 0;    // world drops and city vendors choose by it
    int gType = 0;    // kind: weapon, part, currency, drug...
    int quality = 0;  // grade, for colours and sorting
    int pType = 0;    // a part's AffixType, a weapon's row of Weapon.json, 2 for a month card
    int nextLvId = 0; // the same item one level higher
    std::string desc;
    std::string iconBg; // sprite behind the icon; nothing reads it yet
    std::string icon;
    std::string dropTexture; // shown on the item that lies on the ground
    std::string prefab;      // model, below "Prefabs/"
    bool isSell = false;     // nothing reads it yet
    int buyPrice = 0;        // gold, at vendors
    int sellPrice = 0;
    bool isDrop = false; // nothing reads it yet
    int addExp = 0;      // experience it gives when fed to an upgrade
    int lvUpExp = 0;     // experience needed to become nextLvId
    int addCost = 0;     // gold for each item fed to an upgrade
    int changePrice = 0;
    int diamondPrice = 0;
    int buyInterval = 0;
    bool traderOut = false; // sold by vendors
    int numMax = 0;         // largest stack in one cell of the pack
    int dropScale = 0;      // scale of the model on the ground
    FIELDS(ItemCo, id, name, level, gType, quality, pType, nextLvId, desc, iconBg, icon, dropTexture, prefab, isSell,
           buyPrice, sellPrice, isDrop, addExp, lvUpExp, addCost, changePrice, diamondPrice, buyInterval, traderOut,
           numMax, dropScale)
};

struct WeaponCo {
    int id = 0;             // the weapon's item
    bool canInHand = false; // nothing reads it yet
    bool special = false;
    int petId = 0;            // summoned with the weapon; 0 for none
    std::string abstractInfo; // short description in the pack
    std::vector<int> affixIds;
    std::vector<int> tempAffixIds; // affixes shown, and checked for upgrades
    FIELDS(WeaponCo, id, canInHand, special, petId, abstractInfo, affixIds, tempAffixIds)
};

struct WeaponPartCo {
    int id = 0;
    std::string name;
    int quality = 0;
    int buffId = 0;
    std::string effectPrefab;
    FIELDS(WeaponPartCo, id, name, quality, buffId, effectPrefab)
};

struct DrugCo {
    int id = 0;     // the drug's item
    int Hpadd = 0;  // hit points restored
    int shield = 0; // energy shield restored
    int energy = 0; // energy restored
    FIELDS(DrugCo, id, Hpadd, shield, energy)
};

struct GiftCo {
    int id = 0; // the gift's item in the shop
    int giftType = 0;
    std::vector<int> itemArray; // items in the gift
    FIELDS(GiftCo, id, giftType, itemArray)
};

struct KeyCo {
    int id = 0;                   // the key's item
    std::vector<int> relateAffix; // affixes that the key brings into a run
    FIELDS(KeyCo, id, relateAffix)
};

struct ShopRefreshCo {
    int id = 0;
    bool isRefresh = false; // nothing reads it yet
    FIELDS(ShopRefreshCo, id, isRefresh)
};

} // namespace Tessar
