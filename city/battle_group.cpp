/*
 * Makes the RECORD entry for the waves of city fights.
 */
#include "city/battle_group.h"

RECORD(Tessar::OpenCity::BattleGroup)
