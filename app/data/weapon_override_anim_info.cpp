/*
 * Registers the pair of a replaced clip's name and the clip used instead.
 */
#include "app/data/weapon_override_anim_info.h"

RECORD(Tessar::WeaponOverrideAnimInfo)
