/*
 * Spins its object at a rate independent of the frame rate.
 */
#include "foundation/fixed_speed_rotate.h"

#include "platform/core/time.h"
#include "platform/scene/transform.h"

namespace Tessar {

void FixedSpeedRotate::OnFrame() {
    // The default 360 gives 1440 degrees a second, or 24 in a frame of 1/60 second.
    float degrees = static_cast<float>(speed) * 4 * platform::time::Delta();
    transform()->Rotate({0, 0, degrees}, relativeTo == Space::Self);
}

} // namespace Tessar

RECORD(Tessar::FixedSpeedRotate)
