/*
 * Defines DataLoader's functions for the item tables; a getter loads its table on first use from
 * the JSON file of that name.
 */
#include "app/data/item_tables.h"

#include "app/data/table_file.h"

RECORD(Tessar::GeneralCo)
RECORD(Tessar::ItemCo)
RECORD(Tessar::WeaponCo)
RECORD(Tessar::WeaponPartCo)
RECORD(Tessar::DrugCo)
RECORD(Tessar::GiftCo)
RECORD(Tessar::KeyCo)
RECORD(Tessar::ShopRefreshCo)

DATA_TABLE(General)
DATA_TABLE(Drug)
DATA_TABLE(Gift)
DATA_TABLE(Item)
DATA_TABLE(Key)
DATA_TABLE(ShopRefresh)
DATA_TABLE(Weapon)
DATA_TABLE(WeaponPart)
