/*
 * Applies RECORD to DecorateConfig, whose fields its header lists with FIELDS_OF.
 */
#include "app/data/decorate_config.h"

RECORD(Tessar::DecorateConfig)
