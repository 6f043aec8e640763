#pragma once

#include "platform/scene/object.h"

namespace Tessar {

// Holds one scene object, such as what a drop consists of.
class WrapperEngineObject : public platform::Component {
public:
    platform::Ref<platform::Transform> container; // where it is put; this object itself when none is set

    platform::Ref<platform::SceneObject> managedObj() const { return _managedObj; }
    void SetManagedObj(platform::Ref<platform::SceneObject> object); // it keeps its local pose

    void OnCreate() override;
    FIELDS_OF(WrapperEngineObject, platform::Component, container)

private:
    platform::Ref<platform::SceneObject> _managedObj;
};

} // namespace Tessar
