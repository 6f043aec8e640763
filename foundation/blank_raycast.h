#pragma once

#include "platform/ui/canvas.h"

namespace Tessar {

// Catches the pointer over its rectangle and shows nothing.
class BlankRaycast : public platform::Graphic {
public:
    FIELDS_OF(BlankRaycast, platform::Graphic)
};

} // namespace Tessar
