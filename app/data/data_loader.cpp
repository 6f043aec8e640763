/*
 * Turns JSON texts from the resource manager into table rows and picks rows by more than their id.
 * ReadTableFile parses one text and fills the caller's object as its RecordType describes,
 * answering false on failure. The queries below it filter or search the lists that the tables' own
 * Get functions return, so they keep the order of the file.
 */
#include "app/data/data_loader.h"

#include <nlohmann/json.hpp>

#include "app/data/drop_tables.h"
#include "app/data/item_tables.h"
#include "app/data/table_file.h"
#include "app/resource_manager.h"
#include "foundation/debugger.h"

namespace Tessar {
namespace {

// Stops at the first thing that is wrong, as half a table would be worse than none. Unknown keys don't matter.
struct TableContext : platform::ReadContext {
    using ReadContext::ReadContext;
    // The exception leaves type.Read at once and is caught in ReadTableFile, so a bad table
    // doesn't stop Load from going on to the next.
    void Problem(std::string_view text) override { throw std::runtime_error(Describe(text)); }
    void UnknownField(const platform::RecordType&, std::string_view) override {}
};

} // namespace

DataLoader& DataLoader::Instance() { return ResourceManager::Instance().dataLoader(); }

// Expands to one call for each entry of DATA_TABLES, so a table added to that list is loaded here
// too.
void DataLoader::Load() {
#define DATA_TABLE_LOAD(Name) Load##Name##Data();
    DATA_TABLES(DATA_TABLE_LOAD)
#undef DATA_TABLE_LOAD
}

// The type must describe the object behind file, as void* hides any mismatch. After a failure
// midway the object may be partly filled, so the caller must heed the false.
bool ReadTableFile(const std::string& name, void* file, const platform::RecordType& type) {
    std::string path = "Data/" + name + ".json";
    auto text = ResourceManager::Instance().GetText(path);
    if (!text || text->empty()) return false;
    try {
        TableContext context(path);
        type.Read(file, nlohmann::ordered_json::parse(*text), context);
        return true;
    } catch (const nlohmann::json::exception& e) {
        // The JSON library's exceptions don't derive from std::runtime_error, hence two handlers;
        // this one adds the path itself.
        utils::Debugger::LogError("{0}: {1}", path, e.what());
    } catch (const std::runtime_error& e) {
        utils::Debugger::LogError(e.what());
    }
    return false;
}

void LogRepeatedId(const char* name, int id) { utils::Debugger::LogError("{0} already exist key:{1}", name, id); }

DataLoader::Rows<ItemCo> DataLoader::GetTraderItems() {
    // GetItem returns the list by value, so erasing here shortens a copy and leaves the table
    // whole.
    auto items = GetItem();
    std::erase_if(items, [](auto& item) { return !item->traderOut; });
    return items;
}

DataLoader::Rows<ItemCo> DataLoader::GetCityTraderItems(int minLevel, int maxLevel) {
    auto items = GetTraderItems();
    // Levels 2 to 4 keep 2, 3 and 4; a minimum above the maximum leaves nothing.
    std::erase_if(items, [=](auto& item) { return item->level < minLevel || item->level > maxLevel; });
    return items;
}

std::shared_ptr<const DropCo> DataLoader::GetDropByTypeAndId(int dropType, int monsterId) {
    // Searches from the start of the table: of several matching rows the earliest wins, and null
    // means none.
    return First(GetDrop(), [=](auto& drop) { return drop->DropType == dropType && drop->MonstrID == monsterId; });
}

std::shared_ptr<const DropLayerWeightCo> DataLoader::GetDropLayerWeight(int difficulty, int layer) {
    return First(GetDropLayerWeight(), [=](auto& row) { return row->difficulty == difficulty && row->layer == layer; });
}

std::shared_ptr<const OpenWorldRoomCrateDropCo> DataLoader::GetWorldCratreDropByDiffAndLayer(int difficulty,
                                                                                             int layer) {
    // Both values must match exactly; there is no fallback to a nearby layer or difficulty.
    return First(GetOpenWorldRoomCrateDrop(),
                 [=](auto& row) { return row->difficulty == difficulty && row->layer == layer; });
}

} // namespace Tessar
