/*
 * Lists a joint with the loose-body world for as long as it is enabled.
 */
#include "platform/physics/joint.h"

#include "platform/physics/loose_bodies.h"

namespace platform {

void Joint::OnEnable() { physics::AddJoint(*this); }
void Joint::OnDisable() { physics::RemoveJoint(*this); }

} // namespace platform

RECORD(platform::Joint)
