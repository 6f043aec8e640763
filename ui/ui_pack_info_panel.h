#pragma once

#include <memory>
#include <vector>

#include "platform/scene/component.h"

namespace platform {
class CellList;
class Image;
class Text;
} // namespace platform

namespace Tessar {

class UIEquipPartIcon;
struct ItemVo;

// The pack panel's view of one weapon.
class UIPackInfoPanel : public platform::Component {
public:
    std::shared_ptr<ItemVo> showItemVo; // the latest one, null before the first
    platform::Ref<platform::Text> itemName, itemInfo, itemAbsInfo, stars;
    platform::Ref<platform::Image> itemIcon;
    platform::Ref<platform::SceneObject> sellBtn, upgradeBtn, redPoint;
    platform::Ref<platform::CellList> partListRoot, affixRoot; // an affix line is a plate whose first child is its text
    std::vector<platform::Ref<UIEquipPartIcon>> EquipPartIcons; // six; those that the weapon lacks are hidden

    void ShowEquipInfo(const std::shared_ptr<ItemVo>& weapon);
    void ShowWeaponParts(const std::shared_ptr<ItemVo>& weapon);
    void CheckRedPoint();
    void HideInfoPanel();

    void Sell();
    void Upgrade();
    FIELDS_OF(UIPackInfoPanel, platform::Component, itemName, itemInfo, itemAbsInfo, stars, itemIcon, sellBtn,
              upgradeBtn, redPoint, partListRoot, affixRoot)
    METHODS(UIPackInfoPanel, Sell, Upgrade)

private:
    void MakePartIcons();
};

} // namespace Tessar
