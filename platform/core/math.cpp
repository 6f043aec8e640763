/*
 * Implements the vector, angle, colour and rotation helpers on top of glm, without any shared
 * mutable state. Angles come in and go out as degrees and turn to radians only around the
 * trigonometric calls. Inputs without a usable length are caught before a division, mostly through
 * Normalize, whose exact zero result the rotation builders test for. Rotations passed in are
 * expected to have unit length.
 */
#include "platform/core/math.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace platform {
namespace {
constexpr float DegToRad = Pi / 180, RadToDeg = 180 / Pi;

// Casting a double that is out of range or not a number is undefined, so those cases are settled
// first. The upper test includes equality because the int64_t maximum becomes 2^63 as a double,
// which no longer fits.
template <class T> T Saturate(double value) {
    if (std::isnan(value)) return 0;
    if (value >= static_cast<double>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
    if (value <= static_cast<double>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
    return static_cast<T>(value);
}

float WrapDegrees(float degrees) {
    degrees = std::fmod(degrees, 360.0f);
    if (degrees < 0) degrees += 360;
    // A tiny negative angle plus 360 can round to exactly 360, which would leave the range [0,
    // 360).
    return degrees >= 360 ? 0 : degrees;
}
} // namespace

float Length(Vector2 v) { return glm::length(v); }
float Length(Vector3 v) { return glm::length(v); }
float Distance(Vector3 a, Vector3 b) { return glm::length(a - b); }

Vector2 Normalize(Vector2 v) {
    float length = glm::length(v);
    return length > 1e-5f ? v / length : Vector2{};
}

Vector3 Normalize(Vector3 v) {
    float length = glm::length(v);
    return length > 1e-5f ? v / length : Vector3{};
}

float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
std::optional<Color> ReadColor(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    uint32_t value = 0;
    auto end = text.data() + text.size();
    auto read = std::from_chars(text.data() + 1, end, value, 16);
    if (read.ec != std::errc() || read.ptr != end) return std::nullopt;
    // Six digits get an opaque alpha byte, so both forms unpack alike: "#ff8000" becomes
    // 0xff8000ff.
    if (text.size() == 7) value = value << 8 | 0xff;
    auto part = [&](int shift) { return static_cast<float>(value >> shift & 0xff) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
}

Color32::Color32(const Color& color) {
    auto byte = [](float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    r = byte(color.r), g = byte(color.g), b = byte(color.b), a = byte(color.a);
}
Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) {
    float square = glm::dot(normal, normal);
    // Dividing by the squared length lets `normal` have any length but zero.
    return square > 0 ? v - normal * (glm::dot(v, normal) / square) : v;
}

float Angle(Vector3 a, Vector3 b) {
    float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    if (lengths < 1e-15f) return 0;
    // Rounding can push the quotient just past 1, where acos gives not-a-number.
    return std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)) * RadToDeg;
}

float DeltaAngle(float from, float to) {
    // From 350 to 10 the difference of -340 wraps to 20; from 10 to 350 it is 340, which becomes
    // -20.
    float delta = WrapDegrees(to - from);
    return delta > 180 ? delta - 360 : delta;
}

float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vector3 MoveTowards(Vector3 from, Vector3 to, float step) {
    float distance = Distance(from, to);
    return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
}

Quaternion FromEuler(Vector3 degrees) {
    // The rightmost factor acts first.
    return AngleAxis(degrees.y, Up) * AngleAxis(degrees.x, Right) * AngleAxis(degrees.z, Forward);
}

Vector3 ToEuler(const Quaternion& q) {
    float sinX = 2 * (q.w * q.x - q.y * q.z);
    // Near the poles both arguments of the atan2 calls below approach zero, so y and z can't be
    // told apart.
    if (std::abs(sinX) > 0.99999f) { // looking straight up or down: all the turning is put into y
        float y = 2 * std::atan2(q.y, q.w);
        return {WrapDegrees(std::copysign(90.0f, sinX)), WrapDegrees(y * RadToDeg), 0};
    }
    float x = std::asin(std::clamp(sinX, -1.0f, 1.0f));
    float y = std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y));
    float z = std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z));
    return {WrapDegrees(x * RadToDeg), WrapDegrees(y * RadToDeg), WrapDegrees(z * RadToDeg)};
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
    Vector3 z = Normalize(forward);
    if (z == Vector3{}) return {};
    Vector3 x = Normalize(glm::cross(up, z));
    // `forward` runs along `up` here, so another axis has to give the side. The sign keeps x at
    // world right both for straight up and for straight down.
    if (x == Vector3{}) x = Normalize(glm::cross(std::abs(z.y) > 0.9f ? Forward : Up, z)) * (z.y > 0 ? -1.0f : 1.0f);
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Quaternion AngleAxis(float degrees, Vector3 axis) {
    axis = Normalize(axis);
    if (axis == Vector3{}) return {};
    return glm::angleAxis(degrees * DegToRad, axis);
}

Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees) {
    // A quaternion and its negative are the same rotation, hence the absolute value. The dot
    // product is the cosine of half the angle: for 90 degrees it is about 0.707, and a limit of 30
    // then goes a third of the way.
    float dot = std::min(std::abs(glm::dot(from, to)), 1.0f);
    float angle = dot > 0.999999f ? 0 : 2 * std::acos(dot) * RadToDeg;
    return angle <= maxDegrees ? to : SlerpRotation(from, to, maxDegrees / angle);
}

Quaternion LerpRotation(const Quaternion& a, const Quaternion& b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    // Flipping b when the dot product is negative picks the shorter way. The blend of two unit
    // quaternions is shorter than one, so it is normalized again.
    return glm::normalize(a * (1 - t) + (glm::dot(a, b) < 0 ? -b : b) * t);
}

Quaternion SlerpRotation(const Quaternion& a, const Quaternion& b, float t) {
    return glm::slerp(a, b, std::clamp(t, 0.0f, 1.0f));
}

int RoundToInt(float value) { return Saturate<int>(std::round(value)); }
int ToInt(double value) { return Saturate<int>(value); }
int64_t ToInt64(double value) { return Saturate<int64_t>(value); }

} // namespace platform
