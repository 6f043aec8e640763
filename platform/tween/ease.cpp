#include "platform/tween/ease.h"

#include <cmath>

#include "platform/core/math.h"

namespace platform {
namespace {

// The slow start of each family; slow ends and both are the same curve turned round.
float Sine(float t) { return 1 - std::cos(t * Pi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Expo(float t) { return std::exp2(10 * (t - 1)); }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
float Back(float t) { return t * t * (2.7f * t - 1.7f); }
float Elastic(float t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f); }
float Bounce(float t) {
    // Seen from the end it is a row of parabolas, each lower and shorter than the one before.
    struct Hop {
        float end, middle, height;
    };
    static constexpr Hop hops[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
    float left = (1 - t) * 2.75f;
    for (auto& hop : hops)
        if (left <= hop.end) return 1 - (left - hop.middle) * (left - hop.middle) - hop.height;
    return 0;
}

constexpr float (*Families[])(float) = {Sine, Quad, Cubic, Expo, Circ, Back, Elastic, Bounce};

} // namespace

float Eased(Ease ease, float t) {
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Hold) return 0;
    if (ease < Ease::InSine) return t;
    int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    auto in = Families[index / 3];
    switch (index % 3) {
    case 0: return in(t);
    case 1: return 1 - in(1 - t);
    default: return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    }
}

} // namespace platform
