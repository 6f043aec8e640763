/*
 * Feeds damaged data to the message decoder and to a live client, and checks that neither breaks.
 * Randomly edited copies of a well-formed login table are framed with a sound header, and the
 * decoder must reject them, flag them or hand out a table that unpacks completely. The second test
 * sends good, damaged and made-up frames over a loopback connection and follows the client's
 * events until one says that the line is over.
 */
#include <gmock/gmock.h>
#include <random>
#include <thread>

#include "foundation/debugger.h"
#include "net/byte_buffer.h"
#include "net/encryption.h"
#include "net/proto/login_generated.h"
#include "net/proto_layer.h"
#include "net/socket_client.h"
#include "tests/net/peer.h"

namespace Tessar::Network {
namespace {

// A login answer with a record of most kinds in it.
Bytes LoginTable() {
    using namespace Proto;
    GameLoginTocT toc;
    toc.serverTime = 1'600'000'000'000;
    auto& game = *(toc.gameData = std::make_unique<GamePoT>());
    game.player = std::make_unique<PlayerPoT>();
    game.player->userName = "somebody";
    ItemPoT item;
    item.oid = 5;
    item.weapon = std::make_unique<WeaponPoT>();
    item.weapon->affixIds = {1, 2, 3};
    item.weapon->parts.push_back(std::make_unique<ItemPoT>());
    game.pack = std::make_unique<PackPoT>();
    for (int i = 0; i < 3; ++i) game.player->weapons.push_back(std::make_unique<ItemPoT>(item));
    for (int i = 0; i < 3; ++i) game.pack->items.push_back(std::make_unique<ItemPoT>(item));
    game.city = std::make_unique<CityPoT>();
    game.city->playerPos = std::make_unique<Vec3Po>(1.f, 2.f, 3.f);
    game.city->lastCreateTimes = {1, 2};
    auto area = std::make_unique<AreaPoT>();
    area->pt = std::make_unique<PtPo>(1, 2);
    area->battles.push_back(std::make_unique<BattleAreaPoT>());
    area->battles[0]->rangePtList = {PtPo(1, 1), PtPo(1, 2)};
    area->grids.push_back(std::make_unique<GridPoT>());
    game.city->areas.push_back(std::move(area));
    game.roomCopy = std::make_unique<DungeonPoT>();
    game.roomCopy->curLayer = std::make_unique<LayerPoT>();
    game.roomCopy->curLayer->rooms.push_back(std::make_unique<RoomPoT>());
    game.setting = std::make_unique<SettingPoT>();
    game.setting->valueList.push_back(std::make_unique<KeyValuePairPoT>());
    game.setting->valueList[0]->key = "graphics";

    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(GameLoginToc::Pack(builder, &toc));
    return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

class Mutator {
public:
    explicit Mutator(int seed) : random_(seed) {}
    // Gives 0 to limit - 1. The limit must not be 0, which is why Change stops as soon as no bytes
    // are left.
    int Next(size_t limit) { return static_cast<int>(random_() % limit); }
    Bytes Change(Bytes bytes) {
        for (int changes = 1 + Next(4); changes > 0 && !bytes.empty(); --changes) {
            // The position is picked anew for each change, as erasing, inserting or resizing
            // invalidates the iterator.
            auto at = bytes.begin() + Next(bytes.size());
            switch (Next(6)) {
            case 0: *at = static_cast<uint8_t>(random_()); break;
            case 1: *at ^= 1 << Next(8); break;
            case 2: *at = Next(2) ? 0xff : 0; break;
            case 3: bytes.erase(at, std::min(at + Next(9), bytes.end())); break;
            case 4: bytes.insert(at, Next(9), static_cast<uint8_t>(random_())); break;
            case 5:
                // One in four of these cuts off the tail; the others leave the bytes as they are.
                if (Next(4) == 0) bytes.resize(at - bytes.begin());
                break;
            }
        }
        return bytes;
    }

private:
    std::mt19937 random_;
};

Bytes PlainFrame(int number, const Bytes& table) {
    ByteBuffer frame;
    // The length counts 4 bytes of marks and flag and three ints, but not itself: a table of 100
    // bytes gives 116 in a frame of 120.
    frame.WriteInt(static_cast<int>(table.size()) + 16);
    for (char mark : {'z', 'd', 'v', '\0'}) frame.WriteByte(mark);
    frame.WriteInt(number);
    frame.WriteInt(0);
    // This is the true size even of a damaged table, so the damage meets the table check instead
    // of stopping at the header.
    frame.WriteInt(static_cast<int>(table.size()));
    frame.WriteBytes(table);
    return std::move(frame).ToBytes();
}

class FuzzTest : public testing::Test {
protected:
    void SetUp() override {
        EncryptionFactory::Instance().Init();
        utils::Debugger::setLogLevel(utils::Debugger::LogLevel_None);
    }
    void TearDown() override { utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ALL); }
};

// Whatever passes as sound can be read to the last field.
TEST_F(FuzzTest, DamagedTablesAreFoundOut) {
    Mutator mutator(1);
    Bytes table = LoginTable();
    int sound = 0, malformed = 0;
    for (int i = 0; i < 30'000; ++i) {
        try {
            auto message = ProtoLayer::Decode(PlainFrame(103, mutator.Change(table)));
            ASSERT_TRUE(message);
            // A table that shrank to nothing is neither malformed nor has a proto, and isn't
            // counted. UnPack follows the offsets through the whole table, so a bad one that got
            // past the check would show here.
            if (message->malformed) ++malformed;
            else if (message->proto) delete message->As<Proto::GameLoginToc>().UnPack(), ++sound;
        } catch (const std::out_of_range&) {
        } // too short
    }
    // Both floors keep the test from passing when the edits yield hardly any of one kind.
    EXPECT_GT(sound, 1000);
    EXPECT_GT(malformed, 1000);
}

// The line carries a mix of good, damaged and random frames. Each connection must end properly or live on.
TEST_F(FuzzTest, NoStreamBringsTheClientDown) {
    Mutator mutator(2);
    Bytes good = PlainFrame(103, LoginTable());
    for (int round = 0; round < 150; ++round) {
        Peer peer;
        SocketClient client;
        client.ConnectServer("127.0.0.1", peer.Port, {}, {});
        peer.Accept();
        // Sending may block while the system's buffers are full, so it has its own thread and the
        // events are taken below. Until the join, nobody else touches the mutator.
        std::thread talker([&] {
            for (int i = 0; i < 30; ++i) {
                switch (mutator.Next(3)) {
                case 0: peer.Send(good); break;
                case 1: peer.Send(mutator.Change(good)); break;
                case 2: peer.Send(PlainFrame(mutator.Next(1400), mutator.Change(Bytes(mutator.Next(60)))));
                }
            }
            // Without this, a round whose frames all pass would never give the event that ends the
            // loop below.
            peer.Hang();
        });
        for (bool over = false; !over;) {
            auto event = client.GetEvent();
            if (!event) {
                std::this_thread::yield();
                continue;
            }
            over = event->Type == NetEventType::Disconnect || event->Type == NetEventType::Exception;
        }
        talker.join();
        EXPECT_FALSE(client.Connected());
    }
}

} // namespace
} // namespace Tessar::Network
