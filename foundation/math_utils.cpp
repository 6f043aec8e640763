/*
 * Gathers stateless arithmetic for angles, distances, facings and the server's numbers, and a few
 * questions to the scene. The arc checks build on each other: a field of view becomes two borders,
 * two points become a direction, and the plain IsInArc() decides. The facing functions share one
 * convention, so the result of GroundAngle() or RotationToFacing() can go straight into TurnTo()
 * or RotateRootMotion().
 */
#include "foundation/math_utils.h"

#include <cmath>

#include "platform/physics/character_controller.h"
#include "platform/physics/physics.h"
#include "platform/render/camera.h"
#include "platform/scene/object.h"

namespace Tessar {

using platform::Pi;
using platform::Ref;
using platform::Vector3;

namespace {

constexpr float FullTurn = 6.2831855f;

float Direction(float x1, float y1, float x2, float y2) {
    return MathUtils::GetEasyAngle(std::atan2(y2 - y1, x2 - x1) * 180 / Pi);
}

} // namespace

float MathUtils::to180(float angleValue) {
    // 190 becomes -170, while 180 and -180 both stay. The step limit ends the loop for infinity,
    // which subtracting 360 does not change.
    for (int step = 0; step < 1000 && angleValue > 180; ++step) angleValue -= 360;
    for (int step = 0; step < 1000 && angleValue < -180; ++step) angleValue += 360;
    return angleValue;
}

Vector3 MathUtils::toMinAngle(Vector3 angleVec) { return {to180(angleVec.x), to180(angleVec.y), to180(angleVec.z)}; }

float MathUtils::GetEasyAngle(float angle) {
    // fmod() keeps the sign: -390 gives -30, and the next line makes it 330.
    angle = std::fmod(angle, 360.0f);
    if (angle < 0) angle += 360;
    return angle < 360 ? angle : 0; // a tiny negative angle rounds up to 360
}

float MathUtils::GetEasyRadian(float radian) {
    // A full turn stays as it is and does not become 0.
    if (radian >= 0 && radian <= FullTurn) return radian;
    radian = std::fmod(radian, FullTurn);
    return radian < 0 ? radian + FullTurn : radian;
}

bool MathUtils::IsInArc(float angle, float lborder, float rborder) {
    // The arc crosses 0: from 350 to 10, both 355 and 5 lie inside, and 180 does not.
    if (lborder > rborder) return angle > lborder || angle < rborder;
    return lborder <= angle && angle <= rborder;
}

bool MathUtils::IsInArc(float x1, float y1, float lborder, float rborder, float x2, float y2) {
    return IsInArc(Direction(x1, y1, x2, y2), lborder, rborder);
}

bool MathUtils::IsInArcFOV(float x1, float y1, float FOV, float Orientation, float x2, float y2) {
    // Wrapping the borders is what makes an arc across 0 recognisable: facing 10 with a FOV of 60
    // gives 340 and 40.
    return IsInArc(x1, y1, GetEasyAngle(Orientation - FOV / 2), GetEasyAngle(Orientation + FOV / 2), x2, y2);
}

float MathUtils::Distance(Vector3 p1, Vector3 p2) { return platform::Distance(p1, p2); }
float MathUtils::Distance(float x1, float y1, float x2, float y2) { return std::hypot(x2 - x1, y2 - y1); }
float MathUtils::DistanceXZ(Vector3 pos1, Vector3 pos2) { return Distance(pos1.x, pos1.z, pos2.x, pos2.z); }

float MathUtils::GroundAngle(Vector3 from, Vector3 to) { return std::atan2(to.z - from.z, to.x - from.x); }

float MathUtils::TurnTo(float from, float to, float turnSpeed, float time) {
    // The way to go in the positive sense, within one turn. From 0 to 270 degrees it is 270, so
    // the shorter way is 90 backwards and the step is subtracted.
    float difference = GetEasyRadian(to - from);
    float step = turnSpeed * Pi / 180 * time;
    float shorter = difference > Pi ? FullTurn - difference : difference;
    // Ends exactly on the target instead of swinging past it.
    if (shorter < step) return to;
    return difference >= Pi ? from - step : from + step;
}

Vector3 MathUtils::RotateRootMotion(float facing, Vector3 motion) {
    float cos = std::cos(facing), sin = std::sin(facing);
    // motion.z goes along the facing and motion.x to its right. At a facing of 90 degrees the
    // motion stays as it is; at 0, forward motion runs along x.
    return {motion.z * cos + sin * motion.x, motion.y, motion.z * sin - cos * motion.x};
}

// Rotation about y counts from z towards x, facings from x towards z: 0 degrees gives pi/2, and 90
// gives 0. The result is not wrapped, so 270 gives -pi.
float MathUtils::RotationToFacing(Vector3 rotation) { return (90 - rotation.y) * Pi / 180; }

// 1.5 units travel as 150, and UpackFloat() makes 1.5 of them again.
int64_t MathUtils::PackFloat(float f) { return platform::ToInt64(f * POS_SCALE2SERVER); }
float MathUtils::UpackFloat(int64_t val) { return static_cast<float>(val) * POS_SCALE; }
Vector3 MathUtils::UpackVec3(int64_t xPos, int64_t yPos, int64_t zPos) {
    return {UpackFloat(xPos), UpackFloat(yPos), UpackFloat(zPos)};
}
float MathUtils::UnpackTimeFloat(int64_t val) { return static_cast<float>(val) * 0.001f; }

int MathUtils::RoundToInt(float value) { return platform::RoundToInt(value); }

bool MathUtils::IsTransformActive(Ref<platform::Transform> transform) {
    constexpr float PutAway = -99999; // where things go that nobody should see
    if (!transform || !transform->gameObject()->activeSelf()) return false;
    Vector3 position = transform->position();
    auto away = [](float coordinate) { return std::abs(coordinate - PutAway) < 0.1f; };
    // All three coordinates must match; one alone may be a real place.
    return !(away(position.x) && away(position.y) && away(position.z));
}

bool MathUtils::CheckGround(Vector3 pos, Ref<platform::CharacterController> controller) {
    float halfHeight = controller->height / 2;
    // Needs a controller. With height 2 and radius 0.5 the sphere starts 1 above `pos` and sinks
    // 100.5, so ground counts down to about 100 units below `pos`.
    return platform::physics::SphereCast(pos + platform::Up * halfHeight, controller->radius * 0.99f, -platform::Up,
                                         halfHeight - controller->radius + 100)
        .has_value();
}

bool MathUtils::IsInCamera(Vector3 worldPos, Ref<platform::Camera> camera) {
    if (!camera) camera = platform::Camera::Main();
    if (!camera) return false;
    Vector3 point = camera->WorldToViewport(worldPos);
    return point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1;
}

} // namespace Tessar
