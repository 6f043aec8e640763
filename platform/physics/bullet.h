/*
 * Converts vectors, rotations and poses between the platform's types and Bullet's, and leads from
 * Bullet's objects back to the items they stand for.
 */
#pragma once
// The bridge to Bullet, for the .cpp files of this folder.

#include <btBulletCollisionCommon.h>

#include "platform/physics/world.h"

namespace platform::physics {

inline btVector3 ToBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(Vector3 position, const Quaternion& rotation) {
    return btTransform(ToBullet(rotation), ToBullet(position));
}
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
// The platform's quaternion takes w first, Bullet's takes it last.
inline Quaternion FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

struct Twin {
    std::shared_ptr<btConvexShape> shape;
    Vector3 half{0}; // as the shape was made
    float radius = 0;
    btCollisionObject object;
};

// The user index holds the slot in `items`; a negative one means that no item belongs to the
// object.
inline Item* ItemOf(const btCollisionObject* object) {
    int slot = object->getUserIndex();
    return slot >= 0 ? &items[static_cast<size_t>(slot)] : nullptr;
}
inline Item* ItemOf(const btBroadphaseProxy* proxy) {
    return ItemOf(static_cast<const btCollisionObject*>(proxy->m_clientObject));
}

} // namespace platform::physics
