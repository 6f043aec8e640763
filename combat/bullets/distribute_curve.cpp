/*
 * Drops bullet groups onto points that the venue names instead of firing them from a muzzle.
 * CreateBullet settles how many groups fall and ChoosePoints puts that many different points into
 * _bornTrans; SpwanBulletSync then serves them in order, all at once or from a routine with
 * pauses. The routine reads _bornTrans and curveProperty afresh at each step, so a new shot or
 * InitBulletCurve also changes what a running one does next.
 */
#include "combat/bullets/distribute_curve.h"

#include <algorithm>
#include <optional>

#include "app/game_context.h"
#include "app/venue.h"
#include "combat/bullets/bullet_group.h"
#include "foundation/guid.h"
#include "foundation/random_mananger.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;
using Points = std::vector<Ref<Transform>>;

void DistributeCurve::InitBulletCurve(Ref<Transform> eulerBase, Ref<Transform> firePoint, bool isPlayer, float fireOff,
                                      bool once) {
    BulletCurveBase::InitBulletCurve(eulerBase, firePoint, isPlayer, fireOff, once);
    bulletCurveData_.bulletGroupData.isPlayerBullet = isPlayer;
    _bornTrans.clear();
    curveProperty.bulletNum = 0; // a shot that goes on has nowhere to go
}

void DistributeCurve::CreateBullet() {
    auto candidates = Venue::Here().EnemyPoints();
    if (!candidates) return;
    // Null points must go first: the cap below counts the rest, and ChoosePoints reads their
    // positions unchecked.
    std::erase(*candidates, nullptr);
    auto& data = bulletCurveData_;
    int count = RandomMananger::Instance().Next(data.bulletNum.min, data.bulletNum.max);
    CalcCurveProperty(data.bulletGroupData, count, data.bulletInterval, 0);
    // A point serves once in a shot, so 5 groups with 3 points become 3. Without the cap
    // ChoosePoints would draw from an empty list.
    curveProperty.bulletNum = std::min(curveProperty.bulletNum, static_cast<int>(candidates->size()));
    ChoosePoints(std::move(*candidates));

    if (curveProperty.bulletInterval >= 0.0001f) {
        StartRoutine(SpwanBullet());
        return;
    }
    for (size_t i = 0; i < _bornTrans.size(); ++i) SpwanBulletSync(i);
    if (shootOnce) gameObject()->Destroy();
}

void DistributeCurve::ChoosePoints(Points candidates) {
    _bornTrans.clear();
    // Taking a point also removes it from the candidates, which is what keeps two groups off the
    // same place.
    auto take = [&](size_t index) {
        _bornTrans.push_back(candidates[index]);
        candidates.erase(candidates.begin() + static_cast<std::ptrdiff_t>(index));
    };
    auto hero = GameContext::hero;
    for (int i = 0; i < curveProperty.bulletNum; ++i) {
        if (i > 0 || !hero) {
            take(static_cast<size_t>(RandomMananger::Instance().Next(static_cast<int>(candidates.size()))));
            continue;
        }
        auto distance = [&](size_t at) {
            return platform::Distance(candidates[at]->position(), hero->transform()->position());
        };
        size_t nearest = candidates.size() - 1; // the last one of several
        for (size_t at = nearest; at-- > 0;)
            if (distance(at) < distance(nearest)) nearest = at;
        take(nearest);
    }
}

platform::Routine DistributeCurve::SpwanBullet() {
    for (size_t i = 0; i < _bornTrans.size(); ++i) { // another shot may change them meanwhile
        SpwanBulletSync(i);
        // The pause follows the last group too, so an emitter for one shot goes one interval after
        // its final drop.
        co_await platform::Seconds{curveProperty.bulletInterval};
    }
    if (shootOnce) gameObject()->Destroy();
}

void DistributeCurve::SpwanBulletSync(size_t index) {
    PlayFireSound();
    auto point = _bornTrans[index];
    if (!point) return; // its room is gone
    // Each group gets an id of its own, even within one shot.
    auto group = TakeGroup(bulletCurveData_.bulletGroupId, GUID::GetCurrentUid());
    if (!group) return;
    group->transform()->SetPosition(point->position());
    SetBulletRotation(group->transform(), point);
    group->SetGroupData(curveProperty.bulletGroupData, {});
    group->StartMove();
}

} // namespace Tessar

RECORD(Tessar::DistributeCurveData)
RECORD(Tessar::DistributeCurve)
