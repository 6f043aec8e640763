/*
 * Integers are taken apart and put together by shifts, so their layout doesn't depend on the
 * processor's byte order.
 */
#include "net/byte_buffer.h"

#include <stdexcept>

namespace Tessar::Network {

void ByteBuffer::WriteInt(int32_t value) {
    for (int shift = 0; shift < 32; shift += 8) WriteByte(static_cast<uint8_t>(static_cast<uint32_t>(value) >> shift));
}

int32_t ByteBuffer::ReadInt() {
    auto bytes = ReadBytes(4);
    // The top byte is widened to unsigned first, as 0x80 shifted by 24 exceeds an int.
    return static_cast<int32_t>(bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<uint32_t>(bytes[3]) << 24);
}

std::span<const uint8_t> ByteBuffer::ReadBytes(size_t count) {
    if (count > Remaining()) throw std::out_of_range("the message ends too early");
    position_ += count;
    return std::span(bytes_).subspan(position_ - count, count);
}

} // namespace Tessar::Network
