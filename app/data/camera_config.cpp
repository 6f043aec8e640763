/*
 * Applies RECORD to the view settings and the shake asset.
 */
#include "app/data/camera_config.h"

RECORD(Tessar::CameraViewCfg)
RECORD(Tessar::ScreenShakeNoise)
