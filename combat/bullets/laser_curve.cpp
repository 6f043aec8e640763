/*
 * Fires beams that burn while held or flash for a moment. CreateLaserLine first works out the
 * shot's values in calcLaserData, then sets up one LaserLine for each beam at firePoint, which
 * InitBulletCurve must have set. From then on OnFrame drives the beams, through HoldBeams once the
 * storing time is over or through UpdateSingleLaser, and LaserLine does the tracing, drawing and
 * hurting. HideLaserLine ends a shot but keeps the beams for the next one.
 */
#include "combat/bullets/laser_curve.h"

#include "app/audio_manager.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/bullets/laser_line.h"
#include "combat/effects/buff.h"
#include "platform/core/time.h"
#include "units/unit.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;

namespace {
constexpr float FlashTime = 0.2f; // seconds
}

// The header only declares LaserLine, so constructor and destructor stand here, where the type
// that laserLineList owns is complete.
LaserCurve::LaserCurve() = default;
LaserCurve::~LaserCurve() = default;

void LaserCurve::InitBulletCurve(Ref<Transform> eulerBase, Ref<Transform> newFirePoint, bool isPlayer, float fireOff,
                                 bool once) {
    BulletCurveBase::InitBulletCurve(eulerBase, newFirePoint, isPlayer, fireOff, once);
    // The old beams may hang on another muzzle, so they are destroyed and the next shot makes new
    // ones.
    for (auto& line : laserLineList) line->Dispose();
    laserLineList.clear();
    isStoringForce = isShowingLaser = false;
    AttachTo(newFirePoint);
    firePoint = newFirePoint;
    laserCurveData.isPlayerLaser = isPlayer;
}

void LaserCurve::CalcLaserGroupData() {
    auto& from = laserCurveData;
    auto& to = calcLaserData;
    // The values go in by position and must follow the order of the fields in LaserGroupData.
    // Several neighbours are floats, so a swapped pair would still compile.
    to = {from.laserNum,
          from.laserStoreTime,
          from.isPlayerLaser,
          from.laserWidth,
          from.isReflect,
          from.isThroughEnemy,
          from.isThroughDecorate,
          from.laserLenght,
          from.damageCheckInterval,
          from.laserDamageWidth,
          {},
          {}};
    to.damageProperty.AddAtk(damageAttr, platform::ToInt(from.laserDamage), true);
    to.natureDamageProperty = to.damageProperty;
    // An isolated curve keeps its bare values: neither the shooter's properties nor his buffs
    // count.
    if (source && !isolated) {
        to.damageProperty = source->DamageProperty() + to.damageProperty;
        to.natureDamageProperty = source->NatureDamageProperty() + to.natureDamageProperty;
        if (auto* buffs = source->buffMgr.get()) {
            using Buff::BuffType;
            to.laserNum += buffs->GetIntValueByType(BuffType::Bullet_Number);
            // A beam has no flight time, so the lifetime buff makes it longer instead: a length of
            // 10 with a buff of 2.5 reaches 12.5.
            to.laserLenght += buffs->GetFloatValueByType(BuffType::Bullet_Lifetime);
            if (buffs->HasBuffType(BuffType::Bullet_Through)) to.isThroughEnemy = to.isThroughDecorate = true;
            if (buffs->HasBuffType(BuffType::Bullet_Reflect)) to.isReflect = true;
        }
    }
    to.damageProperty.AddCrit(damageAttr, 0, 0);
}

void LaserCurve::StandAlone() {
    if (!shootOnce) return;
    transform()->SetParent(nullptr);
    // The beams hang on this object from now on, since the old muzzle may vanish before the shot
    // is over.
    firePoint = transform();
}

void LaserCurve::ShowWarning(platform::SceneObject& marker) {
    auto at = marker.place().position();
    marker.place().SetPosition({at.x, 0.1f, at.z});
    marker.SetActive(true);
    SetBulletRotation(marker.transform(), transform());
}

void LaserCurve::CreateLaserLine() {
    StandAlone();
    // This must come before the beams are set up: their number, their spacing and the copy that
    // ShowLine takes are read from the result.
    CalcLaserGroupData();
    isStoringForce = true;
    storingTime = 0;
    for (int i = 0; i < calcLaserData.laserNum; ++i) {
        auto& line = GetLaserLine(i);
        line.root->transform()->SetParent(firePoint, false); // it may still stand where the latest flash was
        PlaceBeam(i);
        line.ShowLine();
    }
}

void LaserCurve::PlaceBeam(int index) {
    int count = calcLaserData.laserNum;
    // Places are counted from the centre: 3 beams get -1, 0 and 1, and 4 get -1.5, -0.5, 0.5 and
    // 1.5. A step sideways is 0.95 of the damage width, and a step in angle is 10 degrees. With an
    // even number the middle two stay parallel, so 4 beams point to -15, 0, 0 and 15 degrees.
    float place = static_cast<float>(index) - static_cast<float>(count - 1) / 2;
    bool middle = count % 2 == 0 && (index == count / 2 - 1 || index == count / 2);
    auto beam = laserLineList[static_cast<size_t>(index)]->root->transform();
    beam->SetLocalPosition({place * calcLaserData.laserDamageWidth * 0.95f, 0, 0});
    beam->SetLocalEulerAngles({0, middle ? 0 : place * 10, 0});
    // BeforeMuzzle is given the world position, so it can be asked only after the local place is
    // set.
    if (auto start = BeforeMuzzle(beam->position(), calcLaserData.isPlayerLaser)) beam->SetPosition(*start);
}

// Beams of a flash went with the scene in which it was fired; they are made anew.
LaserLine& LaserCurve::GetLaserLine(int index) {
    auto place = static_cast<size_t>(index);
    while (laserLineList.size() <= place) laserLineList.push_back(platform::Make<LaserLine>(*this, firePoint));
    if (!laserLineList[place]->root) laserLineList[place] = platform::Make<LaserLine>(*this, firePoint);
    return *laserLineList[place];
}

void LaserCurve::HideLaserLine() {
    isStoringForce = _hasPlay = false;
    // The exchange leaves -1 behind, so a second call doesn't stop a sound that has since got the
    // same index.
    AudioManager::Instance().StopSEByIndex(std::exchange(_seIndex, -1));
    for (auto& line : laserLineList) {
        if (!line->root) continue;
        line->HideLine();
        // Beams of a flash come back here from the manager, ready for the next shot.
        if (firePoint && line->root->transform()->parent() != firePoint) line->root->transform()->SetParent(firePoint);
    }
}

void LaserCurve::CreateOnceLaser() {
    // The beams are first placed at the muzzle and then handed to the manager, so a flash stays
    // where it was fired while the shooter moves on.
    CreateLaserLine();
    isShowingLaser = true;
    showingLaserTime = 0;
    for (auto& line : laserLineList)
        if (line->root) line->root->transform()->SetParent(BulletGroupManager::Instance().transform());
    PlayFireSound();
    showingLaserWith = calcLaserData.laserWith;
}

void LaserCurve::OnFrame() {
    if (laserCurveData.laserType == LaserType::SINGLETYPE) UpdateSingleLaser();
    else UpdateStoringForce();
}

void LaserCurve::UpdateStoringForce() {
    if (!isStoringForce) return;
    storingTime += platform::time::Delta();
    if (storingTime > laserCurveData.laserStoreTime) HoldBeams();
}

void LaserCurve::HoldBeams() {
    PlayLoop();
    // Beams left over from a shot with more of them are still in the list but switched off, so
    // they are passed over.
    for (size_t i = 0; i < laserLineList.size(); ++i)
        if (auto& line = *laserLineList[i]; line.root && line.root->activeSelf()) {
            PlaceBeam(static_cast<int>(i));
            line.CreateLine(false, platform::time::Delta());
        }
}

void LaserCurve::UpdateSingleLaser() {
    if (!isShowingLaser) return;
    // At an age of 0.15 a frame of 0.1 seconds counts as 0.05, which also keeps the damage ticks
    // within the flash.
    float passed = std::min(platform::time::Delta(), FlashTime - showingLaserTime); // a long frame doesn't prolong it
    showingLaserTime += passed;
    for (size_t i = 0; i < laserLineList.size(); ++i) {
        auto& line = *laserLineList[i];
        if (!line.root || !line.root->activeSelf()) continue;
        line.CreateLine(true, passed);
        // The width shrinks evenly and is half after 0.1 seconds. It is set after CreateLine,
        // which may just have made new pieces and leaves their width alone in a flash.
        line.SetLaseWidth(showingLaserWith * std::max(0.0f, 1 - showingLaserTime / FlashTime));
    }
    // The age is a sum of floats and may end a hair below FlashTime, hence the tolerance.
    if (showingLaserTime < FlashTime - 1e-4f) return;
    showingLaserTime = 0;
    // The state is cleared and the beams are hidden before Finish, which may destroy this object.
    isShowingLaser = false;
    HideLaserLine();
    Finish();
}

void LaserCurve::PlayLoop() {
    if (std::exchange(_hasPlay, true)) return;
    _seIndex = AudioManager::Instance().PlaySE(GetSEIndexByType(), true);
}

void LaserCurve::Finish() {
    if (shootOnce) gameObject()->Destroy();
}

// The shot ends with whoever is switched off: the beams of a flash stand elsewhere and would stay.
void LaserCurve::OnDisable() {
    isStoringForce = isShowingLaser = _hasPlay = false;
    for (auto& line : laserLineList)
        if (line->root) line->HideLine();
    if (AudioManager::Exist()) AudioManager::Instance().StopSEByIndex(std::exchange(_seIndex, -1));
}

void LaserCurve::OnDestroy() {
    // Beams of a flash hang on the manager and wouldn't go with this object by themselves.
    for (auto& line : laserLineList) line->Dispose();
}

} // namespace Tessar

RECORD(Tessar::LaserCurveData)
RECORD(Tessar::LaserCurve)
