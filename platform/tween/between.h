#pragma once
// Values on the straight way from `a` (t = 0) to `b` (t = 1), and beyond for eases that swing over.

#include "platform/core/math.h"

namespace platform {

inline float Between(float a, float b, float t) { return a + (b - a) * t; }
inline Vector2 Between(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
inline Vector3 Between(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
inline Vector4 Between(Vector4 a, Vector4 b, float t) { return a + (b - a) * t; }
inline Color Between(Color a, Color b, float t) {
    return {Between(a.r, b.r, t), Between(a.g, b.g, t), Between(a.b, b.b, t), Between(a.a, b.a, t)};
}
inline Quaternion Between(const Quaternion& a, const Quaternion& b, float t) { return SlerpRotation(a, b, t); }
inline bool Between(bool a, bool b, float t) { return t < 1 ? a : b; }

} // namespace platform
