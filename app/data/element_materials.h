#pragma once

#include "platform/assets/asset.h"

namespace platform {
struct Material;
}

namespace Tessar {

// How a unit looks under an element.
struct ElementMaterials {
    platform::AssetRef<platform::Material> Fire, Ice, Poison, Lightning;
    FIELDS(ElementMaterials, Fire, Ice, Poison, Lightning)
};

} // namespace Tessar
