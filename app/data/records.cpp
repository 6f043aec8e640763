// Makes every configuration record known by name, whether or not code that reads it is linked.

#include "app/config_data.h"
#include "app/data/audio_config.h"
#include "app/data/boss_config.h"
#include "app/data/char_skill_config.h"
#include "app/data/decorate_config.h"
#include "app/data/guide_config.h"
#include "app/data/pet_config.h"
#include "app/data/player_config.h"
#include "app/data/trap_config.h"
#include "app/data/weapon_data.h"
