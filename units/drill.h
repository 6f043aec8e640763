#pragma once

#include "platform/animation/animator.h"

namespace Tessar {

// Lets the drill come up that brings the hero out of the ground, and takes him home. Its routines end with it, and so
// with its scene. Null, and logged, without a template.
platform::Ref<platform::Animator> PlaceDrill(platform::Vector3 place);

} // namespace Tessar
