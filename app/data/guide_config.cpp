/*
 * Applies RECORD to NoviceConfig; the header's other two structs declare no field list.
 */
#include "app/data/guide_config.h"

RECORD(Tessar::NoviceConfig)
