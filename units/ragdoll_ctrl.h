#pragma once

#include <vector>

#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace platform {
class RigidBody;
}

namespace Tessar {

class Unit;

// Hands a unit's model over from its animator to physics, and back.
class RagdollCtrl {
public:
    explicit RagdollCtrl(platform::Ref<Unit> owner) : Owner(owner) {}
    void Init(); // finds the bodies, which stay still at first
    bool HasRagdoll() const { return !rigidbodies.empty(); }
    bool IsOn() const { return activeRagdoll; }
    void Enable(bool enable);               // off: the model stands again as it did when it was switched on
    void AddForce(platform::Vector3 force); // to every body
    platform::Vector3 Place() const;        // on the ground, where a limp body has flown; else where the unit is

    platform::Ref<Unit> Owner;

private:
    struct Body {
        explicit Body(platform::Ref<platform::RigidBody> body) : body(body) {}
        platform::Ref<platform::RigidBody> body;
        platform::Vector3 position, eulerAngles, scale; // local, that it returns to
    };
    static void SetSolid(const Body& body, bool on);
    static void Remember(Body& body);

    bool activeRagdoll = false;
    std::vector<Body> rigidbodies;
};

} // namespace Tessar
