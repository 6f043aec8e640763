// The largest city: three blocks of 81 cells. Invented, built into the scene, and a frame in it.

#include <benchmark/benchmark.h>

#include "app/game.h"
#include "app/game_context.h"
#include "app/players/stored_data.h"
#include "app/run.h"
#include "city/city_area_block_manager.h"
#include "platform/core/log.h"

namespace {

using namespace Tessar;

// Members are made in this order and destroyed in reverse, so the stored data outlives the run.
// The constructor's body comes after all of them and can already use the run.
struct City {
    City() {
        platform::log::Capture([](auto, auto) {});
        // Runs the game until the hero is there, but gives up after 300 frames, ten seconds of
        // game time.
        for (int i = 0; i < 300 && !GameContext::hero; ++i) run.engine().Frame(1 / 30.0f);
    }
    ~City() { platform::log::Capture({}); }
    void Invent() {
        manager.Init(GameContext::game->config.openCityConfig, 2);
        manager.InitialAreaBlockData();
    }
    StoredData stored;
    GameRun run;
    OpenCity::CityAreaBlockManager& manager = OpenCity::CityAreaBlockManager::Instance();
};

void InventCity(benchmark::State& state) {
    City city;
    for (auto _ : state) city.Invent();
}
BENCHMARK(InventCity)->Unit(benchmark::kMillisecond);

void InventAndBuildCity(benchmark::State& state) {
    City city;
    for (auto _ : state) {
        city.Invent();
        city.manager.GenInitialAreaBlockEntity();
        // The clock stands still while the previous city goes, so only inventing and building
        // count.
        state.PauseTiming();
        city.run.engine().Frame(1 / 30.0f); // the old one is released
        state.ResumeTiming();
    }
}
BENCHMARK(InventAndBuildCity)->Unit(benchmark::kMillisecond);

// The city is made once, before the loop, so its cost stays out of the frame time.
void FrameInCity(benchmark::State& state) {
    City city;
    city.Invent();
    city.manager.GenInitialAreaBlockEntity();
    for (auto _ : state) city.run.engine().Frame(1 / 30.0f);
}
BENCHMARK(FrameInCity)->Unit(benchmark::kMicrosecond);

} // namespace
