#pragma once
// Scene objects stand on one of 32 layers. The table in "Assets/Settings/Layers.asset" names them, and says which of
// them block, touch or ignore each other. Without a table all layers move, block and touch each other.

#include "platform/assets/asset.h"

namespace platform {

struct Layer {
    int number = 0;
    std::string name;
    bool moves = false;                 // units and bullets: only colliders on these start contacts
    std::vector<std::string> blockedBy; // layers whose solids stop what moves on this one
    std::vector<std::string> touches;   // layers with which it has contacts; naming it on one side is enough
    FIELDS(Layer, number, name, moves, blockedBy, touches)
};

struct LayerTable : Asset {
    std::vector<Layer> layers;
    FIELDS_OF(LayerTable, Asset, layers)
};

} // namespace platform

namespace platform::layers {

inline constexpr int Count = 32;

int Find(std::string_view name); // -1 when there is none
std::shared_ptr<const LayerTable> Table();

// Sets of layers have a bit for each number.
inline constexpr uint32_t All = ~0u;
constexpr uint32_t Set(std::initializer_list<int> numbers) {
    uint32_t set = 0;
    for (int number : numbers) set |= 1u << number;
    return set;
}
inline bool Has(uint32_t set, int number) { return set >> (number & 31) & 1; }

struct Rules {
    uint32_t moving = All;
    uint32_t blockedBy[Count], touches[Count];
};
const Rules& GetRules();
void Reset(); // for the engine: the next game may come with another table

} // namespace platform::layers
