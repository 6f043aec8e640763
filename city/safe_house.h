#pragma once

#include "foundation/engine_object.h"

namespace Tessar::OpenCity::SafeHouse {

// A small room behind a door of the city, with a way to the hall.
class SafeHouse : public EngineNative::EngineObject {};

} // namespace Tessar::OpenCity::SafeHouse
