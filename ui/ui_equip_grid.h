#pragma once

#include <memory>

#include "platform/scene/component.h"

namespace platform {
class Text;
struct PointerEvent;
} // namespace platform

namespace Tessar {

class ItemCell;
class UIDragIcon;
struct ItemVo;

// One of the hero's weapon slots in the pack panel: in hand, on the back, five carried.
class UIEquipGrid : public platform::Component {
public:
    platform::Ref<ItemCell> cell;
    platform::Ref<UIDragIcon> weaponDrag;
    platform::Ref<platform::SceneObject> equipPos; // its label
    platform::Ref<platform::Text> posText;
    platform::Ref<platform::SceneObject> _lockObj;
    int Index = 0;
    bool IsLocked = false;
    std::shared_ptr<ItemVo> PackageItem; // null when it is empty

    void Init(int index, bool isLocked);
    void RestInfo(); // empty
    void SetEquipInfo(const std::shared_ptr<ItemVo>& item);
    void CheckRedPoint(); // shows whether something on it can be upgraded

    void OnClick();
    FIELDS_OF(UIEquipGrid, platform::Component, cell, weaponDrag, equipPos, posText, _lockObj)
    METHODS(UIEquipGrid, OnClick)

private:
    void OnDragEnd(const platform::PointerEvent& event);
};

// One of the part slots of the weapon that the pack panel shows.
class UIEquipPartIcon : public platform::Component {
public:
    platform::Ref<ItemCell> cell;
    platform::Ref<platform::SceneObject> plus; // invites to put something in
    std::shared_ptr<ItemVo> CurPart;           // null when it is empty
    std::shared_ptr<ItemVo> Owner;             // the weapon
    int indexInOnwer = 0;

    void UpdatePart(const std::shared_ptr<ItemVo>& part);
    void CheckRedPoint();

    void OnClick();
    FIELDS_OF(UIEquipPartIcon, platform::Component, cell, plus)
    METHODS(UIEquipPartIcon, OnClick)
};

} // namespace Tessar
