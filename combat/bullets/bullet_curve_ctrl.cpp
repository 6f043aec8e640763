/*
 * Keeps one emitter for each pair of parent and template number, made the first time it is asked
 * for. Both making overloads look the pair up first, then pass the new emitter to Bind, which
 * places it, gives it the owner and stores it. An entry whose emitter is gone reads as missing, so
 * the next request replaces it.
 */
#include "combat/bullets/bullet_curve_ctrl.h"

#include "foundation/string_utils.h"
#include "platform/assets/template.h"
#include "units/unit.h"

namespace Tessar {

using platform::Ref;

// Only the text after the first underscore counts. What ReadInt can't read gives -1, which the
// template overloads take as no emitter.
int BulletCurveCtrl::TryGetBulletCurveId(std::string_view name) {
    auto underscore = name.find('_');
    if (underscore == name.npos) return -1;
    return ReadInt(name.substr(underscore + 1)).value_or(-1);
}

Ref<BulletCurveBase> BulletCurveCtrl::GetBulletCurve(Place parent, int id) const {
    if (!parent) return nullptr;
    auto curves = _curvesMap.find(parent->Id());
    if (curves == _curvesMap.end()) return nullptr;
    auto found = curves->second.find(id);
    return found == curves->second.end() || !found->second ? nullptr : found->second;
}

Ref<BulletCurveBase> BulletCurveCtrl::GetBulletCurve(const platform::Template& curvePrefab, Place parent) const {
    int id = TryGetBulletCurveId(curvePrefab.object()->name());
    return id < 0 ? nullptr : GetBulletCurve(parent, id);
}

void BulletCurveCtrl::AddBulletCurve(Place parent, int id, Ref<BulletCurveBase> curve) {
    if (parent) _curvesMap[parent->Id()][id] = curve;
}

void BulletCurveCtrl::AddBulletCurve(const platform::Template& curvePrefab, Place parent, Place firePoint,
                                     bool isPlayer) {
    int id = TryGetBulletCurveId(curvePrefab.object()->name());
    // The id is checked before Make, so a template without a number leaves no stray copy behind.
    if (id >= 0 && parent && !GetBulletCurve(parent, id))
        Bind(BulletCurveBase::Make(curvePrefab, parent), parent, id, firePoint, isPlayer);
}

void BulletCurveCtrl::AddBulletCurve(int id, Place parent, Place firePoint, bool isPlayer) {
    if (parent && !GetBulletCurve(parent, id))
        Bind(BulletCurveBase::Make(std::to_string(id), parent), parent, id, firePoint, isPlayer);
}

void BulletCurveCtrl::Bind(Ref<BulletCurveBase> curve, Place parent, int id, Place firePoint, bool isPlayer) {
    if (!curve) return;
    auto place = curve->transform();
    place->SetLocalPosition({0, 1, 0});
    // The owner goes in before InitBulletCurve, and the emitter is stored only once it is set up.
    curve->source = Owner;
    curve->InitBulletCurve(place, firePoint ? firePoint : place, isPlayer, 0, false);
    AddBulletCurve(parent, id, curve);
}

void BulletCurveCtrl::StopAllBullet() {
    for (auto& [parent, curves] : _curvesMap)
        for (auto& [id, curve] : curves)
            if (curve) curve->StopCreateBullet();
}

} // namespace Tessar
