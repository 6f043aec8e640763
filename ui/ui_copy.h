#pragma once

#include <vector>

#include "foundation/ui_behaviour.h"

namespace Tessar {

// What waits behind a dungeon's entrance. It has nothing to show it with yet.
class UICopy : public UIBehaviour {
public:
    void UpdateView(int /*style*/, const std::vector<int>& /*affixIds*/) {}
    FIELDS_OF(UICopy, UIBehaviour)
};

} // namespace Tessar
