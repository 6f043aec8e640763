/*
 * Makes the triangles of a mesh when they are first asked for, measures the space they take, and
 * checks the bone names of a mesh that was read.
 */
#include "platform/render/mesh.h"

#include <algorithm>
#include <fmt/format.h>

#include "platform/render/shapes.h"

namespace platform {

void MeshData::Measure() {
    // Without vertices the bounds stay as they were, zero in fresh data.
    if (vertices.empty()) return;
    low = high = vertices[0].position;
    for (auto& vertex : vertices) {
        low = glm::min(low, vertex.position);
        high = glm::max(high, vertex.position);
    }
    center = (low + high) * 0.5f;
    radius = 0;
    // The distance to the farthest vertex is often less than half the box's diagonal, so the
    // sphere is tighter than one around the box.
    for (auto& vertex : vertices) radius = std::max(radius, Distance(center, vertex.position));
}

const MeshData& Mesh::Data() const {
    if (!data_) {
        data_ = std::make_shared<MeshData>(); // a mesh that leads to itself then finds an empty one
        data_ = std::make_shared<MeshData>(BuildMesh(*this));
    }
    return *data_;
}

std::shared_ptr<Mesh> Mesh::Make(MeshData data) {
    data.Measure();
    auto mesh = std::make_shared<Mesh>();
    mesh->data_ = std::make_shared<MeshData>(std::move(data));
    return mesh;
}

void Mesh::OnRead(ReadContext& context) {
    auto check = [&](const std::string& bone) {
        if (!bone.empty() && std::ranges::find(bones, bone, &MeshBone::name) == bones.end())
            context.Problem(fmt::format("no bone is called \"{}\"", bone));
    };
    for (auto& part : parts) {
        check(part.bone);
        check(part.towards);
    }
    // The search for a parent ends before the bone itself, so a bone that names itself is reported
    // here, although check finds the name.
    for (size_t i = 0; i < bones.size(); ++i) {
        check(bones[i].parent);
        auto before = bones.begin() + static_cast<long>(i);
        if (!bones[i].parent.empty() &&
            std::find_if(bones.begin(), before, [&](auto& b) { return b.name == bones[i].parent; }) == before)
            context.Problem(fmt::format("bone \"{}\" stands before its parent", bones[i].name));
    }
}

bool Mesh::LoadBuiltIn(std::string_view name) {
    for (auto& shape : EnumNamesOf(MeshShape{}))
        if (name == shape.name && static_cast<MeshShape>(shape.value) < MeshShape::lathe) {
            parts.emplace_back().shape = static_cast<MeshShape>(shape.value);
            return true;
        }
    return false;
}

} // namespace platform

RECORD(platform::MeshPart)
RECORD(platform::MeshBone)
RECORD(platform::Mesh)
