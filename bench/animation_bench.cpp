// What moves by itself in a big fight: 60 animated figures of a dozen joints, 300 small effects, 200 tweens.

#include <benchmark/benchmark.h>

#include "platform/animation/animator.h"
#include "platform/engine.h"
#include "platform/particles/particle_system.h"
#include "platform/render/render.h"
#include "platform/tween/tween.h"

namespace {

using namespace platform;

// Builds the one controller that all figures share. The clip finds each joint by its path, so the
// names "0" to "11" here must match those of the children that Figures creates.
std::shared_ptr<AnimatorController> MakeController() {
    auto clip = std::make_shared<AnimationClip>();
    // The length equals the time of the last key, and that key repeats the first, so the loop
    // closes without a jump.
    clip->length = 0.6f;
    clip->loop = true;
    for (int joint = 0; joint < 12; ++joint) {
        ClipPart part;
        part.path = std::to_string(joint);
        part.rotation.keys = {{0, {-30, 0, 0}, Ease::InOutSine},
                              {0.3f, {30, 10, 0}, Ease::InOutSine},
                              {0.6f, {-30, 0, 0}, Ease::InOutSine}};
        clip->parts.push_back(part);
    }
    auto controller = std::make_shared<AnimatorController>();
    auto& run = controller->layers.emplace_back().states.emplace_back();
    run.name = "Run";
    run.clip = std::shared_ptr<const AnimationClip>(clip);
    return controller;
}

// With 0 figures this measures the bare frame of the engine, and the difference to 60 is what the
// figures cost.
void Figures(benchmark::State& state) {
    Engine engine;
    auto controller = MakeController();
    for (int i = 0; i < state.range(0); ++i) {
        auto figure = SceneObject::Create("figure");
        // The joints hang directly under the figure, so a bare number is their whole path.
        for (int joint = 0; joint < 12; ++joint) SceneObject::Create(std::to_string(joint), figure->transform());
        figure->AddComponent<Animator>()->SetController(controller);
    }
    for (auto _ : state) engine.Frame(1 / 30.0f);
}
BENCHMARK(Figures)->Arg(0)->Arg(60)->Unit(benchmark::kMicrosecond);

// The second argument switches drawing on or off. The same 300 effects run both ways, which shows
// what rendering adds.
void Effects(benchmark::State& state) {
    Engine engine;
    render::SetActive(state.range(1));
    for (int i = 0; i < state.range(0); ++i) {
        auto effect = SceneObject::Create("effect")->AddComponent<ParticleSystem>();
        effect->looping = true;
        effect->bursts = {{0, 20}};
        effect->sizeOverLife.keys = {{0, 1}, {1, 0}};
    }
    for (auto _ : state) engine.Frame(1 / 30.0f);
}
BENCHMARK(Effects)->Args({300, false})->Args({300, true})->Unit(benchmark::kMicrosecond);

// Endless loops there and back keep every tween running, however many frames the benchmark asks
// for.
void Tweens(benchmark::State& state) {
    Engine engine;
    for (int i = 0; i < state.range(0); ++i)
        tween::MoveLocal(SceneObject::Create("x")->transform(), {1, 1, 1}, 1)
            .SetLoops(tween::Endless, Loop::YoYo)
            .SetEase(Ease::InOutQuad);
    for (auto _ : state) engine.Frame(1 / 30.0f);
}
BENCHMARK(Tweens)->Arg(200)->Unit(benchmark::kMicrosecond);

} // namespace
