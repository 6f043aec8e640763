#pragma once

#include "combat/bullets/clones.h"
#include "combat/bullets/laser_curve.h"

namespace Tessar {

class Decorate;
class Unit;

// One beam of a laser: straight pieces from the muzzle by way of all bounces to its end.
class LaserLine : public platform::Tracked {
public:
    LaserLine(LaserCurve& owner, platform::Ref<platform::Transform> firePoint);

    platform::Ref<platform::SceneObject> root; // with all that is seen of it
    LaserGroupData laserData;                  // as of the present shot

    void ShowLine();
    void HideLine();
    // Each frame: where it goes and, when it is time, whom it hurts. `passed`: seconds since the last call.
    void CreateLine(bool changeWidth, float passed);
    void SetLaseWidth(float width);
    void Dispose();

private:
    void Trace();
    void Draw(bool changeWidth);
    void FindTargets();
    void Hurt();

    platform::Ref<LaserCurve> owner_;
    platform::Ref<platform::SceneObject> startEffect, line, endEffect;
    Clones _lineList, _connectFxList, _endFxList;   // pieces; bounces and end; those it hits
    std::vector<platform::Vector3> _laserLinePoint; // from the muzzle to the end
    std::vector<platform::Ref<Unit>> _damageUnits;
    std::vector<platform::Ref<Decorate>> _damageDecorates;
    float _zOriginValue = 1;     // length of a piece as it was made
    float _checkDamageTimer = 0; // seconds since the last damage
};

} // namespace Tessar
