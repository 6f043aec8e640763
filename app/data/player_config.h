#pragma once

#include <string>
#include <vector>

#include "platform/assets/asset.h"

namespace platform {
struct Material;
}

namespace Tessar {

struct PlayerProperty {
    int id = 0;
    int level = 0;
    int hp = 0;
    int atk = 0;
    int shild = 0;       // energy shield
    float shildRate = 0; // seconds for each point of shield regained
    int energy = 0;
    float energyRate = 0;
    float moveSpeed = 0; // units a second
    FIELDS(PlayerProperty, id, level, hp, atk, shild, shildRate, energy, energyRate, moveSpeed)
};

// Children of the hero's model.
struct PlayerPoint {
    std::string rightHandBone, leftHandBone, backPointBone, firePoint;
    FIELDS(PlayerPoint, rightHandBone, leftHandBone, backPointBone, firePoint)
};

// "Prefabs/Config/Player/PlayerConfig" + character + ".asset"
struct PlayerConfig : platform::Asset {
    int playerId = 0; // nothing reads it yet
    PlayerProperty playerProperty;
    PlayerPoint playerPoint;
    int suitId = 0;               // nothing reads it yet
    std::vector<int> skillId;     // character skills
    std::vector<int> petSkillArr; // nothing reads it yet
    float viewRange = 0;
    float atkInterval = 0; // seconds
    int startWeaponId = 0;
    int baseWeaponId = 0; // nothing reads it yet
    int hurtAngel = 0;    // degrees between the places around the hero from which enemies attack
    platform::AssetRef<platform::Material> hurtMaterial;
    platform::AssetRef<platform::Material> InverseSpaceMaterial;
    std::vector<std::string> playerSkinList; // nothing reads it yet
    FIELDS_OF(PlayerConfig, platform::Asset, playerId, playerProperty, playerPoint, suitId, skillId, petSkillArr,
              viewRange, atkInterval, startWeaponId, baseWeaponId, hurtAngel, hurtMaterial, InverseSpaceMaterial,
              playerSkinList)
};

} // namespace Tessar
