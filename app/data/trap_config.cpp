/*
 * Registers the record that holds a trap's timing, damage and buffs.
 */
#include "app/data/trap_config.h"

RECORD(Tessar::TrapConfig)
