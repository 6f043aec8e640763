#pragma once

#include "platform/assets/asset.h"

namespace platform {
struct Template;
}

namespace Tessar {

// A breakable prop: "Prefabs/Config/Decorate/" + id + ".asset"
struct DecorateConfig : platform::Asset {
    float hp = 0;
    platform::AssetRef<platform::Template> breakObj; // its pieces
    float destoryDelay = 0;                          // seconds
    float startRotate = 0;
    float roateRate = 0;
    float atkValue = 0; // a stronger hit breaks it the harder way
    platform::AssetRef<platform::Template> bombEffect;
    float effectScale = 1;
    FIELDS_OF(DecorateConfig, platform::Asset, hp, breakObj, destoryDelay, startRotate, roateRate, atkValue, bombEffect,
              effectScale)
};

} // namespace Tessar
