/*
 * Checks that gzip packing gives back its input and that damaged or oversized data is refused with
 * an exception.
 */
#include <gmock/gmock.h>

#include "foundation/gzip_util.h"

namespace Tessar {
namespace {

using Bytes = std::vector<uint8_t>;

TEST(GZipUtil, GivesBackWhatWentIn) {
    Bytes large(300'000);
    for (size_t i = 0; i < large.size(); ++i) large[i] = static_cast<uint8_t>(i * i / 7);
    for (auto& data : {Bytes{}, Bytes{0}, large}) {
        Bytes zipped = GZipUtil::Compress(data);
        // Empty input still yields a gzip stream, whose header starts with these two bytes.
        EXPECT_EQ(zipped[0], 0x1f);
        EXPECT_EQ(zipped[1], 0x8b);
        EXPECT_EQ(GZipUtil::Decompress(zipped), data);
    }
}

TEST(GZipUtil, RefusesDamagedAndOversizedData) {
    Bytes zipped = GZipUtil::Compress(Bytes(100'000));
    EXPECT_THROW(GZipUtil::Decompress(zipped, 99'999), std::runtime_error);
    EXPECT_THROW(GZipUtil::Decompress({}), std::runtime_error);
    EXPECT_THROW(GZipUtil::Decompress(std::span(zipped).first(zipped.size() - 1)), std::runtime_error);
    // A gzip stream ends with four bytes of checksum and four of length, so the sixth byte from
    // the end belongs to the checksum.
    zipped[zipped.size() - 6] ^= 1; // in the checksum
    EXPECT_THROW(GZipUtil::Decompress(zipped), std::runtime_error);
}

} // namespace
} // namespace Tessar
