#pragma once

#include <span>

#include "net/net_const.h"

namespace Tessar::Network {

// A row of bytes with numbers in it, written at the end and read from the start. Reading too far throws.
class ByteBuffer {
public:
    ByteBuffer() = default;
    explicit ByteBuffer(Bytes bytes) : bytes_(std::move(bytes)) {}

    void WriteInt(int32_t value); // little-endian
    void WriteByte(uint8_t value) { bytes_.push_back(value); }
    void WriteBytes(std::span<const uint8_t> bytes) { bytes_.insert(bytes_.end(), bytes.begin(), bytes.end()); }

    int32_t ReadInt();
    std::span<const uint8_t> ReadBytes(size_t count); // valid until the next write
    size_t Remaining() const { return bytes_.size() - position_; }

    Bytes ToBytes() && { return std::move(bytes_); }

private:
    Bytes bytes_;
    size_t position_ = 0; // of the next read
};

} // namespace Tessar::Network
