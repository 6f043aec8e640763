#pragma once

#include <memory>

#include "platform/core/math.h"
#include "platform/scene/component.h"

namespace platform {
struct Material;
}

namespace Tessar {

// Fades the renderer beside it to half, and back.
class TransparentAnim : public platform::Component {
public:
    void EnableTransparent(bool value);

    void OnStart() override;
    void OnFrame() override;
    FIELDS_OF(TransparentAnim, platform::Component)

private:
    int _originRenderQueue = 0;
    platform::Color _originEnvColor, _curEnvColor; // only the opacity changes
    std::shared_ptr<platform::Material> _currentMaterial;
    bool _transparent = false;
};

} // namespace Tessar
