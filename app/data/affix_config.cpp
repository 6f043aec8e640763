/*
 * Applies RECORD once to each struct that affix_config.h declares; its enums need none here.
 */
#include "app/data/affix_config.h"

RECORD(Tessar::BuffConfig)
RECORD(Tessar::BuffGroupConfig)
RECORD(Tessar::MagicCircleConfig)
RECORD(Tessar::SkillConfig)
RECORD(Tessar::AffixFeatureConfig)
RECORD(Tessar::AffixConfig)
RECORD(Tessar::PartConfig)
