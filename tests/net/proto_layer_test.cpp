/*
 * Pins down the wire format byte by byte and checks what the decoder makes of frames that break
 * it. Small helpers build a frame from the inside out: Inner puts the numbers before a table, Xor
 * enciphers the result, and Frame adds length, marks and flag. Each can be given a wrong value, so
 * a test can spoil one part and leave the rest sound. Three kinds of bad input are told apart:
 * frames that are none, messages marked as malformed, and exceptions.
 */
#include <gmock/gmock.h>
#include <set>

#include "build_settings.h"
#include "foundation/gzip_util.h"
#include "net/encryption.h"
#include "net/proto/common_generated.h"
#include "net/proto/mail_generated.h"
#include "net/proto/pack_generated.h"
#include "net/proto_helper.h"
#include "net/proto_layer.h"

namespace Tessar::Network {
namespace {

using flatbuffers::FlatBufferBuilder;
using Proto::ProtoType;

Bytes TableOf(const FlatBufferBuilder& builder) {
    return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

// Applying it twice restores the input, so it serves to encipher and to decipher. The key starts
// over with each call, at the first byte behind the flag.
Bytes Xor(Bytes bytes) {
    std::string_view key = BuildSettings::CipherKey;
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] ^= key[i % key.size()];
    return bytes;
}

Bytes Int(int32_t value) {
    // Little-endian, by way of unsigned so that negative values shift as plain bits: 300 gives 44,
    // 1, 0, 0 and -1 gives four times 0xff.
    auto bits = static_cast<uint32_t>(value);
    return {uint8_t(bits), uint8_t(bits >> 8), uint8_t(bits >> 16), uint8_t(bits >> 24)};
}

Bytes operator+(Bytes a, const Bytes& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

// A frame with plain body, or with whatever flag and length the test wants to try.
Bytes Frame(const Bytes& body, uint8_t flag = 0, std::optional<int> length = {}) {
    // The length counts the marks and the flag but not itself, so a body of 11 bytes gives 15.
    return Int(length.value_or(body.size() + 4)) + Bytes{'z', 'd', 'v', flag} + body;
}

Bytes Inner(ProtoType type, const Bytes& table, std::optional<int> length = {}) {
    // Message number, sequence number and table length take 12 bytes before the table. The given
    // length may differ from the true one.
    return Int(static_cast<int>(type)) + Int(77) + Int(length.value_or(table.size())) + table;
}

class ProtoLayerTest : public testing::Test {
protected:
    void SetUp() override { EncryptionFactory::Instance().Init(); }
};

// These bytes are worked out by hand. A schema change that moves them breaks the talk with every older peer.
TEST_F(ProtoLayerTest, TablesHaveTheirGoldenBytes) {
    FlatBufferBuilder empty;
    empty.Finish(Proto::HeartbeatTosBuilder(empty).Finish());
    EXPECT_EQ(TableOf(empty), (Bytes{8, 0, 0, 0,    // where the table is
                                     4, 0, 4, 0,    // no slots, 4 bytes of table
                                     4, 0, 0, 0})); // where its slots are

    FlatBufferBuilder move;
    Proto::WeaponMovePoBuilder weapon(move);
    weapon.add_oid(9);
    weapon.add_srcType(Proto::WeaponPosTypePo::Pack);
    weapon.add_srcCellId(12);
    // Equip and cell 0 equal the defaults, which the builder leaves out. Empty slots at the end
    // are dropped, too, so the slot list has 10 bytes: 4 of sizes and three slots of 2.
    weapon.add_targetType(Proto::WeaponPosTypePo::Equip);
    weapon.add_targetCellId(0);
    auto weaponAt = weapon.Finish();
    // The inner table must be finished before the outer one is begun, as a builder can't nest
    // them.
    Proto::MoveWeaponTosBuilder tos(move);
    tos.add_weapon(weaponAt);
    move.Finish(tos.Finish());
    // The first offset leads to the outer table at 12, and 6 back from there are its slots. Slot 0
    // points to byte 16, whose value 16 leads on to the record at 32. That one's slots lie 10
    // back, at 22.
    EXPECT_EQ(TableOf(move), (Bytes{12, 0, 0,  0, 0,  0,              // padded
                                    6,  0, 10, 0, 4,  0,              // slot 0 at byte 4 of 10
                                    6,  0, 0,  0, 16, 0, 0,  0, 0, 0, // the record is 16 further on
                                    10, 0, 16, 0, 12, 0, 11, 0, 4, 0, // oid, srcType, srcCellId; the targets are 0
                                    10, 0, 0,  0, 12, 0, 0,  0, 0, 0, 0, 1, 9, 0, 0, 0}));
}

TEST_F(ProtoLayerTest, FramesHaveTheirGoldenBytes) {
    FlatBufferBuilder builder;
    Proto::GetGoldTosBuilder tos(builder);
    tos.add_gold(300);
    builder.Finish(tos.Finish());
    Bytes inner{0xc2, 2, 0, 0, 5, 0, 0, 0, 20, 0, 0, 0, // 706, the fifth request, 20 bytes of table
                12,   0, 0, 0, 0, 0, 6, 0, 8,  0, 4, 0, 6, 0, 0, 0, 44, 1, 0, 0};
    // The length is 4 + 32 and stays readable, like the marks; the key covers just the inner part.
    EXPECT_EQ(ProtoLayer::Encode(ProtoType::GetGold, 5, builder), (Bytes{36, 0, 0, 0, 'z', 'd', 'v', 1}) + Xor(inner));
}

TEST_F(ProtoLayerTest, CompressesFrom4096BytesOn) {
    std::set<size_t> sizes;
    // Tables grow in steps of 4 bytes, and this range takes the inner size across the limit. The
    // last check proves it, so that a change in layout can't leave one side untested.
    for (size_t length = 4030; length < 4060; ++length) {
        FlatBufferBuilder builder;
        builder.Finish(Proto::CreateBroadcastTipTocDirect(builder, std::string(length, 'x').c_str()));
        size_t inner = 12 + builder.GetSize();
        sizes.insert(inner);
        Bytes frame = ProtoLayer::Encode(ProtoType::BroadcastTip, 1, builder);
        // 0x80 stands for compressed and 1 for enciphered.
        EXPECT_EQ(frame[7], inner >= 4096 ? 0x81 : 1) << inner;
        EXPECT_EQ(ProtoLayer::Decode(frame)->As<Proto::BroadcastTipToc>().tip()->size(), length);
    }
    EXPECT_TRUE(sizes.contains(4092) && sizes.contains(4096));
}

TEST_F(ProtoLayerTest, ReadsPlainAndEncipheredAndCompressedFrames) {
    FlatBufferBuilder builder;
    builder.Finish(Proto::CreateGetGoldToc(builder, Proto::GetGoldResultPo::Success, 5, 105));
    Bytes inner = Inner(ProtoType::GetGold, TableOf(builder));
    // Compression comes first and the cipher goes over its result, so the decoder has to undo them
    // in reverse.
    for (auto& frame : {Frame(inner), Frame(Xor(inner), 1), Frame(GZipUtil::Compress(inner), 0x80),
                        Frame(Xor(GZipUtil::Compress(inner)), 0x81)}) {
        auto message = ProtoLayer::Decode(frame);
        ASSERT_TRUE(message);
        EXPECT_EQ(message->protoType, ProtoType::GetGold);
        EXPECT_EQ(message->As<Proto::GetGoldToc>().totalGold(), 105);
        EXPECT_THROW(message->As<Proto::KickOffToc>(), std::runtime_error);
    }
}

TEST_F(ProtoLayerTest, IgnoresFramesThatAreNone) {
    Bytes inner = Inner(ProtoType::Heartbeat, {});
    Bytes wrongMark = Frame(inner);
    // Byte 4 holds the first mark, so this spoils the second.
    wrongMark[5] = 'D';
    struct {
        const char* what;
        Bytes frame;
    } cases[] = {
        {"too short", {4, 0, 0, 0, 'z', 'd', 'v'}},
        {"length beyond the frame", Frame(inner, 0, inner.size() + 5)},
        {"length without the marks", Frame(inner, 0, 3)},
        {"negative length", Frame(inner, 0, -1)},
        {"too long", Frame(Bytes(NetConst::RECV_MAX_SIZE - 3))},
        {"wrong mark", wrongMark},
        {"unknown cipher", Frame(inner, 2)},
        {"no body", Frame({})},
        {"body of 11 bytes", Frame(Bytes(11))},
    };
    for (auto& c : cases) EXPECT_FALSE(ProtoLayer::Decode(c.frame)) << c.what;
    EXPECT_TRUE(ProtoLayer::Decode(Frame(inner + Bytes(NetConst::RECV_MAX_SIZE - 4 - inner.size()))))
        << "just not too long";
}

TEST_F(ProtoLayerTest, TellsEmptyFromDamagedTables) {
    auto decode = [](ProtoType type, Bytes table, std::optional<int> length = {}) {
        return *ProtoLayer::Decode(Frame(Inner(type, table, length)));
    };
    // The stated length decides: with 0 or less there is no table, although 4 bytes follow, and
    // that isn't damage.
    for (int length : {0, -5}) {
        auto message = decode(ProtoType::KickOff, {8, 0, 0, 0}, length);
        EXPECT_TRUE(!message.proto && !message.malformed);
        EXPECT_THROW(message.As<Proto::KickOffToc>(), std::runtime_error);
    }
    for (auto type : {ProtoType::None, static_cast<ProtoType>(603), static_cast<ProtoType>(-1)}) {
        auto message = decode(type, Bytes(3));
        EXPECT_TRUE(!message.proto && !message.malformed);
        EXPECT_EQ(message.protoType, type);
    }
    EXPECT_TRUE(decode(ProtoType::KickOff, Bytes(12, 0xff)).malformed);
    // Three bytes can't even hold the first offset; this throws instead of giving a malformed
    // message.
    EXPECT_THROW(decode(ProtoType::KickOff, {8, 0, 0}), std::exception);
    EXPECT_THROW(ProtoLayer::Decode(Frame(Inner(ProtoType::Heartbeat, {}), 0x80)), std::runtime_error) << "no gzip";
}

// One text that is named again and again takes a gigabyte when it is copied out.
TEST_F(ProtoLayerTest, SmallTablesThatUnpackToMuchAreDamaged) {
    FlatBufferBuilder builder;
    // All 20,000 entries point to one text of 50,000 bytes, so a buffer of about 130 KB would
    // unpack to 1,000,000,000 bytes. The second half shows that sharing a text is fine as long as
    // the total stays small.
    std::vector<flatbuffers::Offset<flatbuffers::String>> names(20'000, builder.CreateString(std::string(50'000, 'x')));
    builder.Finish(Proto::CreateDebugCommandTosDirect(builder, "x", &names));
    EXPECT_TRUE(ProtoHelper::ToProtoTos(TableOf(builder), ProtoType::DebugCommand).malformed);
    names.resize(20);
    builder.Clear();
    std::fill(names.begin(), names.end(), builder.CreateString("x"));
    builder.Finish(Proto::CreateDebugCommandTosDirect(builder, "x", &names));
    EXPECT_FALSE(ProtoHelper::ToProtoTos(TableOf(builder), ProtoType::DebugCommand).malformed);
}

// The library's own check lets it pass, and some processors can't read it.
TEST_F(ProtoLayerTest, MisalignedListsAreDamaged) {
    FlatBufferBuilder builder;
    std::vector<int64_t> ids{1, 2};
    for (bool damaged : {true, false}) { // a list without entries can be read anywhere
        builder.Clear();
        builder.Finish(Proto::CreateMailOneKeyDeleteTocDirect(builder, Proto::MailOneKeyDeleteResultPo::Success, &ids));
        Bytes table = TableOf(builder);
        EXPECT_FALSE(ProtoHelper::ToProtoToc(table, ProtoType::MailOneKeyDelete).malformed);
        // Entries of 8 bytes sat on multiples of 8, and 4 more bytes in front move them off. The
        // offsets further in are relative and still fit; just the first one needs correcting.
        table.insert(table.begin() + 4, 4, 0);
        table[0] += 4; // all lies 4 bytes further on
        EXPECT_EQ(ProtoHelper::ToProtoToc(table, ProtoType::MailOneKeyDelete).malformed, damaged);
        ids.clear();
    }
}

TEST_F(ProtoLayerTest, PartsOfAMessageOutliveIt) {
    FlatBufferBuilder builder;
    std::vector mails{Proto::CreateMailPoDirect(builder, 7, Proto::MailStatusPo::AlreadyGet, "subject")};
    builder.Finish(Proto::CreateGetMailTocDirect(builder, Proto::GetMailResultPo::Success, &mails));
    auto message = ProtoHelper::ToProtoToc(TableOf(builder), ProtoType::GetMail);
    auto kept = message.Keep(message.As<Proto::GetMailToc>().mails()->Get(0));
    // The message lets go of its buffer here, so the subject can be read below only if Keep holds
    // on to it.
    message = {};
    EXPECT_EQ(kept->subject()->str(), "subject");
}

TEST(ProtoNames, AreThoseOfTheValuesOrTheirNumbers) {
    EXPECT_EQ(Proto::NameOf(Proto::MailDeleteResultPo::AlreadyDeleted), "AlreadyDeleted");
    EXPECT_EQ(Proto::NameOf(static_cast<Proto::MailDeleteResultPo>(9)), "9");
    EXPECT_EQ(Proto::NameOf(static_cast<Proto::MailDeleteResultPo>(-3)), "-3");
}

} // namespace
} // namespace Tessar::Network
