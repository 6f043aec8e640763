#include "platform/cameras/camera_noise.h"

#include <cmath>

namespace platform {
namespace {

// A fixed random number from -1 to 1 for each whole point of each channel.
float Slope(int64_t point, uint32_t channel) {
    auto hash = static_cast<uint32_t>(point) * 0x9e3779b1u ^ channel * 0x85ebca6bu;
    hash = (hash ^ hash >> 15) * 0x2c1b3c6du;
    hash = (hash ^ hash >> 12) * 0x297a2d39u;
    return static_cast<float>(hash ^ hash >> 15) / 2147483648.0f - 1;
}

// Smooth noise that passes through 0 at each whole point, about -1 to 1.
float Noise(double at, uint32_t channel) {
    auto point = std::floor(at);
    auto t = static_cast<float>(at - point);
    auto whole = static_cast<int64_t>(point);
    float before = Slope(whole, channel) * t, after = Slope(whole + 1, channel) * (t - 1);
    return 2 * Lerp(before, after, t * t * t * (t * (t * 6 - 15) + 10));
}

Vector3 Sum(const std::vector<NoiseLayer>& layers, double turns, uint32_t channel) {
    Vector3 sum{0};
    for (auto& layer : layers)
        for (int axis = 0; axis < 3; ++axis)
            sum[axis] += layer.amplitude[axis] * Noise(turns * layer.frequency[axis], channel++);
    return sum;
}

} // namespace

CameraNoise::Shake CameraNoise::At(double seconds) const {
    return {Sum(profile.position, seconds * frequency, 0) * amplitude,
            Sum(profile.rotation, seconds * frequency, 1000) * amplitude};
}

} // namespace platform

RECORD(platform::CameraNoise)
