#pragma once

#include <string>
#include <vector>

#include "app/data/weapon_override_anim_info.h"
#include "platform/assets/asset.h"

namespace Tessar::Carrier {

enum class CarrierBaseType { Track, Spiter };
ENUM_NAMES(CarrierBaseType, Track, Spiter)

enum class CarrierStoreState { Normal, StoreForce };
ENUM_NAMES(CarrierStoreState, Normal, StoreForce)

enum class CarrierCurveType { Bullet, Laser, Lightning, Particle };
ENUM_NAMES(CarrierCurveType, Bullet, Laser, Lightning, Particle)

// A vehicle: "Prefabs/Config/Carrier/" + id + ".asset"
struct CarrierCo : platform::Asset {
    int id = 0;
    int carrierHp = 0;
    int carrierAtk = 0;
    float carrierSpd = 0;         // units a second
    float carrierInterval = 0;    // seconds between shots
    int carrierCurveId = 0;       // bullet curve of the turret
    float carrierCritRate = 0;    // nothing reads it yet
    float carrierCritAtkRate = 0; // nothing reads it yet
    float carrierViewMin = 0;     // distance of its targets, from
    float carrierViewRg = 0;      // to
    float carrierRotateSped = 0;  // degrees a second, the base
    float batteryRotateSpd = 0;   // degrees a second, the turret
    float screenShockRate = 0;    // nothing reads it yet
    Tessar::Carrier::CarrierBaseType CarrierBaseType = {};
    std::string carrierBasePath;    // models
    std::string carrierDieBasePath; // of the wreck
    std::vector<WeaponOverrideAnimInfo> baseOverrideAnimInfo;
    std::vector<WeaponOverrideAnimInfo> batteryOverrideAnimInfo;
    std::string batteryPath;
    std::string batteryPoint;        // where the turret sits on the base
    std::string baseDieBatteryPoint; // and on the wreck
    std::string playerModelPath;     // where the hero sits
    int carrierUVId = 0;
    platform::Vector3 colliderCenterPos;
    float colliderRadius = 0;
    platform::Vector3 carrierFirePos;
    CarrierStoreState carrierStoreType = {};
    CarrierCurveType carrierCurveType = {};
    FIELDS_OF(CarrierCo, platform::Asset, id, carrierHp, carrierAtk, carrierSpd, carrierInterval, carrierCurveId,
              carrierCritRate, carrierCritAtkRate, carrierViewMin, carrierViewRg, carrierRotateSped, batteryRotateSpd,
              screenShockRate, CarrierBaseType, carrierBasePath, carrierDieBasePath, baseOverrideAnimInfo,
              batteryOverrideAnimInfo, batteryPath, batteryPoint, baseDieBatteryPoint, playerModelPath, carrierUVId,
              colliderCenterPos, colliderRadius, carrierFirePos, carrierStoreType, carrierCurveType)
};

} // namespace Tessar::Carrier
