#pragma once

#include "foundation/ui_behaviour.h"

namespace Tessar {

// The end of a training run: what was won, and the way home.
class UIComplete : public UIBehaviour {
public:
    void SetCompleteInfo(int diffcount, int tzCoinNum, platform::Action clickAction); // runs it before going home

    using UIBehaviour::Open;
    void Open() override;
    void OnCreate() override;
    FIELDS_OF(UIComplete, UIBehaviour)

private:
    void Confirm();
    void SetText(const char* path, const std::string& text);

    platform::Ref<platform::Transform> backGround;
    platform::Action clickAction;
};

} // namespace Tessar
