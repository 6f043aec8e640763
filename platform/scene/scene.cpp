/*
 * Holds the current scene and the surviving one, and swaps the current one on request. A request
 * only fills the pending slot; FinishLoads later hands it to Enter, which destroys the old
 * objects, makes the new scene, copies the asset's objects into it and tells the handlers. Reset
 * takes down both scenes and drops requests and handlers.
 */
#include "platform/scene/scene.h"

#include <algorithm>

#include "platform/assets/template.h"
#include "platform/core/log.h"

namespace platform {

Ref<SceneObject> Scene::GetRootObject(std::string_view name) const {
    for (auto* root : roots_)
        if (root->gameObject()->name() == name) return root->gameObject();
    return nullptr;
}

void Scene::DestroyObjects() {
    // After 100 passes it gives up, so callbacks that keep making objects can't hang it.
    for (int pass = 0; !roots_.empty() && pass < 100; ++pass) { // destroy callbacks may make new objects
        // Walks a copy, because Destroy takes each root out of roots_.
        auto roots = roots_;
        for (auto* root : roots)
            if (root->Alive()) root->gameObject()->Destroy();
    }
}

} // namespace platform

namespace platform::scenes {
namespace {

struct Pending {
    std::string name;
    std::shared_ptr<const SceneAsset> asset;
    std::shared_ptr<SceneLoad> load;
};

std::unique_ptr<Scene> current, surviving;
std::optional<Pending> pending;
std::vector<SceneLoaded> handlers;

std::shared_ptr<SceneLoad> Request(std::string_view name) {
    auto asset = assets::Load<SceneAsset>("Assets/Scenes/" + std::string(name) + ".scene");
    // A missing asset returns before pending is touched, so an earlier request stays in force.
    if (!asset) {
        log::Error("no scene \"{}\"", name);
        return nullptr;
    }
    auto load = std::make_shared<SceneLoad>();
    pending = {std::string(name), asset, load}; // nobody wants to go to an earlier one any more
    return load;
}

void Enter(const Pending& next) {
    current->DestroyObjects();
    // The new scene must be current before Instantiate, which puts its roots into Current().
    current = std::make_unique<Scene>(next.name);
    current->surroundings = next.asset->surroundings;
    for (auto& object : next.asset->objects()) SceneObject::Instantiate(object.get());
    next.load->progress = 1;
    next.load->done = true;
    // Handlers may add or remove others: the copy keeps the walk valid, and the search skips one
    // removed meanwhile.
    auto told = handlers;
    for (auto& handler : told)
        if (std::ranges::find(handlers, handler) != handlers.end()) Guarded("scene loaded", [&] { handler(*current); });
}

} // namespace

Scene& Current() {
    if (!current) current = std::make_unique<Scene>("");
    return *current;
}

Scene& Surviving() {
    if (!surviving) surviving = std::make_unique<Scene>("surviving");
    return *surviving;
}

bool Load(std::string_view name) { return Request(name) != nullptr; }

std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name) { return Request(name); }

bool ChangesNext() { return pending && pending->load->allowActivation; }

void AddLoadedHandler(SceneLoaded handler) { handlers.push_back(std::move(handler)); }

void RemoveLoadedHandler(const SceneLoaded& handler) {
    auto found = std::ranges::find(handlers, handler);
    if (found != handlers.end()) handlers.erase(found);
}

Ref<SceneObject> FindActive(std::string_view path) {
    // For "Root/Door/Lock" a root must be named "Root", and Find gets "Door/Lock"; a bare name is
    // sought at all depths.
    auto slash = path.find('/');
    auto name = path.substr(0, slash);
    for (auto* scene : {&Current(), &Surviving()})
        for (auto* root : scene->Roots()) {
            auto object = root->gameObject();
            auto found = object->name() == name ? object->transform() : nullptr;
            if (slash == path.npos) found = found ? found : root->FindDeep(name);
            else if (found) found = found->Find(path.substr(slash + 1));
            if (found && found->gameObject()->activeInHierarchy()) return found->gameObject();
        }
    return nullptr;
}

void FinishLoads() {
    // Enter relies on current being set.
    Current();
    if (!pending) return;
    // pending is emptied before Enter runs, so a request made by a callback is kept for the next
    // call.
    if (pending->load->allowActivation) Enter(*std::exchange(pending, std::nullopt)); // may ask for the next one
    else pending->load->progress = 0.9f;
}

void Reset() {
    pending.reset();
    handlers.clear();
    if (current) current->DestroyObjects();
    if (surviving) surviving->DestroyObjects();
    if (current) current->DestroyObjects(); // what the others' destroy callbacks made
    Routines::Sweep();                      // while their owners are still in memory
    current = nullptr;
    surviving = nullptr;
}

} // namespace platform::scenes
