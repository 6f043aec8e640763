#pragma once

#include <string>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"

namespace platform {
class Button;
class CellList;
class Image;
class Text;
} // namespace platform

namespace Tessar {

struct ItemCo;

// One of the difficulties.
class DifficultyItem : public platform::Component {
public:
    platform::Ref<platform::Text> name;
    platform::Ref<platform::Image> plate;        // dark while it is locked
    platform::Ref<platform::SceneObject> select; // shown on the chosen one
    platform::Ref<platform::SceneObject> lock;
    int difficulty = 0; // from 1

    void Choose();
    FIELDS_OF(DifficultyItem, platform::Component, name, plate, select, lock)
    METHODS(DifficultyItem, Choose)
};

// Where a stage training is chosen and begins. Some of it has no caller yet.
class UIDifficultySelect : public UIBehaviour {
public:
    platform::Ref<platform::CellList> _items;        // of DifficultyItem
    platform::Ref<platform::CellList> _weaponLayout; // of ItemCell: what the chosen one may bring
    platform::Ref<platform::Text> _awardTitle;       // whether that is still to be had
    platform::Ref<platform::Button> _btnEnter;
    std::vector<int> LevelIds; // RoomStyles of the run's layers
    int selectIndex = -1;      // the difficulty - 1; -1 for none

    using UIBehaviour::Open;
    void Open() override;
    void Init(); // all difficulties, with the hardest one that is open chosen
    void SetSelect(int index);
    void UpdateDifficulty(); // after a training was completed, too
    void OnButtonEnterClick();

    static bool IsUnlocked(int difficulty);
    static int GetStar(int difficulty);
    static bool CheckComplete(int difficulty);
    static bool CheckCanGetAward(int difficulty);
    FIELDS_OF(UIDifficultySelect, UIBehaviour, _items, _weaponLayout, _awardTitle, _btnEnter, LevelIds)
    METHODS(UIDifficultySelect, OnButtonEnterClick)

private:
    std::vector<std::shared_ptr<const ItemCo>> Awards() const;
};

} // namespace Tessar
