#pragma once

#include "platform/scene/scene.h"

namespace Tessar {

// Some of it has no caller yet.
struct EngineExtensions {
    static bool InScene(platform::Ref<platform::SceneObject> object);
    static platform::Ref<platform::SceneObject> GetRootGameObject(const platform::Scene& scene,
                                                                  std::string_view rootName) {
        return scene.GetRootObject(rootName);
    }

    // In their order; none for null.
    static std::vector<platform::Ref<platform::Transform>> Children(platform::Ref<platform::Transform> parent);

    // The object and all its descendants, inactive ones included.
    static void SetLayerRecursively(platform::Ref<platform::SceneObject> object, int layer);
    static void SetTagRecursively(platform::Ref<platform::SceneObject> object, std::string_view tag);

    // One coordinate of the local or else of the world position.
    static void SetPositionX(platform::Ref<platform::Transform> transform, float newValue, bool local);
    static void SetPositionY(platform::Ref<platform::Transform> transform, float newValue, bool local);
    static void SetPositionZ(platform::Ref<platform::Transform> transform, float newValue, bool local);
};

} // namespace Tessar
