#pragma once

#include "units/unit.h"

namespace Tessar {

// A companion of the hero. PetManager owns them.
class Pet : public Unit {};

} // namespace Tessar
