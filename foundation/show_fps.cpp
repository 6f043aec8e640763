/*
 * Counts frames and, each time updateInterval has passed, shows their average rate and starts a
 * new count.
 */
#include "foundation/show_fps.h"

#include "foundation/string_utils.h"
#include "platform/core/time.h"
#include "platform/scene/object.h"

void ShowFPS::OnStart() {
    lastInterval = platform::time::Real();
    frames = 0;
    if (!FpsText) gameObject()->SetActive(false);
}

void ShowFPS::OnFrame() {
    ++frames;
    float now = platform::time::Real();
    if (now < lastInterval + updateInterval) return;
    // Divides by the time that really passed, not by updateInterval: 20 frames in 0.52 seconds
    // show as 38.
    fps = static_cast<float>(frames) / (now - lastInterval);
    FpsText->text = Tessar::StringUtils::Concat("FPS:", static_cast<int>(fps));
    FpsText->color = fps < 25 ? platform::Color{1, 0, 0, 1} : platform::Color{0, 1, 0, 1};
    frames = 0;
    lastInterval = now;
}

RECORD(ShowFPS)
