#pragma once

#include <cstdint>

#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace platform {
struct Camera;
class CharacterController;
class Transform;
} // namespace platform

namespace Tessar {

// Angles are degrees unless the name says radian. Only Flat, DistanceXZ and RoundToInt are in use so far.
struct MathUtils {
    static constexpr float POS_SCALE = 0.01f; // positions of the server are hundredths of a unit
    static constexpr int POS_SCALE2SERVER = 100;

    static float to180(float angleValue);                            // within [-180, 180]
    static platform::Vector3 toMinAngle(platform::Vector3 angleVec); // to180 of each part
    static float GetEasyAngle(float angle);                          // within [0, 360)
    static float GetEasyRadian(float radian);                        // within [0, 2 pi]

    // Whether an angle, or the direction from point 1 to point 2, lies in an arc. The arc may cross 0.
    static bool IsInArc(float angle, float lborder, float rborder);
    static bool IsInArc(float x1, float y1, float lborder, float rborder, float x2, float y2);
    static bool IsInArcFOV(float x1, float y1, float FOV, float Orientation, float x2, float y2);

    static float Distance(platform::Vector3 p1, platform::Vector3 p2);
    static float Distance(float x1, float y1, float x2, float y2);
    static platform::Vector3 Flat(platform::Vector3 v) { return {v.x, 0, v.z}; } // along the ground
    static float DistanceXZ(platform::Vector3 pos1, platform::Vector3 pos2);

    // Facings: radians in the ground plane, from x towards z.
    static float GroundAngle(platform::Vector3 from, platform::Vector3 to);
    static float TurnTo(float from, float to, float turnSpeed, float time); // turnSpeed: degrees a second
    static platform::Vector3 RotateRootMotion(float facing, platform::Vector3 motion);
    static float RotationToFacing(platform::Vector3 rotation);

    // The server's fixed-point numbers.
    static int64_t PackFloat(float f);
    static float UpackFloat(int64_t val);
    static platform::Vector3 UpackVec3(int64_t xPos, int64_t yPos, int64_t zPos);
    static float UnpackTimeFloat(int64_t val); // milliseconds to seconds

    static int RoundToInt(float value); // halves away from zero

    static bool IsTransformActive(platform::Ref<platform::Transform> transform); // by its own switch, and not put away
    static bool CheckGround(platform::Vector3 pos, platform::Ref<platform::CharacterController> controller); // below it
    static bool IsInCamera(platform::Vector3 worldPos, platform::Ref<platform::Camera> camera = nullptr); // or the main
};

} // namespace Tessar
