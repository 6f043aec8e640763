#pragma once

#include <queue>
#include <string>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/core/math.h"

namespace platform {
class Text;
}

namespace Tessar {

struct HudTipInfo {
    std::string hudTipStr;
    platform::Color hudStrColor;
    int fontSize = 0;
};

// Short texts that rise and fade, one after the other. They wait while the panel is closed.
class UIHUDTip : public UIBehaviour {
public:
    float MoveY = 240;             // how high they rise
    float MoveTime = 0.5f;         // seconds,
    float FadeTime = 0.5f;         // and until they are gone
    float showTipInterval = 0.2f;  // seconds between two
    std::queue<HudTipInfo> hudTipQueue;

    void ShowTip(std::string text, const platform::Color& color, int size = 30) {
        hudTipQueue.push({std::move(text), color, size});
    }
    // Opens the panel with a text.
    static void Show(std::string text, const platform::Color& color, int size);

    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(UIHUDTip, UIBehaviour, MoveY, MoveTime, FadeTime, showTipInterval)

private:
    void Rise(const HudTipInfo& tip);

    platform::Ref<platform::Text> tipTemplate;
    std::vector<platform::Ref<platform::Text>> tips; // idle ones
    float showTipIntervalTimer = 0;
};

} // namespace Tessar
