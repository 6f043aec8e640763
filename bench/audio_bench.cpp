/*
 * Times two steps on a sound's way to the ear: making a shot's samples out of its JSON
 * description, and mixing sixteen looping copies of it.
 */
#include <benchmark/benchmark.h>

#include "platform/audio/audio.h"
#include "platform/audio/audio_source.h"
#include "platform/engine.h"
#include "platform/scene/object.h"

namespace {

using namespace platform;

constexpr std::string_view Shot = R"({"tones": [{"wave": "Noise", "length": 0.09, "lowpass": [5200, 700]},
    {"pitch": [240, 75], "length": 0.11}]})";

void MakeShot(benchmark::State& state) {
    for (auto _ : state) {
        // A new clip each round, so the samples have to be made again.
        AudioClip clip;
        ReadContext context("shot");
        clip.Load(Shot, context);
        benchmark::DoNotOptimize(clip.GetSamples().get().values.data());
    }
}
BENCHMARK(MakeShot)->Unit(benchmark::kMicrosecond);

// A frame of 1/30 s with sixteen sounds at once.
void MixFrame(benchmark::State& state) {
    Engine engine;
    // Every path gets the same description, so shot.mp3 needs no file.
    assets::SetFinder([](const std::string&) { return std::string(Shot); });
    audio::Record("/dev/null");
    for (int i = 0; i < 16; ++i) {
        auto source = SceneObject::Create("source")->AddComponent<AudioSource>();
        source->clip = AssetRef<AudioClip>("shot.mp3");
        // Without the loop a shot of 0.11 s would be over within four frames.
        source->loop = true;
        source->Play();
    }
    for (auto _ : state) audio::Update(1.0f / 30);
}
BENCHMARK(MixFrame)->Unit(benchmark::kMicrosecond);

} // namespace
