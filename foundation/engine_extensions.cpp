/*
 * Small helpers over scene objects and transforms. The position setters share one
 * read-modify-write routine, and the layer and tag setters walk the hierarchy from the given
 * object downwards. Apart from Children, they dereference their argument unchecked, so callers
 * must pass a live one.
 */
#include "foundation/engine_extensions.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Transform;

namespace {

void SetCoordinate(Ref<Transform> transform, int axis, float value, bool local) {
    platform::Vector3 position = local ? transform->localPosition() : transform->position();
    // Only the copy changes here, so it must be written back in the same space it was read from.
    // Axis 0 with value 9 turns (1, 2, 3) into (9, 2, 3).
    position[axis] = value;
    if (local) transform->SetLocalPosition(position);
    else transform->SetPosition(position);
}

} // namespace

// A scene with an empty name counts as no scene.
bool EngineExtensions::InScene(Ref<SceneObject> object) { return object->scene() && !object->scene()->name().empty(); }

std::vector<Ref<Transform>> EngineExtensions::Children(Ref<Transform> parent) {
    if (!parent) return {};
    return {parent->Children().begin(), parent->Children().end()};
}

void EngineExtensions::SetLayerRecursively(Ref<SceneObject> object, int layer) {
    object->SetLayer(layer);
    for (auto* child : object->place().Children()) SetLayerRecursively(child->gameObject(), layer);
}

void EngineExtensions::SetTagRecursively(Ref<SceneObject> object, std::string_view tag) {
    object->SetTag(tag);
    for (auto* child : object->place().Children()) SetTagRecursively(child->gameObject(), tag);
}

void EngineExtensions::SetPositionX(Ref<Transform> transform, float newValue, bool local) {
    SetCoordinate(transform, 0, newValue, local);
}
void EngineExtensions::SetPositionY(Ref<Transform> transform, float newValue, bool local) {
    SetCoordinate(transform, 1, newValue, local);
}
void EngineExtensions::SetPositionZ(Ref<Transform> transform, float newValue, bool local) {
    SetCoordinate(transform, 2, newValue, local);
}

} // namespace Tessar
