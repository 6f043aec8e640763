/*
 * Switches a part of a building between its normal and its see-through material; the flag follows
 * even when the renderer is gone.
 */
#include "city/build_occlusion.h"

namespace Tessar::OpenCity::Build {

void OccRenderInfo::SetOccState() {
    IsInOccList = true;
    if (Renderer) Renderer->SetMaterial(OccMat);
}

void OccRenderInfo::SetNormalState() {
    IsInOccList = false;
    if (Renderer) Renderer->SetMaterial(NormalMat);
}

} // namespace Tessar::OpenCity::Build

RECORD(Tessar::OpenCity::Build::OccRenderInfo)
RECORD(Tessar::OpenCity::Build::BuildOcclusion)
