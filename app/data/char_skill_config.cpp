/*
 * Applies RECORD to the base skill config and its three variants.
 */
#include "app/data/char_skill_config.h"

RECORD(CharSkillConfigBase)
RECORD(CharSkillConfigBullet)
RECORD(CharSkillConfigRoll)
RECORD(Tessar::CharSkillConfigSummon)
