#include "net/frame_cutter.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

#include "net/byte_buffer.h"

namespace Tessar::Network {

namespace {

constexpr size_t LengthSize = 4;

} // namespace

void FrameCutter::Feed(std::span<const uint8_t> bytes, const std::function<void(Bytes)>& onFrame) {
    rest_.insert(rest_.end(), bytes.begin(), bytes.end());
    std::span<const uint8_t> unread(rest_);
    while (true) {
        if (skip_ > 0) {
            size_t skipped = std::min(skip_, unread.size());
            unread = unread.subspan(skipped);
            skip_ -= skipped;
            if (skip_ > 0) break;
            onFrame({});
        }
        if (unread.size() <= LengthSize) break; // a bare length waits for what it announces
        int length = ByteBuffer(Bytes(unread.begin(), unread.begin() + LengthSize)).ReadInt();
        if (length < 0) throw std::runtime_error(fmt::format("a frame of {} bytes is announced", length));
        if (length > NetConst::RECV_MAX_SIZE) {
            skip_ = LengthSize + length;
            continue;
        }
        size_t size = LengthSize + length;
        if (unread.size() < size) break;
        onFrame(Bytes(unread.begin(), unread.begin() + size));
        unread = unread.subspan(size);
    }
    rest_.erase(rest_.begin(), rest_.end() - unread.size());
}

} // namespace Tessar::Network
