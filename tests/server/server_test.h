/*
 * Gives server tests a scripted client and a small world to run a real game server in. The fixture
 * writes its tables into the world and loads them, and a test then starts the server and connects
 * clients to it, by port or directly. A client packs a request, sends it over its socket and polls
 * for events until the wanted kind of reply arrives, setting other messages aside. Failures such
 * as a closed line or long silence surface as exceptions, so a test stops instead of hanging.
 */
#pragma once

#include <deque>
#include <gmock/gmock.h>
#include <map>
#include <thread>

#include "app/resource_manager.h"
#include "foundation/debugger.h"
#include "net/proto_layer.h"
#include "net/socket_client.h"
#include "server/answers.h"
#include "server/game_server.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar::Server {

// A game without rules at the other end of the line: asks, and waits for the answer.
class Client {
public:
    explicit Client(int port) : Client([=](auto& socket) { socket.ConnectServer("127.0.0.1", port, {}, {}); }) {}
    // Capturing by reference is fine because the target constructor calls the function before it
    // returns and does not keep it.
    explicit Client(GameServer& server) : Client([&](auto& socket) { socket.TakeLine(server.Connect(), {}, {}); }) {}
    explicit Client(const std::function<void(Network::SocketClient&)>& connect) {
        connect(socket_);
        // The success event must be taken off here, since it carries no message and Receive would
        // treat it as the end of the line.
        if (Next().Type != Network::NetEventType::Connect_Success) throw std::runtime_error("no connection");
    }

    template <class Tos> void Send(const Tos& tos) {
        flatbuffers::FlatBufferBuilder builder;
        builder.Finish(Tos::TableType::Pack(builder, &tos));
        // The number is raised before use, so the first message goes out as 1.
        socket_.WriteMessage(Network::ProtoLayer::Encode(Proto::NumberOf<typename Tos::TableType>, ++seq_, builder));
    }
    // The next message of that kind; others are kept.
    template <class Toc> Toc Receive() {
        using Table = typename Toc::TableType;
        // Kept messages are searched first, oldest first, so an unread reply of the same kind from
        // an earlier request is returned before the new one.
        auto isIt = [](auto& message) { return message.protoType == Proto::NumberOf<Table>; };
        auto found = std::ranges::find_if(messages_, isIt);
        while (found == messages_.end()) {
            auto event = Next();
            if (!event.Message) throw std::runtime_error("the line ends: " + event.Text);
            messages_.push_back(*event.Message);
            // Search again after each push, because growing a deque invalidates its iterators.
            found = std::ranges::find_if(messages_, isIt);
        }
        Toc toc;
        // Unpack before erasing: the table is read from the message that the erase destroys.
        found->template As<Table>().UnPackTo(&toc);
        messages_.erase(found);
        return toc;
    }
    // The reply type is whatever the server's Answer overload for this request returns; decltype
    // only inspects the call, so no Player is needed. Use AskFor where the reply has to be named.
    template <class Tos> auto Ask(const Tos& tos) {
        Send(tos);
        return Receive<decltype(Answer(std::declval<Player&>(), tos))>();
    }
    template <class Toc, class Tos> Toc AskFor(const Tos& tos) {
        Send(tos);
        return Receive<Toc>();
    }

    Proto::GameLoginTocT EnterGame(const std::string& openAccount) {
        Proto::GameLoginTosT tos;
        tos.openAccount = openAccount;
        return AskFor<Proto::GameLoginTocT>(tos);
    }
    std::unique_ptr<Proto::GamePoT> LogInAsGuest(const std::string& deviceId = "a device") {
        Proto::GuestLoginTosT tos;
        tos.deviceId = deviceId;
        // Two round trips: the account from the guest reply is what the game login is sent with.
        return EnterGame(AskFor<Proto::GuestLoginTocT>(tos).openAccount).gameData;
    }

    bool Connected() const { return socket_.Connected(); }
    Network::NetEvent Next() {
        // Polls before sleeping, so a waiting event returns at once. 20,000 sleeps of at least 1
        // ms give up after 20 seconds or more, counted afresh for each event.
        for (int i = 0; i < 20'000; ++i) {
            if (auto event = socket_.GetEvent()) return *event;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        throw std::runtime_error("the server is silent");
    }

private:
    Network::SocketClient socket_;
    std::deque<Network::ProtoWrapper> messages_;
    int seq_ = 0;
};

// A few items of each kind, and rules with small numbers.
struct ServerTest : testing::Test {
    // These values must match the ids in the tables below; unnumbered names count on, so BestGun
    // is 12 and GuardPart is 23.
    enum Item {
        Gold = 1,
        Diamond,
        Gun = 10,
        BetterGun,
        BestGun,
        PetGun,
        Part = 20,
        BetterPart,
        FinePart,
        GuardPart,
        Medicine = 30,
        Key = 40,
        Box = 50
    };

    ServerTest() {
        // nextLvId chains rows together: 10 leads to 11, then 12, where -1 ends the chain;
        // likewise 20 leads to 21.
        world.WriteTable("Item", R"({"id": 1, "gType": 1}, {"id": 2, "gType": 1},
            {"id": 10, "gType": 4, "quality": 1, "pType": 10, "nextLvId": 11, "lvUpExp": 100, "addExp": 60,
             "addCost": 7, "sellPrice": 25, "buyPrice": 300},
            {"id": 11, "gType": 4, "quality": 2, "pType": 10, "nextLvId": 12, "lvUpExp": 100},
            {"id": 12, "gType": 4, "quality": 3, "pType": 10, "nextLvId": -1, "lvUpExp": 100},
            {"id": 13, "gType": 4, "quality": 3, "pType": 13, "diamondPrice": 50},
            {"id": 20, "gType": 2, "quality": 1, "numMax": 3, "nextLvId": 21, "lvUpExp": 10, "addExp": 5, "addCost": 2,
             "buyPrice": 100, "sellPrice": 4, "buyInterval": 60},
            {"id": 21, "gType": 2, "quality": 2, "numMax": 1, "nextLvId": -1}, {"id": 22, "gType": 2, "quality": 1},
            {"id": 23, "gType": 2, "quality": 1, "pType": 24},
            {"id": 30, "gType": 3}, {"id": 40, "gType": 5}, {"id": 50, "gType": 6, "diamondPrice": 10},
            {"id": 60, "gType": 7})");
        world.WriteTable("Weapon", R"({"id": 10}, {"id": 13, "petId": 1, "tempAffixIds": [1]})");
        world.WriteTable("Key", R"({"id": 40, "relateAffix": [7]})");
        world.WriteTable("Drug", R"({"id": 30, "Hpadd": 40, "energy": 5})");
        world.WriteTable("Gift", R"({"id": 50, "giftType": 2, "itemArray": [1, 20, 40]})");
        world.WriteTable("General", R"({"id": 1, "value": "2"}, {"id": 2, "value": "30"}, {"id": 3, "value": "1"},
            {"id": 1001, "value": "1"}, {"id": 1002, "value": "20"}, {"id": 1003, "value": "2"},
            {"id": 1010, "value": "1"}, {"id": 1012, "value": "1"}, {"id": 1014, "value": "1000"},
            {"id": 1015, "value": "50"}, {"id": 2001, "value": "100"}, {"id": 2004, "value": "2"}, {"id": 2005, "value": "600"})");
        world.WriteTable("LevelDifficulty", R"({"id": 1, "difficulty": 1, "awardItemIds": "9_9_9"},
            {"id": 2, "difficulty": 1, "awardItemIds": "2_5_1,20_2_1"})");
        world.WriteTable("BossTrainLevelDifficulty",
                         R"({"id": 1, "difficulty": 1, "level": 1, "awardItemIds": "40_1_1"})");
        world.Write("Assets/Res/Prefabs/Config/Player/PlayerConfig1.asset", R"({"startWeaponId": 10})");
        utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ERROR);
        // Comes after all the writes, so that the tables hold the rows above.
        tables = Tables::Read();
    }
    // Sets the full level, not the one found at the start. This body runs before the members are
    // destroyed, so the server shuts down at that level.
    ~ServerTest() { utils::Debugger::setLogLevel(utils::Debugger::LogLevel_ALL); }
    // On a second call the new server is built before the old one is destroyed; reset the pointer
    // first if they must not overlap.
    void Start(GameServer::Settings settings = {}) { server = std::make_unique<GameServer>(settings, tables); }

    // Members are destroyed in reverse order, so the server goes first and the world last; keep
    // this order.
    World world;
    LogCapture log;
    Tables tables;
    // Null until Start is called.
    std::unique_ptr<GameServer> server;
};

} // namespace Tessar::Server
