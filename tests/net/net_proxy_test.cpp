/*
 * Runs the proxy over real loopback connections, against the test server of the base fixture or a
 * Peer that does just what the test says. Handlers and connection actions run inside DoUpdate, so
 * the tests pump it, through Until or by hand where a single frame matters. Two clocks are in
 * play: sleeping gives bytes time to cross the socket, while PassRealTime moves the platform's
 * clock, on which heartbeats and time-outs run.
 */
#include "net/net_proxy.h"

#include "app/game.h"
#include "net/server_time.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "tests/net/peer.h"
#include "tests/server/server_test.h"
#include "ui/ui.h"

namespace Tessar::Network {
namespace {

using namespace Proto;
using testing::ElementsAre;
using testing::IsEmpty;

struct NetProxyTest : Server::ServerTest {
    NetProxyTest() {
        // The tests find Text, Btns, ButtonOK and ButtonCancel by these names, so both must change
        // together.
        world.Write("Assets/Res/Prefabs/UI/UIDialog.prefab", R"({
            "UIDialog": {"btnOK": "Btns/ButtonOK", "btnCancel": "Btns/ButtonCancel", "tipText": "Text"},
            "children": [{"name": "Text", "Text": {}}, {"name": "Btns", "children": [
                {"name": "ButtonOK", "Button": {"click": "OnOK"}, "ButtonKeys": {}},
                {"name": "ButtonCancel", "Button": {}, "ButtonKeys": {}}]}]})");
        world.Write("Assets/Res/Prefabs/UI/UINetWaiting.prefab", "{}");
        Start();
        proxy.SetServer("127.0.0.1", server->Port());
    }
    ~NetProxyTest() { proxy.Disconnect(); }

    void Connect() {
        bool up = false;
        proxy.Connect([&] { up = true; }, [] { FAIL(); });
        Until([&] { return up; });
    }
    // Pumps frames until the condition holds, and gives up after 20,000 of them, which take at
    // least 20 seconds. The condition is tested before each update, so no further message is
    // handled once it is true. A failed assertion leaves just this function; the caller goes on.
    template <class Condition> void Until(Condition condition) {
        for (int i = 0; i < 20'000 && !condition(); ++i) {
            proxy.DoUpdate();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(condition());
    }
    template <class Tos> void Send(NetProxy::Handler handler, const typename Tos::NativeTableType& tos = {}) {
        flatbuffers::FlatBufferBuilder builder;
        builder.Finish(Tos::Pack(builder, &tos));
        proxy.SendMessage<Tos>(builder, std::move(handler));
    }
    // Empty when no dialog is open as well as when its text is, so tests can wait for a text to
    // appear.
    std::string DialogText() {
        auto text = UI::IsOpened(UI::Dialog) ? UI::Get(UI::Dialog)->transform()->Find("Text") : nullptr;
        return text ? text->gameObject()->GetComponent<platform::Text>()->text : "";
    }

    NetProxy proxy;
};

TEST_F(NetProxyTest, TakesItsServerFromTheList) {
    world.Write("Assets/Res/Prefabs/Config/ServerConfig.asset",
                R"({"servers": [{"type": "External", "host": "a", "port": 1},
                                {"type": "Vorn", "host": "b", "port": 2}]})");
    proxy.Init();
    EXPECT_EQ(proxy.Host, "a") << "the first one, when none is of the wanted kind";
    Game::Instance().config.ServerSource = ServerSourceType::Vorn;
    proxy.Init();
    EXPECT_EQ(proxy.Host, "b");
    EXPECT_EQ(proxy.Port, 2);
}

TEST_F(NetProxyTest, AnswersGoToWhoAskedLast) {
    Connect();
    std::vector<std::string> heard;
    Send<HeartbeatTos>([&](auto&) { heard.push_back("first"); });
    // This handler replaces the first while both requests are under way, so both answers come
    // here. The first makes it throw, which is logged and leaves it registered; the second makes
    // it send again, and the new handler gets the third answer.
    Send<HeartbeatTos>([&](auto&) {
        heard.push_back("second");
        if (heard.size() == 1) throw std::runtime_error("oops");
        if (heard.size() == 2) Send<HeartbeatTos>([&](auto&) { heard.push_back("third"); }); // under its own number
    });
    Until([&] { return heard.size() == 3; });
    EXPECT_THAT(heard, ElementsAre("second", "second", "third"));
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("oops")));
}

TEST_F(NetProxyTest, HandlesOneMessageEachFrame) {
    Connect();
    int tips = 0;
    proxy.RegisterCallback(ProtoType::BroadcastTip, [&](auto&) { ++tips; });
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(CreateBroadcastTipToc(builder));
    Bytes frame = ProtoLayer::Encode(ProtoType::BroadcastTip, 0, builder), three;
    for (int i = 0; i < 3; ++i) three.insert(three.end(), frame.begin(), frame.end());
    server->SendBytes(three);
    // Until stops right after the first tip. The other two have the sleep to arrive in, yet one
    // update takes just one of them, and the last finds no handler any more.
    Until([&] { return tips == 1; });
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    proxy.DoUpdate();
    EXPECT_EQ(tips, 2);
    proxy.UnRegisterCallback(ProtoType::BroadcastTip);
    proxy.DoUpdate();
    EXPECT_EQ(tips, 2);
}

TEST_F(NetProxyTest, WhoWaitsForAnswersHasEachInTheFrameBehindItsRequest) {
    Connect();
    int beats = 0;
    proxy.WaitForAnswer();
    Send<HeartbeatTos>([&](auto&) { ++beats; });
    // The answer has time to arrive here, so a count of 0 shows that the update holds it back.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    proxy.DoUpdate();
    EXPECT_EQ(beats, 0) << "though it has come";
    proxy.WaitForAnswer();
    proxy.DoUpdate();
    EXPECT_EQ(beats, 1);
}

TEST_F(NetProxyTest, ADamagedMessageRunsNoHandler) {
    Connect();
    int kicks = 0, beats = 0;
    proxy.RegisterCallback(ProtoType::KickOff, [&](auto&) { ++kicks; });
    // 24 is 4 bytes of marks and flag, 12 of numbers and 8 of table. The table starts with the
    // offset 0x09090909, far beyond its end.
    server->SendBytes({24, 0, 0, 0, 'z', 'd', 'v', 0, 104, 0, 0, 0, 0, 0, 0, 0, 8, 0, 0, 0, 9, 9, 9, 9, 9, 9, 9, 9});
    // This answer comes behind the damaged frame, so once it is handled the damaged one has had
    // its turn.
    Send<HeartbeatTos>([&](auto&) { ++beats; });
    Until([&] { return beats == 1; });
    EXPECT_EQ(kicks, 0);
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("message 104 is damaged")));
}

TEST_F(NetProxyTest, RequestsAreNumberedAnewOnEachConnection) {
    Peer peer;
    proxy.SetServer("127.0.0.1", peer.Port);
    for (int round = 0; round < 2; ++round) {
        proxy.Connect({}, {});
        peer.Accept();
        Until([&] { return proxy.Connected(); });
        for (int seq = 1; seq <= 3; ++seq) {
            Send<HeartbeatTos>({});
            // A heartbeat takes 32 bytes: 4 of length, 4 of marks and flag, 12 of numbers and 12
            // of empty table. Reading exactly that many leaves the next frame whole.
            EXPECT_EQ(ProtoLayer::Open(peer.Receive(32))->seq, seq);
        }
    }
}

TEST_F(NetProxyTest, BeatsEvery30SecondsOfRealTime) {
    Peer peer;
    proxy.SetServer("127.0.0.1", peer.Port);
    proxy.Connect({}, {});
    peer.Accept();
    Until([&] { return proxy.Connected(); });
    // Scaled time stands still, so beats can come from real time alone: two of them in 64 seconds.
    platform::time::SetScale(0);
    for (int second = 1; second <= 64; ++second) {
        platform::time::PassRealTime(1);
        proxy.DoUpdate();
    }
    // Ending the line lets Receive return with what it has instead of waiting for 1000 bytes.
    proxy.Disconnect();
    EXPECT_EQ(peer.Receive(1000).size(), 2 * 32u);
    platform::time::SetScale(1);
}

TEST_F(NetProxyTest, ALostLineLeadsBackToTheStart) {
    Connect();
    UI::Open(UI::NetWaiting, nullptr, false);
    server->CutLines();
    Until([&] { return !DialogText().empty(); });
    EXPECT_EQ(DialogText(), "服务器连接已断开");
    EXPECT_FALSE(UI::IsOpened(UI::NetWaiting));
    auto buttons = UI::Get(UI::Dialog)->transform()->Find("Btns");
    EXPECT_FALSE(buttons->Find("ButtonCancel")->gameObject()->activeSelf());
    buttons->Find("ButtonOK")->gameObject()->GetComponent<platform::Button>()->Click();
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));

    Connect();
    // A length of -1 gives no way to find the next frame, so the line ends, with another text than
    // for a plain loss.
    server->SendBytes({0xff, 0xff, 0xff, 0xff, 0});
    Until([&] { return !DialogText().empty(); });
    EXPECT_EQ(DialogText(), "服务器通讯异常");
}

TEST_F(NetProxyTest, AWaitForASilentServerHasAnEnd) {
    for (bool playerWaits : {true, false}) {
        Peer peer;
        proxy.SetServer("127.0.0.1", peer.Port);
        proxy.Connect({}, {});
        peer.Accept();
        Until([&] { return proxy.Connected(); });
        if (playerWaits) UI::Open(UI::NetWaiting, nullptr, false);
        Send<HeartbeatTos>({});
        // This leap must not use up the wait. With the waiting window open, the dialog comes more
        // than 10 and at most 20 seconds later, without it more than 30 and at most 40.
        platform::time::PassRealTime(600); // the whole process stood still
        proxy.DoUpdate();
        for (int second = 0; second < (playerWaits ? 10 : 30); ++second) {
            platform::time::PassRealTime(1);
            proxy.DoUpdate();
        }
        EXPECT_EQ(DialogText(), "");
        for (int second = 0; second < 10; ++second) {
            platform::time::PassRealTime(1);
            proxy.DoUpdate();
        }
        EXPECT_EQ(DialogText(), "服务器没有应答");
        EXPECT_FALSE(UI::IsOpened(UI::NetWaiting));
        EXPECT_FALSE(proxy.Connected());
        UI::Close(UI::Dialog);
    }
}

// It is as good as none: the player doesn't wait for ever.
TEST_F(NetProxyTest, AWaitForADamagedAnswerHasAnEnd) {
    Connect();
    // The server keeps its own answer back, so the damaged frame below is all that comes for this
    // request.
    server->Withhold(ProtoType::GuestLogin);
    UI::Open(UI::NetWaiting, nullptr, false);
    Send<GuestLoginTos>({});
    server->SendBytes({24, 0, 0, 0, 'z', 'd', 'v', 0, 105, 0, 0, 0, 0, 0, 0, 0, 8, 0, 0, 0, 9, 9, 9, 9, 9, 9, 9, 9});
    Until([&] { return !log.errors.empty(); });
    for (int second = 0; second < 60 && DialogText().empty(); ++second) {
        platform::time::PassRealTime(1);
        proxy.DoUpdate();
        std::this_thread::sleep_for(std::chrono::milliseconds(2)); // heartbeats are answered
    }
    EXPECT_EQ(DialogText(), "服务器没有应答");
}

TEST_F(NetProxyTest, FailuresRunTheirAction) {
    int failed = 0;
    proxy.SetServer("127.0.0.1", 1);
    proxy.Connect([] { FAIL(); }, [&] { ++failed; });
    // The refusal is already known when Connect returns, so a single update runs the action.
    proxy.DoUpdate();
    EXPECT_EQ(failed, 1);
    EXPECT_THAT(log.errors, ElementsAre("服务器连接异常"));
    proxy.SetServer(std::string(70, 'x'), 1); // too long for a name, so the network isn't asked
    EXPECT_THROW(proxy.Connect({}, {}), std::runtime_error);
    proxy.DoUpdate();
}

TEST_F(NetProxyTest, AHandlerMayEndTheConnection) {
    Connect();
    bool done = false;
    Send<HeartbeatTos>([&](auto&) {
        // This runs inside DoUpdate, which must cope with losing its connection halfway through.
        proxy.Disconnect();
        done = true;
    });
    Until([&] { return done; });
    EXPECT_FALSE(proxy.Connected());
    Send<HeartbeatTos>([](auto&) { FAIL(); });
    proxy.DoUpdate();
}

TEST_F(NetProxyTest, NothingIsSentOffline) {
    Connect();
    Game::Instance().config.networkMode = false;
    utils::Debugger::setLogLevel(utils::Debugger::LogLevel_WARN);
    Send<HeartbeatTos>([](auto&) { FAIL(); });
    EXPECT_THAT(log.others, testing::Contains("非网络模式，不能发送消息"));
    // Had the request gone out, its answer would have time to come and run the failing handler.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    proxy.DoUpdate();
}

TEST(ServerTime, GoesOnWithRealTime) {
    World world;
    EXPECT_FALSE(ServerTime::Exist());
    // Times are in milliseconds, so 2.5 seconds add 2500. Setting 0 below means that there is no
    // server time.
    ServerTime::SetLoginServerTime(1'600'000'000'000);
    platform::time::PassRealTime(2.5f);
    EXPECT_EQ(ServerTime::GetServerTime(), 1'600'000'002'500);
    EXPECT_TRUE(ServerTime::Exist());
    ServerTime::SetLoginServerTime(0);
    EXPECT_FALSE(ServerTime::Exist());
}

} // namespace
} // namespace Tessar::Network
