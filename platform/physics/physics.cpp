/*
 * Answers ray, sweep and overlap queries against the query world. Run serves rays and sweeps
 * alike: it lets pending collider changes in, describes the query as one Cast, and hands it to
 * Bullet through a callback that passes hits to Cast::Add. OverlapAll does its own two-stage
 * search and also supplies the hits at the start of a cast. Step moves the loose bodies and then
 * tells the contacts.
 */
#include "platform/physics/physics.h"

#include <algorithm>

#include "platform/physics/bullet.h"
#include "platform/physics/contacts.h"
#include "platform/physics/loose_bodies.h"
#include "platform/scene/layers.h"

namespace platform::physics {
namespace {

bool Sees(const Filter& filter, const btBroadphaseProxy* proxy) {
    auto* item = ItemOf(proxy);
    return item && layers::Has(filter.layers, item->layer) && (filter.triggers || !item->trigger);
}

// One ray or sweep. Collects all hits, or keeps the nearest.
struct Cast {
    Shape start;
    Vector3 direction; // of unit length
    float length;
    const Filter& filter;
    bool nearest;
    std::vector<Hit> hits;

    // Answers up to which part of the way further hits are wanted.
    float Add(const btCollisionObject* object, const btVector3& normal, float fraction, float wanted, Vector3 point) {
        auto& item = *ItemOf(object);
        if (Overlap(start, item.shape)) return wanted; // those are found by themselves, whichever way the cast goes
        Hit hit{item.collider, point, FromBullet(normal), fraction * length};
        // The whole way stays of interest when all hits are collected.
        if (!nearest) {
            hits.push_back(hit);
            return wanted;
        }
        // Equally near ones are told apart by their age, so the same distance must stay of interest.
        if (hits.empty() || hit.distance < hits[0].distance ||
            (hit.distance == hits[0].distance && hit.collider->Id() < hits[0].collider->Id()))
            hits.assign(1, hit);
        // Bullet drops hits at or beyond the answered fraction. After one at 0.5 the next float
        // above it is answered, so a second at exactly 0.5 still arrives and the lower id wins.
        return std::nextafter(fraction, 2.f);
    }

    // OverlapAll sorts by age, so the oldest comes first, which Run relies on when it wants only
    // the nearest.
    void AddStart() {
        for (auto& collider : OverlapAll(start, filter)) hits.push_back({collider, start.center, -direction, 0});
    }
    void Sort() {
        std::ranges::sort(hits, {}, [](const Hit& hit) { return std::pair(hit.distance, hit.collider->Id()); });
    }
};

struct RayCallback final : btCollisionWorld::RayResultCallback {
    Cast& cast;
    explicit RayCallback(Cast& cast) : cast(cast) {}
    bool needsCollision(btBroadphaseProxy* proxy) const override { return Sees(cast.filter, proxy); }
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool) override {
        float fraction = result.m_hitFraction;
        // With a length of 8, a fraction of 0.25 lies 2 along the way.
        Vector3 point = cast.start.center + cast.direction * (fraction * cast.length);
        // Bullet cuts the rest of the ray at m_closestHitFraction, so Add's answer has to be
        // stored there as well as returned.
        return m_closestHitFraction =
                   cast.Add(result.m_collisionObject, result.m_hitNormalLocal, fraction, m_closestHitFraction, point);
    }
};

struct SweepCallback final : btCollisionWorld::ConvexResultCallback {
    Cast& cast;
    explicit SweepCallback(Cast& cast) : cast(cast) {}
    bool needsCollision(btBroadphaseProxy* proxy) const override { return Sees(cast.filter, proxy); }
    // The point comes from Bullet here, since a swept shape touches with its surface and not with
    // its centre.
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool) override {
        return m_closestHitFraction =
                   cast.Add(result.m_hitCollisionObject, result.m_hitNormalLocal, result.m_hitFraction,
                            m_closestHitFraction, FromBullet(result.m_hitPointLocal));
    }
};

std::vector<Hit> Run(const Shape& start, Vector3 direction, float length, const Filter& filter, bool nearest) {
    direction = Normalize(direction);
    // Written so that a NaN length is turned away too.
    if (direction == Vector3{} || !(length > 0)) return {};
    Update();
    Cast cast{start, direction, length, filter, nearest, {}};
    if (filter.atStart) cast.AddStart();
    // Nothing can be nearer than distance 0.
    if (nearest && !cast.hits.empty()) return cast.hits;

    Vector3 end = start.center + direction * length;
    // A point without extent is cast as a ray; a radius or a size along one axis is enough to make
    // it a sweep.
    bool isRay = start.radius <= 0 && start.half == Vector3{};
    if (isRay) {
        RayCallback callback(cast);
        QueryWorld().rayTest(ToBullet(start.center), ToBullet(end), callback);
    } else {
        SweepCallback callback(cast);
        // Has to live until the sweep has returned, as Bullet only borrows the pointer.
        auto shape = MakeBulletShape(start);
        QueryWorld().convexSweepTest(shape.get(), ToBullet(start.center, start.rotation), ToBullet(end, start.rotation),
                                     callback);
    }
    if (!nearest) cast.Sort();
    return std::move(cast.hits);
}

std::optional<Hit> First(const std::vector<Hit>& hits) {
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

} // namespace

std::optional<Hit> Raycast(Vector3 origin, Vector3 direction, float length, const Filter& filter) {
    return First(Run({.center = origin}, direction, length, filter, true));
}

std::optional<Hit> SphereCast(Vector3 center, float radius, Vector3 direction, float length, const Filter& filter) {
    return First(Run({.center = center, .radius = radius}, direction, length, filter, true));
}

std::vector<Hit> RaycastAll(Vector3 origin, Vector3 direction, float length, const Filter& filter) {
    return Run({.center = origin}, direction, length, filter, false);
}

std::vector<Hit> BoxCastAll(Vector3 center, Vector3 halfSize, const Quaternion& rotation, Vector3 direction,
                            float length, const Filter& filter) {
    return Run({.center = center, .rotation = rotation, .half = halfSize}, direction, length, filter, false);
}

// Boxes first, exact shapes second: Bullet's tree gives those whose bounds meet, and Overlap
// settles which really touch.
std::vector<Ref<Collider>> OverlapAll(const Shape& shape, const Filter& filter) {
    struct Finder final : btBroadphaseAabbCallback {
        const Shape& shape;
        const Filter& filter;
        std::vector<Ref<Collider>> found;
        Finder(const Shape& shape, const Filter& filter) : shape(shape), filter(filter) {}
        bool process(const btBroadphaseProxy* proxy) override {
            if (!Sees(filter, proxy)) return true;
            auto& item = *ItemOf(proxy);
            if (Overlap(shape, item.shape)) found.emplace_back(item.collider);
            return true;
        }
    };
    Update();
    Finder finder(shape, filter);
    auto bounds = BoundsOf(shape);
    QueryWorld().getBroadphase()->aabbTest(ToBullet(bounds.min), ToBullet(bounds.max), finder);
    // The tree's order depends on how it was built; ids make the answer repeatable.
    std::ranges::sort(finder.found, {}, [](auto& collider) { return collider->Id(); });
    return std::move(finder.found);
}

void Step(float seconds) {
    auto hits = MoveLooseBodies(seconds);
    // Loose bodies have moved their colliders by now, so the items must be brought up to date
    // before contacts are told.
    Update();
    TellContacts(std::move(hits));
}

} // namespace platform::physics
