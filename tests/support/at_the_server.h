#pragma once
// The hero stands in the hall and plays against the local server, with the account of a new guest.

#include <thread>

#include "net/net_proxy.h"
#include "net/proto/common_generated.h"
#include "net/proto/login_generated.h"
#include "net/proto_read.h"
#include "net/server_time.h"
#include "server/game_server.h"
#include "tests/support/in_the_hall.h"

namespace Tessar {

struct AtTheServer : InTheHall {
    explicit AtTheServer(bool tutorial = false) // whether new players begin with it
        : server({.port = 0, .accounts = ":memory:", .tutorial = tutorial, .debug = true}, Server::Tables::Read()) {
        Game::Instance().config.networkMode = true;
        GameContext::NetClient->SetServer("127.0.0.1", server.Port());
        LogIn();
        ServerTime::SetLoginServerTime(login.As<Proto::GameLoginToc>().serverTime());
    }

    // Also once more, over a new connection.
    void LogIn() {
        auto& net = *GameContext::NetClient;
        bool connected = false;
        net.Connect([&] { connected = true; }, {});
        Wait([&] { return connected; });
        std::string account;
        net.Request<Proto::GuestLoginTos>(
            [&](const Network::ProtoWrapper& answer) {
                account = ToText(answer.As<Proto::GuestLoginToc>().openAccount());
            },
            std::string("a device"), std::string());
        Wait([&] { return !account.empty(); });
        login = {};
        net.Request<Proto::GameLoginTos>([&](auto& answer) { login = answer; }, account, std::string());
        Wait([&] { return login.proto != nullptr; });
    }

    void Wait(const std::function<bool()>& until) {
        for (int i = 0; i < 3000 && !until(); ++i) {
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(until()) << "no answer";
    }

    Server::GameServer server;
    Network::ProtoWrapper login; // what the server told about the player
};

} // namespace Tessar
