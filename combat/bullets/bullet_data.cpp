/*
 * Holds the RECORD lines of the bullet structs that declare their fields.
 */
#include "combat/bullets/bullet_data.h"

RECORD(Tessar::BulletFollowData)
RECORD(Tessar::BulletFirePointEffect)
RECORD(Tessar::BulletPathCreateData)
RECORD(Tessar::BulletGroupData)
RECORD(Tessar::BulletCurveData)
