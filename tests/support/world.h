#pragma once

#include <map>

#include "app/game_context.h"
#include "app/players/stored_data.h"
#include "foundation/random_mananger.h"
#include "platform/assets/asset.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/engine.h"

// An engine that a test steps by hand: no window, clocks that stand still between frames, and only the assets that the
// test writes itself.
class World {
public:
    explicit World(std::map<std::string, std::string> files = {}) : files_(std::move(files)) {
        platform::time::HoldRealTime(1'600'000'000'000);
        platform::random::Seed(1);
        Tessar::RandomMananger::Instance().Init(1);
        platform::assets::SetFinder([this](const std::string& path) -> std::optional<std::string> {
            auto found = files_.find(path);
            return found == files_.end() ? std::nullopt : std::optional(found->second);
        });
    }

    ~World() { // while the engine is still there for what the services made
        Tessar::GameContext::Reset();
        Tessar::EndAllSingletons();
    }

    void Write(const std::string& path, std::string text) { files_[path] = std::move(text); }
    void WriteTable(const std::string& name, const std::string& rows) {
        Write("Assets/Res/Data/" + name + ".json", "{\"array\": [" + rows + "]}");
    }

    void Frame(float seconds = 0.02f) { engine_.Frame(seconds); }
    void Frames(int count, float seconds = 0.02f) {
        while (count-- > 0) Frame(seconds);
    }

private:
    std::map<std::string, std::string> files_;
    Tessar::StoredData stored_;
    platform::Engine engine_;
};
