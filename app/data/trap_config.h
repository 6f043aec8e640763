#pragma once

#include "app/data/affix_config.h"
#include "combat/damage_attr.h"

namespace Tessar {

// "Prefabs/Config/Trap/" + id + ".asset"
struct TrapConfig : platform::Asset {
    int trapId = 0;
    std::string desc;
    Tessar::TargetType TargetType = {};
    TrapType type = {};
    TrapLifeCycle lifeCycle = {};
    float lifeTime = 0; // seconds
    Battle::DamageAttr damageAttr = {};
    int attack = 0;
    float delay = 0;                               // seconds before the first hit
    float interval = 0;                            // seconds between hits
    platform::AssetRef<BuffGroupConfig> buffGroup; // comes with a hit
    FIELDS_OF(TrapConfig, platform::Asset, trapId, desc, TargetType, type, lifeCycle, lifeTime, damageAttr, attack,
              delay, interval, buffGroup)
};

} // namespace Tessar
