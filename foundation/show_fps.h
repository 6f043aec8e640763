#pragma once

#include "platform/ui/text.h"

// Writes how many frames a second the game makes: red when they are too few.
class ShowFPS : public platform::Component {
public:
    float updateInterval = 0.5f; // seconds of real time
    platform::Ref<platform::Text> FpsText;

    void OnStart() override;
    void OnFrame() override;
    FIELDS_OF(ShowFPS, platform::Component, updateInterval, FpsText)

private:
    float lastInterval = 0; // real time when the present count began
    int frames = 0;
    float fps = 0;
};
