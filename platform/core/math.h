#pragma once
// Vectors and rotations. The world has y up, z forward and x to the right;
// angles are degrees, and a heading turns clockwise seen from above.

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <optional>
#include <string_view>

namespace platform {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix4 = glm::mat4;

using Quaternion = glm::quat;

// Red, green, blue and opacity, each from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
};

std::optional<Color> ReadColor(std::string_view text); // "#rrggbb" or "#rrggbbaa"

// The same with a byte each, as pictures and vertices hold it.
struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    Color32(const Color& color); // held within 0 to 1
    bool operator==(const Color32&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    bool operator==(const Rect&) const = default;
};

inline constexpr float Pi = 3.14159265f;
inline const Vector3 Up{0, 1, 0}, Forward{0, 0, 1}, Right{1, 0, 0};

Vector2 Normalize(Vector2 v); // zero stays zero
Vector3 Normalize(Vector3 v);
float Length(Vector2 v);
float Length(Vector3 v);
float Distance(Vector3 a, Vector3 b);
Vector3 Lerp(Vector3 a, Vector3 b, float t); // t is held within 0 to 1
float Lerp(float a, float b, float t);
Color Lerp(Color a, Color b, float t);
Vector3 ProjectOnPlane(Vector3 v, Vector3 normal);
float Angle(Vector3 a, Vector3 b);      // degrees, 0 to 180; 0 when one has no length
float DeltaAngle(float from, float to); // the shortest turn, in (-180, 180]
float MoveTowards(float from, float to, float step);
Vector3 MoveTowards(Vector3 from, Vector3 to, float step);

// Euler angles turn about z, then x, then y.
Quaternion FromEuler(Vector3 degrees);
Vector3 ToEuler(const Quaternion& q); // each in [0, 360)
// A rotation whose forward is `forward`. One without length gives no turn at all.
Quaternion LookRotation(Vector3 forward, Vector3 up = Up);
Quaternion AngleAxis(float degrees, Vector3 axis);
Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees);
Quaternion LerpRotation(const Quaternion& a, const Quaternion& b, float t); // in a straight line, the shorter way
Quaternion SlerpRotation(const Quaternion& a, const Quaternion& b, float t);

// Half away from zero, saturating.
int RoundToInt(float value);
// Towards zero, saturating; not-a-number gives 0.
int ToInt(double value);
int64_t ToInt64(double value);

} // namespace platform
