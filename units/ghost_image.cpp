/*
 * Drops still copies of a moving model at intervals and takes each away after its time. OnFrame
 * counts up to IntervalTime, compares the place with that of the last copy, and lets CreateGhost
 * rebuild the meshes under a root of their own. The roots wait in _items until they expire or the
 * component is disabled.
 */
#include "units/ghost_image.h"

#include "platform/core/time.h"
#include "platform/render/renderer.h"
#include "platform/scene/object.h"

namespace Tessar {

using platform::SceneObject;

void GhostImage::GetAllRenders() { renders = gameObject()->GetComponentsInChildren<platform::Renderer>(); }

void GhostImage::OnCreate() {
    if (renders.empty()) GetAllRenders();
}

void GhostImage::OnStart() { _pos = transform()->position(); }

void GhostImage::OnFrame() {
    _timer += platform::time::Delta();
    if (_timer > IntervalTime) {
        // The excess is dropped: with an interval of 0.1 and frames of 0.03 seconds, a copy is due
        // on each fourth frame, at 0.12.
        _timer = 0;
        if (platform::Distance(_pos, transform()->position()) >= MinDistance) {
            _pos = transform()->position();
            CreateGhost();
        }
    }
    std::erase_if(_items, [&](GhostImageItem& item) {
        // A copy made at 10.0 with a SurvivalTime of 0.5 goes once the game time reaches 10.5.
        if (item.time + SurvivalTime > platform::time::SinceStart()) return false;
        if (item.root) item.root->Destroy();
        return true;
    });
}

void GhostImage::OnDisable() {
    for (auto& item : _items)
        if (item.root) item.root->Destroy();
    _items.clear();
}

void GhostImage::CreateGhost() {
    // The copies are placed while the model has its plain size, and then take over its real one with their root.
    auto scale = transform()->localScale();
    transform()->SetLocalScale(platform::Vector3(1));
    auto root = SceneObject::Create("Ghost");
    root->transform()->SetPosition(transform()->position());
    root->transform()->SetRotation(transform()->rotation());

    for (auto& render : renders) {
        if (!render) continue;
        auto skinned = platform::RefCast<platform::SkinnedMeshRenderer>(render);
        auto plain = platform::RefCast<platform::MeshRenderer>(render);
        if (!skinned && !plain) continue; // particles and trails have no shape to keep
        auto source = render->transform();
        // Starts under the source's own parent, where the same local values put it exactly over
        // the source, and only then moves to the root.
        auto copy = SceneObject::Create(source->gameObject()->name(), source->parent());
        copy->transform()->SetLocalPosition(source->localPosition());
        copy->transform()->SetLocalRotation(source->localRotation());
        copy->transform()->SetLocalScale(source->localScale());
        copy->transform()->SetParent(root->transform());

        auto shape = copy->AddComponent<platform::MeshRenderer>();
        // The copy has no skeleton, so a skinned mesh is baked in its present pose; a plain one is
        // shared.
        if (skinned) shape->mesh = skinned->BakeMesh();
        else shape->mesh = plain->mesh;
        shape->SetMaterials(std::vector<std::shared_ptr<const platform::Material>>(render->MaterialCount(), material));
    }
    transform()->SetLocalScale(scale);
    root->transform()->SetLocalScale(scale);
    _items.push_back({root, platform::time::SinceStart()});
}

} // namespace Tessar

RECORD(Tessar::GhostImage)
