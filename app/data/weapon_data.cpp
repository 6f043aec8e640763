#include "app/data/weapon_data.h"

RECORD(Tessar::WeaponData)
