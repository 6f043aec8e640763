/*
 * Fades a renderer by stepping the alpha of its material's environment colour. OnStart notes the
 * shared material's queue and colour, EnableTransparent picks the direction and wakes the
 * component, and OnFrame steps until the end is reached, then puts the component to sleep.
 */
#include "units/transparent_anim.h"

#include <algorithm>

#include "foundation/shader_util.h"
#include "platform/core/time.h"
#include "platform/render/renderer.h"
#include "platform/scene/object.h"

namespace Tessar {

namespace {

constexpr int SeeThrough = 3000, Solid = 2000; // render queues
constexpr float Least = 0.5f;                  // opacity

} // namespace

void TransparentAnim::OnStart() {
    auto render = gameObject()->GetComponent<platform::Renderer>();
    auto shared = render ? render->SharedMaterial() : nullptr;
    if (!shared) return SetEnabled(false);
    _originRenderQueue = shared->RenderQueue();
    _originEnvColor = _curEnvColor = shared->GetColor(ShaderUtil::EnvColorId);
    _currentMaterial = render->material();
}

void TransparentAnim::EnableTransparent(bool value) {
    // A change midway goes on from the present alpha: from 0.7 back to 1 takes 0.3 seconds.
    if (value == _transparent) return;
    _transparent = value;
    SetEnabled(true);
}

void TransparentAnim::OnFrame() {
    // EnableTransparent can wake the component even if OnStart found no material.
    if (!_currentMaterial) return;
    float step = platform::time::Delta();
    if (_transparent) {
        _currentMaterial->renderQueue = SeeThrough;
        _curEnvColor.a = std::max(Least, _curEnvColor.a - step);
        if (_curEnvColor.a <= Least) SetEnabled(false);
    } else {
        if (_currentMaterial->RenderQueue() == Solid && _curEnvColor.a >= 1) return;
        _curEnvColor.a = std::min(1.0f, _curEnvColor.a + step);
        if (_curEnvColor.a >= 1) {
            SetEnabled(false);
            // Not before full opacity, as what lies behind must show through until then.
            _currentMaterial->renderQueue = _originRenderQueue;
            return _currentMaterial->SetColor(ShaderUtil::EnvColorId, _originEnvColor);
        }
    }
    _currentMaterial->SetColor(ShaderUtil::EnvColorId, _curEnvColor);
}

} // namespace Tessar

RECORD(Tessar::TransparentAnim)
