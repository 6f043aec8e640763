#pragma once

#include "foundation/ui_behaviour.h"
#include "platform/tween/tween.h"

namespace platform {
class CellList;
class Image;
} // namespace platform

namespace Tessar {

class ItemCell;
struct CommonAwardItemVo;
struct CommonAwardVo;

// Something won, which flashes when it appears.
class AwardItem : public platform::Component {
public:
    platform::Ref<ItemCell> cell;
    platform::Ref<platform::Image> effect; // the flash

    void UpdateItem(const CommonAwardItemVo& award);
    void ShowEffect();
    FIELDS_OF(AwardItem, platform::Component, cell, effect)
};

// Reveals what was won, one after the other. A tap closes it.
class UIGetAwardEffect : public UIBehaviour {
public:
    platform::Ref<platform::CellList> _itemContainer; // of AwardItem

    void ShowAward(const CommonAwardVo& award); // the first ten
    void OnOkClick();
    FIELDS_OF(UIGetAwardEffect, UIBehaviour, _itemContainer)
    METHODS(UIGetAwardEffect, OnOkClick)

private:
    platform::Tween _tween;
};

} // namespace Tessar
