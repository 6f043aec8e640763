#pragma once

#include <cstdint>
#include <vector>

namespace Tessar::Network {

using Bytes = std::vector<uint8_t>;

// A frame on the stream, all integers little-endian:
//     int32 length of what follows, "zdv", flag, body
// The body, after deciphering and decompressing as the flag says:
//     int32 message number, int32 sequence number, int32 length of the table, the table
struct NetConst {
    static constexpr int RECV_MAX_SIZE = 1024 * 1024; // longest frame, without its length field
    static constexpr int COMPRESS_SIZE = 4096;        // a body is compressed from this size on
    static constexpr int DECOMPRESS_MAX_SIZE = 64 * 1024 * 1024;
    static constexpr int REQUEST_MAX_SIZE = 256 * 1024; // what a request may decompress and unpack to: six times a city

    static constexpr uint8_t Tag_Mark_0 = 'z';
    static constexpr uint8_t Tag_Mark_1 = 'd';
    static constexpr uint8_t Tag_Mark_2 = 'v';
    static constexpr int EncryptionId = 1; // of all that is sent; the flag's low 7 bits
    static constexpr uint8_t CompressedFlag = 0x80;

    static constexpr int CONNECT_TIME_OUT = 8000; // milliseconds
};

} // namespace Tessar::Network
