#pragma once

#include <string>

#include "combat/skills/skill_type.h"
#include "platform/assets/asset.h"

namespace platform {
struct Template;
struct AnimationClip;
struct Sprite;
} // namespace platform

// The hero's active skills: "Prefabs/Config/CharSkill/" + id + ".asset"
struct CharSkillConfigBase : platform::Asset {
    int skillId = 0;
    std::string skillName; // nothing reads it yet
    std::string skillDes;  // nothing reads it yet
    platform::AssetRef<platform::Sprite> skillIcon;
    platform::AssetRef<platform::AnimationClip> skillPreAnim;
    platform::AssetRef<platform::Template> skillPreEffect; // nothing reads it yet
    platform::AssetRef<platform::AnimationClip> skillReleaseAnim;
    platform::AssetRef<platform::Template> skillReleaseEffect; // nothing reads it yet
    int skillBuffId = 0;                                       // buff group for its user; 0 for none
    SkillType skillType = {};                                  // nothing reads it yet
    float skillCd = 0;                                         // seconds
    FIELDS_OF(CharSkillConfigBase, platform::Asset, skillId, skillName, skillDes, skillIcon, skillPreAnim,
              skillPreEffect, skillReleaseAnim, skillReleaseEffect, skillBuffId, skillType, skillCd)
};

struct CharSkillConfigBullet : CharSkillConfigBase {
    std::string releasePoint; // child of the hero's model
    int curveId = 0;          // bullet curve
    FIELDS_OF(CharSkillConfigBullet, CharSkillConfigBase, releasePoint, curveId)
};

struct CharSkillConfigRoll : CharSkillConfigBase {
    float rollSpeed = 4; // units a second
    FIELDS_OF(CharSkillConfigRoll, CharSkillConfigBase, rollSpeed)
};

namespace Tessar {

struct CharSkillConfigSummon : CharSkillConfigBase {
    int petId = 0;
    int petNum = 0;
    FIELDS_OF(CharSkillConfigSummon, CharSkillConfigBase, petId, petNum)
};

} // namespace Tessar
