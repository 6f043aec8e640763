// What a full fight costs the processor each frame before the graphics card has anything to do.

#include <benchmark/benchmark.h>

#include "platform/engine.h"
#include "platform/render/camera.h"
#include "platform/render/draw_list.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"

using namespace platform;

namespace {

void ListFight(benchmark::State& state) {
    Engine engine;
    // The first argument only carries the type of the renderer. Callers pass a null pointer, which
    // is never followed.
    auto add = [](auto* kind, const char* mesh, const char* material, Vector3 at) {
        using Kind = std::remove_pointer_t<decltype(kind)>;
        auto object = SceneObject::Create(mesh);
        object->transform()->SetPosition(at);
        auto renderer = object->AddComponent<Kind>();
        renderer->mesh = AssetRef<Mesh>(mesh);
        renderer->materials = {AssetRef<Material>(material)};
        return renderer;
    };
    std::vector<Ref<Transform>> moving;
    // One mesh for all 40 units: ten bones 0.2 apart in height, with one part on each. Bone0 has
    // no parent and the other nine hang directly on it.
    auto robot = std::make_shared<Mesh>();
    for (int bone = 0; bone < 10; ++bone) {
        robot->bones.push_back({"Bone" + std::to_string(bone), bone ? "Bone0" : "", {0, 0.2f * float(bone), 0}});
        robot->parts.emplace_back().bone = robot->bones.back().name;
    }
    for (int i = 0; i < 40; ++i) {
        auto unit = SceneObject::Create("Unit");
        // Whole-number division makes rows of eight: unit 13 stands at x = 1, z = 1.
        unit->transform()->SetPosition({i % 8 - 4, 0, i / 8});
        auto renderer = unit->AddComponent<SkinnedMeshRenderer>();
        renderer->mesh = AssetRef<Mesh>(robot);
        renderer->materials = {AssetRef<Material>("AI/AI_Anim")};
        moving.push_back(unit->transform());
    }
    // A square of 20 by 20 bullets, which join the 40 units in the list of moving things.
    for (int i = 0; i < 400; ++i)
        moving.push_back(
            add((MeshRenderer*)nullptr, "sphere", "Bullet", {i % 20 - 10, 0.5f, i / 20 - 10})->transform());
    const char* props[] = {"cube", "cylinder", "cone", "dome", "capsule", "ring"};
    // Twenty rows of 30 props, a hundred of each shape. They aren't added to the moving list, so
    // they stand still.
    for (int i = 0; i < 600; ++i)
        add((MeshRenderer*)nullptr, props[i % 6], "AI/AI_scens", {i % 30 - 15, 0, i / 30 - 10});
    auto camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->transform()->SetPosition({0, 19, -13});
    camera->transform()->LookAt({0, 0, 0});

    // One list serves all rounds, and Begin opens it for each new frame.
    DrawList list;
    for (auto _ : state) {
        state.PauseTiming();
        // A tiny untimed shift gives 440 objects a new position before each frame, while the
        // picture as a whole hardly changes.
        for (auto& transform : moving) transform->Translate({0.001f, 0, 0});
        state.ResumeTiming();
        // The matrices apply from right to left: first from the world to the camera, then to clip
        // space.
        list.Begin({.worldToClip = camera->Projection() * camera->View(),
                    .eye = camera->transform()->position(),
                    .ahead = camera->transform()->forward(),
                    .right = Right,
                    .up = Up,
                    .pixel = 0.001f,
                    .area = {}});
        // Renderers write straight into the list, without a frame of the engine, so only the
        // listing is timed.
        for (auto* renderer : ActiveRenderers()) renderer->Draw(list);
        list.End();
        benchmark::DoNotOptimize(list.batches.data());
    }
    // Both numbers describe the last round. Far fewer calls than instances means that many objects
    // share a call.
    state.counters["drawn"] = static_cast<double>(list.instances.size());
    state.counters["calls"] = static_cast<double>(list.batches.size());
}
BENCHMARK(ListFight)->Unit(benchmark::kMicrosecond);

} // namespace
