#pragma once
// Affixes and what they are made of: buffs, triggered skills, magic circles. Parameters are texts, whose order and
// meaning belong to their type.

#include <string>
#include <vector>

#include "combat/effects/affix_type.h"
#include "combat/effects/buff_type.h"
#include "combat/skills/skill_type.h"
#include "enemies/enemy_types.h"
#include "platform/assets/asset.h"

namespace platform {
struct Template;
struct Sprite;
} // namespace platform

namespace Tessar {

struct BuffConfig {
    Buff::BuffType type = {};
    std::vector<std::string> params_value;
    FIELDS(BuffConfig, type, params_value)
};

// "Prefabs/Config/Buff/" + id + ".asset"
struct BuffGroupConfig : platform::Asset {
    int id = 0;
    std::string name;
    Buff::BuffTimeType timeType = {};
    float duration = 0;                                         // seconds
    platform::AssetRef<platform::Template> effectPrefab;        // while it lasts
    std::string effectPoint;                                    // child of the unit
    platform::AssetRef<platform::Template> disposeEffectPrefab; // when it ends
    std::string disposeEffectPoint;                             // nothing reads it yet
    bool disposeEffectFollow = true;                            // that effect follows the unit
    std::vector<BuffConfig> buffs;
    FIELDS_OF(BuffGroupConfig, platform::Asset, id, name, timeType, duration, effectPrefab, effectPoint,
              disposeEffectPrefab, disposeEffectPoint, disposeEffectFollow, buffs)
};

// "Prefabs/Config/MagicCircle/" + id + ".asset"
struct MagicCircleConfig : platform::Asset {
    int id = 0;
    std::string desc;
    Tessar::TargetType TargetType = {};
    TrapLifeCycle lifeCycle = {};
    float lifeTime = 0; // seconds
    float interval = 0; // seconds between effects
    std::vector<platform::AssetRef<BuffGroupConfig>> buffGroups;
    FIELDS_OF(MagicCircleConfig, platform::Asset, id, desc, TargetType, lifeCycle, lifeTime, interval, buffGroups)
};

// A triggered skill: "Prefabs/Config/Skill/" + id + ".asset"
struct SkillConfig : platform::Asset {
    int id = 0;
    std::string desc;
    Tessar::TriggerSkillType TriggerSkillType = {}; // when it runs
    Skill::SkillType type = {};
    Skill::SkillTargetType targetType = {};
    float range = 0;
    float skillCD = 0; // seconds
    platform::AssetRef<platform::Template> skillEffect;
    bool isFollowing = false; // the effect follows the unit
    std::vector<std::string> paramStrings;
    std::vector<platform::AssetRef<BuffGroupConfig>> RelationBuffs;
    std::vector<platform::AssetRef<MagicCircleConfig>> RelationMagicCircles;
    std::vector<platform::AssetRef<platform::Template>> RelationBulletCurves;
    std::vector<platform::AssetRef<platform::Template>> Prefabs;
    FIELDS_OF(SkillConfig, platform::Asset, id, desc, TriggerSkillType, type, targetType, range, skillCD, skillEffect,
              isFollowing, paramStrings, RelationBuffs, RelationMagicCircles, RelationBulletCurves, Prefabs)
};

struct AffixFeatureConfig {
    AffixFeatureType type = {};
    std::vector<std::string> paramsStrings;
    FIELDS(AffixFeatureConfig, type, paramsStrings)
};

enum class PartQuality { WHITE, GREEN, BLUE, PURPLE, ORANGE, RED };
ENUM_NAMES(PartQuality, WHITE, GREEN, BLUE, PURPLE, ORANGE, RED)

// "Prefabs/Config/Affix/" + id + ".asset"
struct AffixConfig : platform::Asset {
    int id = 0;
    std::string desc;
    PartQuality quality = {};
    Battle::Affix::AffixType type = {};
    Tessar::AffectTarget AffectTarget = {}; // who gets it
    std::vector<platform::AssetRef<BuffGroupConfig>> buffs;
    std::vector<platform::AssetRef<SkillConfig>> skills;
    std::vector<AffixFeatureConfig> features;
    FIELDS_OF(AffixConfig, platform::Asset, id, desc, quality, type, AffectTarget, buffs, skills, features)
};

enum class PartShape { Shape1, Shape2, Shape3, Shape4, Shape5, Shape6 };
ENUM_NAMES(PartShape, Shape1, Shape2, Shape3, Shape4, Shape5, Shape6)

// A weapon part: "Prefabs/Config/Part/" + id + ".asset"
struct PartConfig : platform::Asset {
    int id = 0;
    std::string name;
    int level = 0;
    platform::AssetRef<platform::Sprite> icon;
    PartQuality quality = {};
    PartShape partShape = {}; // nothing reads it yet
    int composeNumber = 0;    // nothing reads it yet
    platform::AssetRef<Tessar::AffixConfig> AffixConfig;
    FIELDS_OF(PartConfig, platform::Asset, id, name, level, icon, quality, partShape, composeNumber, AffixConfig)
};

} // namespace Tessar
