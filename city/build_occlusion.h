#pragma once

#include <memory>
#include <vector>

#include "platform/render/renderer.h"

namespace Tessar::OpenCity::Build {

// A part of a building that turns see-through.
struct OccRenderInfo {
    platform::Ref<platform::Renderer> Renderer;
    platform::AssetRef<platform::Material> NormalMat, OccMat;
    bool IsInOccList = false; // see-through now

    void SetOccState();
    void SetNormalState();
    FIELDS(OccRenderInfo, Renderer, NormalMat, OccMat)
};

// Sits beside the collider (on the layer Build) that tells whether the building hides the hero.
struct BuildOcclusion : platform::Component {
    std::vector<OccRenderInfo> renders;
    FIELDS_OF(BuildOcclusion, platform::Component, renders)
};

} // namespace Tessar::OpenCity::Build
