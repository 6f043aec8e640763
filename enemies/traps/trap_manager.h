#pragma once

#include <vector>

#include "foundation/singleton.h"

namespace Tessar {

class Trap;
class TrapDef;

// Owner of all traps.
class TrapManager : public Singleton<TrapManager> {
public:
    TrapManager();
    ~TrapManager() override;

    std::vector<platform::Own<Trap>> traps; // in the order of their making

    platform::Ref<Trap> AddTrap(platform::Ref<TrapDef> def);
    void RemoveTrap(platform::Ref<Trap> trap); // with its object
    int GetTrapCountById(int id) const;
    void DoUpdate(); // each frame; traps may remove themselves meanwhile
    void ClearAll();
};

} // namespace Tessar
