// usage: look PICTURE.png ASSET [options]
// Shows a template ("Prefabs/Char/Hero.prefab", "Prefabs/UI/UIPack.prefab") or a scene ("home") without starting the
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

#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/engine.h"
#include "platform/render/camera.h"
#include "platform/render/post_process.h"
#include "platform/render/render.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"
#include "platform/ui/canvas.h"
#include "platform/ui/sprite_atlas.h"

using namespace platform;

int main(int argc, char** argv) {
    std::vector<std::string> words(argv + 1, argv + argc), names;
    std::string folder = "assets", state;
    std::vector<std::pair<std::string, float>> parameters;
    window::Options options{.display = window::Display::Offscreen, .width = 960, .height = 720};
    int frames = 30, quality = 3;
    float view = 30;
    Vector3 from{6, 8.5f, -9};
    for (size_t i = 0; i < words.size(); ++i) {
        auto next = [&] { return ++i < words.size() ? words[i] : std::string("0"); };
        if (words[i] == "--assets") folder = next();
        else if (words[i] == "--play") state = next();
        else if (words[i] == "--set") {
            auto name = next();
            parameters.emplace_back(name, std::stof(next()));
        } else if (words[i] == "--frames") frames = std::stoi(next());
        else if (words[i] == "--view") view = std::stof(next());
        else if (words[i] == "--size") options.width = std::stoi(next()), options.height = std::stoi(next());
        else if (words[i] == "--from")
            from.x = std::stof(next()), from.y = std::stof(next()), from.z = std::stof(next());
        else if (words[i] == "--quality") quality = std::stoi(next());
        else if (words[i] == "--window") options.display = window::Display::Window;
        else names.push_back(words[i]);
    }
    if (names.size() != 2) {
        std::cerr << "usage: look PICTURE.png ASSET [options]; tools/look.cpp begins with a list of them\n";
        return 2;
    }

    Engine engine(options);
    render::SetQuality(quality);
    assets::SetFinder([&](const std::string& path) -> std::optional<std::string> {
        std::ifstream file(std::filesystem::path(folder) / path.substr(std::string_view("Assets/").size()),
                           std::ios::binary);
        if (!file) return std::nullopt;
        return std::string(std::istreambuf_iterator<char>(file), {});
    });

    atlases::SetProvider([](const std::string& name) {
        return assets::Load<SpriteAtlas>(assets::FullPath("SpriteAtlas/" + name + ".spriteatlas"));
    });

    if (names[1].ends_with(".prefab")) {
        auto shown = assets::Load<Template>(assets::FullPath(names[1]));
        if (!shown) return 1;
        Ref<Transform> canvas; // for parts of the user interface
        if (shown->object()->GetComponent<RectTransform>() && !shown->object()->GetComponent<Canvas>())
            canvas = SceneObject::Create("Canvas")->AddComponent<Canvas>()->transform();
        auto object = shown->Instantiate(canvas);
        engine.Frame(0);
        Vector3 low(1e9f), high(-1e9f);
        auto include = [&](Renderer& renderer, const AssetRef<Mesh>& mesh) {
            if (!mesh) return;
            auto& data = mesh->Data();
            auto middle = renderer.transform()->TransformPoint(data.center);
            low = glm::min(low, middle - data.radius * 0.5f);
            high = glm::max(high, middle + data.radius * 0.5f);
        };
        for (auto& shown : object->GetComponentsInChildren<MeshRenderer>()) include(*shown, shown->mesh);
        for (auto& shown : object->GetComponentsInChildren<SkinnedMeshRenderer>()) include(*shown, shown->mesh);
        auto middle = low.x < high.x ? (low + high) * 0.5f : Vector3(0);
        auto camera = SceneObject::Create("Camera");
        camera->AddComponent<Camera>()->fieldOfView = view;
        camera->AddComponent<PostProcess>();
        camera->transform()->SetPosition(middle + from);
        camera->transform()->LookAt(middle);
    } else if (!scenes::Load(names[1])) {
        return 1;
    }
    for (auto& animator : scenes::FindComponents<Animator>()) {
        for (auto& [name, value] : parameters) animator->SetFloat(name, value);
        if (!state.empty()) animator->Play(state);
    }
    while (frames-- > 0) engine.Frame(1 / 30.0f);
    bool saved = render::SavePicture(names[0]);
    if (options.display == window::Display::Window) engine.Run();
    return saved ? 0 : 1;
}
