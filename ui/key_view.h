#pragma once

#include <memory>

#include "platform/scene/component.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Tessar {

class UICopy;
struct ItemVo;

// A slot for a key, on the panel of a dungeon's entrance. The key changes the dungeon by its affix.
class KeyView : public platform::Component {
public:
    int index = 0; // of the slot
    platform::Ref<platform::Image> _keyIcon;
    platform::Ref<platform::Text> _keyText;
    std::shared_ptr<ItemVo> item; // null while it is empty
    platform::Ref<UICopy> parentView;

    void UpdateItem(std::shared_ptr<ItemVo> keyItem);
    void OnClick(); // the player chooses a key in his pack, if he has one
    FIELDS_OF(KeyView, platform::Component, index, _keyIcon, _keyText, parentView)
    METHODS(KeyView, OnClick)
};

} // namespace Tessar
