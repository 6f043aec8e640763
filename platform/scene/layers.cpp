/*
 * Turns the layer table into bit sets, one bit for each layer number, that tell which layers move,
 * block and touch one another. GetRules builds them on first use and keeps them until Reset, so a
 * changed table has no effect before that.
 */
#include "platform/scene/layers.h"

#include <algorithm>
#include <optional>

#include "platform/core/log.h"

namespace platform::layers {
namespace {

std::optional<Rules> rules;

// Layers numbered 1 and 4 give 2 | 16 = 18; unknown names are logged and left out.
uint32_t SetOf(const std::vector<std::string>& names, const std::string& reader) {
    uint32_t set = 0;
    for (auto& name : names) {
        int number = Find(name);
        if (number >= 0) set |= 1u << number;
        else log::Error("layer {} names a layer {} that isn't there", reader, name);
    }
    return set;
}

Rules ReadRules(const LayerTable& table) {
    Rules read{};
    read.moving = 0;
    for (auto& layer : table.layers) {
        if (layer.number < 0 || layer.number >= Count) {
            log::Error("layer {} has the number {}, but there are only {}", layer.name, layer.number, Count);
            continue;
        }
        if (layer.moves) read.moving |= 1u << layer.number;
        read.blockedBy[layer.number] = SetOf(layer.blockedBy, layer.name);
        // Adds to the set, as layers read earlier may already have put their bits here.
        read.touches[layer.number] |= SetOf(layer.touches, layer.name);
        // Touching is made mutual, unlike blocking: if layer 2 names layer 5, layer 5 also gets
        // bit 2.
        for (int other = 0; other < Count; ++other)
            if (Has(read.touches[layer.number], other)) read.touches[other] |= 1u << layer.number;
    }
    return read;
}

} // namespace

std::shared_ptr<const LayerTable> Table() { return assets::Load<LayerTable>("Assets/Settings/Layers.asset"); }

int Find(std::string_view name) {
    if (auto table = Table())
        for (auto& layer : table->layers)
            if (layer.name == name && layer.number >= 0 && layer.number < Count) return layer.number;
    return -1;
}

const Rules& GetRules() {
    if (rules) return *rules;
    if (auto table = Table()) return rules.emplace(ReadRules(*table));
    // Without a table every layer blocks and touches every other, and this answer is kept too.
    std::ranges::fill(rules.emplace().blockedBy, All);
    std::ranges::fill(rules->touches, All);
    return *rules;
}

// Ends the life of the rules that GetRules returned by reference, so callers must not hold on to
// them.
void Reset() { rules.reset(); }

} // namespace platform::layers

RECORD(platform::Layer)
RECORD(platform::LayerTable)
