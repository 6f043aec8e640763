// Loads all content of the game out of its packages: each file, what its references lead to, and all tables.

#include <benchmark/benchmark.h>

#include "app/asset_bundle_loader.h"
#include "app/data/data_loader.h"
#include "app/resource_manager.h"
#include "platform/engine.h"

namespace {

using namespace Tessar;

// Each round starts from nothing, and making and destroying the engine is part of the time.
void LoadAllContent(benchmark::State& state) {
    size_t count = 0;
    for (auto _ : state) {
        platform::Engine engine;
        AssetBundleLoader::AnswerAssets();
        platform::Package mapping(AssetBundleLoader::Instance().FullABPath(AssetBundleConst::Mapping));
        auto files = AssetBundleLoader::ReadList(*mapping.Find(AssetBundleConst::MappingAsset));
        // The list gives a package and a path but no kind, so the general Asset type is asked for.
        for (auto& [package, path] : files) platform::assets::Load(path, platform::Asset::RecordFields());
        DataLoader::Instance().Load();
        count = files.size();
        // Singletons end while the engine still lives. Without this and the reset below, the next
        // round could find content already loaded.
        EndAllSingletons();
        platform::assets::Reset();
    }
    state.counters["files"] = static_cast<double>(count);
}
BENCHMARK(LoadAllContent)->Unit(benchmark::kMillisecond);

// The same without engine and files, which shows the share of the tables.
void LoadAllTables(benchmark::State& state) {
    for (auto _ : state) {
        AssetBundleLoader::AnswerAssets();
        DataLoader::Instance().Load();
        EndAllSingletons();
        platform::assets::Reset();
    }
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

} // namespace
