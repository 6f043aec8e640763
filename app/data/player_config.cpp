/*
 * Registers the hero's configuration and the two records nested in it.
 */
#include "app/data/player_config.h"

RECORD(Tessar::PlayerProperty)
RECORD(Tessar::PlayerPoint)
RECORD(Tessar::PlayerConfig)
