#pragma once

#include "city/city_vo.h"
#include "foundation/engine_object.h"

namespace Tessar::OpenCity {

// A boss chases the hero along a road that never ends. Nothing starts it yet.
class CityBossPlay : public EngineNative::EngineObject {
public:
    // `bossId` 0: it chooses one.
    void Generate(Direction /*direction*/, Pt /*pt*/, const AreaBlockVo& /*block*/, bool /*loop*/, int /*bossId*/) {}
    void OnUpdate() {} // each frame
    void BossDieStateEnter() {} // he falls,
    void BossDie() {}           // and is dead
};

} // namespace Tessar::OpenCity
