/*
 * Registers the types that a sound recipe is read into.
 */
#include "platform/audio/sound_recipe.h"

RECORD(platform::Tone)
RECORD(platform::Instrument)
RECORD(platform::Track)
