#pragma once

#include "foundation/singleton.h"

namespace Tessar {

// Brings the player's "graphics" setting to the engine.
class QualityManager : public Singleton<QualityManager> {
public:
    static constexpr int Low = 0, Normal = 1, High = 2; // values of the setting

    void Update();
    void UpdatePostProcessing(); // only the highest quality has it
};

} // namespace Tessar
