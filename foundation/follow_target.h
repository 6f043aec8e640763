#pragma once

#include "platform/scene/transform.h"

namespace Tessar {

// Keeps its object where another one is. The rotation stays its own.
class FollowTarget : public platform::Component {
public:
    platform::Ref<platform::Transform> target;

    void OnFrame() override;
    FIELDS_OF(FollowTarget, platform::Component, target)
};

} // namespace Tessar
