#pragma once

#include "platform/scene/component.h"

namespace platform {
class Image;
}

namespace Tessar {

class Part;

// A part of the weapon in hand on the main screen, with the cooldown of what it does.
class UIPart : public platform::Component {
public:
    platform::Ref<platform::Image> _icon, _partBgMask; // the second covers what is still to come of the cooldown

    void UpdatePart(platform::Ref<Part> part); // null hides it
    void SetCdInfo(float past, float cd);      // seconds
    void ClearCd();

    void OnFrame() override;
    void ShowName(); // when tapped
    FIELDS_OF(UIPart, platform::Component, _icon, _partBgMask)
    METHODS(UIPart, ShowName)

private:
    platform::Ref<Part> _part;
    bool isInCd = false;
    float cdPastTime = 0, cdTime = 0; // seconds
};

} // namespace Tessar
