// usage: game [options]
//   --window W H      size of the window; 1280 720 by default
//   --full-screen
//   --offline         plays with the server inside, as it does by itself unless the player's own ./serve runs; this
//                     also starts the whole game for pictures and scripts, which else begin with a trial without any
//                     server
//   --online          begins with the login: to the player's own ./serve if it runs, else to the configured server
//   --offscreen       draws without showing anything, as it does by itself where there is no display
//   --picture FILE    writes what it shows to a PNG file after --frames frames of 1/30 s (90 by default), and ends
//   --sound FILE      writes what is heard meanwhile to a WAV file
//   --play FILE       follows a script of keys, clicks and pictures, explained in app/players/play_script.h, and ends
//   --config JSON     changes the configuration: '{"initGold": 500}'; app/config_data.h lists its fields
//   --data FOLDER     keeps what is stored there, instead of the user's data folder

#define SDL_MAIN_HANDLED // this main is the real one
#include <SDL.h>

#include <csignal>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <nlohmann/json.hpp>
#include <optional>
#include <random>
#include <string>
#include <unistd.h>

#include "app/asset_bundle_loader.h"
#include "app/game_context.h"
#include "app/players/play_script.h"
#include "app/run.h"
#include "foundation/command_line.h"
#include "net/net_proxy.h"
#include "platform/audio/audio.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/outside/local_ads.h"
#include "platform/prefs/paths.h"
#include "platform/render/render.h"
#include "server/game_server.h"
#include "server/owner_line.h"
#include "ui/ui_start.h"

using platform::window::Display;

// An interrupt, a hang-up and the order to end lead to an orderly quit; a second one ends at once.
static void QuitOnSignals() {
    struct sigaction action {};
    action.sa_handler = [](int) { platform::Engine::Quit(); };
    action.sa_flags = SA_RESETHAND | SA_RESTART;
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) sigaction(signal, &action, nullptr);
}

static int Play(int argc, char** argv) {
    platform::window::Options options;
    bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"), offscreen = false;
    std::string picture, sound, script, config;
    int frames = 90;
    std::optional<bool> online;
    for (Tessar::CommandLine words(argc, argv); words.Next();) {
        auto& word = words.Word();
        if (word == "--offscreen") offscreen = true;
        else if (word == "--offline") online = false;
        else if (word == "--online") online = true;
        else if (word == "--full-screen") options.fullScreen = true;
        else if (word == "--window") options.width = words.Int(), options.height = words.Int();
        else if (word == "--picture") picture = words.Value();
        else if (word == "--frames") frames = words.Int();
        else if (word == "--sound") sound = words.Value();
        else if (word == "--play") script = words.Value();
        else if (word == "--config") config = words.Value();
        else if (word == "--data") platform::paths::SetPersistentData(words.Value());
        else {
            std::cerr << "unknown option " << word << "; the first lines of app/main.cpp list them\n";
            return 2;
        }
    }

    options.display = hasDisplay && !offscreen ? Display::Window : Display::Offscreen;
    if (!hasDisplay && !offscreen && picture.empty() && script.empty())
        std::cerr << "there is no display, so the game plays unseen until you stop it; --picture and --play show it\n";
    if (options.width < 1 || options.height < 1 || options.width > 16384 || options.height > 16384) {
        std::cerr << "--window needs a width and a height in pixels\n";
        return 2;
    }
    auto changes = nlohmann::ordered_json::object();
    if (!config.empty()) changes = nlohmann::ordered_json::parse(config, nullptr, false);
    if (!changes.is_object()) {
        std::cerr << "--config needs JSON such as '{\"initGold\": 500}'\n";
        return 2;
    }
    try {
        Tessar::AssetBundleLoader::Instance().CheckAll();
    } catch (const std::exception& e) {
        std::cerr << "the game's content isn't whole: " << e.what() << "; ./run mends it\n";
        return 1;
    }

    bool trial = !picture.empty() || !script.empty() || !config.empty(); // these say themselves what they want
    Tessar::DescribeGame();
    auto callServer = [file = Tessar::Server::Accounts::InDataFolder()] { return Tessar::Server::CallOwnServer(file); };
    int line = online.value_or(!trial) ? callServer() : -1;
    bool isServed = line >= 0, inside = online ? !*online : !trial && !isServed;
    close(line);
    std::shared_ptr<Tessar::Server::Accounts> accounts; // nobody else may have them, or no window opens
    if (inside) {
        accounts = std::make_shared<Tessar::Server::Accounts>();
        UIStart::Notice = accounts->TakeNotice();
    }
    if (online || !trial) {
        changes["testMode"] = false;
        changes["networkMode"] = true;
        if (!changes.contains("needGuide")) changes["needGuide"] = true; // who is new is shown how to play
        config = changes.dump();
    }
    platform::random::Seed(std::random_device()()); // or each start of the game would be like the last
    platform::outside::UseLocalAds();
    Tessar::GameRun game(options, config);
    std::optional<Tessar::Server::GameServer> server; // ends first, with all that the game has told it
    if (inside) {
        server.emplace(Tessar::Server::GameServer::Settings{.port = -1, .tutorial = true, .accounts = accounts},
                       Tessar::Server::Tables::Read());
        Tessar::Network::NetProxy::OwnServer = [&] { return server->Connect(); };
    } else if (isServed) {
        Tessar::Network::NetProxy::OwnServer = callServer;
        UIStart::AsksForName = true;
    }
    QuitOnSignals();
    if (picture.empty() && script.empty()) {
        platform::audio::OpenDevice();
        game.engine().Run();
        return 0;
    }
    platform::time::HoldRealTime(platform::time::WallMilliseconds()); // panels come and go with the frames, too
    if (!sound.empty() && !platform::audio::Record(sound)) return 1;
    auto frame = [&] {
        game.engine().Frame(1 / 30.0f);
        if (auto net = Tessar::GameContext::NetClient) net->WaitForAnswer();
    };
    if (!script.empty()) {
        std::ifstream file(script);
        if (!file) {
            std::cerr << "can't read the script " << script << "\n";
            return 2;
        }
        if (!Tessar::PlayScript(file).Play(frame)) return 1;
    } else {
        while (frames-- > 0 && !platform::Engine::Quitting()) frame();
    }
    bool saved = picture.empty() || platform::render::SavePicture(picture);
    return platform::audio::EndRecord() && saved ? 0 : 1;
}

int main(int argc, char** argv) {
    try {
        return Play(argc, argv);
    } catch (const std::exception& e) {
        std::cerr << e.what() << "\n";
        return dynamic_cast<const std::invalid_argument*>(&e) ? 2 : 1; // 2 for wrong usage
    }
}
