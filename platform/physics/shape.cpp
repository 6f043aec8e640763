#include "platform/physics/shape.h"

#include <algorithm>
#include <glm/mat3x3.hpp>

namespace platform::physics {
namespace {

float Square(float x) { return x * x; }

struct Segment {
    Vector3 from, to;
};

Segment SpineOf(const Shape& shape) {
    Vector3 arm = shape.rotation * Vector3{0, shape.half.y, 0};
    return {shape.center - arm, shape.center + arm};
}

// The squared distance is least where neither end can be moved closer to the other segment.
float SquaredDistance(const Segment& a, const Segment& b) {
    Vector3 u = a.to - a.from, v = b.to - b.from, w = a.from - b.from;
    float uu = glm::dot(u, u), vv = glm::dot(v, v), uv = glm::dot(u, v), uw = glm::dot(u, w), vw = glm::dot(v, w);
    float spread = uu * vv - uv * uv;
    float s = spread > 1e-6f * uu * vv ? std::clamp((uv * vw - vv * uw) / spread, 0.f, 1.f) : 0;
    float t = vv > 0 ? std::clamp((uv * s + vw) / vv, 0.f, 1.f) : 0;
    if (uu > 0) s = std::clamp((uv * t - uw) / uu, 0.f, 1.f);
    Vector3 gap = w + s * u - t * v;
    return glm::dot(gap, gap);
}

// To a box around the origin. Along the segment the squared distance is made of parabolas that bend only upwards and
// meet where the segment crosses the planes of the box's sides; its slope is a rising line between these places.
float SquaredDistance(const Segment& segment, Vector3 half) {
    Vector3 along = segment.to - segment.from;
    auto excess = [&](float t, int axis) {
        float x = segment.from[axis] + t * along[axis];
        return x > half[axis] ? x - half[axis] : x < -half[axis] ? x + half[axis] : 0;
    };
    auto slope = [&](float t) { return excess(t, 0) * along.x + excess(t, 1) * along.y + excess(t, 2) * along.z; };

    float low = 0, high = 1, lowSlope = slope(0), highSlope = slope(1);
    float best = 0;
    if (lowSlope < 0 && highSlope <= 0) {
        best = 1;
    } else if (lowSlope < 0) {
        for (int axis = 0; axis < 3; ++axis) {
            if (along[axis] == 0) continue;
            for (float side : {-half[axis], half[axis]}) {
                float t = (side - segment.from[axis]) / along[axis];
                if (t <= low || t >= high) continue;
                float here = slope(t);
                (here < 0 ? low : high) = t;
                (here < 0 ? lowSlope : highSlope) = here;
            }
        }
        best = low - lowSlope * (high - low) / (highSlope - lowSlope);
    }
    return Square(excess(best, 0)) + Square(excess(best, 1)) + Square(excess(best, 2));
}

// Two boxes are apart when their shadows are apart along an axis of either, or square to one of each.
bool BoxesOverlap(const Shape& a, const Shape& b) {
    auto turn = glm::mat3_cast(glm::inverse(a.rotation) * b.rotation); // b's axes in a's frame
    Vector3 gap = glm::inverse(a.rotation) * (b.center - a.center);
    glm::mat3 reach; // a little more, as crossing parallel axes gives no direction
    for (int i = 0; i < 3; ++i) reach[i] = glm::abs(turn[i]) + 1e-6f;

    for (int i = 0; i < 3; ++i) {
        float ofB = reach[0][i] * b.half.x + reach[1][i] * b.half.y + reach[2][i] * b.half.z;
        if (std::abs(gap[i]) > a.half[i] + ofB) return false;
        if (std::abs(glm::dot(gap, turn[i])) > glm::dot(reach[i], a.half) + b.half[i]) return false;
    }
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            int i1 = (i + 1) % 3, i2 = (i + 2) % 3, j1 = (j + 1) % 3, j2 = (j + 2) % 3;
            float ofA = a.half[i1] * reach[j][i2] + a.half[i2] * reach[j][i1];
            float ofB = b.half[j1] * reach[j2][i] + b.half[j2] * reach[j1][i];
            if (std::abs(gap[i2] * turn[j][i1] - gap[i1] * turn[j][i2]) > ofA + ofB) return false;
        }
    return true;
}

} // namespace

Bounds BoundsOf(const Shape& shape) {
    Vector3 reach{shape.radius};
    if (shape.half != Vector3{}) {
        auto axes = glm::mat3_cast(shape.rotation);
        reach += glm::abs(axes[0]) * shape.half.x + glm::abs(axes[1]) * shape.half.y + glm::abs(axes[2]) * shape.half.z;
    }
    return {shape.center - reach, shape.center + reach};
}

bool Overlap(const Shape& a, const Shape& b) {
    if (a.radius > 0 && b.radius > 0) return SquaredDistance(SpineOf(a), SpineOf(b)) <= Square(a.radius + b.radius);
    if (a.radius > 0) {
        auto into = glm::inverse(b.rotation);
        auto [from, to] = SpineOf(a);
        return SquaredDistance({into * (from - b.center), into * (to - b.center)}, b.half) <= Square(a.radius);
    }
    return b.radius > 0 ? Overlap(b, a) : BoxesOverlap(a, b);
}

} // namespace platform::physics
