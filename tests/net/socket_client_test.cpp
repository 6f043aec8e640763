/*
 * Tests the client against a Peer that controls each byte and the moment the line ends. The client
 * reports through a queue: ConnectServer, arriving frames and the end of the line put events
 * there, and the test takes them with GetEvent. Connection callbacks come as an event's Action and
 * run when the test calls it. Some tests shadow the fixture's peer with a fresh one for each case
 * or round.
 */
#include <gmock/gmock.h>
#include <thread>

#include "foundation/debugger.h"
#include "net/encryption.h"
#include "net/proto/login_generated.h"
#include "net/proto/shop_generated.h"
#include "net/proto_layer.h"
#include "net/socket_client.h"
#include "tests/net/peer.h"

namespace Tessar::Network {
namespace {

using testing::ElementsAre;

// The result serves as a label that NextResult reads at the other end, to show which frames came
// and in what order.
Bytes Gift(Proto::GetGiftFromCodeResultPo result) {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Proto::CreateGetGiftFromCodeToc(builder, result));
    return ProtoLayer::Encode(Proto::ProtoType::GetGiftFromCode, 0, builder);
}

class SocketClientTest : public testing::Test {
protected:
    void SetUp() override {
        EncryptionFactory::Instance().Init();
        utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ERROR);
    }
    void TearDown() override { utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ALL); }

    void Connect() {
        // The system completes the connection from the listening queue, so ConnectServer can
        // return before Accept is called.
        client.ConnectServer("127.0.0.1", peer.Port, {}, {});
        peer.Accept();
        ASSERT_EQ(Next().Type, NetEventType::Connect_Success);
    }

    // The next event, which must come.
    NetEvent Next() {
        for (int i = 0; i < 20'000; ++i) {
            if (auto event = client.GetEvent()) return *event;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        throw std::runtime_error("no event");
    }
    int NextResult() {
        auto event = Next();
        if (event.Type != NetEventType::Message) throw std::runtime_error("no message: " + event.Text);
        // A frame that was skipped still gives a Message event, with nothing in it; -1 stands for
        // that.
        return event.Message ? static_cast<int>(event.Message->As<Proto::GetGiftFromCodeToc>().result()) : -1;
    }

    Peer peer;
    SocketClient client;
};

TEST_F(SocketClientTest, CutsFramesHoweverTheyArrive) {
    Connect();
    Bytes stream;
    for (int i = 0; i < 5; ++i) {
        Bytes frame = Gift(static_cast<Proto::GetGiftFromCodeResultPo>(i));
        stream.insert(stream.end(), frame.begin(), frame.end());
    }
    // All at once, byte by byte, the length field's own size, a size that cuts frames at shifting
    // places, and two halves.
    for (size_t piece : {stream.size(), size_t(1), size_t(4), size_t(7), stream.size() / 2}) {
        for (size_t at = 0; at < stream.size(); at += piece) {
            peer.Send(Bytes(stream.begin() + at, stream.begin() + std::min(at + piece, stream.size())));
            if (piece > 1) std::this_thread::sleep_for(std::chrono::milliseconds(1)); // they arrive as such
        }
        for (int i = 0; i < 5; ++i) EXPECT_EQ(NextResult(), i) << "in pieces of " << piece;
    }
}

TEST_F(SocketClientTest, SkipsWhatIsNoMessageAndReadsOn) {
    Connect();
    peer.Send({0, 0, 0, 0});                      // an empty frame
    peer.Send({5, 0, 0, 0, 'a', 'b', 'c', 0, 0}); // not ours
    // 1 + 16 * 65536 is 1,048,577. The bytes that follow must be exactly that many, or the next
    // frame would be looked for in the wrong place.
    peer.Send({1, 0, 16, 0});                     // one byte too long
    peer.Send(Bytes(NetConst::RECV_MAX_SIZE + 1, 0xff));
    peer.Send(Gift(Proto::GetGiftFromCodeResultPo::GiftCodeUsed));
    for (int expected : {-1, -1, -1, 2}) EXPECT_EQ(NextResult(), expected);
    EXPECT_TRUE(client.Connected());
}

TEST_F(SocketClientTest, EndsTheLineWhenTheStreamIsDamaged) {
    struct {
        const char* what;
        Bytes bytes;
    } cases[] = {
        {"negative length", {0xff, 0xff, 0xff, 0xff, 0}},
        {"no gzip", {8, 0, 0, 0, 'z', 'd', 'v', 0x80, 1, 2, 3, 4}},
    };
    for (auto& c : cases) {
        Peer peer;
        SocketClient other;
        other.ConnectServer("127.0.0.1", peer.Port, {}, {});
        peer.Accept();
        peer.Send(c.bytes);
        // Receive returns empty when the client has closed the line. The events below are taken
        // without waiting, so they must be in the queue by then.
        EXPECT_TRUE(peer.Receive(1).empty()) << c.what << ": the line stays open";
        EXPECT_EQ(other.GetEvent()->Type, NetEventType::Connect_Success);
        auto event = other.GetEvent();
        EXPECT_EQ(event->Type, NetEventType::Exception) << c.what;
        EXPECT_FALSE(event->Text.empty());
        EXPECT_FALSE(other.Connected());
        EXPECT_FALSE(other.WriteMessage({1}));
    }
}

TEST_F(SocketClientTest, ReportsTheEndOfTheLineWhereverItIsCut) {
    Bytes frame = Gift(Proto::GetGiftFromCodeResultPo::Success);
    // The cuts fall before the frame, inside its length, its marks and its body, but never behind
    // its last byte.
    for (size_t cut = 0; cut < frame.size(); ++cut) {
        Peer peer;
        SocketClient other;
        other.ConnectServer("127.0.0.1", peer.Port, {}, {});
        peer.Accept();
        peer.Send(Bytes(frame.begin(), frame.begin() + cut));
        peer.Hang();
        // No event yet counts as a Message here, so the loop goes on until the Disconnect comes.
        while (other.GetEvent().value_or(NetEvent{NetEventType::Message}).Type != NetEventType::Disconnect)
            std::this_thread::yield();
        EXPECT_FALSE(other.GetEvent());
    }
}

// Far more than the system takes at once, while the other side sends, too.
TEST_F(SocketClientTest, WritesWholeFramesInOrder) {
    Connect();
    constexpr int Frames = 40, Size = 300'000;
    // 40 frames of 300,000 bytes make 12 MB, so somebody must read while the client writes. Each
    // frame is filled with its own number, which would show bytes that are mixed, lost or out of
    // order. The answers at 0, 10, 20 and 30 are the four read at the end.
    std::thread reader([&] {
        for (int i = 0; i < Frames; ++i) {
            if (i % 10 == 0) peer.Send(Gift(Proto::GetGiftFromCodeResultPo::Success));
            EXPECT_EQ(peer.Receive(Size), Bytes(Size, static_cast<uint8_t>(i)));
        }
    });
    for (int i = 0; i < Frames; ++i) EXPECT_TRUE(client.WriteMessage(Bytes(Size, static_cast<uint8_t>(i))));
    reader.join();
    for (int i = 0; i < 4; ++i) EXPECT_EQ(NextResult(), 0);
}

TEST_F(SocketClientTest, ASmallMessageLeavesEvenWhenTheLineIsDroppedAtOnce) {
    Connect();
    EXPECT_TRUE(client.WriteMessage({1, 2, 3}));
    client.DropConnection();
    EXPECT_FALSE(client.WriteMessage({4}));
    EXPECT_FALSE(client.Connected());
    // Asking for a fourth byte makes Receive go on to the end of the line, which shows that the
    // refused message left nothing on it.
    EXPECT_THAT(peer.Receive(4), ElementsAre(1, 2, 3));
}

TEST_F(SocketClientTest, RefusedAndUnknownHosts) {
    peer.StopListening();
    int failed = 0;
    client.ConnectServer(
        "127.0.0.1", peer.Port, [] { FAIL(); }, [&] { ++failed; });
    auto event = client.GetEvent(); // it's there at once
    ASSERT_TRUE(event);
    EXPECT_EQ(event->Type, NetEventType::Connect_Exception);
    event->Action();
    EXPECT_EQ(failed, 1);
    EXPECT_FALSE(client.Connected());

    SocketClient other;
    EXPECT_THROW(other.ConnectServer(std::string(70, 'x'), 1, {}, {}), std::runtime_error);
    // Ports end at 65,535. Both bad addresses throw instead of queueing an event.
    EXPECT_THROW(other.ConnectServer("127.0.0.1", 70'000, {}, {}), std::runtime_error);
    EXPECT_FALSE(other.GetEvent());
}

// The queue of callers is full, so the next one gets no answer until somebody is taken from it.
TEST_F(SocketClientTest, AConnectionMayStillComeUpAfterTheTimeOut) {
    // On Linux a backlog of 0 still has room for one caller, which the first client takes.
    Peer busy(0);
    SocketClient first;
    first.ConnectServer("127.0.0.1", busy.Port, {}, {});
    int failed = 0, succeeded = 0;
    client.ConnectTimeOut = 50;
    client.ConnectServer(
        "127.0.0.1", busy.Port, [&] { ++succeeded; }, [&] { ++failed; });
    auto event = client.GetEvent();
    ASSERT_TRUE(event);
    EXPECT_EQ(event->Type, NetEventType::Connect_Time_Out);
    event->Action();
    EXPECT_EQ(failed, 1);

    // This makes room in the queue, and the system's next try for the waiting client gets through.
    // So one call may run its failure action and later its success action.
    busy.Accept();
    event = Next();
    EXPECT_EQ(event->Type, NetEventType::Connect_Success);
    event->Action();
    EXPECT_EQ(succeeded, 1);
    EXPECT_TRUE(client.Connected());
}

TEST_F(SocketClientTest, DroppingFromSeveralThreadsWhileAllIsBusy) {
    for (int round = 0; round < 50; ++round) {
        Peer peer;
        SocketClient other;
        other.ConnectServer("127.0.0.1", peer.Port, {}, {});
        peer.Accept();
        std::thread talker([&] {
            for (int i = 0; i < 20; ++i) peer.Send(Gift(Proto::GetGiftFromCodeResultPo::Success));
        });
        // The line may be dropped while the peer sends, while this thread writes and takes events,
        // or while it drops the line itself. Nothing is expected but that every round ends.
        std::thread dropper([&] { other.DropConnection(); });
        while (other.GetEvent()) other.WriteMessage(Bytes(1000));
        other.DropConnection();
        talker.join();
        dropper.join();
    }
}

} // namespace
} // namespace Tessar::Network
