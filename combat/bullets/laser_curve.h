#pragma once

#include "combat/bullets/bullet_curve_base.h"

namespace Tessar {

class LaserLine;

enum class LaserType {
    STORINGTYPE, // burns while it is held
    SINGLETYPE,  // flashes for a moment
};
ENUM_NAMES(LaserType, STORINGTYPE, SINGLETYPE)

struct LaserCurveData {
    Tessar::LaserType laserType = {};
    float laserDamage = 0;
    float laserCost = 0;      // energy for each damage tick of each beam that the hero holds
    float laserStoreTime = 0; // seconds held before it burns
    bool isPlayerLaser = false;
    platform::AssetRef<platform::Template> startEffect{"Prefabs/Effect/LaserStartEffect.prefab"}; // at the muzzle
    platform::AssetRef<platform::Template> lineEffect{"Prefabs/Effect/LaserLine.prefab"};         // one straight piece
    platform::AssetRef<platform::Template> endEffect{"Prefabs/Effect/LaserEndEffect.prefab"};     // at each hit
    int laserNum = 0;                                                                             // beams side by side
    float laserWidth = 0;                                                                         // as drawn,
    float laserDamageWidth = 0;                                                                   // as felt
    bool isReflect = false;                                                                       // off walls
    bool isThroughEnemy = false;
    bool isThroughDecorate = false;
    float laserLenght = 0;         // with all bounces
    float damageCheckInterval = 0; // seconds between damage ticks
    FIELDS(LaserCurveData, laserType, laserDamage, laserCost, laserStoreTime, isPlayerLaser, startEffect, lineEffect,
           endEffect, laserNum, laserWidth, laserDamageWidth, isReflect, isThroughEnemy, isThroughDecorate, laserLenght,
           damageCheckInterval)
};

// The same with all that the shooter changes, from the start of a shot to its end.
struct LaserGroupData {
    int laserNum = 0;
    float laserStoreTime = 0;
    bool isPlayerLaser = false;
    float laserWith = 0;
    bool isReflect = false, isThroughEnemy = false, isThroughDecorate = false;
    float laserLenght = 0;
    float damageCheckInterval = 0;
    float laserDamageWidth = 0;
    Battle::DamageProperty damageProperty, natureDamageProperty;
};

// Beams: held from CreateLaserLine to HideLaserLine, or a single flash with CreateOnceLaser.
class LaserCurve : public BulletCurveBase {
public:
    LaserCurve();
    ~LaserCurve() override;

    LaserCurveData laserCurveData;
    LaserGroupData calcLaserData;
    platform::Ref<platform::Transform> firePoint;
    std::vector<platform::Own<LaserLine>> laserLineList;
    float storingTime = 0;      // seconds held
    float showingLaserTime = 0; // age of the flash
    float showingLaserWith = 0; // its width at first
    bool isStoringForce = false;
    bool isShowingLaser = false;

    void InitBulletCurve(platform::Ref<platform::Transform> eulerBase, platform::Ref<platform::Transform> firePoint,
                         bool isPlayer, float fireOff, bool shootOnce) override;
    void CreateLaserLine();
    void HideLaserLine();
    void CreateOnceLaser();
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

    FIELDS_OF(LaserCurve, BulletCurveBase, laserCurveData)

protected:
    void StandAlone(); // an emitter for one shot stays where it is, even when that place goes
    void ShowWarning(platform::SceneObject& marker); // on the ground, the way the shot will go
    void HoldBeams();                                // one frame of a lasting shot, with its sound
    void Finish();                                   // a shot is over: an emitter for one shot goes

private:
    void CalcLaserGroupData();
    LaserLine& GetLaserLine(int index);
    void PlaceBeam(int index); // at the muzzle
    void UpdateStoringForce();
    void UpdateSingleLaser();
    void PlayLoop(); // the sound of a beam, once for each shot

    int _seIndex = -1;
    bool _hasPlay = false;
};

} // namespace Tessar
