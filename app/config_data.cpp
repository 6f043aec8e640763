/*
 * Applies RECORD to the game's configuration and its two small part types.
 */
#include "app/config_data.h"

RECORD(Tessar::DebugNetData)
RECORD(Tessar::AffixConfigData)
RECORD(Tessar::ConfigData)
