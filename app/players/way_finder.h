#pragma once

#include <vector>

#include "platform/core/math.h"

namespace Tessar {

// A way on foot around everything solid, in steps of half a unit, without the start. Where none leads there, one to the
// nearest place that can be reached.
std::vector<platform::Vector3> FindWay(platform::Vector3 from, platform::Vector3 to);

} // namespace Tessar
