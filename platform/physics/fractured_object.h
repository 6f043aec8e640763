#pragma once

#include <vector>

#include "platform/scene/component.h"

namespace platform {

class RigidBody;

// The pieces of a prop that can burst. They hang, switched off, below the whole prop, and take its place when something
// strikes it. Each kinematic RigidBody with a collider below this object is a chunk:
//
//     {"name": "Vase", "tag": "Breakable", "BoxCollider": {}, "MeshRenderer": {...}, "children": [
//         {"name": "Pieces", "active": false, "FracturedObject": {}, "children": [
//             {"MeshRenderer": {...}, "BoxCollider": {...}, "RigidBody": {"isKinematic": true}}, ...
//         ]}
//     ]}
class FracturedObject : public Component {
public:
    // Those of a prop, or null when it has none.
    static Ref<FracturedObject> Of(const SceneObject& prop);
    // The whole prop is no longer seen, felt or walked around. What hangs below it stays.
    static void HideWhole(const SceneObject& prop);

    std::vector<Ref<RigidBody>> Chunks() const;

    // Shows the chunks and sets them free. Each flies away from the point (in the world) with an impulse of `force`.
    // Only once: what lies in pieces doesn't burst again.
    void Explode(Vector3 point, float force);
    // The chunks stay where they are from now on, and nothing runs into them.
    void Freeze();

    FIELDS_OF(FracturedObject, Component)

private:
    bool exploded_ = false;
};

} // namespace platform
