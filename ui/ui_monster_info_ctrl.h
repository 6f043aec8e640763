#pragma once

#include <map>
#include <vector>

#include "foundation/engine_object.h"
#include "platform/core/math.h"

namespace platform {
class Image;
}

namespace Tessar {

// The small shield bars over monsters. Bars that nobody needs stand far outside the screen until they are used again.
class UIMonsterInfoCtrl : public EngineNative::EngineObject {
public:
    std::vector<platform::Ref<platform::Image>> _monsterEsPool;          // free ones
    std::map<uint32_t, platform::Ref<platform::Image>> _monsterEsImages; // by the unit's guid

    void ShowMonsterEs(uint32_t guid, bool show, platform::Vector3 position, int es, int esMax);
    void UpdateMonsterEsPos(uint32_t guid, platform::Vector3 position);
    void ClearAllEs();

private:
    platform::Ref<platform::Image> TakeBar();
    void GiveBack(platform::Ref<platform::Image> bar);
};

} // namespace Tessar
