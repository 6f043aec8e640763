#pragma once

#include "app/data/action_group_config.h"

namespace platform {
struct Material;
}

namespace Tessar {

// "Prefabs/Config/Pet/" + id + ".asset"
struct PetConfig : platform::Asset {
    int petId = 0;
    PetType petType = {};
    std::string petName; // nothing shows it yet
    int petHp = 0;
    int petAtk = 0;
    float veiwRange = 0;
    float atkRange = 0;
    float moveSpeed = 0;         // units a second
    float atkInterval = 0;       // seconds
    float weight = 0;            // resists being pushed
    bool hurtShock = false;      // nothing reads it yet
    float followRange = 0;       // follows the hero from this distance
    float followMin = 0;         // and keeps this one
    float hpRecoverInterval = 0; // seconds for each hit point
    int buffId = 0;              // nothing reads it yet
    int teleEffectId = 0;        // nothing reads it yet
    float ActPartSkillCd = 3;    // seconds
    platform::AssetRef<platform::Material> InverseSpaceMaterial;
    std::vector<ActionGroupWrapper> allActionGroups;
    FIELDS_OF(PetConfig, platform::Asset, petId, petType, petName, petHp, petAtk, veiwRange, atkRange, moveSpeed,
              atkInterval, weight, hurtShock, followRange, followMin, hpRecoverInterval, buffId, teleEffectId,
              ActPartSkillCd, InverseSpaceMaterial, allActionGroups)
};

struct PetBomberConfig : PetConfig {
    int bomberBaseDamage = 0;
    float bomberDamgageRange = 0;
    int bomberDamgageShock = 0;
    float elementInterval = 0;
    FIELDS_OF(PetBomberConfig, PetConfig, bomberBaseDamage, bomberDamgageRange, bomberDamgageShock, elementInterval)
};

struct PetCrystalConfig : PetConfig {
    std::string headPath; // child of the model
    int maxCrystalNum = 0;
    float createCrystalInterval = 0; // seconds
    float dropCrystalInterval = 0;   // seconds
    FIELDS_OF(PetCrystalConfig, PetConfig, headPath, maxCrystalNum, createCrystalInterval, dropCrystalInterval)
};

struct PetTankConfig : PetConfig {
    int tankModeHpAdd = 0;
    float tankCd = 0;             // seconds
    float damageInterval = 0;     // seconds
    float tankStateTime = 0;      // seconds
    float normalColliderSize = 0; // radius
    float tankColliderSize = 0;   // radius, as a tank
    FIELDS_OF(PetTankConfig, PetConfig, tankModeHpAdd, tankCd, damageInterval, tankStateTime, normalColliderSize,
              tankColliderSize)
};

} // namespace Tessar
