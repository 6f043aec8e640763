/*
 * Links a component to its object and hands its switch and its routines on to SceneObject and
 * Routines.
 */
#include "platform/scene/component.h"

#include "platform/core/log.h"
#include "platform/scene/object.h"

namespace platform {

Ref<SceneObject> Component::gameObject() const { return object_; }
Ref<Transform> Component::transform() const { return object_->transform(); }
bool Component::ActiveAndEnabled() const { return enabled && object_ && object_->activeInHierarchy(); }

void Component::SetEnabled(bool on) {
    enabled = on;
    // Before creation or after death only the field changes.
    if (!created_ || !Alive()) return;
    if (on) SceneObject::Wake(*this);
    else SceneObject::Rest(*this);
}

RoutineId Component::StartRoutine(Routine routine) {
    if (object_ && object_->activeInHierarchy()) return Routines::Start(*this, std::move(routine));
    log::Error("{}: no routine can start on an inactive object", GetRecordType().name);
    return 0;
}

void Component::StopRoutine(RoutineId id) {
    // Zero is what StartRoutine returns on failure, but Routines::Stop takes it to mean all
    // routines, so it must not get through.
    if (id) Routines::Stop(*this, id);
}

void Component::StopAllRoutines() { Routines::Stop(*this, 0); }

} // namespace platform

RECORD(platform::Component)
