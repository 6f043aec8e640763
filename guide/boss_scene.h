#pragma once

#include <vector>

#include "foundation/engine_object.h"

namespace Tessar {

// A boss's arena.
class BossScene : public EngineNative::EngineObject {
public:
    int BossId = 0;
    std::vector<platform::Ref<platform::Transform>> Points; // where enemies appear
};

} // namespace Tessar
