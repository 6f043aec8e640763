// usage: look PICTURE.png ASSET [options]
// Shows a template ("Prefabs/Char/Char_01.prefab", "Prefabs/UI/UIPack.prefab") or a scene ("home") without starting the
// game: for making art.
//   --assets FOLDER   where the readable sources lie; "assets" by default
//   --play STATE      of all animators, from its start
//   --set NAME VALUE  a parameter of all animators, which else may leave that state at once
//   --frames N        how many frames of 1/30 s pass first; 30 by default
//   --size W H        of the picture
//   --from X Y Z      where the camera stands, from the middle of what is shown
//   --view DEGREES    its field of view
//   --quality N       0 to 5, as in the game's settings
//   --window          shows it in a window, too, until that is closed

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "app/game.h"
#include "app/game_context.h"
#include "foundation/command_line.h"
#include "net/net_proxy.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/engine.h"
#include "platform/render/camera.h"
#include "platform/render/post_process.h"
#include "platform/render/render.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"
#include "platform/ui/canvas.h"
#include "platform/ui/sprite_atlas.h"
#include "tools/sources.h"

using namespace platform;

namespace {

struct Wishes {
    std::string picture, asset;
    std::string folder = "assets", state;
    std::vector<std::pair<std::string, float>> parameters;
    window::Options window{.display = window::Display::Offscreen, .width = 960, .height = 720};
    int frames = 30, quality = 3;
    float view = 30;
    Vector3 from{6, 8.5f, -9};
};

Wishes Read(Tessar::CommandLine words) {
    Wishes wishes;
    std::vector<std::string> names;
    while (words.Next()) {
        auto& word = words.Word();
        if (word == "--assets") {
            wishes.folder = words.Value();
        } else if (word == "--play") {
            wishes.state = words.Value();
        } else if (word == "--set") {
            auto name = words.Value();
            wishes.parameters.emplace_back(name, words.Float());
        } else if (word == "--frames") {
            wishes.frames = words.Int();
        } else if (word == "--view") {
            wishes.view = words.Float();
        } else if (word == "--size") {
            wishes.window.width = words.Int();
            wishes.window.height = words.Int();
        } else if (word == "--from") {
            for (int axis = 0; axis < 3; ++axis) wishes.from[axis] = words.Float();
        } else if (word == "--quality") {
            wishes.quality = words.Int();
        } else if (word == "--window") {
            wishes.window.display = window::Display::Window;
        } else {
            names.push_back(word);
        }
    }
    if (names.size() != 2)
        throw std::invalid_argument(
            "usage: look PICTURE.png ASSET [options]; tools/look.cpp begins with a list of them");
    wishes.picture = names[0];
    wishes.asset = names[1];
    return wishes;
}

// The middle of all meshes.
Vector3 MiddleOf(const SceneObject& object) {
    Vector3 low(1e9f), high(-1e9f);
    auto include = [&](Renderer& renderer, const AssetRef<Mesh>& mesh) {
        if (!mesh) return;
        auto& data = mesh->Data();
        auto middle = renderer.transform()->TransformPoint(data.center);
        low = glm::min(low, middle - data.radius * 0.5f);
        high = glm::max(high, middle + data.radius * 0.5f);
    };
    for (auto& shown : object.GetComponentsInChildren<MeshRenderer>()) include(*shown, shown->mesh);
    for (auto& shown : object.GetComponentsInChildren<SkinnedMeshRenderer>()) include(*shown, shown->mesh);
    return low.x < high.x ? (low + high) * 0.5f : Vector3(0);
}

void Show(const Template& shown, const Wishes& wishes, Engine& engine) {
    Ref<Transform> canvas; // for parts of the user interface
    if (shown.object()->GetComponent<RectTransform>() && !shown.object()->GetComponent<Canvas>())
        canvas = SceneObject::Create("Canvas")->AddComponent<Canvas>()->transform();
    auto object = shown.Instantiate(canvas);
    engine.Frame(0);
    auto middle = MiddleOf(*object);
    auto camera = SceneObject::Create("Camera");
    camera->AddComponent<Camera>()->fieldOfView = wishes.view;
    camera->AddComponent<PostProcess>();
    camera->transform()->SetPosition(middle + wishes.from);
    camera->transform()->LookAt(middle);
}

} // namespace

int main(int argc, char** argv) try {
    auto wishes = Read({argc, argv});
    Engine engine(wishes.window);
    time::HoldRealTime(time::WallMilliseconds()); // panels come and go with the frames
    render::SetQuality(wishes.quality);
    auto sources = ReadSources(wishes.folder);
    assets::SetFinder([&](const std::string& path) -> std::optional<std::string> {
        auto found = sources.find(path);
        return found == sources.end() ? std::nullopt : std::optional(found->second);
    });
    atlases::SetProvider([](const std::string& name) {
        return assets::Load<SpriteAtlas>(assets::FullPath("SpriteAtlas/" + name + ".spriteatlas"));
    });

    // Panels ask for these two. Enabled, the game would begin to play.
    Tessar::Game::Instance().SetEnabled(false);
    Tessar::GameContext::NetClient = std::make_shared<Tessar::Network::NetProxy>();

    if (wishes.asset.ends_with(".prefab")) {
        auto shown = assets::Load<Template>(assets::FullPath(wishes.asset));
        if (!shown) {
            std::cerr << "there is no template " << wishes.asset << " in " << wishes.folder << "\n";
            return 1;
        }
        Show(*shown, wishes, engine);
    } else if (!scenes::Load(wishes.asset)) {
        return 1;
    }
    for (auto& animator : scenes::FindComponents<Animator>()) {
        for (auto& [name, value] : wishes.parameters) animator->SetFloat(name, value);
        if (!wishes.state.empty()) animator->Play(wishes.state);
    }
    for (int frame = 0; frame < wishes.frames; ++frame) engine.Frame(1 / 30.0f);
    bool saved = render::SavePicture(wishes.picture);
    if (wishes.window.display == window::Display::Window) engine.Run();
    return saved ? 0 : 1;
} catch (const std::exception& e) {
    std::cerr << e.what() << '\n';
    return dynamic_cast<const std::invalid_argument*>(&e) ? 2 : 1; // 2 for wrong usage
}
