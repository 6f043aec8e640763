/*
 * Invokes RECORD once for each struct that describes input bindings.
 */
#include "platform/input/bindings.h"

RECORD(platform::AxisBinding)
RECORD(platform::ButtonBinding)
RECORD(platform::InputBindings)
