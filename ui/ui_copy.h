#pragma once

#include <memory>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/ui/sprite_atlas.h"

namespace Tessar {

struct ItemVo;

// What waits behind a dungeon's entrance. It has nothing to show it with yet.
class UICopy : public UIBehaviour {
public:
    platform::SpriteRef Key, KeySlot; // a slot with a key in it, and without
    int clickKeyIndex = -1;           // the slot for which the player chooses a key in his pack

    void UpdateView(int /*style*/, const std::vector<int>& /*affixIds*/) {}
    void UpdateKey(const std::shared_ptr<ItemVo>&) {} // the player offers one of his keys
    FIELDS_OF(UICopy, UIBehaviour, Key, KeySlot)
};

} // namespace Tessar
