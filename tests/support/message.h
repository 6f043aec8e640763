/*
 * Packs a table into bytes with FlatBuffers and wraps them under the message number of its type,
 * ready for a handler.
 */
#pragma once

#include "net/proto_helper.h"

// A message as it comes from the server.
template <class Toc> Tessar::Network::ProtoWrapper Message(const typename Toc::NativeTableType& answer) {
    using namespace Tessar;
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Toc::Pack(builder, &answer));
    // Copied, because the builder's buffer ends with this function.
    Network::Bytes bytes(builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize());
    return Network::ProtoHelper::ToProtoToc(std::move(bytes), Proto::NumberOf<Toc>);
}
