#pragma once

#include "platform/ui/image.h"

namespace platform {

// Makes its object's picture as large as covers the parent, with its own proportions: what is too much reaches over the
// edges.
//
//     {"name": "Back", "anchor": "center", "Image": {"sprite": "Textures/Sky.png"}, "CoverParent": {}}
class CoverParent : public CanvasPart {
public:
    void Fit();
    void OnEnable() override { Fit(); }
    void OnLateFrame() override { Fit(); }
    FIELDS_OF(CoverParent, CanvasPart)
};

} // namespace platform
