/*
 * Converts a General row's text with atoi, so text that doesn't start with a number also gives 0.
 */
#include "app/data/general.h"

#include <cstdlib>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"

int Tessar::GeneralNumber(int id) {
    auto row = DataLoader::Instance().GetGeneral(id);
    return row ? std::atoi(row->value.c_str()) : 0;
}
