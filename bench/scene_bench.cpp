// Making and destroying scene objects, and a whole frame with many of them.

#include <benchmark/benchmark.h>

#include "platform/engine.h"
#include "platform/scene/scene.h"

namespace {

using namespace platform;

struct Spinner : Component {
    void OnFrame() override { transform()->Rotate({0, 1, 0}); }
    FIELDS_OF(Spinner, Component)
};

// Builds the template that both benchmarks copy: a thing with one spinner and, below it in the
// tree, a part without any.
Ref<SceneObject> MakeThing() {
    auto thing = SceneObject::CreateDormant("Thing");
    thing->AddComponent<Spinner>();
    SceneObject::CreateDormant("Part", thing->transform());
    return thing;
}

// 10,000 objects: 5,000 copies of a thing with one child.
void MakeAndDestroy(benchmark::State& state) {
    Engine engine;
    Own<SceneObject> thing(MakeThing().get());
    std::vector<Ref<SceneObject>> copies(5000);
    // The slots are allocated before the timed loop, so each round times 5,000 copies, their
    // destruction and the frame that lets them go.
    for (auto _ : state) {
        for (auto& copy : copies) copy = SceneObject::Instantiate(thing.get());
        for (auto& copy : copies) copy->Destroy();
        engine.Frame(0.001f); // releases them
    }
}
BENCHMARK(MakeAndDestroy)->Unit(benchmark::kMillisecond);

void FrameWithSpinners(benchmark::State& state) {
    Engine engine;
    Own<SceneObject> thing(MakeThing().get());
    // Made once, outside the timed loop; 1,000 copies give 2,000 objects, half of them with a
    // spinner.
    for (int i = 0; i < 1000; ++i) SceneObject::Instantiate(thing.get());
    for (auto _ : state) engine.Frame(0.001f);
}
BENCHMARK(FrameWithSpinners)->Unit(benchmark::kMicrosecond);

} // namespace

RECORD(Spinner)
