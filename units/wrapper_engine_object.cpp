/*
 * Puts one scene object under a container; OnCreate supplies a missing container, so it has to run
 * before SetManagedObj.
 */
#include "units/wrapper_engine_object.h"

namespace Tessar {

void WrapperEngineObject::OnCreate() {
    if (!container) container = transform();
}

void WrapperEngineObject::SetManagedObj(platform::Ref<platform::SceneObject> object) {
    _managedObj = object;
    if (object) object->transform()->SetParent(container, false);
}

} // namespace Tessar

RECORD(Tessar::WrapperEngineObject)
