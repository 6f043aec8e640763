#pragma once

#include <flatbuffers/flatbuffer_builder.h>
#include <optional>

#include "net/net_const.h"
#include "net/proto_wrapper.h"

namespace Tessar::Network {

// Turns finished tables into frames, and frames into messages. Callable from every thread.
struct ProtoLayer {
    static Bytes Encode(Proto::ProtoType protoType, int seq, const flatbuffers::FlatBufferBuilder& builder);

    // A whole frame, with its length field; none when the frame is to be ignored.
    // Throws when the body is damaged, after which nothing on the line can be trusted.
    static std::optional<ProtoWrapper> Decode(Bytes frame);

    // What a frame holds.
    struct Body {
        Proto::ProtoType protoType;
        int seq;
        std::optional<Bytes> table; // none in an empty message
    };
    static std::optional<Body> Open(Bytes frame, size_t maxSize = NetConst::DECOMPRESS_MAX_SIZE);
};

} // namespace Tessar::Network
