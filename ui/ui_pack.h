#pragma once
// The pack: the hero's weapons, what he carries, and what can be done with both.

#include <memory>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "ui/ui_item_upgrade_panel.h"
#include "ui/ui_pack_info_panel.h"
#include "ui/ui_part_select_panel.h"
#include "ui/widgets.h"

namespace platform {
class CellList;
class ScrollView;
} // namespace platform

namespace Tessar {

class ItemCell;
class UIEquipGrid;
class UIItemGrid;
struct ItemVo;

// What the cells show: everything, each in its own cell, or one kind, without gaps.
enum class ShowPackTag { None, All, Weapon, Part, Other };

// It has no items of its own: it follows PackageMgr, and asks PackCtrl for changes.
class UIPack : public UIBehaviour {
public:
    ShowPackTag PackTag = ShowPackTag::None;
    ButtonGroup tabs; // All to Other
    platform::Ref<platform::CellList> equipGridRoot, itemGridRoot;
    platform::Ref<platform::ScrollView> itemScrollRect;
    platform::Ref<ItemCell> dragObj;                      // what is being dragged
    platform::Ref<Tessar::UIPackInfoPanel> ItemInfoPanel; // of the chosen weapon
    platform::Ref<Tessar::UIPartSelectPanel> UIPartSelectPanel;
    platform::Ref<Tessar::UIItemUpgradePanel> UIPartUpgradePanel;
    std::vector<platform::Ref<UIEquipGrid>> UIEquipGrids; // by weapon slot
    std::vector<platform::Ref<UIItemGrid>> UIItemGrids;

    void ShowPackItemByTag(ShowPackTag packTag);
    void SyncItemMap();                 // all cells, as the pack has them
    void SyncItemByTag(int targetType); // an ItemType
    void ShowSlot(int slot);            // one weapon slot, as the hero has it
    void ShowEquipInfo(const std::shared_ptr<ItemVo>& equipItem);
    void CheckRedPoint(); // what can be upgraded, here and on the main screen

    // What the pack tells.
    void AddItem(const std::shared_ptr<ItemVo>& item);
    void RemoveItem(const std::shared_ptr<ItemVo>& item);
    void UpdateItem(const std::shared_ptr<ItemVo>& item);

    using UIBehaviour::Open;
    void OnCreate() override;
    void Open() override;
    void Close() override;
    void ArrangePack();
    FIELDS_OF(UIPack, UIBehaviour, tabs, equipGridRoot, itemGridRoot, itemScrollRect, dragObj, ItemInfoPanel,
              UIPartSelectPanel, UIPartUpgradePanel)
    METHODS(UIPack, Close, ArrangePack)

private:
    void PlaceItem(const std::shared_ptr<ItemVo>& item, int wanted); // into a view of one kind, whose cells are its own
    void OnTab(int index) { ShowPackItemByTag(static_cast<ShowPackTag>(index + 1)); }
};

} // namespace Tessar
