#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Tessar {

// One gzip stream for each call. Callable from every thread.
struct GZipUtil {
    static std::vector<uint8_t> Compress(std::span<const uint8_t> rawData);
    // Throws std::runtime_error when the data is no whole gzip stream or would grow beyond `maxSize` bytes.
    static std::vector<uint8_t> Decompress(std::span<const uint8_t> zippedData, size_t maxSize = SIZE_MAX);
};

} // namespace Tessar
