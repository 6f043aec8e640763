#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/delegate.h"
#include "platform/scene/object.h"
#include "platform/scene/surroundings.h"

namespace platform {

// A tree of objects that lives and dies together.
class Scene {
public:
    explicit Scene(std::string name) : name_(std::move(name)) {}
    const std::string& name() const { return name_; }
    const std::vector<Transform*>& Roots() const { return roots_; }
    Ref<SceneObject> GetRootObject(std::string_view name) const; // first of that name, or null
    void DestroyObjects();

    Surroundings surroundings;

private:
    friend class Transform;
    friend class SceneObject;
    std::string name_;
    std::vector<Transform*> roots_;
};

// How a scene is loaded in the background, for a loading screen.
struct SceneLoad {
    float progress = 0; // up to 0.9 while it waits for leave to go on, then 1
    bool allowActivation = true;
    bool done = false;
};

} // namespace platform

namespace platform::scenes {

Scene& Current();   // where new objects go
Scene& Surviving(); // objects that outlive scene loads

// Replaces the current scene at the start of the next frame, before any other callback of that frame. A later request
// takes the place of one that is still under way.
// False, and a logged error, when there is no such scene.
bool Load(std::string_view name);
std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name); // null when there is none

bool ChangesNext(); // the current scene won't see another frame

// Told after each load, when the creation callbacks have run and before the start callbacks.
using SceneLoaded = Delegate<void(Scene&)>;
void AddLoadedHandler(SceneLoaded handler);
void RemoveLoadedHandler(const SceneLoaded& handler);

// Looks through the current scene, then the surviving objects.
Ref<SceneObject> FindActive(std::string_view path); // by name, or "Root/Child"; active ones only
template <class T> Ref<T> FindComponent() {         // first active one
    for (Scene* scene : {&Current(), &Surviving()})
        for (Transform* root : scene->Roots())
            if (auto found = root->gameObject()->GetComponentInChildren<T>()) return found;
    return nullptr;
}
template <class T> std::vector<Ref<T>> FindComponents(bool includeInactive = false) {
    std::vector<Ref<T>> all;
    for (Scene* scene : {&Current(), &Surviving()})
        for (Transform* root : scene->Roots()) root->gameObject()->GetComponentsInChildren<T>(includeInactive, all);
    return all;
}

// For the engine.
void Reset();
void FinishLoads();

} // namespace platform::scenes
