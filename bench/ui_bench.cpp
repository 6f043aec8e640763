// The interface at its fullest: the screen's controls under a pack with 100 cells of several pictures and words each.

#include <benchmark/benchmark.h>

#include "app/asset_bundle_loader.h"
#include "platform/assets/asset.h"
#include "platform/engine.h"
#include "platform/render/render.h"
#include "platform/scene/object.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/text.h"

namespace {

using namespace platform;

// The engine is declared first, so it is there before the constructor makes objects and goes last,
// after the reference to the canvas.
struct Pack {
    Engine engine;
    Ref<SceneObject> canvas;

    Pack() {
        Tessar::AssetBundleLoader::AnswerAssets();
        // Turns an atlas name into a path, so an atlas named Style is loaded from
        // SpriteAtlas/Style.spriteatlas; it is set before any cell asks for a sprite.
        atlases::SetProvider([](const std::string& name) {
            return assets::Load<SpriteAtlas>(assets::FullPath("SpriteAtlas/" + name + ".spriteatlas"));
        });
        render::SetActive(true); // fills the lists of triangles, though nobody draws them
        canvas = SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
        auto cells = Add(canvas, {1200, 700});
        cells->AddComponent<GridLayout>()->cell = {68, 68};
        // Each cell holds one slot picture, four icons and two texts, which makes 500 pictures and
        // 200 texts in all.
        for (int i = 0; i < 100; ++i) {
            auto cell = Add(cells, {68, 68});
            cell->AddComponent<Image>()->sprite = SpriteRef("Style/slot");
            for (auto icon : {"Icons/gun", "Icons/star", "Icons/star", "Icons/star"})
                Add(cell, {30, 30})->AddComponent<Image>()->sprite = SpriteRef(icon);
            for (auto words : {"9999..", "42%"}) Add(cell, {60, 20})->AddComponent<Text>()->text = words;
        }
        // One frame runs here, so that work done only the first time stays out of the timed loops;
        // for PackHitTest it is the only frame.
        engine.Frame(0.03f);
    }
    static Ref<SceneObject> Add(Ref<SceneObject> parent, Vector2 size) {
        auto object = SceneObject::Create("part", parent->transform());
        object->AddComponent<RectTransform>()->SetSize(size);
        return object;
    }
};

void PackFrame(benchmark::State& state) {
    Pack pack;
    for (auto _ : state) pack.engine.Frame(0.03f);
}
BENCHMARK(PackFrame)->Unit(benchmark::kMicrosecond);

void PackHitTest(benchmark::State& state) {
    Pack pack;
    // DoNotOptimize keeps the compiler from dropping a search whose result nobody uses.
    for (auto _ : state) benchmark::DoNotOptimize(ui::HitTest({640, 360}));
}
BENCHMARK(PackHitTest)->Unit(benchmark::kMicrosecond);

} // namespace
