/*
 * Starts a camera shake by setting a trigger on its animator.
 */
#include "app/camera_shake.h"

namespace Tessar {

void CameraShake::ShakeCamera() { CamerShakeAnimator->SetTrigger("CameraShakeTrigger"); }

} // namespace Tessar

RECORD(Tessar::CameraShake)
