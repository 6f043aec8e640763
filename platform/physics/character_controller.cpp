#include "platform/physics/character_controller.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/physics/bullet.h"
#include "platform/scene/layers.h"
#include "platform/scene/object.h"

namespace platform {

using namespace physics;

namespace {
std::vector<CharacterController*> controllers; // that are switched on

// What moves ran into and what can be in their way. Both keep their memory from one move to the next. A hit handler may
// move controllers in turn: a move's hits are those above where it began, and it takes them away again at its end.
std::vector<ControllerHit> hits;
std::vector<CharacterController*> others;

constexpr float Tolerance = 0.002f;  // overlaps up to this depth are left alone
constexpr float LeastWay = 1e-6f;    // a shorter one has no direction that can be told
constexpr float LeastFacing = 0.01f; // a surface this much along the way doesn't stop a move

Shape CapsuleOf(const CharacterController& controller, float thinner) {
    auto& place = controller.gameObject()->place();
    Vector3 scale = glm::abs(place.lossyScale());
    float radius = controller.radius * std::max(scale.x, scale.z);
    float straight = std::max(0.f, controller.height * scale.y / 2 - radius);
    return {place.TransformPoint(controller.center), {}, {0, straight, 0}, std::max(radius - thinner, 0.01f)};
}
} // namespace

// One call of Move. The capsule that is swept is thinner than the controller by its skin, and stops where the full one
// touches.
class ControllerMove {
public:
    explicit ControllerMove(CharacterController& controller)
        : controller_(controller), layers_(layers::GetRules().blockedBy[controller.gameObject()->layer()]),
          full_(CapsuleOf(controller, 0)), thin_(CapsuleOf(controller, controller.skin)), at_(full_.center),
          capsule_(thin_.radius, 2 * thin_.half.y) {
        others.clear();
        for (auto* other : controllers)
            if (other != &controller && other->detectCollisions && layers::Has(layers_, other->gameObject()->layer()))
                others.push_back(other);
    }

    void Run(Vector3 offset) {
        PushOut();
        Vector3 flat{offset.x, 0, offset.z};
        if (Length(flat) > LeastWay) MoveFlat(flat);
        if (std::abs(offset.y) > LeastWay) {
            Vector3 way{0, offset.y, 0};
            auto hit = Sweep(way);
            at_ += way * hit.part;
            Note(hit);
        }
    }

    Vector3 Moved() const { return at_ - full_.center; }
    const size_t firstHit = hits.size();

private:
    struct Stop {
        float part = 1; // of the way that is free
        Vector3 point{0}, normal{0};
        Item* item = nullptr; // null when free, or when another controller is in the way
        bool blocked = false;
    };

    bool Blocks(const Item* item) const {
        return item && !item->trigger && layers::Has(layers_, item->layer) &&
               !std::ranges::any_of(controller_.ignored_, [&](auto& ignored) { return ignored == item->collider; }) &&
               !item->collider->transform()->IsChildOf(controller_.transform());
    }

    void Note(const Stop& stop) {
        if (!stop.item) return;
        Ref<Collider> collider = stop.item->collider;
        for (size_t i = firstHit; i < hits.size(); ++i)
            if (hits[i].collider == collider) return;
        hits.push_back({collider, stop.point, stop.normal});
    }

    // How far the capsule can go from where it is.
    Stop Sweep(Vector3 way) const {
        struct Callback final : btCollisionWorld::ConvexResultCallback {
            const ControllerMove& move;
            btVector3 direction;
            Stop stop;
            Callback(const ControllerMove& move, Vector3 direction) : move(move), direction(ToBullet(direction)) {}
            bool needsCollision(btBroadphaseProxy* proxy) const override { return move.Blocks(ItemOf(proxy)); }
            btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool) override {
                bool slides = result.m_hitNormalLocal.dot(direction) > -LeastFacing;
                if (slides) return m_closestHitFraction;
                stop.point = FromBullet(result.m_hitPointLocal);
                stop.normal = FromBullet(result.m_hitNormalLocal);
                stop.item = ItemOf(result.m_hitCollisionObject);
                stop.blocked = true;
                return m_closestHitFraction = result.m_hitFraction;
            }
        };

        float length = Length(way), skin = controller_.skin;
        Vector3 direction = way / length, end = at_ + way + direction * skin;
        Callback callback(*this, direction);
        auto from = ToBullet(at_, {}), to = ToBullet(end, {});
        QueryWorld().convexSweepTest(&capsule_, from, to, callback);
        for (auto* other : others) {
            auto shape = CapsuleOf(*other, other->skin);
            btCapsuleShape capsule(shape.radius, 2 * shape.half.y);
            btCollisionObject object;
            object.setCollisionShape(&capsule);
            object.setUserIndex(-1);
            btCollisionWorld::objectQuerySingle(&capsule_, from, to, &object, &capsule, ToBullet(shape.center, {}),
                                                callback, 0);
        }
        auto stop = callback.stop;
        if (!stop.blocked) return stop;
        float facing = std::max(-glm::dot(stop.normal, direction), 0.1f);
        float free = callback.m_closestHitFraction * (length + skin) - skin / facing;
        stop.part = std::clamp(free / length, 0.f, 1.f);
        return stop;
    }

    // The highest ground that it can step on from there, with a little to spare for rounding.
    float StepTop(Vector3 center) const {
        return center.y - full_.half.y - full_.radius + controller_.stepOffset + 0.02f;
    }
    bool IsWalkable(Vector3 normal) const { return normal.y >= std::cos(glm::radians(controller_.slopeLimit)) - 1e-4f; }

    // The first solid on a straight line. One that holds the start doesn't count.
    struct Ray final : btCollisionWorld::ClosestRayResultCallback {
        const ControllerMove& move;
        Ray(const ControllerMove& move, Vector3 from, Vector3 to)
            : ClosestRayResultCallback(ToBullet(from), ToBullet(to)), move(move) {
            QueryWorld().rayTest(m_rayFromWorld, m_rayToWorld, *this);
        }
        bool needsCollision(btBroadphaseProxy* proxy) const override { return move.Blocks(ItemOf(proxy)); }
    };

    // Out of solids that have come to where it stands, each time out of the deepest one, by the shortest way. Where
    // there is no room for it, it rather stays in one than leaves through a wall.
    void PushOut() {
        struct Callback final : btCollisionWorld::ContactResultCallback {
            const ControllerMove& move;
            float depth = 0;
            btVector3 out{0, 0, 0};
            explicit Callback(const ControllerMove& move) : move(move) {}
            bool needsCollision(btBroadphaseProxy* proxy) const override { return move.Blocks(ItemOf(proxy)); }
            btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                                     const btCollisionObjectWrapper*, int, int) override {
                if (-point.getDistance() <= depth) return 0;
                depth = -point.getDistance();
                bool isOurs = a->getCollisionObject()->getUserIndex() < 0;
                out = point.m_normalWorldOnB * (isOurs ? depth + Tolerance : -depth - Tolerance);
                return 0;
            }
        };
        btCapsuleShape capsule(full_.radius - Tolerance, 2 * full_.half.y); // so that the ground isn't even looked at
        btCollisionObject object;
        object.setCollisionShape(&capsule);
        object.setUserIndex(-1);
        for (int round = 0; round < 4; ++round) {
            object.setWorldTransform(ToBullet(at_, {}));
            Callback callback(*this);
            QueryWorld().contactTest(&object, callback);
            Vector3 next = at_ + FromBullet(callback.out);
            if (callback.out.isZero() || Ray(*this, at_, next).hasHit()) return;
            at_ = next;
        }
    }

    // What slides well gets there. Else it tries once more from a step higher, and comes down on the step.
    void MoveFlat(Vector3 way) {
        Vector3 start = at_;
        Slide(way, true);
        auto progress = [&] { return glm::dot(at_ - start, way) / glm::dot(way, way); };
        float reached = progress();
        if (reached > 0.99f || !metStep_ || controller_.stepOffset <= 0) return;

        Vector3 slid = at_;
        at_ = start;
        Vector3 lift{0, controller_.stepOffset, 0};
        lift *= Sweep(lift).part;
        if (lift.y <= 0) return void(at_ = slid);
        at_ += lift;
        Slide(way, false);
        auto ground = Sweep(-lift);
        at_ -= lift * ground.part;
        if (progress() <= reached + 0.001f || !ground.blocked || !IsStep(start, ground, way)) at_ = slid;
    }

    // The round end of the capsule rests on the edge of a step at a slant, so the ground right behind the edge counts.
    bool IsStep(Vector3 start, const Stop& ground, Vector3 way) const {
        Vector3 above = ground.point + Normalize(way) * 0.02f + Vector3{0, 0.1f, 0};
        Ray ray(*this, above, above - Vector3{0, 0.2f, 0});
        return ray.hasHit() && ray.m_hitPointWorld.y() <= StepTop(start) &&
               IsWalkable(FromBullet(ray.m_hitNormalWorld));
    }

    // Along walls, and up slopes if it may climb.
    void Slide(Vector3 way, bool climbs) {
        Vector3 left = way, firstWall{0};
        for (int round = 0; round < 4 && Length(left) > 1e-4f; ++round) {
            auto stop = Sweep(left);
            at_ += left * stop.part;
            if (!stop.blocked) return;
            if (climbs) Note(stop);
            metStep_ |= stop.item && stop.item->bounds.max.y <= StepTop(at_);
            left *= 1 - stop.part;

            Vector3 slope = stop.normal;
            if (climbs && IsWalkable(slope)) { // keeps its way over the ground and rises with it
                left.y = -(slope.x * left.x + slope.z * left.z) / slope.y;
                continue;
            }
            Vector3 wall = Normalize(Vector3{slope.x, 0, slope.z});
            left.y = 0;
            left -= wall * std::min(glm::dot(left, wall), 0.f);
            if (firstWall != Vector3{} && glm::dot(left, firstWall) < -1e-5f) return; // held in a corner
            firstWall = wall;
            if (glm::dot(left, way) <= 0) return;
        }
    }

    CharacterController& controller_;
    uint32_t layers_; // whose solids block it
    Shape full_, thin_;
    Vector3 at_;           // centre of the capsule
    bool metStep_ = false; // ran into something low enough to step on
    btCapsuleShape capsule_;
};

void CharacterController::OnEnable() { controllers.push_back(this); }
void CharacterController::OnDisable() { std::erase(controllers, this); }

void CharacterController::Move(Vector3 offset) {
    if (!ActiveAndEnabled()) return;
    Update();
    ControllerMove move(*this);
    move.Run(offset);
    if (move.Moved() != Vector3{}) transform()->SetPosition(transform()->position() + move.Moved());
    for (size_t i = move.firstHit; i < hits.size(); ++i) {
        ControllerHit hit = hits[i]; // the list may grow meanwhile
        if (onHit && hit.collider) Guarded("a controller's hit handler", [&] { onHit(hit); });
    }
    hits.resize(move.firstHit);
}

void CharacterController::Ignore(Ref<Collider> collider, bool ignore) {
    std::erase_if(ignored_, [&](auto& known) { return !known || known == collider; });
    if (ignore && collider) ignored_.push_back(collider);
}

} // namespace platform

RECORD(platform::CharacterController)
