#include "platform/scene/layers.h"

namespace platform::layers {

std::shared_ptr<const LayerTable> Table() { return assets::Load<LayerTable>("Assets/Settings/Layers.asset"); }

int Find(std::string_view name) {
    if (auto table = Table())
        for (auto& layer : table->layers)
            if (layer.name == name) return layer.number;
    return -1;
}

} // namespace platform::layers
