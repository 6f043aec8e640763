#pragma once
// Looking for colliders. Everything is seen as it stands at that moment, moves of this very frame included.
// Triggers on moving layers (bullets) are never seen.

#include <optional>
#include <vector>

#include "platform/physics/collider.h"

namespace platform::physics {

struct Filter {
    uint32_t layers = ~0u; // a bit for each, see layers::Set
    bool triggers = false; // also trigger volumes
    bool atStart = false;  // also what the ray or the swept shape already touches where it starts
};

struct Hit {
    Ref<Collider> collider;
    Vector3 point{0};
    Vector3 normal{0};  // of the collider, out of it; against the way for hits at the start
    float distance = 0; // travelled up to the hit; 0 at the start
};

// The nearest hit. Directions need no unit length; one without any length hits nothing.
std::optional<Hit> Raycast(Vector3 origin, Vector3 direction, float length, const Filter& filter = {});
std::optional<Hit> SphereCast(Vector3 center, float radius, Vector3 direction, float length, const Filter& filter = {});

// All of them, sorted by distance, then age.
std::vector<Hit> RaycastAll(Vector3 origin, Vector3 direction, float length, const Filter& filter = {});
std::vector<Hit> BoxCastAll(Vector3 center, Vector3 halfSize, const Quaternion& rotation, Vector3 direction,
                            float length, const Filter& filter = {});

// What touches a shape, sorted by age.
std::vector<Ref<Collider>> OverlapAll(const Shape& shape, const Filter& filter = {});

// For the engine: simulates the loose bodies, then tells the contacts.
void Step(float seconds);
void Reset();

} // namespace platform::physics
