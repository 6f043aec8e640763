#pragma once

#include <vector>

#include "platform/assets/template.h"

namespace Tessar {

// A part of a beam in its parent's place, hidden. An empty one without a template.
inline platform::Ref<platform::SceneObject> MakePart(const platform::AssetRef<platform::Template>& part,
                                                     platform::Ref<platform::Transform> parent) {
    auto copy = part ? part->Instantiate(parent) : platform::SceneObject::Create("Effect", parent);
    copy->transform()->SetLocalPosition({});
    copy->transform()->SetLocalRotation({});
    copy->transform()->SetLocalScale(platform::Vector3(1));
    copy->SetActive(false);
    return copy;
}

// Copies of one object that are made when they are first needed, hidden, and then used again and again.
class Clones {
public:
    void Init(platform::Ref<platform::SceneObject> source, platform::Ref<platform::Transform> parent) {
        source_ = source;
        parent_ = parent;
    }
    platform::SceneObject& At(size_t index) {
        while (all_.size() <= index) {
            auto copy = platform::SceneObject::Instantiate(source_, parent_);
            copy->SetActive(false);
            all_.push_back(copy);
        }
        return *all_[index];
    }
    void ShowAt(size_t index, platform::Vector3 position) {
        At(index).place().SetPosition(position);
        At(index).SetActive(true);
    }
    void Hide(size_t from = 0) {
        for (size_t i = from; i < all_.size(); ++i) all_[i]->SetActive(false);
    }
    const std::vector<platform::Ref<platform::SceneObject>>& All() const { return all_; }

private:
    platform::Ref<platform::SceneObject> source_;
    platform::Ref<platform::Transform> parent_;
    std::vector<platform::Ref<platform::SceneObject>> all_;
};

} // namespace Tessar
