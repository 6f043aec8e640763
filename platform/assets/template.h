#pragma once
// Templates: scene objects written as text, to be copied into scenes.
//
//     {
//         "base": "Prefabs/Monster/Monster.prefab",     // starts from that one and changes it
//         "name": "Slime", "tag": "Enemy", "layer": "Enemy", "active": true,
//         "position": [0, 0, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
//         "CapsuleCollider": {"radius": 0.4},           // components by class name; several of one kind as a list
//         "children": [
//             {"name": "Body", "position": [0, 0.5, 0], "MeshRenderer": {"mesh": "sphere"}},
//             {"base": "Prefabs/Monster/Shadow.prefab"}
//         ]
//     }
//
// Over a base, components and children of the same name are changed, others are added.

#include "platform/assets/asset.h"
#include "platform/scene/object.h"
#include "platform/scene/surroundings.h"

namespace platform {

struct Template : Asset {
    // The dormant original. Never changed, only copied.
    Ref<SceneObject> object() const { return object_.get(); }
    Ref<SceneObject> Instantiate(Ref<Transform> parent = nullptr) const {
        return SceneObject::Instantiate(object(), parent);
    }

    std::shared_ptr<const Template> Copy() const; // with an original of its own, which its maker may change

    bool Load(std::string_view bytes, ReadContext& context) override;
    FIELDS_OF(Template, Asset)

private:
    Own<SceneObject> object_;
};

// How a scene begins: {"surroundings": {"fog": true}, "objects": [ ...as in a template... ]}
struct SceneAsset : Asset {
    Surroundings surroundings;
    const std::vector<Own<SceneObject>>& objects() const { return objects_; }

    bool Load(std::string_view bytes, ReadContext& context) override;
    FIELDS_OF(SceneAsset, Asset, surroundings)

private:
    std::vector<Own<SceneObject>> objects_;
};

} // namespace platform
