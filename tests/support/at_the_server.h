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

// Frames pass until then, none of them before the server has answered what it was asked.
inline void FramesUntilAnswered(WholeGame& game, const std::function<bool()>& until) {
    for (int i = 0; i < 3000 && !until(); ++i) {
        game.Frame();
        GameContext::NetClient->WaitForAnswer();
    }
    ASSERT_TRUE(until()) << "no answer";
}

// Gives what the server tells about the player, a guest.
inline Network::ProtoWrapper LogInto(const Server::GameServer& server, WholeGame& game) {
    auto& net = *GameContext::NetClient;
    net.SetServer("127.0.0.1", server.Port());
    bool connected = false;
    net.Connect([&] { connected = true; }, {});
    FramesUntilAnswered(game, [&] { return connected; });
    std::string account;
    auto take = [&](const Network::ProtoWrapper& answer) {
        account = ToText(answer.As<Proto::GuestLoginToc>().openAccount());
    };
    net.Request<Proto::GuestLoginTos>(take, std::string("a device"), std::string());
    FramesUntilAnswered(game, [&] { return !account.empty(); });
    Network::ProtoWrapper login;
    net.Request<Proto::GameLoginTos>([&](auto& answer) { login = answer; }, account, std::string());
    FramesUntilAnswered(game, [&] { return login.proto != nullptr; });
    return login;
}

struct AtTheServer : InTheHall {
    explicit AtTheServer(bool tutorial = false) // whether new players begin with it
        : server({.tutorial = tutorial, .debug = true}, Server::Tables::Read()) {
        Game::Instance().config.networkMode = true;
        LogIn();
        ServerTime::SetLoginServerTime(login.As<Proto::GameLoginToc>().serverTime());
    }

    // Also once more, over a new connection.
    void LogIn() { login = LogInto(server, *this); }
    void Wait(const std::function<bool()>& until) { FramesUntilAnswered(*this, until); }

    Server::GameServer server;
    Network::ProtoWrapper login; // what the server told about the player
};

} // namespace Tessar
