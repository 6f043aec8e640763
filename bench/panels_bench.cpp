// All panels in a running game: what opening one costs, and whether a thousand openings leave anything behind.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "app/game_context.h"
#include "app/players/stored_data.h"
#include "app/run.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/render/render.h"
#include "tests/support/panels.h"

namespace {

using namespace Tessar;

struct Panels {
    Panels() {
        platform::log::Capture([](auto, auto) {});
        for (int i = 0; i < 300 && !GameContext::hero; ++i) Frame();
        platform::render::SetActive(true); // lays out words and pictures, though nobody draws them
    }
    ~Panels() { platform::log::Capture({}); }
    void Frame() { run.engine().Frame(1 / 30.0f); }
    void OpenAndCloseAll() {
        for (auto* name : AllPanels) {
            UI::Open(name);
            Frame();
            UI::Close(name);
        }
        platform::time::SetScale(1);
    }
    StoredData stored;
    GameRun run;
};

// The first time, with the frame that shows it: the template is read and everything on it made.
void OpenPanel(benchmark::State& state) {
    Panels panels;
    auto* name = AllPanels[state.range(0)];
    state.SetLabel(name);
    for (auto _ : state) {
        state.PauseTiming();
        UI::Dispose(name);
        panels.Frame();
        state.ResumeTiming();
        UI::Open(name);
        panels.Frame();
    }
}
BENCHMARK(OpenPanel)->DenseRange(0, std::size(AllPanels) - 1)->Iterations(20)->Unit(benchmark::kMillisecond);

void OpenAndCloseAllPanels(benchmark::State& state) {
    Panels panels;
    for (int i = 0; i < 20; ++i) panels.OpenAndCloseAll(); // what is kept for the next time is made
    auto before = mallinfo2().uordblks;
    for (auto _ : state) panels.OpenAndCloseAll();
    state.counters["bytes more"] = static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before);
}
BENCHMARK(OpenAndCloseAllPanels)->Iterations(1000)->Unit(benchmark::kMillisecond);

} // namespace
