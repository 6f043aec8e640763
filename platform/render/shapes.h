#pragma once

#include "platform/render/mesh.h"

namespace platform {

// The triangles of a composed mesh.
MeshData BuildMesh(const Mesh& mesh);

} // namespace platform
