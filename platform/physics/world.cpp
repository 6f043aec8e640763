/*
 * Keeps an item for each registered collider, and a Bullet twin for those that queries may see.
 * Add and MarkChanged only queue a slot; Update later reads the collider's shape, layer and
 * trigger state and passes them on to the grid and the twin. Remove takes effect at once. Code
 * that reads items or the query world has to run Update first.
 */
#include "platform/physics/world.h"

#include <optional>

#include "platform/physics/bullet.h"
#include "platform/physics/contacts.h"
#include "platform/physics/grid.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "platform/scene/object.h"

namespace platform::physics {

Item::Item() = default;
Item::Item(Item&&) noexcept = default;
Item& Item::operator=(Item&&) noexcept = default;
Item::~Item() = default;

// Slots index this and stay valid; references don't, since Add may move the storage.
std::vector<Item> items;

namespace {

struct BulletWorld {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btCollisionWorld world{&dispatcher, &broadphase, &configuration};
    BulletWorld() {
        // UpdateTwin sets each box itself, so Bullet needn't go over all objects.
        world.setForceUpdateAllAabbs(false);
        broadphase.m_deferedcollide = true; // looks for pairs only when asked, which is never
    }
};

std::vector<int> freeSlots, changed;
uint64_t activations = 0;
std::optional<BulletWorld> bullet;

void DropTwin(Item& item) {
    if (!item.twin) return;
    bullet->world.removeCollisionObject(&item.twin->object);
    item.twin.reset();
}

void UpdateTwin(Item& item, int slot) {
    bool isNew = !item.twin;
    if (isNew) item.twin = std::make_unique<Twin>();
    auto& twin = *item.twin;
    // A new size gets a new shape instead of altering the old, which loose bodies and obstacles
    // may share. They notice the change by the pointer.
    if (!twin.shape || twin.half != item.shape.half || twin.radius != item.shape.radius) {
        twin.shape = MakeBulletShape(item.shape);
        twin.half = item.shape.half;
        twin.radius = item.shape.radius;
        twin.object.setCollisionShape(twin.shape.get());
    }
    twin.object.setWorldTransform(ToBullet(item.shape.center, item.shape.rotation));
    if (isNew) {
        twin.object.setUserIndex(slot);
        QueryWorld().addCollisionObject(&twin.object, 1, 0); // no mask, so that Bullet looks for no pairs
    } else {
        bullet->broadphase.setAabb(twin.object.getBroadphaseHandle(), ToBullet(item.bounds.min),
                                   ToBullet(item.bounds.max), &bullet->dispatcher);
    }
}

} // namespace

btCollisionWorld& QueryWorld() {
    if (!bullet) bullet.emplace();
    return bullet->world;
}

std::shared_ptr<btConvexShape> MakeBulletShape(const Shape& shape) {
    if (shape.radius <= 0) {
        auto box = std::make_shared<btBoxShape>(ToBullet(shape.half));
        box->setMargin(std::min(box->getMargin(), 0.004f)); // by this much its corners are rounded
        return box;
    }
    // Bullet's capsule height runs between the centres of its caps: radius 0.5 and half.y 1 give
    // 2, and 3 from end to end.
    if (shape.half.y > 0) return std::make_shared<btCapsuleShape>(shape.radius, 2 * shape.half.y);
    return std::make_shared<btSphereShape>(shape.radius);
}

int Add(Collider& collider) {
    int slot = static_cast<int>(items.size());
    if (freeSlots.empty()) {
        items.emplace_back();
    } else {
        slot = freeSlots.back();
        freeSlots.pop_back();
    }
    auto& item = items[static_cast<size_t>(slot)];
    item.collider = &collider;
    // Rises with each Add and isn't reused like the slot, so it tells a new collider from the one
    // before it. 0 marks a free slot.
    item.activation = ++activations;
    MarkChanged(slot);
    return slot;
}

void Remove(int slot) {
    auto& item = items[static_cast<size_t>(slot)];
    grid::Remove(slot);
    DropTwin(item);
    item.collider = nullptr;
    item.activation = 0;
    freeSlots.push_back(slot);
}

void MarkChanged(int slot) {
    auto& item = items[static_cast<size_t>(slot)];
    if (item.changed) return;
    item.changed = true;
    changed.push_back(slot);
}

void Update() {
    if (changed.empty()) return;
    auto& rules = layers::GetRules();
    for (int slot : changed) {
        auto& item = items[static_cast<size_t>(slot)];
        item.changed = false;
        // Removed after it was marked. If the slot was taken again meanwhile, this one entry
        // serves the new collider.
        if (!item.collider) continue;
        item.shape = item.collider->WorldShape();
        item.bounds = BoundsOf(item.shape);
        item.trigger = item.collider->isTrigger;
        // Wraps the number into the tables' range, which works while layers::Count is a power of
        // two.
        item.layer = item.collider->gameObject()->layer() & (layers::Count - 1);
        item.touches = rules.touches[item.layer];
        item.moves = layers::Has(rules.moving, item.layer);
        grid::Place(slot);
        // A trigger on a moving layer stays in the grid but is out of sight for queries.
        if (item.trigger && item.moves) DropTwin(item);
        else UpdateTwin(item, slot);
    }
    changed.clear();
}

void Reset() {
    ResetContacts();
    grid::Reset();
    // Twins must leave while the Bullet world still stands.
    for (auto& item : items) DropTwin(item);
    items.clear();
    freeSlots.clear();
    changed.clear();
    activations = 0;
    bullet.reset();
}

} // namespace platform::physics
