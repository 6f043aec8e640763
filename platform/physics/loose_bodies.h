#pragma once
// The small world in which loose bodies fall. It is there only while there are any, and holds only the solids near
// them. For the .cpp files of this folder.

#include <btBulletDynamicsCommon.h>

#include "platform/physics/bullet.h"
#include "platform/physics/contacts.h"
#include "platform/physics/rigid_body.h"

namespace platform {
class Joint;
}

namespace platform::physics {

// A RigidBody while physics moves it.
struct LooseBody {
    struct Part { // a collider
        uint64_t activation;
        int slot;
        std::shared_ptr<btConvexShape> shape;
    };
    RigidBody& owner;
    std::vector<Part> parts;
    std::unique_ptr<btCompoundShape> shape = std::make_unique<btCompoundShape>();
    Vector3 center{0}; // of mass, in the object's frame without its scale
    btRigidBody body;
    bool placed = true; // by the game, since the last step

    explicit LooseBody(RigidBody& owner);
    ~LooseBody();

    void ApplyGravity();
    void Refresh();    // brings shape and place in line with the scene
    void MoveObject(); // and the scene in line with them

private:
    void CollectParts(Transform& at, std::vector<Part>& found);
    void Rebuild();
};

void AddJoint(Joint& joint);
void RemoveJoint(Joint& joint);

std::vector<SolidContact> MoveLooseBodies(float seconds); // answers what they hit

} // namespace platform::physics
