#pragma once

#include "foundation/ui_behaviour.h"

namespace platform {
class CellList;
class Text;
} // namespace platform

namespace Tessar {

struct CommonAwardVo;

// The end of a training run: what was won, and the way home.
class UIComplete : public UIBehaviour {
public:
    static constexpr const char* PanelName = "UICompelete";
    platform::Ref<platform::Transform> backGround;
    platform::Ref<platform::Text> diffoutInfo; // the difficulty
    platform::Ref<platform::CellList> awards;  // of AwardItem

    // The action runs before he goes home.
    void SetCompleteInfo(int diffcount, const CommonAwardVo& award, platform::Action clickAction);

    using UIBehaviour::Open;
    void Open() override;
    FIELDS_OF(UIComplete, UIBehaviour, backGround, diffoutInfo, awards)
    METHODS(UIComplete, Confirm)

private:
    void Confirm();
    platform::Action clickAction;
};

} // namespace Tessar
