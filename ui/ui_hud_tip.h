#pragma once

#include <queue>
#include <string>

#include "foundation/ui_behaviour.h"
#include "platform/core/math.h"

namespace Tessar {

struct HudTipInfo {
    std::string hudTipStr;
    platform::Color hudStrColor;
    int fontSize = 0;
};

// Short texts that rise and fade, one after the other.
class UIHUDTip : public UIBehaviour {
public:
    std::queue<HudTipInfo> hudTipQueue; // waiting to be shown

    void ShowTip(std::string text, const platform::Color& color, int size = 30) {
        hudTipQueue.push({std::move(text), color, size});
    }
    // Opens the panel with a text.
    static void Show(std::string text, const platform::Color& color, int size);
    FIELDS_OF(UIHUDTip, UIBehaviour)
};

} // namespace Tessar
