#pragma once

#include <vector>

#include "foundation/ui_behaviour.h"

namespace platform {
class Button;
class Text;
} // namespace platform

namespace Tessar {

// Where the difficulty of a boss training is chosen: up to one more than the player has won.
class UIDifficultySelectBossTrain : public UIBehaviour {
public:
    platform::Ref<platform::Button> _btnEnter, _btnLast, _btnNext;
    platform::Ref<platform::Text> _maxDiffText;  // the hardest one that is open
    platform::Ref<platform::Text> _curDiffText;  // the chosen one
    std::vector<int> difficultys;                // that are offered, ascending
    int _selectIndex = -1, _maxSelectIndex = -1; // among them; -1 for none

    using UIBehaviour::Open;
    void Open() override;
    void Init();
    void UpdateDiff();
    void OnLastClick();
    void OnNextClick();
    void OnButtonEnterClick();
    FIELDS_OF(UIDifficultySelectBossTrain, UIBehaviour, _btnEnter, _btnLast, _btnNext, _maxDiffText, _curDiffText,
              difficultys)
    METHODS(UIDifficultySelectBossTrain, OnLastClick, OnNextClick, OnButtonEnterClick)
};

} // namespace Tessar
