#pragma once

#include "combat/bullets/clones.h"
#include "combat/bullets/lightning_curve.h"

namespace platform {
class LineRenderer;
}

namespace Tessar {

class Decorate;
class Enemy;

// The lightning of an emitter: a line to each target that it holds on to.
class LightningLine : public platform::Tracked {
public:
    explicit LightningLine(LightningCurve& owner);

    platform::Ref<platform::SceneObject> gameObject;  // "Ligtning", at the muzzle
    LightingCalcData lightingData;                    // as of the present shot
    std::vector<platform::Ref<Enemy>> damageUnitList; // the targets, the first caught first

    void ShowLightingLine();
    void HideLightningLine() { gameObject->SetActive(false); }
    void UpdateLightningLine(); // each frame

    // Fits the picture on a line to the length that the line was given.
    static void FitPicture(platform::LineRenderer& line, float length);

private:
    bool InFront(const Enemy& enemy) const; // of who shoots
    float DistanceTo(const Enemy& enemy) const;
    void Prune();
    void Acquire();
    void Draw();
    void FindDecorates();
    bool PayForTick() const;
    void Hurt();

    platform::Ref<LightningCurve> owner;
    platform::Ref<platform::SceneObject> startEffect;
    Clones lineFxList, endFxList; // a line for each target; an effect for each one hit
    std::vector<platform::Ref<Decorate>> damageDecorateList;
    float zOriginVal = 1;  // length of a line as it was made
    float damageTimer = 0; // seconds since the last damage
};

} // namespace Tessar
