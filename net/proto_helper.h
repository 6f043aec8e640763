#pragma once

#include "net/net_const.h"
#include "net/proto_wrapper.h"

namespace Tessar::Network {

// Finds the table type of a message number. Callable from every thread. Some of it has no caller yet.
struct ProtoHelper {
    template <class Tos> static constexpr Proto::ProtoType GetProtoTosType() { return Proto::NumberOf<Tos>; }

    // The message with its table. A number outside the catalogue gives none, a damaged table a malformed message.
    // Throws when the bytes are too few to be a table at all.
    static ProtoWrapper ToProtoToc(Bytes buffer, Proto::ProtoType protoType);
    static ProtoWrapper ToProtoTos(Bytes buffer, Proto::ProtoType protoType); // the server's side
};

} // namespace Tessar::Network
