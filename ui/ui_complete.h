#pragma once

#include "foundation/ui_behaviour.h"

namespace platform {
class Text;
}

namespace Tessar {

// The end of a training run: what was won, and the way home.
class UIComplete : public UIBehaviour {
public:
    static constexpr const char* PanelName = "UICompelete";
    platform::Ref<platform::Transform> backGround;
    platform::Ref<platform::Text> diffoutInfo, tzCoinNum; // the difficulty; how many medals

    void SetCompleteInfo(int diffcount, int tzCoinNum, platform::Action clickAction); // runs it before going home

    using UIBehaviour::Open;
    void Open() override;
    FIELDS_OF(UIComplete, UIBehaviour, backGround, diffoutInfo, tzCoinNum)
    METHODS(UIComplete, Confirm)

private:
    void Confirm();
    platform::Action clickAction;
};

} // namespace Tessar
