#pragma once

#include "combat/damage_attr.h"
#include "foundation/ui_behaviour.h"
#include "platform/core/math.h"

namespace Tessar {

// What is shown over the things in the world.
class UIHUD : public UIBehaviour {
public:
    // A number that floats up from a place.
    void ShowHudNum(platform::Vector3 pos, int num, const platform::Color& color, bool isCrit, Battle::DamageAttr damageAttr);

    // The energy shield of a unit, by its guid.
    void ShowMonsterEs(uint32_t guid, bool show, platform::Vector3 worldPos, int es, int esMax);
    void UpdateMonsterEsPos(uint32_t guid, platform::Vector3 worldPos);

    void ClearAllMonsterEs() {}

    void HideAllEnemyArrow() {} // those that point at enemies outside the view; none is there yet

    void ShowStoreForceProgressBar(float value); // the charge, 0 to 1
    void HideStoreForceProgress();

    FIELDS_OF(UIHUD, UIBehaviour)
};

} // namespace Tessar
