#pragma once
// The small world in which loose bodies fall. It is there only while there are any, and holds only the solids near them.

#include "platform/physics/contacts.h"

namespace platform::physics {

std::vector<SolidContact> MoveLooseBodies(float seconds);

} // namespace platform::physics
