#pragma once

#include "platform/scene/object.h"

namespace Tessar::EngineNative {

// Base of the logic objects that have one scene object as their body: units, rooms, list views.
class EngineObject : public platform::Tracked {
public:
    platform::Ref<platform::SceneObject> gameObject() const { return gameObject_; }
    void SetGameObject(platform::Ref<platform::SceneObject> object) {
        gameObject_ = object;
        transform_ = object ? object->transform() : nullptr;
    }
    // Equals null once the body is destroyed, though its place can still be read until the end of that frame.
    platform::Ref<platform::Transform> transform() const { return transform_; }

    // These find nothing without a living body.
    template <class T> platform::Ref<T> GetComponent() const {
        return gameObject_ ? gameObject_->GetComponent<T>() : nullptr;
    }
    template <class T> platform::Ref<T> GetOrAddComponent() {
        return gameObject_ ? gameObject_->GetOrAddComponent<T>() : nullptr;
    }
    template <class T>
    void GetComponentsInChildren(bool includeInactive, std::vector<platform::Ref<T>>& results) const {
        results.clear();
        if (gameObject_) gameObject_->GetComponentsInChildren(includeInactive, results);
    }

private:
    platform::Ref<platform::SceneObject> gameObject_;
    platform::Ref<platform::Transform> transform_;
};

} // namespace Tessar::EngineNative
