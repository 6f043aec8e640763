#pragma once
// Base of the managers that are components of a scene object and live as long as their scene:
//
//     class DropManager : public SceneSingleton<DropManager> {
//         ...
//         FIELDS_OF(DropManager, platform::Component)
//     };

#include "platform/scene/scene.h"

namespace Tessar {

template <class T> class SceneSingleton : public platform::Component {
public:
    // The one in the scene; made, on an object named after the class, when there is none.
    static T& Instance() {
        if (!_instance) {
            auto found = platform::scenes::FindComponent<T>();
            if (!found) found = platform::SceneObject::Create(T::RecordFields().name)->template AddComponent<T>();
            found->Register(); // when its OnCreate is still to come
        }
        return *_instance;
    }
    static bool Exist() { return static_cast<bool>(_instance); }

    virtual bool Global() const { return false; } // whether it survives scene loads
    virtual void AwakeInit() {}                   // once for each instance, before anybody uses it

    void OnCreate() override {
        if (_instance && _instance != this) gameObject()->Destroy(); // one is enough
        else Register();
    }
    void OnDestroy() override {
        if (_instance == this) _instance = nullptr;
    }

private:
    void Register() {
        _instance = static_cast<T*>(this);
        if (Global()) gameObject()->KeepAcrossScenes();
        if (!std::exchange(_inited, true)) AwakeInit();
    }

    static inline platform::Ref<T> _instance;
    bool _inited = false;
};

} // namespace Tessar
