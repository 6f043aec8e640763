#pragma once

#include "app/data/data_loader.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/data/item_tables.h"

namespace Tessar::Server {

// The rows that the rules need, taken from the game's tables once. They never change, so the server's thread may read
// them while the game goes on.
struct Tables {
    static Tables Read();

    const ItemCo* Item(int id) const { return Find(items, id); }
    const WeaponCo* Weapon(const ItemCo& item) const { return Find(weapons, item.pType); }
    const DrugCo* Drug(int id) const { return Find(drugs, id); }
    const GiftCo* Gift(int id) const { return Find(gifts, id); }
    const KeyCo* Key(int id) const { return Find(keys, id); }
    int General(int id, int otherwise) const; // a named constant

    DataLoader::Table<GeneralCo> generals;
    DataLoader::Table<ItemCo> items;
    DataLoader::Table<WeaponCo> weapons;
    DataLoader::Table<DrugCo> drugs;
    DataLoader::Table<GiftCo> gifts;
    DataLoader::Table<KeyCo> keys;
    DataLoader::Table<LevelDifficultyCo> levels;
    DataLoader::Table<BossTrainLevelDifficultyCo> bossTrainLevels;
    int startWeaponId = 0;
    int hp = 0, es = 0, ep = 0; // of a fresh hero

private:
    template <class Row> static const Row* Find(const DataLoader::Table<Row>& table, int id) {
        auto found = table.byId.find(id);
        return found == table.byId.end() ? nullptr : found->second.get();
    }
};

} // namespace Tessar::Server
