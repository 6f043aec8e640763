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

class ItemCell;
struct ItemVo;

// A card that tells what an item is at one level.
class UpgradeItem : public platform::Component {
public:
    platform::Ref<ItemCell> cell;
    platform::Ref<platform::Text> partName, partDes;
    platform::Ref<platform::CellList> holeRoot; // a mark for each part slot of a weapon

    void SetUpgradeInfo(int itemId);
    FIELDS_OF(UpgradeItem, platform::Component, cell, partName, partDes, holeRoot)
};

// One of the things that can be used up.
class SelectItem : public platform::Component {
public:
    platform::Ref<ItemCell> cell;
    platform::Ref<platform::SceneObject> selectObj; // a tick
    std::shared_ptr<ItemVo> packageItem;
    bool isSelected = false;

    void ShowPackItem(const std::shared_ptr<ItemVo>& item);
    void OnSelect();
    void OnUnSelect();
    void Toggle();
    FIELDS_OF(SelectItem, platform::Component, cell, selectObj)
    METHODS(SelectItem, Toggle)
};

// Parts grow by other parts, weapons by other weapons, for gold.
class UIItemUpgradePanel : public platform::Component {
public:
    static constexpr int MAXSELECTNUM = 30; // as many are offered

    platform::Ref<UpgradeItem> curItemInfo, nextLvItemInfo;
    platform::Ref<platform::CellList> selectItems;
    platform::Ref<platform::Text> costGoldText, expText;
    platform::Ref<platform::Text> noneSelectTip; // says what would be of use, where there is nothing
    platform::Ref<platform::SceneObject> allSelectBtn, upgradeBtn, hint; // while it can grow
    platform::Ref<platform::Image> curExpSlider, addExSlider; // what it has, and behind that what it will have

    std::shared_ptr<ItemVo> upgradeItem;
    std::vector<std::shared_ptr<ItemVo>> selectedItems; // in the order in which they were chosen
    int costGoldNum = 0;                                // of those
    int totalAddExp = 0;

    void OpenUpgradePanel(const std::shared_ptr<ItemVo>& item);
    void Hide();
    bool AddSelectItem(const std::shared_ptr<ItemVo>& item); // false: it wouldn't help
    void RemoveSelectItem(const std::shared_ptr<ItemVo>& item);
    // What it becomes; at least the next level's preview.
    std::shared_ptr<ItemVo> AddExpUpLevelPart(int totalAddExp) const;

    void AllSelect(); // until the next level is reached
    void OnUpgradeClick();
    FIELDS_OF(UIItemUpgradePanel, platform::Component, curItemInfo, nextLvItemInfo, selectItems, costGoldText, expText,
              noneSelectTip, allSelectBtn, upgradeBtn, hint, curExpSlider, addExSlider)
    METHODS(UIItemUpgradePanel, Hide, AllSelect, OnUpgradeClick)

private:
    void SelectParts();
    void ShowSelection();
    bool isAllSelect = false;
};

} // namespace Tessar
