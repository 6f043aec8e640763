#include "app/data/item_tables.h"

RECORD(Tessar::GeneralCo)
RECORD(Tessar::ItemCo)
RECORD(Tessar::WeaponCo)
RECORD(Tessar::WeaponPartCo)
RECORD(Tessar::DrugCo)
RECORD(Tessar::GiftCo)
RECORD(Tessar::KeyCo)
RECORD(Tessar::ShopRefreshCo)
