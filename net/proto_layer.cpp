/*
 * Builds frames and takes them apart. Encode works from the inside out: number, sequence, table
 * length and table make a block, which is compressed from a certain size on, then encrypted and
 * put behind the length and four marks. Open undoes these steps in reverse, and Decode hands the
 * table it finds to ProtoHelper.
 */
#include "net/proto_layer.h"

#include <algorithm>

#include "foundation/gzip_util.h"
#include "net/byte_buffer.h"
#include "net/encryption.h"
#include "net/proto_helper.h"

namespace Tessar::Network {

namespace {

constexpr int LengthSize = 4, MarkSize = 4; // the marks with the flag

} // namespace

Bytes ProtoLayer::Encode(Proto::ProtoType protoType, int seq, const flatbuffers::FlatBufferBuilder& builder) {
    std::span<const uint8_t> table(builder.GetBufferPointer(), builder.GetSize());
    ByteBuffer inner;
    inner.WriteInt(static_cast<int>(protoType));
    inner.WriteInt(seq);
    inner.WriteInt(static_cast<int>(table.size()));
    inner.WriteBytes(table);

    Bytes block = std::move(inner).ToBytes();
    bool compress = block.size() >= NetConst::COMPRESS_SIZE;
    // Before the encryption, as encrypted bytes hardly compress.
    if (compress) block = GZipUtil::Compress(block);
    if (auto* cipher = EncryptionFactory::Instance().GetEncryption(NetConst::EncryptionId)) {
        size_t size = block.size();
        block = cipher->Encrypt(std::move(block), 0, size);
    }

    ByteBuffer frame;
    // The length counts the marks but not itself: a block of 100 bytes gives 104, in a frame of
    // 108.
    frame.WriteInt(static_cast<int>(block.size()) + MarkSize);
    frame.WriteByte(NetConst::Tag_Mark_0);
    frame.WriteByte(NetConst::Tag_Mark_1);
    frame.WriteByte(NetConst::Tag_Mark_2);
    frame.WriteByte(NetConst::EncryptionId | (compress ? NetConst::CompressedFlag : 0));
    frame.WriteBytes(block);
    return std::move(frame).ToBytes();
}

std::optional<ProtoLayer::Body> ProtoLayer::Open(Bytes frame, size_t maxSize) {
    ByteBuffer buffer(std::move(frame));
    if (buffer.Remaining() < LengthSize + MarkSize) return {};
    int length = buffer.ReadInt();
    // The first test also catches a negative length, before the cast would turn it into a huge
    // one.
    if (length < MarkSize || length > NetConst::RECV_MAX_SIZE || static_cast<size_t>(length) > buffer.Remaining())
        return {};
    auto marks = buffer.ReadBytes(MarkSize);
    if (marks[0] != NetConst::Tag_Mark_0 || marks[1] != NetConst::Tag_Mark_1 || marks[2] != NetConst::Tag_Mark_2)
        return {};
    uint8_t flag = marks[3];
    // Without the compression bit, the last mark is the cipher's number; one without a cipher
    // makes the frame ignored.
    auto* cipher = EncryptionFactory::Instance().GetEncryption(flag & ~NetConst::CompressedFlag);
    if (!cipher || length == MarkSize) return {};

    auto body = buffer.ReadBytes(length - MarkSize);
    Bytes block = cipher->Decrypt({body.begin(), body.end()}, 0, body.size());
    if (flag & NetConst::CompressedFlag) block = GZipUtil::Decompress(block, maxSize);

    ByteBuffer inner(std::move(block));
    if (inner.Remaining() < 12) return {};
    auto protoType = static_cast<Proto::ProtoType>(inner.ReadInt());
    int seq = inner.ReadInt();
    int tableLength = inner.ReadInt();
    if (tableLength <= 0) return Body{protoType, seq, {}};
    // With 50 bytes announced and 30 left, the 30 are taken; whether they make a table is for the
    // verifier to find.
    auto table = inner.ReadBytes(std::min<size_t>(tableLength, inner.Remaining()));
    return Body{protoType, seq, Bytes(table.begin(), table.end())};
}

std::optional<ProtoWrapper> ProtoLayer::Decode(Bytes frame) {
    auto body = Open(std::move(frame));
    if (!body) return {};
    if (!body->table) return ProtoWrapper{body->protoType};
    return ProtoHelper::ToProtoToc(std::move(*body->table), body->protoType);
}

} // namespace Tessar::Network
