#pragma once

#include <vector>

#include "platform/assets/asset.h"
#include "platform/scene/component.h"

namespace platform {
struct Material;
class Renderer;
} // namespace platform

namespace Tessar {

// Leaves still copies of a model behind while it moves.
class GhostImage : public platform::Component {
public:
    platform::AssetRef<platform::Material> material;        // that the copies are drawn with
    std::vector<platform::Ref<platform::Renderer>> renders; // what is copied; all of the model when none are set
    float IntervalTime = 0.1f;                              // seconds between copies
    float SurvivalTime = 0.5f;                              // that each one stays
    float MinDistance = 0.01f;                              // a model that moved less leaves none

    void GetAllRenders();
    void CreateGhost();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;
    FIELDS_OF(GhostImage, platform::Component, material, renders, IntervalTime, SurvivalTime, MinDistance)

private:
    struct GhostImageItem {
        platform::Ref<platform::SceneObject> root;
        float time; // game time of its making
    };
    std::vector<GhostImageItem> _items;
    float _timer = 0;
    platform::Vector3 _pos{0}; // where the last one was left
};

} // namespace Tessar
