#pragma once

#include <memory>

#include "platform/scene/component.h"

namespace platform {
class Text;
}

namespace Tessar {

class ItemCell;
class UIEquipPartIcon;
class UIItemGrid;
struct ItemVo;

// Tells about one part, and what can be done with it.
class UIPartSelectPanel : public platform::Component {
public:
    platform::Ref<ItemCell> cell;
    platform::Ref<platform::Text> partName, partDes, partExpInfo;
    platform::Ref<platform::SceneObject> backdrop, redPoint, uninstallBtn, upgradeBtn, destoryBtn;
    std::shared_ptr<ItemVo> selectPart;
    std::shared_ptr<ItemVo> owner; // the weapon that it is built into, or null

    void OpenPartSelectPanel(const UIEquipPartIcon& slot); // nothing for an empty one
    void OpenPartSelectPanel(const UIItemGrid& grid);
    void CloseSelectPanel();

    void OnCreate() override;
    void Uninstall();
    void Upgrade();
    void Destroy();
    FIELDS_OF(UIPartSelectPanel, platform::Component, cell, partName, partDes, partExpInfo, backdrop, redPoint,
              uninstallBtn, upgradeBtn, destoryBtn)
    METHODS(UIPartSelectPanel, CloseSelectPanel, Uninstall, Upgrade, Destroy)

private:
    void Show(const std::shared_ptr<ItemVo>& part, const std::shared_ptr<ItemVo>& weapon);
};

} // namespace Tessar
