/*
 * Simulates the loose bodies in a Bullet world of their own, which the first LooseBody creates and
 * the last one takes down. Each step brings the bodies in line with the scene, links them by their
 * joints, copies nearby solids out of the query world as obstacles, advances Bullet, writes the
 * poses back and gathers the contacts. Bodies and obstacles lead back to slots in the shared
 * items, so Update() has to run before those are read.
 */
#include "platform/physics/loose_bodies.h"

#include <algorithm>
#include <map>

#include "platform/physics/joint.h"
#include "platform/scene/layers.h"
#include "platform/scene/object.h"

namespace platform::physics {
namespace {

const btVector3 Gravity(0, -9.81f, 0);

// A solid near a loose body. Shares the shape of its collider, which may go before it.
struct Obstacle {
    std::shared_ptr<btConvexShape> shape;
    btCollisionObject object;
    bool near = false;
};

struct LayerFilter final : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
};

// Member order matters: the world keeps pointers to the members above it. Those below die before
// it, so the destructor takes the obstacles out first.
struct LooseWorld {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    LayerFilter filter;
    std::map<uint64_t, Obstacle> obstacles; // by the activation of their items
    std::vector<LooseBody*> bodies;
    std::map<Joint*, std::unique_ptr<btConeTwistConstraint>> links;

    LooseWorld() {
        world.setGravity(Gravity);
        broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    }
    ~LooseWorld() {
        for (auto& [activation, obstacle] : obstacles) world.removeCollisionObject(&obstacle.object);
    }
};

std::unique_ptr<LooseWorld> loose;
std::vector<Joint*> joints; // that are switched on

// The world holds a bare pointer to each constraint, so it must drop it before the erase frees it.
void RemoveLinks(auto&& which) {
    std::erase_if(loose->links, [&](auto& entry) {
        if (!which(entry)) return false;
        loose->world.removeConstraint(entry.second.get());
        return true;
    });
}

} // namespace

LooseBody::LooseBody(RigidBody& owner)
    : owner(owner), body(btRigidBody::btRigidBodyConstructionInfo(owner.mass, nullptr, shape.get(), {1, 1, 1})) {
    if (!loose) loose = std::make_unique<LooseWorld>();
    loose->bodies.push_back(this);
    // Marks a body; obstacles have a null user pointer and their slot as user index.
    body.setUserPointer(this);
    Refresh();
    loose->world.addRigidBody(&body);
    // Adding a body gives it the world's gravity, so its own setting has to follow.
    ApplyGravity();
}

// Links go first, as they refer to the body. The last body to go takes the world and its obstacles
// with it.
LooseBody::~LooseBody() {
    RemoveLinks([&](auto& entry) {
        return &entry.second->getRigidBodyA() == &body || &entry.second->getRigidBodyB() == &body;
    });
    loose->world.removeRigidBody(&body);
    std::erase(loose->bodies, this);
    if (loose->bodies.empty()) loose.reset();
}

void LooseBody::Refresh() {
    Update();
    std::vector<Part> now;
    CollectParts(owner.gameObject()->place(), now);
    // UpdateTwin makes a new shape when a collider's size changes, so comparing pointers finds
    // that too.
    auto same = [](const Part& a, const Part& b) { return a.activation == b.activation && a.shape == b.shape; };
    if (!std::ranges::equal(now, parts, same)) {
        parts = std::move(now);
        Rebuild();
    }
    // Without a move by the game the body keeps the pose the simulation gave it. Rebuild sets the
    // mark as well, since the centre may have shifted.
    if (!placed) return;
    placed = false;
    auto& place = owner.gameObject()->place();
    // Bullet's origin is the centre of mass: an unturned object at height 2 whose centre is (0, 1,
    // 0) puts its body at height 3.
    body.setWorldTransform(ToBullet(place.position() + place.rotation() * center, place.rotation()));
    body.setInterpolationWorldTransform(body.getWorldTransform());
    body.activate();
}

// Walks down from the owner in a fixed order: components, then children. An object below with its
// own RigidBody ends the walk there, with all beneath it.
void LooseBody::CollectParts(Transform& at, std::vector<Part>& found) {
    if (auto other = at.gameObject()->GetComponent<RigidBody>(); other && other != &owner) return; // a body of its own
    for (auto* component : at.gameObject()->Components())
        if (auto* collider = dynamic_cast<Collider*>(component))
            if (int slot = collider->Slot(); slot >= 0) {
                auto& item = items[static_cast<size_t>(slot)];
                if (!item.trigger && item.twin) found.push_back({item.activation, slot, item.twin->shape});
            }
    for (auto* child : at.Children()) CollectParts(*child, found);
}

// The centre of mass is the middle of the bounds around all parts, however they are spread: parts
// spanning heights 0 to 1 and 1 to 3 give 1.5. With no parts it is the object's position.
void LooseBody::Rebuild() {
    Bounds around{Vector3{1e9f}, Vector3{-1e9f}};
    for (auto& part : parts) {
        auto& bounds = items[static_cast<size_t>(part.slot)].bounds;
        around = {glm::min(around.min, bounds.min), glm::max(around.max, bounds.max)};
    }
    auto& place = owner.gameObject()->place();
    Vector3 middle = parts.empty() ? place.position() : (around.min + around.max) / 2.f;
    auto into = glm::inverse(place.rotation());
    center = into * (middle - place.position());

    auto compound = std::make_unique<btCompoundShape>();
    // Child n of the compound is parts[n]; SlotOf needs this to get from a contact to its
    // collider.
    for (auto& part : parts) {
        auto& at = items[static_cast<size_t>(part.slot)].shape;
        compound->addChildShape(ToBullet(into * (at.center - middle), into * at.rotation), part.shape.get());
    }
    btVector3 inertia(owner.mass, owner.mass, owner.mass);
    if (!parts.empty()) compound->calculateLocalInertia(owner.mass, inertia);
    // The body must point to the new compound before the old one is freed below.
    body.setCollisionShape(compound.get());
    body.setMassProps(owner.mass, inertia);
    body.updateInertiaTensor();
    shape = std::move(compound);
    placed = true;
}

void LooseBody::MoveObject() {
    auto& at = body.getWorldTransform();
    auto rotation = FromBullet(at.getRotation());
    auto& place = owner.gameObject()->place();
    place.SetPosition(FromBullet(at.getOrigin()) - rotation * center);
    place.SetRotation(rotation);
    place.position(); // reading it lets the next change be noticed
    // Changing the pose can set this through OnPoseChange. It is cleared last, or the next Refresh
    // would take this for a move by the game.
    placed = false;
}

void LooseBody::ApplyGravity() { body.setGravity(owner.useGravity ? Gravity : btVector3(0, 0, 0)); }

namespace {

int LayerOf(const btBroadphaseProxy* proxy) {
    auto* object = static_cast<const btCollisionObject*>(proxy->m_clientObject);
    auto* body = static_cast<const LooseBody*>(object->getUserPointer());
    return body ? body->owner.gameObject()->layer() : ItemOf(object)->layer;
}

bool IsBody(const btBroadphaseProxy* proxy) {
    return static_cast<const btCollisionObject*>(proxy->m_clientObject)->getUserPointer();
}

// One side is enough: a loose body on layer 3 meets a solid on layer 5 if blockedBy[3] has 5. Two
// obstacles never pair, as neither is a body.
bool LayerFilter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
    auto& rules = layers::GetRules();
    int layerA = LayerOf(a), layerB = LayerOf(b);
    return (IsBody(a) && layers::Has(rules.blockedBy[layerA], layerB)) ||
           (IsBody(b) && layers::Has(rules.blockedBy[layerB], layerA));
}

// Two bodies are held together while both are loose.
void LinkBodies() {
    for (auto* joint : joints) {
        auto own = joint->gameObject()->GetComponent<RigidBody>();
        auto *a = own ? own->Loose() : nullptr, *b = joint->other ? joint->other->Loose() : nullptr;
        if (!a || !b || a == b || loose->links.contains(joint)) continue;
        auto place = joint->transform();
        Vector3 anchor = place->TransformPoint(joint->anchor);
        Vector3 along = FromBullet(a->body.getCenterOfMassPosition()) - anchor; // twists about the line to its middle
        auto direction = Length(along) > 1e-3f ? Normalize(along) : Right;
        // The constraint twists about the x axis of its frame, so Right is turned onto that line.
        btTransform at(shortestArcQuat(ToBullet(Right), ToBullet(direction)), ToBullet(anchor));
        // Both frames describe the same place in the world, which makes the present pose the one
        // that swing and twist are measured from.
        auto inA = a->body.getWorldTransform().inverse() * at, inB = b->body.getWorldTransform().inverse() * at;
        auto link = std::make_unique<btConeTwistConstraint>(a->body, b->body, inA, inB);
        float swing = glm::radians(joint->swing);
        link->setLimit(swing, swing, glm::radians(joint->twist));
        loose->world.addConstraint(link.get(), true);
        loose->links.emplace(joint, std::move(link));
    }
}

// The solids around the loose bodies, but for those that are part of one.
void FindObstacles() {
    struct Finder final : btBroadphaseAabbCallback {
        std::vector<uint64_t> parts; // activations
        bool process(const btBroadphaseProxy* proxy) override {
            auto* item = ItemOf(proxy);
            if (!item || item->trigger || std::ranges::binary_search(parts, item->activation)) return true;
            auto [at, isNew] = loose->obstacles.try_emplace(item->activation);
            auto& obstacle = at->second;
            obstacle.near = true;
            auto& [shape, half, radius, twin] = *item->twin;
            bool stands = obstacle.object.getWorldTransform() == twin.getWorldTransform();
            if (!isNew && obstacle.shape == shape && stands) return true;
            obstacle.shape = shape;
            obstacle.object.setCollisionShape(obstacle.shape.get());
            obstacle.object.setWorldTransform(twin.getWorldTransform());
            obstacle.object.setUserIndex(twin.getUserIndex());
            if (isNew) loose->world.addCollisionObject(&obstacle.object);
            changed = true;
            return true;
        }
        bool changed = false;
    } finder;

    for (auto* body : loose->bodies)
        for (auto& part : body->parts) finder.parts.push_back(part.activation);
    std::ranges::sort(finder.parts);
    for (auto& [activation, obstacle] : loose->obstacles) obstacle.near = false;
    for (auto* body : loose->bodies) {
        btVector3 min, max;
        body->body.getAabb(min, max);
        // Half a metre on each side plus the way of a tenth of a second: falling at 10 m/s reaches
        // 1.5 m up and down, 0.5 m sideways.
        btVector3 way = body->body.getLinearVelocity().absolute() * 0.1f + btVector3(0.5f, 0.5f, 0.5f);
        QueryWorld().getBroadphase()->aabbTest(min - way, max + way, finder);
    }
    for (auto at = loose->obstacles.begin(); at != loose->obstacles.end();) {
        if (at->second.near) {
            ++at;
            continue;
        }
        loose->world.removeCollisionObject(&at->second.object);
        at = loose->obstacles.erase(at);
        finder.changed = true;
    }
    if (finder.changed) // what rests may have lost its ground
        for (auto* body : loose->bodies) body->body.activate();
}

void MoveObjects() {
    auto depth = [](const LooseBody* body) {
        int levels = 0;
        for (auto at = body->owner.transform()->parent(); at; at = at->parent()) ++levels;
        return std::pair(levels, body->owner.Id());
    };
    // If one is awake, all are written back: a moved parent carries resting children along, and
    // they must return to their own place.
    if (std::ranges::none_of(loose->bodies, [](auto* body) { return body->body.isActive(); })) return;
    std::ranges::sort(loose->bodies, {}, depth); // parents first, as they take their children along
    for (auto* body : loose->bodies) body->MoveObject();
}

// Obstacles store their slot; for a body the child index picks the part. Indices out of range are
// clamped: of three parts, -1 gives the first and 7 the last.
int SlotOf(const btCollisionObject* object, int part) {
    auto* body = static_cast<const LooseBody*>(object->getUserPointer());
    if (!body) return object->getUserIndex();
    return body->parts[std::clamp<size_t>(static_cast<size_t>(std::max(part, 0)), 0, body->parts.size() - 1)].slot;
}

// One entry per ordered pair of colliders, with all its points, even when several manifolds hold
// them.
std::vector<SolidContact> FindHits() {
    std::vector<SolidContact> hits;
    for (int i = 0; i < loose->dispatcher.getNumManifolds(); ++i) {
        auto* manifold = loose->dispatcher.getManifoldByIndexInternal(i);
        for (int j = 0; j < manifold->getNumContacts(); ++j) {
            auto& point = manifold->getContactPoint(j);
            // Bullet also keeps points across a gap; up to 1 cm counts as touching, and overlap is
            // negative.
            if (point.getDistance() > 0.01f) continue; // only near
            int a = SlotOf(manifold->getBody0(), point.m_index0), b = SlotOf(manifold->getBody1(), point.m_index1);
            auto known = std::ranges::find_if(hits, [&](auto& hit) { return hit.slotA == a && hit.slotB == b; });
            if (known == hits.end()) known = hits.insert(hits.end(), {a, b, {}});
            known->points.push_back({FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB)});
        }
    }
    return hits;
}

} // namespace

void AddJoint(Joint& joint) { joints.push_back(&joint); }

void RemoveJoint(Joint& joint) {
    std::erase(joints, &joint);
    if (loose) RemoveLinks([&](auto& entry) { return entry.first == &joint; });
}

// Links and obstacles are worked out from the refreshed bodies, so the order of these calls
// matters.
std::vector<SolidContact> MoveLooseBodies(float seconds) {
    if (!loose) return {};
    Update();
    for (auto* body : loose->bodies) body->Refresh();
    LinkBodies();
    FindObstacles();
    // Zero substeps makes Bullet take one step of exactly this length.
    loose->world.stepSimulation(seconds, 0);
    MoveObjects();
    return FindHits();
}

} // namespace platform::physics
