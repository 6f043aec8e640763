/*
 * Feed gathers the stream in rest_, hands out the frames that are complete and keeps the tail for
 * the next call. Meanwhile `unread` only moves along rest_, and what was used is erased once, at
 * the end. skip_ outlives a call, so a frame that is too long can be passed over piece by piece.
 */
#include "net/frame_cutter.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

#include "net/byte_buffer.h"

namespace Tessar::Network {

namespace {

constexpr size_t LengthSize = 4;
constexpr uint8_t Marks[] = {NetConst::Tag_Mark_0, NetConst::Tag_Mark_1, NetConst::Tag_Mark_2};

// As far as it has arrived.
bool HasMarks(std::span<const uint8_t> frame) {
    // Needs at least 4 bytes, or the subtraction would wrap round; Feed sees to that. Of a frame
    // with 6 bytes so far, two marks are compared.
    auto begin = frame.subspan(LengthSize, std::min(frame.size() - LengthSize, std::size(Marks)));
    return std::ranges::equal(begin, std::span(Marks).first(begin.size()));
}

} // namespace

void FrameCutter::Feed(std::span<const uint8_t> bytes, const std::function<void(Bytes)>& onFrame, int longest) {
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
        if (length < 0 || (longest > 0 && length > longest))
            throw std::runtime_error(fmt::format("a frame of {} bytes is announced", length));
        if (longest > 0 && !HasMarks(unread)) throw std::runtime_error("something else than frames arrives");
        if (length > NetConst::RECV_MAX_SIZE) {
            // The length field is still unread and so counted in: an announced 2000000 skips
            // 2000004 bytes.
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
