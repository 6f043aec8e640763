/*
 * Measures how loud a stretch of a recorded file is, as the root of the mean square of its 16-bit
 * values.
 */
#pragma once

#include <cmath>
#include <filesystem>
#include <fstream>

#include "platform/audio/audio_clip.h"

namespace platform {

// Mean strength of what a recording holds between two moments.
inline double Strength(const std::filesystem::path& wav, double from, double to) {
    std::ifstream file(wav, std::ios::binary);
    // Cutting to a whole number before the factor 4 keeps the start on a pair of 16-bit values.
    file.seekg(44 + static_cast<int>(from * Samples::Rate) * 4);
    double sum = 0;
    int count = static_cast<int>((to - from) * Samples::Rate) * 2;
    for (int i = 0; i < count; ++i) {
        // Reset on each round, so that a read past the end adds silence.
        int16_t value = 0;
        file.read(reinterpret_cast<char*>(&value), sizeof value);
        sum += double(value) * value;
    }
    return std::sqrt(sum / count);
}

} // namespace platform
