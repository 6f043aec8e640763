/*
 * Defines the record for the field list of the surroundings.
 */
#include "platform/scene/surroundings.h"

RECORD(platform::Surroundings)
