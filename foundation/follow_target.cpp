/*
 * Copies the target's world position each frame; without a target the object stays put.
 */
#include "foundation/follow_target.h"

namespace Tessar {

void FollowTarget::OnFrame() {
    if (target) transform()->SetPosition(target->position());
}

} // namespace Tessar

RECORD(Tessar::FollowTarget)
