/*
 * Turns the goods text of a drop group into entries, and applies RECORD and DATA_TABLE to the drop
 * tables. ParseList cuts the text at commas and gives each piece to ParseFrom, which cuts it at
 * underscores. An exception from one bad piece leaves ParseList too, so no partial list comes
 * back.
 */
#include "app/data/drop_tables.h"

#include <fmt/format.h>
#include <stdexcept>

#include "app/data/table_file.h"
#include "foundation/string_utils.h"

namespace Tessar {

DropItemConfig DropItemConfig::ParseFrom(std::string_view configStr) {
    DropItemConfig config;
    int* const parts[] = {&config.itemId, &config.itemNum, &config.itemWeight};
    std::string_view rest = configStr;
    for (int i = 0; i < 3; ++i) {
        size_t end = rest.find('_');
        // Only the last part may lack an underscore after it. "5_2_10" gives item 5, count 2 and
        // weight 10; "5_2_10_9" gives the same, as the loop stops after three parts.
        if (end == rest.npos && i < 2) throw std::runtime_error(fmt::format("error config for {}", configStr));
        std::string_view part = rest.substr(0, end);
        auto number = ReadInt(part);
        if (!number) throw std::invalid_argument(fmt::format("not a number in {}: \"{}\"", configStr, part));
        *parts[i] = *number;
        rest.remove_prefix(end == rest.npos ? rest.size() : end + 1);
    }
    return config;
}

std::vector<DropItemConfig> DropItemConfig::ParseList(std::string_view goods) {
    std::vector<DropItemConfig> list;
    while (!goods.empty()) {
        size_t end = std::min(goods.find(','), goods.size());
        list.push_back(ParseFrom(goods.substr(0, end)));
        // Clamping lets the last piece, which has no comma after it, empty the text and end the
        // loop. A trailing comma adds no entry, but an empty piece before a comma makes ParseFrom
        // throw.
        goods.remove_prefix(std::min(end + 1, goods.size()));
    }
    return list;
}

} // namespace Tessar

RECORD(Tessar::DropCo)
RECORD(Tessar::DropGroupCo)
RECORD(Tessar::DropLayerWeightCo)
RECORD(Tessar::OpenWorldDropCo)
RECORD(Tessar::OpenWorldDropWeightCo)
RECORD(Tessar::OpenWorldRoomCrateDropCo)

DATA_TABLE(OpenWorldDrop)
DATA_TABLE(OpenWorldDropWeight)
DATA_TABLE(OpenWorldRoomCrateDrop)
DATA_TABLE(Drop)
DATA_TABLE(DropGroup)
DATA_TABLE(DropLayerWeight)
