/*
 * Applies RECORD to both noise types, whose fields the header lists.
 */
#include "platform/cameras/noise_profile.h"

RECORD(platform::NoiseLayer)
RECORD(platform::NoiseProfile)
