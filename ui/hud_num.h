#pragma once

#include <vector>

#include "combat/damage_attr.h"
#include "platform/scene/component.h"
#include "platform/ui/sprite_atlas.h"

namespace platform {
class Animator;
class Image;
} // namespace platform

namespace Tessar {

// A hit number that waits for its turn.
struct HUDNum {
    platform::Vector3 pos{0}; // in the world
    int num = 0;
    platform::Color color;
    bool isCrit = false;
    Battle::DamageAttr DamageAttr = Battle::DamageAttr::None;
};

// The digits 0 to 9 for one element.
struct HudDigits {
    std::vector<platform::SpriteRef> sprites;
    platform::Color color; // of an element
    FIELDS(HudDigits, sprites, color)
};

// A hit number on the screen.
class HudNum : public platform::Component {
public:
    HudDigits hudNumArrNormal, hudNumArrIce, hudNumArrFire, hudNumArrLightning, hudNumArrPosion;
    std::vector<platform::Ref<platform::Image>> numImgs; // the places for digits, from the left
    platform::Ref<platform::Animator> animator_;

    // Shows a number without its sign. `color` is for those without element, such as healing; elements have their own.
    void SetNum(int num, const platform::Color& color, bool isCrit, Battle::DamageAttr damageAttr);
    FIELDS_OF(HudNum, platform::Component, hudNumArrNormal, hudNumArrIce, hudNumArrFire, hudNumArrLightning,
              hudNumArrPosion)

private:
    void FindParts();
    const HudDigits& DigitsOf(Battle::DamageAttr damageAttr) const;
};

} // namespace Tessar
