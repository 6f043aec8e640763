#pragma once
// Scene objects stand on one of 32 layers. The table in "Assets/Settings/Layers.asset" names them.

#include "platform/assets/asset.h"

namespace platform {

struct Layer {
    int number = 0;
    std::string name;
    FIELDS(Layer, number, name)
};

struct LayerTable : Asset {
    std::vector<Layer> layers;
    FIELDS_OF(LayerTable, Asset, layers)
};

} // namespace platform

namespace platform::layers {

int Find(std::string_view name); // -1 when there is none
std::shared_ptr<const LayerTable> Table();

} // namespace platform::layers
