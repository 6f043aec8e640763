// The local game server as a program of its own, for several players of one machine:
//     server [--port PORT] [--accounts FILE] [--no-tutorial] [--debug]
// With --debug it obeys debug commands.

#include <csignal>
#include <cstdio>
#include <fmt/format.h>
#include <string>

#include "app/asset_bundle_loader.h"
#include "app/resource_manager.h"
#include "app/run.h"
#include "foundation/command_line.h"
#include "net/server_config.h"
#include "server/game_server.h"

using namespace Tessar;

// Reads the options, loads the assets, then serves until a signal comes. The try block spans the
// whole function, so an exception from the options, the loading or the server's start ends in the
// handler below as one line on stderr and an exit code.
int main(int argc, char** argv) try {
    Server::GameServer::Settings settings{.tutorial = true, .accounts = {}};
    std::string accounts;
    for (CommandLine words(argc, argv); words.Next();) {
        auto& word = words.Word();
        if (word == "--no-tutorial") settings.tutorial = false;
        else if (word == "--debug") settings.debug = true;
        else if (word == "--port") {
            settings.port = words.Int();
            // 0 is refused too, since further down a port of 0 means that none was given.
            if (settings.port < 1 || settings.port > 65535)
                return fmt::print(stderr, "--port needs a number from 1 to 65535\n"), 2;
        } else if (word == "--accounts") accounts = words.Value();
        else return fmt::print(stderr, "usage: server [--port PORT] [--accounts FILE] [--no-tutorial] [--debug]\n"), 2;
    }
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGHUP);
    // Must come before threads are started, as they inherit the mask. The signals then stay
    // pending for sigwait instead of ending the process on the spot.
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    DescribeGame();
    AssetBundleLoader::AnswerAssets();
    AssetBundleLoader::Instance().CheckAll();
    auto list = ResourceManager::Instance().SyncLoad<Config::ServerConfig>("Prefabs/Config/ServerConfig.asset");
    if (!settings.port && list && !list->servers.empty()) settings.port = list->servers[0].port; // where the game looks
    if (accounts.empty()) accounts = Server::Accounts::InDataFolder();
    settings.accounts = std::make_shared<Server::Accounts>(accounts);
    settings.owned = accounts;
    {
        // Has a block of its own so that the server is destroyed before EndAllSingletons runs.
        Server::GameServer server(settings, Server::Tables::Read());
        fmt::print("listening on 127.0.0.1:{}, accounts in {}\n", server.Port(), accounts);
        // Into a pipe or a file stdout is fully buffered, and the line would stay in the buffer as
        // long as sigwait waits.
        std::fflush(stdout);
        int signal;
        sigwait(&ends, &signal);
    }
    EndAllSingletons();
} catch (const std::exception& e) {
    fmt::print(stderr, "{}\n", e.what());
    return dynamic_cast<const std::invalid_argument*>(&e) ? 2 : 1; // 2 for wrong usage
}
