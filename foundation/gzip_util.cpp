/*
 * Packs bytes into a gzip stream and unpacks them again with zlib. Each call sets up its own
 * z_stream on the stack and keeps nothing afterwards. Compress() does its work in one step into a
 * buffer of sufficient size, while Decompress() cannot know the size beforehand and grows its
 * result chunk by chunk.
 */
#include "foundation/gzip_util.h"

#include <memory>
#include <stdexcept>
#include <zlib.h>

namespace Tessar {

namespace {

constexpr int GzipWindow = 15 + 16; // the largest window, in a gzip wrapper

} // namespace

std::vector<uint8_t> GZipUtil::Compress(std::span<const uint8_t> rawData) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // Frees zlib's state on every way out, the throws below included.
    std::unique_ptr<z_stream, decltype(&deflateEnd)> end(&stream, &deflateEnd);

    // deflateBound() gives the worst case, so a single deflate() with Z_FINISH reaches the end.
    std::vector<uint8_t> zipped(deflateBound(&stream, rawData.size()));
    stream.next_in = const_cast<Bytef*>(rawData.data());
    stream.avail_in = static_cast<uInt>(rawData.size());
    stream.next_out = zipped.data();
    stream.avail_out = static_cast<uInt>(zipped.size());
    if (deflate(&stream, Z_FINISH) != Z_STREAM_END) throw std::runtime_error("gzip: cannot compress");
    zipped.resize(stream.total_out);
    return zipped;
}

std::vector<uint8_t> GZipUtil::Decompress(std::span<const uint8_t> zippedData, size_t maxSize) {
    z_stream stream{};
    if (inflateInit2(&stream, GzipWindow) != Z_OK) throw std::bad_alloc();
    std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);

    std::vector<uint8_t> raw;
    stream.next_in = const_cast<Bytef*>(zippedData.data());
    stream.avail_in = static_cast<uInt>(zippedData.size());
    for (int result = Z_OK; result != Z_STREAM_END;) {
        uint8_t chunk[16 * 1024];
        stream.next_out = chunk;
        stream.avail_out = sizeof chunk;
        // Input that stops too early, or is empty, yields Z_BUF_ERROR once nothing moves any more,
        // and so ends in the throw.
        result = inflate(&stream, Z_NO_FLUSH);
        if (result != Z_OK && result != Z_STREAM_END) throw std::runtime_error("gzip: the data is damaged");
        raw.insert(raw.end(), chunk, stream.next_out);
        // Checked after each chunk, so `raw` outgrows the limit by 16 KiB at most.
        if (raw.size() > maxSize) throw std::runtime_error("gzip: the data is too large");
    }
    return raw;
}

} // namespace Tessar
