#pragma once

#include <vector>

#include "foundation/engine_object.h"

namespace Tessar {

class BossTrainRoom : public EngineNative::EngineObject {
public:
    std::vector<platform::Ref<platform::Transform>> MonsterPoints; // where enemies appear
};

class BossTrainScene : public EngineNative::EngineObject {
public:
    platform::Ref<BossTrainRoom> curRoom;
};

} // namespace Tessar
