/*
 * Draws all numbers from one shared 64-bit Mersenne Twister, so the same seed and order of calls
 * repeat the same results.
 */
#include "platform/core/random.h"

#include <random>

namespace platform::random {
namespace {
std::mt19937_64 engine;
}

void Seed(uint64_t seed) { engine.seed(seed); }
// The top 24 bits fit a float exactly, so the largest draw, 16777215, gives exactly 1.
float Value() { return static_cast<float>(engine() >> 40) / static_cast<float>((1 << 24) - 1); }
float Fraction() { return static_cast<float>(engine() >> 40) / static_cast<float>(1 << 24); }
float Range(float min, float max) { return min + (max - min) * Value(); }

int Range(int min, int max) {
    if (min >= max) return min;
    // Widened first, as max - min can exceed an int.
    auto width = static_cast<uint64_t>(static_cast<int64_t>(max) - min);
    return static_cast<int>(min + static_cast<int64_t>(engine() % width));
}

} // namespace platform::random
