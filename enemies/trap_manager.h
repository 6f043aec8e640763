#pragma once

#include <vector>

#include "foundation/singleton.h"

namespace Tessar {

class Trap;

// Owner of all traps.
class TrapManager : public Singleton<TrapManager> {
public:
    TrapManager();
    ~TrapManager() override;

    std::vector<platform::Own<Trap>> traps;

    void DoUpdate(); // each frame; traps may remove themselves meanwhile
    void ClearAll();
};

} // namespace Tessar
