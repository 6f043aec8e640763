#pragma once
// The game's tables, each read from "Data/" + name + ".json" when it is first asked for:
//
//     auto item = DataLoader::Instance().GetItem(41052); // null when there is none
//     for (auto& style : DataLoader::Instance().GetRoomStyle()) ...
//
// Rows are shared and never change; they keep the order of the file. Who reads a row's fields includes the header of
// its kind: item_tables.h, room_tables.h and so on.

#include <algorithm>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

namespace Tessar {

// clang-format off
#define DATA_TABLES(TABLE)                                                                                            \
    TABLE(General) TABLE(BossTrainEnemyDifficulty) TABLE(BossTrainLevelDifficulty) TABLE(CityAffix)                   \
    TABLE(CityAwardAffix) TABLE(CityBuild) TABLE(CityCopy) TABLE(CityDecorate) TABLE(CityEnemy)                       \
    TABLE(CityEnemyDifficulty) TABLE(CityLevelDifficulty) TABLE(CityProgress) TABLE(OpenWorldDrop)                    \
    TABLE(OpenWorldDropWeight) TABLE(OpenWorldRoomCrateDrop) TABLE(Boss) TABLE(BossTrap) TABLE(EnemyAccess)           \
    TABLE(EnemyConfig) TABLE(Drop) TABLE(DropGroup) TABLE(DropLayerWeight) TABLE(Drug) TABLE(Gift) TABLE(Item)        \
    TABLE(Key) TABLE(ShopRefresh) TABLE(Weapon) TABLE(WeaponPart) TABLE(EnemyDifficulty) TABLE(EventRoom)             \
    TABLE(LevelDifficulty) TABLE(RoomStruct) TABLE(RoomStyle)
// clang-format on

#define DATA_TABLE_ROW(Name) struct Name##Co;
DATA_TABLES(DATA_TABLE_ROW)
#undef DATA_TABLE_ROW

class DataLoader {
public:
    static DataLoader& Instance(); // the resource manager's

    template <class Row> using Rows = std::vector<std::shared_ptr<const Row>>;
    template <class Row> struct Table {
        Rows<Row> rows;
        std::unordered_map<int, std::shared_ptr<const Row>> byId;
    };

    // For each table: its rows (absent until first asked for), reading them anew, one row, all rows.
#define DATA_TABLE_MEMBERS(Name)                                                                                       \
    std::optional<Table<Name##Co>> Name##Map;                                                                          \
    void Load##Name##Data();                                                                                           \
    std::shared_ptr<const Name##Co> Get##Name(int id);                                                                 \
    Rows<Name##Co> Get##Name();
    DATA_TABLES(DATA_TABLE_MEMBERS)
#undef DATA_TABLE_MEMBERS

    void Load(); // all of them

    Rows<ItemCo> GetTraderItems();                               // sold by vendors
    Rows<ItemCo> GetCityTraderItems(int minLevel, int maxLevel); // and of these levels, both included
    std::shared_ptr<const DropCo> GetDropByTypeAndId(int dropType, int monsterId);
    std::shared_ptr<const DropLayerWeightCo> GetDropLayerWeight(int difficulty, int layer);
    std::shared_ptr<const OpenWorldRoomCrateDropCo> GetWorldCratreDropByDiffAndLayer(int difficulty, int layer);

    // The first row that fits, or null.
    template <class Row, class Fits> static std::shared_ptr<const Row> First(const Rows<Row>& rows, Fits fits) {
        auto found = std::ranges::find_if(rows, fits);
        return found == rows.end() ? nullptr : *found;
    }
};

} // namespace Tessar
