/*
 * Registers the pet records, of which three extend the fields of PetConfig.
 */
#include "app/data/pet_config.h"

RECORD(Tessar::PetConfig)
RECORD(Tessar::PetBomberConfig)
RECORD(Tessar::PetCrystalConfig)
RECORD(Tessar::PetTankConfig)
