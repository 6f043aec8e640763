#include "net/proto_helper.h"

#include <fmt/format.h>
#include <stdexcept>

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

using Verify = bool (*)(flatbuffers::Verifier&);

template <class Table> bool VerifyAs(flatbuffers::Verifier& verifier) { return verifier.VerifyBuffer<Table>(nullptr); }

Verify TocVerifier(ProtoType protoType) {
    switch (protoType) {
#define PROTO_CASE(number, Name) case ProtoType::Name: return &VerifyAs<Proto::Name##Toc>;
        PROTO_MESSAGES(PROTO_CASE)
#undef PROTO_CASE
    default: return nullptr;
    }
}

Verify TosVerifier(ProtoType protoType) {
    switch (protoType) {
#define PROTO_CASE(number, Name) case ProtoType::Name: return &VerifyAs<Proto::Name##Tos>;
        PROTO_MESSAGES(PROTO_CASE)
#undef PROTO_CASE
    default: return nullptr;
    }
}

ProtoWrapper ToTable(Bytes buffer, ProtoType protoType, Verify verify) {
    ProtoWrapper wrapper{protoType};
    if (!verify) return wrapper;
    if (buffer.size() < sizeof(flatbuffers::uoffset_t)) throw std::out_of_range("the message ends within its table");
    flatbuffers::Verifier verifier(buffer.data(), buffer.size());
    wrapper.malformed = !verify(verifier);
    if (wrapper.malformed) return wrapper;
    auto shared = std::make_shared<const Bytes>(std::move(buffer));
    wrapper.proto = {shared, flatbuffers::GetRoot<flatbuffers::Table>(shared->data())};
    return wrapper;
}

} // namespace

void ProtoWrapper::Check(ProtoType expected) const {
    if (proto && expected == protoType) return;
    throw std::runtime_error(fmt::format("message {} has no table of message {}", static_cast<int>(protoType),
                                         static_cast<int>(expected)));
}

ProtoWrapper ProtoHelper::ToProtoToc(Bytes buffer, ProtoType protoType) {
    return ToTable(std::move(buffer), protoType, TocVerifier(protoType));
}

ProtoWrapper ProtoHelper::ToProtoTos(Bytes buffer, ProtoType protoType) {
    return ToTable(std::move(buffer), protoType, TosVerifier(protoType));
}

} // namespace Tessar::Network
