/*
 * Looks up the ids of the shader properties by name and stores them in static fields, which are 0
 * until Init has run.
 */
#include "foundation/shader_util.h"

#include "platform/render/shader_kind.h"

namespace Tessar {

void ShaderUtil::Init() {
    HitId = platform::PropertyId("_hit");
    ColorId = platform::PropertyId("_Color");
    EnvColorId = platform::PropertyId("_Environmentalcolor");
    DissolveThresholdId = platform::PropertyId("_DissolveThreshold");
    UVId = platform::PropertyId("_UV_ID");
    UVMap = platform::PropertyId("_color_maps");
    ICON = platform::PropertyId("_iCON");
}

} // namespace Tessar
