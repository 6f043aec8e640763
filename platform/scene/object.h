#pragma once

#include <string>

#include "platform/scene/transform.h"

namespace platform {

class Scene;

// A thing in a scene: a name, a place in the tree, and the components that make up what it is and does.
// Destroying one destroys its children and components with it; all of them read as dead at once.
class SceneObject final : public Tracked {
public:
    // Made active, in the scene of its parent, else in the current scene.
    static Ref<SceneObject> Create(std::string name, Ref<Transform> parent = nullptr);
    // A copy of a template's or a live object, with children, components and fields; references inside lead into the
    // copy. Callbacks of active components run before this returns. Under a parent it keeps its local pose.
    static Ref<SceneObject> Instantiate(Ref<SceneObject> source, Ref<Transform> parent = nullptr);
    static Ref<SceneObject> Instantiate(Ref<SceneObject> source, Vector3 position, const Quaternion& rotation,
                                        Ref<Transform> parent = nullptr);
    // Without a scene: for templates, which never get callbacks.
    static Ref<SceneObject> CreateDormant(std::string name, Ref<Transform> parent = nullptr);

    static Ref<SceneObject> CopyDormant(Ref<SceneObject> source, Ref<Transform> parent = nullptr);

    const std::string& name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    const std::string& tag() const { return tag_; }
    void SetTag(std::string_view tag) { tag_ = tag; }
    int layer() const { return layer_; }
    void SetLayer(int layer);

    Ref<Transform> transform() { return &transform_; } // also of a dead object, whose place may still be read
    Transform& place() { return transform_; }

    bool activeSelf() const { return activeSelf_; }    // its own switch
    bool activeInHierarchy() const { return active_; } // and those of all its parents
    void SetActive(bool on);

    void Destroy();
    void DestroyAfter(float seconds); // of scaled game time

    template <class T> Ref<T> AddComponent() {
        static_assert(std::is_same_v<typename T::RecordSelf, T>, "this component lacks a FIELDS_OF list of its own");
        auto* component = new T;
        Attach(component);
        return component;
    }
    Ref<Component> AddComponent(const RecordType& type);
    void RemoveComponent(Ref<Component> component); // destroys it

    // T may be a base class or an interface. Null when there is none.
    template <class T> Ref<T> GetComponent() const {
        if constexpr (std::is_same_v<T, Transform>) return const_cast<Transform*>(&transform_);
        else {
            for (auto* component : components_)
                if (auto* found = dynamic_cast<T*>(component)) return found;
            return nullptr;
        }
    }
    template <class T> Ref<T> GetOrAddComponent() {
        auto found = GetComponent<T>();
        return found ? found : AddComponent<T>();
    }
    template <class T> std::vector<Ref<T>> GetComponents() const {
        if constexpr (std::is_same_v<T, Transform>) return {GetComponent<T>()};
        std::vector<Ref<T>> all;
        for (auto* component : components_)
            if (auto* found = dynamic_cast<T*>(component)) all.push_back(found);
        return all;
    }
    const std::vector<Component*>& Components() const { return components_; } // for quick walks that change nothing
    // Itself included, parents before children.
    template <class T> Ref<T> GetComponentInChildren(bool includeInactive = false) const {
        if (active_ || includeInactive) {
            if (auto found = GetComponent<T>()) return found;
            for (auto* child : transform_.Children())
                if (auto found = child->gameObject()->template GetComponentInChildren<T>(includeInactive)) return found;
        }
        return nullptr;
    }
    template <class T> void GetComponentsInChildren(bool includeInactive, std::vector<Ref<T>>& results) const {
        if (!active_ && !includeInactive) return;
        for (auto& found : GetComponents<T>()) results.push_back(found);
        for (auto* child : transform_.Children())
            child->gameObject()->template GetComponentsInChildren<T>(includeInactive, results);
    }
    template <class T> std::vector<Ref<T>> GetComponentsInChildren(bool includeInactive = false) const {
        std::vector<Ref<T>> results;
        GetComponentsInChildren(includeInactive, results);
        return results;
    }
    template <class T> Ref<T> GetComponentInParent() const { // itself included
        for (auto* at = &transform_; at; at = at->parent_)
            if (auto found = at->gameObject()->template GetComponent<T>()) return found;
        return nullptr;
    }

    // The scene it belongs to; null for a template's objects.
    Scene* scene() const { return scene_; }
    // Moves the whole tree to the scene that outlives all loads. A child is taken out of its parent first.
    void KeepAcrossScenes();

    ~SceneObject() override;

    static void DestroyDue(); // for the engine: those whose delay is over

private:
    friend class Transform;
    friend class Component;
    friend class Scene;
    explicit SceneObject(std::string name);
    void Attach(Component* component);
    void SetScene(Scene* scene);
    void UpdateActive(); // after a change of its switch, parent or scene
    void Activate(std::vector<Component*>& woken);
    void Deactivate(std::vector<Component*>& asleep);
    static void Wake(Component& component); // brings the callbacks in line with the switches
    static void Rest(Component& component);
    void Bury(); // marks the tree dead
    static SceneObject* CopyTree(SceneObject& source, Transform* parent, CopyContext& context,
                                 std::vector<std::pair<const Tracked*, Tracked*>>& copies);

    std::string name_, tag_ = "Untagged";
    int layer_ = 0;
    bool activeSelf_ = true, active_ = false, dying_ = false;
    Scene* scene_ = nullptr;
    Transform transform_;
    std::vector<Component*> components_; // in order of their making
};

} // namespace platform
