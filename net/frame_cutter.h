#pragma once

#include <functional>
#include <span>

#include "net/net_const.h"

namespace Tessar::Network {

// Cuts whole frames out of what a stream brings, however it is split.
class FrameCutter {
public:
    // Calls `onFrame` for each frame that is complete, length field included. One that is longer than allowed is
    // skipped without being stored and then reported as an empty frame. Throws on a negative length: nothing that
    // follows can be trusted. With `longest`, it also throws on whatever else can't become a frame of so many bytes.
    void Feed(std::span<const uint8_t> bytes, const std::function<void(Bytes)>& onFrame, int longest = 0);

    size_t RemainingBytes() const { return rest_.size(); } // of an incomplete frame

private:
    Bytes rest_;
    size_t skip_ = 0; // bytes still to come of a frame that is too long
};

} // namespace Tessar::Network
