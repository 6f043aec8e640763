// usage: game [options]
//   --window W H      size of the window; 1280 720 by default
//   --full-screen
//   --offscreen       draws without showing anything, as it does by itself where there is no display
//   --picture FILE    writes what it shows to a PNG file after --frames frames of 1/30 s (90 by default), and ends
//   --sound FILE      writes what is heard meanwhile to a WAV file
//   --hold KEYS       presses keys meanwhile, from the start or from some frame on: "W,Space@120"

#define SDL_MAIN_HANDLED // this main is the real one
#include <SDL.h>

#include <cstdlib>
#include <iostream>
#include <sstream>
#include <string>
#include <vector>

#include "app/run.h"
#include "platform/audio/audio.h"
#include "platform/render/render.h"

using platform::window::Display;

int main(int argc, char** argv) {
    std::vector<std::string> words(argv + 1, argv + argc);
    platform::window::Options options{.display = Display::Window};
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) options.display = Display::Offscreen;
    std::string picture, sound, held;
    int frames = 90;
    for (size_t i = 0; i < words.size(); ++i) {
        auto next = [&] { return ++i < words.size() ? words[i] : std::string("0"); };
        if (words[i] == "--offscreen") options.display = Display::Offscreen;
        else if (words[i] == "--full-screen") options.fullScreen = true;
        else if (words[i] == "--window") options.width = std::atoi(next().c_str()), options.height = std::atoi(next().c_str());
        else if (words[i] == "--picture") picture = next();
        else if (words[i] == "--frames") frames = std::atoi(next().c_str());
        else if (words[i] == "--sound") sound = next();
        else if (words[i] == "--hold") held = next();
        else {
            std::cerr << "unknown option " << words[i] << "; the first lines of app/main.cpp list them\n";
            return 2;
        }
    }

    Tessar::GameRun game(options);
    if (picture.empty()) {
        platform::audio::OpenDevice();
        game.engine().Run();
        return 0;
    }
    if (!sound.empty()) platform::audio::Record(sound);
    for (int frame = 0; frame < frames; ++frame) {
        std::istringstream keys(held);
        for (std::string key; std::getline(keys, key, ',');) {
            auto at = key.find('@');
            if (frame == (at == key.npos ? 0 : std::atoi(key.c_str() + at + 1)))
                platform::window::Post({.kind = platform::window::Event::Kind::KeyDown,
                                        .key = SDL_GetScancodeFromName(key.substr(0, at).c_str())});
        }
        game.engine().Frame(1 / 30.0f);
    }
    return platform::render::SavePicture(picture) ? 0 : 1;
}
