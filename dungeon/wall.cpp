/*
 * Switches a wall along x between solid and see-through. InitEntity must run first: it collects
 * the materials and their solid queues, which EnableTransparent needs to undo its change. For
 * other walls the list stays empty and the switch does nothing.
 */
#include "dungeon/wall.h"

#include "platform/render/renderer.h"

namespace Tessar {
namespace {

constexpr int SeeThroughQueue = 3000;
int AlphaCutId() { return platform::PropertyId("_Cutoff"); }

} // namespace

WallDirection Wall::ParseDirection(Direction dir) {
    return dir == Direction::Up || dir == Direction::Down ? WallDirection::Horizontal : WallDirection::Vertical;
}

void Wall::InitEntity(platform::Ref<platform::SceneObject> go) {
    gameObject = go;
    // Cleared before the direction test, so a second call can't leave materials of the former
    // object behind.
    _materials.clear();
    if (dir != WallDirection::Horizontal) return;
    for (auto& renderer : go->GetComponentsInChildren<platform::Renderer>(true)) {
        auto shared = renderer->SharedMaterial();
        if (shared && shared->shader == "AI/AI_scens")
            _materials.push_back({renderer->material(), shared->renderQueue});
    }
}

void Wall::EnableTransparent(bool on) {
    for (auto& [material, solidQueue] : _materials) {
        material->renderQueue = on ? SeeThroughQueue : solidQueue;
        material->SetFloat(AlphaCutId(), on ? 0.5f : 1);
    }
}

} // namespace Tessar
