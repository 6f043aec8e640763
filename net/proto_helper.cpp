/*
 * Turns the bytes of a message into a ProtoWrapper whose table has been checked against the type
 * that its number stands for. The two switches grow out of PROTO_MESSAGES, one for each direction,
 * and give the matching VerifyAs, or null for a number outside the list. Both public functions
 * then go through ToTable, where the bytes move into shared storage only after the check has
 * passed.
 */
#include "net/proto_helper.h"

#include <fmt/format.h>
#include <stdexcept>

#include "net/content_walk.h"
#include "net/proto/city_generated.h"
#include "net/proto/common_generated.h"
#include "net/proto/dungeon_generated.h"
#include "net/proto/login_generated.h"
#include "net/proto/mail_generated.h"
#include "net/proto/pack_generated.h"
#include "net/proto/shop_generated.h"

namespace Tessar::Network {

using Proto::ProtoType;

namespace {

using Verify = bool (*)(const Bytes& buffer, size_t maxSize);

// The order counts: the flatbuffers verifier checks the offsets first, and only then does
// ContentWalk follow the type table through the buffer.
template <class Table, auto TypeTable> bool VerifyAs(const Bytes& buffer, size_t maxSize) {
    flatbuffers::Verifier verifier(buffer.data(), buffer.size());
    return verifier.VerifyBuffer<Table>(nullptr) && ContentWalk(buffer, maxSize).IsSound(*TypeTable());
}

Verify TocVerifier(ProtoType protoType) {
    switch (protoType) {
#define PROTO_CASE(number, Name)                                                                                       \
    case ProtoType::Name: return &VerifyAs<Proto::Name##Toc, &Proto::Name##TocTypeTable>;
        PROTO_MESSAGES(PROTO_CASE)
#undef PROTO_CASE
    default: return nullptr;
    }
}

Verify TosVerifier(ProtoType protoType) {
    switch (protoType) {
#define PROTO_CASE(number, Name)                                                                                       \
    case ProtoType::Name: return &VerifyAs<Proto::Name##Tos, &Proto::Name##TosTypeTable>;
        PROTO_MESSAGES(PROTO_CASE)
#undef PROTO_CASE
    default: return nullptr;
    }
}

ProtoWrapper ToTable(Bytes buffer, ProtoType protoType, Verify verify, size_t maxSize) {
    ProtoWrapper wrapper{protoType};
    if (!verify) return wrapper;
    if (buffer.size() < sizeof(flatbuffers::uoffset_t)) throw std::out_of_range("the message ends within its table");
    wrapper.malformed = !verify(buffer, maxSize);
    if (wrapper.malformed) return wrapper;
    auto shared = std::make_shared<const Bytes>(std::move(buffer));
    // An aliasing pointer: it points at the root table but owns the whole byte array, so the bytes
    // live as long as the table's last holder.
    wrapper.proto = {shared, flatbuffers::GetRoot<flatbuffers::Table>(shared->data())};
    return wrapper;
}

} // namespace

// As casts without looking at the table's type, so the equal numbers are its only warrant for the
// cast.
void ProtoWrapper::Check(ProtoType expected) const {
    if (proto && expected == protoType) return;
    throw std::runtime_error(
        fmt::format("message {} has no table of message {}", static_cast<int>(protoType), static_cast<int>(expected)));
}

ProtoWrapper ProtoHelper::ToProtoToc(Bytes buffer, ProtoType protoType) {
    return ToTable(std::move(buffer), protoType, TocVerifier(protoType), NetConst::DECOMPRESS_MAX_SIZE);
}

ProtoWrapper ProtoHelper::ToProtoTos(Bytes buffer, ProtoType protoType) {
    return ToTable(std::move(buffer), protoType, TosVerifier(protoType), NetConst::REQUEST_MAX_SIZE);
}

} // namespace Tessar::Network
