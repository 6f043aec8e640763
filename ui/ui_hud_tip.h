#pragma once

#include <queue>
#include <string>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/core/math.h"

namespace Tessar {

struct HudTipInfo {
    std::string hudTipStr;
    platform::Color hudStrColor;
    int fontSize = 0;
};

// Short texts that rise and fade, one after the other, also while the game is paused. They wait while the panel is
// closed.
class UIHUDTip : public UIBehaviour {
public:
    float MoveSpeed = 110;         // units a second
    float FadeTime = 0.4f;         // seconds
    float showTipInterval = 0.45f; // seconds between two, so that none covers another
    std::queue<HudTipInfo> hudTipQueue;

    void ShowTip(std::string text, const platform::Color& color, int size = 30);
    // Opens the panel with a text.
    static void Show(std::string text, const platform::Color& color, int size);

    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(UIHUDTip, UIBehaviour, MoveSpeed, FadeTime, showTipInterval)

private:
    void Rise(const HudTipInfo& tip);

    platform::Ref<platform::SceneObject> tipTemplate;
    std::vector<platform::Ref<platform::SceneObject>> tips; // idle ones
    float showTipIntervalTimer = showTipInterval;           // seconds since the last one
};

} // namespace Tessar
