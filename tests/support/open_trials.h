#pragma once

#include "net/proto/records_generated.h"
#include "server/game_server.h"

namespace Tessar {

// As if those who play there had won the first city.
inline void OpenTrials(Server::GameServer& server) {
    server.ForEachPlayer([](Server::Player& player) {
        auto& city = player.Game().city;
        if (!city) city = std::make_unique<Proto::CityPoT>();
        city->maxCompleteStep = std::max(city->maxCompleteStep, 1);
    });
}

} // namespace Tessar
