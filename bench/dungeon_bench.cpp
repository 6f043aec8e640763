// What the player waits for when a layer begins: inventing it, and bringing it into the scene.

#include <benchmark/benchmark.h>

#include "app/asset_bundle_loader.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/room_ctrl.h"
#include "foundation/random_mananger.h"
#include "platform/engine.h"

namespace Tessar {
namespace {

void GenerateAndBuildLayer(benchmark::State& state) {
    platform::Engine engine;
    AssetBundleLoader::AnswerAssets();
    // The component is disabled, since the benchmark calls the steps of the game itself.
    platform::SceneObject::Create("game")->AddComponent<Game>()->SetEnabled(false);
    RandomMananger::Instance().Init(1);
    for (auto _ : state) {
        auto run = DungeonHelper::CreateTraining({4}, 1);
        // CreateDungeon takes no argument, so the run is put here before it is called.
        RoomCtrl::Instance().Data = run;
        auto& scene = SceneMain::Instance();
        scene.CreateDungeon();
        scene.Dungeon->EnterNextLayer();
        // Clearing away isn't part of the player's wait, so it goes untimed. The frame after it
        // lets removed objects go before the next layer is built.
        state.PauseTiming();
        scene.Dungeon->CurrentLayer->ClearAll();
        scene.ClearDungeon();
        engine.Frame(0.03f);
        state.ResumeTiming();
    }
    EndAllSingletons();
}
BENCHMARK(GenerateAndBuildLayer)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tessar
