/*
 * Applies RECORD to CarrierCo, the one struct of its header.
 */
#include "app/data/carrier_co.h"

RECORD(Tessar::Carrier::CarrierCo)
