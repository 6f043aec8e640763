#pragma once
// The game's tables, each read from "Data/" + name + ".json" when it is first asked for:
//
//     auto item = DataLoader::Instance().GetItem(41052); // null when there is none
//     for (auto& style : DataLoader::Instance().GetRoomStyle()) ...
//
// Rows are shared and never change; they keep the order of the file.

#include <algorithm>
#include <memory>
#include <optional>
#include <unordered_map>

#include "app/data/city_tables.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/data/item_tables.h"
#include "app/data/room_tables.h"

namespace Tessar {

#define DATA_TABLES(TABLE)                                                                                            \
    TABLE(General) TABLE(BossTrainEnemyDifficulty) TABLE(BossTrainLevelDifficulty) TABLE(CityAffix)                   \
    TABLE(CityAwardAffix) TABLE(CityBuild) TABLE(CityCopy) TABLE(CityDecorate) TABLE(CityEnemy)                       \
    TABLE(CityEnemyDifficulty) TABLE(CityLevelDifficulty) TABLE(CityProgress) TABLE(OpenWorldDrop)                    \
    TABLE(OpenWorldDropWeight) TABLE(OpenWorldRoomCrateDrop) TABLE(Boss) TABLE(BossTrap) TABLE(EnemyAccess)           \
    TABLE(EnemyConfig) TABLE(Drop) TABLE(DropGroup) TABLE(DropLayerWeight) TABLE(Drug) TABLE(Gift) TABLE(Item)        \
    TABLE(Key) TABLE(ShopRefresh) TABLE(Weapon) TABLE(WeaponPart) TABLE(EnemyDifficulty) TABLE(EventRoom)             \
    TABLE(LevelDifficulty) TABLE(RoomStruct) TABLE(RoomStyle)

class DataLoader {
public:
    static DataLoader& Instance(); // the resource manager's

    template <class Row> using Rows = std::vector<std::shared_ptr<const Row>>;
    template <class Row> struct Table {
        Rows<Row> rows;
        std::unordered_map<int, std::shared_ptr<const Row>> byId;
    };

    // For each table: its rows (absent until first asked for), reading them anew, one row, all rows.
#define DATA_TABLE_MEMBERS(Name)                                                             \
    std::optional<Table<Name##Co>> Name##Map;                                                \
    void Load##Name##Data() { LoadTable(Name##Map, #Name); }                                 \
    std::shared_ptr<const Name##Co> Get##Name(int id) { return Find(Loaded(Name##Map, #Name), id); } \
    Rows<Name##Co> Get##Name() { return Loaded(Name##Map, #Name).rows; }
    DATA_TABLES(DATA_TABLE_MEMBERS)
#undef DATA_TABLE_MEMBERS

    void Load(); // all of them

    Rows<ItemCo> GetTraderItems();                                // sold by vendors
    Rows<ItemCo> GetCityTraderItems(int minLevel, int maxLevel);  // and of these levels, both included
    std::shared_ptr<const DropCo> GetDropByTypeAndId(int dropType, int monsterId);
    std::shared_ptr<const DropLayerWeightCo> GetDropLayerWeight(int difficulty, int layer);
    std::shared_ptr<const OpenWorldRoomCrateDropCo> GetWorldCratreDropByDiffAndLayer(int difficulty, int layer);

    // The first row that fits, or null.
    template <class Row, class Fits> static std::shared_ptr<const Row> First(const Rows<Row>& rows, Fits fits) {
        auto found = std::ranges::find_if(rows, fits);
        return found == rows.end() ? nullptr : *found;
    }

    // The form of a table's file.
    template <class Row> struct DataWrapper {
        std::vector<Row> array;
        FIELDS(DataWrapper, array)
    };
    // The rows of a file in their order. A missing or malformed file is logged and gives none at all.
    template <class Row> std::vector<Row> LoadData(const std::string& name) {
        DataWrapper<Row> wrapper;
        if (!ReadTable(name, &wrapper, DataWrapper<Row>::RecordFields())) wrapper.array.clear();
        return std::move(wrapper.array);
    }

private:
    static bool ReadTable(const std::string& name, void* wrapper, const platform::RecordType& type);
    static void LogRepeatedId(const char* name, int id);

    template <class Row> void LoadTable(std::optional<Table<Row>>& table, const char* name) {
        auto& [rows, byId] = table.emplace();
        for (auto& row : LoadData<Row>(name)) {
            int id = row.id;
            auto shared = std::make_shared<const Row>(std::move(row));
            if (byId.emplace(id, shared).second) rows.push_back(std::move(shared));
            else LogRepeatedId(name, id);
        }
    }
    template <class Row> Table<Row>& Loaded(std::optional<Table<Row>>& table, const char* name) {
        if (!table) LoadTable(table, name);
        return *table;
    }
    template <class Row> static std::shared_ptr<const Row> Find(const Table<Row>& table, int id) {
        auto found = table.byId.find(id);
        return found == table.byId.end() ? nullptr : found->second;
    }
};

template <class Row> const platform::RecordType& DataLoader::DataWrapper<Row>::RecordFields() {
    static const auto& type = platform::detail::NewRecordType<DataWrapper<Row>>();
    return type;
}

} // namespace Tessar
