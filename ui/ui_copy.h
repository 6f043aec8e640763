#pragma once

#include <memory>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/ui/sprite_atlas.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Tessar {

class KeyView;
struct ItemVo;

// What waits behind a dungeon's entrance: its affixes with what they bring, and two slots for keys that add more.
class UICopy : public UIBehaviour {
public:
    platform::SpriteRef Key, KeySlot;        // a slot with a key in it, and without
    std::vector<platform::SpriteRef> Styles; // of the dungeons with the styles 5, 1 and 10
    platform::Ref<platform::Image> _styleImg;
    std::vector<platform::Ref<platform::Text>> _copyAffixTxts, _awardAffixTxts;
    std::vector<platform::Ref<KeyView>> KeyViews;
    int clickKeyIndex = -1; // the slot that he clicked last; until then a key takes the first free one

    void OnCreate() override;
    void UpdateView(int style, const std::vector<int>& affixIds);
    void UpdateKey(std::shared_ptr<ItemVo> keyItem); // he has chosen it
    FIELDS_OF(UICopy, UIBehaviour, Key, KeySlot, Styles, _styleImg, _copyAffixTxts, _awardAffixTxts, KeyViews)
};

} // namespace Tessar
