/*
 * Hands meshes and bands of light to a DrawList, each with its material. Renderers enter a shared
 * list when enabled and leave it when disabled; whoever paints goes through ActiveRenderers and
 * calls Draw. Meshes are first tested for being in sight, and skinned ones add a matrix for each
 * bone. Lines and trails fill a band with points and close it with AddBand. Trails collect their
 * points in OnLateFrame, so they depend on it running between draws.
 */
#include "platform/render/renderer.h"

#include <cmath>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/render/draw_list.h"
#include "platform/render/render.h"
#include "platform/scene/object.h"

namespace platform {
namespace {

std::vector<Renderer*> active;

// Materials made here are never destroyed, and the vector holds pointers, so a returned reference
// stays good while more are added.
const Material& Fallback(std::string_view name) {
    static auto& made = *new std::vector<std::unique_ptr<Material>>;
    for (auto& material : made)
        if (material->name == name) return *material;
    made.push_back(std::make_unique<Material>());
    made.back()->LoadBuiltIn(name);
    return *made.back();
}

} // namespace

const std::vector<Renderer*>& ActiveRenderers() { return active; }

void Renderer::OnEnable() {
    place_ = active.size();
    active.push_back(this);
}

void Renderer::OnDisable() {
    // The last renderer moves into the gap, so leaving costs the same however long the list is.
    // From A, B, C, when B goes, C gets place 1 and the list is A, C. This needs place_ to be
    // right, so OnEnable and OnDisable must come in pairs.
    active[place_] = active.back();
    active[place_]->place_ = place_;
    active.pop_back();
}

std::shared_ptr<const Material> Renderer::SharedMaterial(int index) const {
    if (index < 0 || index >= MaterialCount()) return nullptr;
    // MaterialCount is at least 1, so index 0 is valid even with an empty list and gives the
    // material that a default Material names as its shader.
    if (materials.empty()) return assets::Load<Material>(assets::FullPath(Material().shader));
    return materials[index];
}

std::shared_ptr<Material> Renderer::material(int index) {
    auto shared = SharedMaterial(index);
    if (!shared) return nullptr;
    // A copy made earlier that is still in the slot is returned again, so asking repeatedly
    // doesn't copy repeatedly. Casting const away is right only because material() made it.
    for (auto& own : own_)
        if (own.lock() == shared) return std::const_pointer_cast<Material>(shared);
    auto instance = shared->MakeInstance();
    // The pointers in own_ are weak: a copy that was replaced can go, and its entry is dropped
    // here.
    std::erase_if(own_, [](auto& own) { return own.expired(); });
    own_.push_back(instance);
    SetMaterial(instance, index);
    return instance;
}

void Renderer::SetMaterial(std::shared_ptr<const Material> material, int index) {
    if (index < 0 || index >= MaterialCount()) return;
    // Gives an empty list its one slot before it is written to.
    materials.resize(MaterialCount());
    materials[index] = std::move(material);
}

void Renderer::SetMaterials(std::vector<std::shared_ptr<const Material>> all) {
    materials.assign(all.begin(), all.end());
}

namespace {

// Each part of the mesh in its material; the last one serves all further parts.
void DrawMesh(DrawList& list, const MeshData& mesh, const Renderer& renderer, const Color& color, const Matrix4& place,
              int bones) {
    for (size_t part = 0; part < mesh.indices.size(); ++part) {
        if (mesh.indices[part].empty()) continue;
        const Material* material = nullptr;
        // Keeps the material alive until AddMesh has returned.
        std::shared_ptr<const Material> held;
        if (!renderer.materials.empty()) {
            // With two materials, four parts get 0, 1, 1, 1. Empty parts are skipped but still
            // count.
            held = renderer.materials[std::min(part, renderer.materials.size() - 1)].get();
            material = held.get();
        }
        list.AddMesh(mesh, static_cast<int>(part), material ? *material : Fallback("AI/AI_scens"), color, place,
                     renderer.castShadows, bones);
    }
}

} // namespace

// ---- meshes

void MeshRenderer::Draw(DrawList& list) {
    auto shown = mesh.get();
    if (!shown) return;
    auto& data = shown->Data();
    auto place = transform()->LocalToWorld();
    if (list.Sees(data, place)) DrawMesh(list, data, *this, color, place, -1);
}

void SkinnedMeshRenderer::OnCreate() {
    if (auto shown = mesh.get()) FindBones(shown);
}

void SkinnedMeshRenderer::FindBones(const std::shared_ptr<const Mesh>& shown) {
    // Draw comes here each time, so the search is done only when the mesh has changed.
    if (bonesOf_ == shown) return;
    bonesOf_ = shown;
    bones_.clear();
    auto root = skeleton ? skeleton : transform();
    auto& all = shown->bones;
    for (auto& bone : all) {
        auto found = root->FindDeep(bone.name);
        if (!found) {
            // A bone's parent is known only if it comes earlier in the mesh's list, as bones_ has
            // grown just that far. If it is missing or comes later, the new object hangs below the
            // root.
            auto parent = std::ranges::find(all, bone.parent, &MeshBone::name) - all.begin();
            bool known = parent < static_cast<long>(bones_.size());
            found = SceneObject::Create(bone.name, known ? bones_[parent] : root)->transform();
            // Positions in the mesh aren't relative to the parent: a bone at height 1.5 below one
            // at 1 gets a local height of 0.5.
            found->SetLocalPosition(bone.position - (known ? all[parent].position : Vector3(0)));
        }
        bones_.push_back(found);
    }
}

const std::vector<Matrix4>& SkinnedMeshRenderer::Pose() {
    pose_.clear();
    auto own = transform()->LocalToWorld();
    for (size_t i = 0; i < bones_.size(); ++i) {
        auto rest = bonesOf_->bones[i].position;
        auto matrix = bones_[i] ? bones_[i]->LocalToWorld() : own;
        // Takes the rest position off before the bone's matrix acts. A bone at rest at height 1
        // that now stands at 3, unturned, yields a shift of 2, so a vertex at 1.2 lands at 3.2. A
        // null bone uses the object's own matrix instead.
        if (bones_[i]) matrix[3] -= matrix * Vector4(rest, 0);
        pose_.push_back(matrix);
    }
    return pose_;
}

void SkinnedMeshRenderer::Draw(DrawList& list) {
    auto shown = mesh.get();
    if (!shown) return;
    auto& data = shown->Data();
    auto place = transform()->LocalToWorld();
    // Must come before the test of sight, which uses the first bone's place, since bones may have
    // carried the body away from its object.
    FindBones(shown);
    if (!list.Sees(data, bones_.empty() || !bones_[0] ? place : bones_[0]->LocalToWorld())) return;
    DrawMesh(list, data, *this, color, place, bones_.empty() ? -1 : list.AddBones(Pose()));
}

std::shared_ptr<const Mesh> SkinnedMeshRenderer::BakeMesh() {
    auto shown = mesh.get();
    if (!shown) return nullptr;
    FindBones(shown);
    if (bones_.empty()) return shown;
    auto pose = Pose();
    // Pose leads to the world; this brings it back to the object's space, or a MeshRenderer at the
    // same place would apply that place twice.
    auto toOwn = glm::inverse(transform()->LocalToWorld());
    for (auto& bone : pose) bone = toOwn * bone;
    MeshData baked = shown->Data();
    // What was copied here belongs to the unbent vertices.
    baked.gpu = nullptr;
    for (auto& vertex : baked.vertices) {
        // The third number is the second bone's share out of 255: 51 means 0.2 of it and 0.8 of
        // the first.
        float second = vertex.bones[2] / 255.0f;
        auto bend = pose[vertex.bones[0]] * (1 - second) + pose[vertex.bones[1]] * second;
        auto turn = [&](int8_t(&direction)[4]) {
            // The 0 at the end leaves out the shift, as a direction only turns. With length 1,
            // each part times 127 fits into an int8_t.
            auto turned = Normalize(Vector3(bend * Vector4(direction[0], direction[1], direction[2], 0)));
            for (int i = 0; i < 3; ++i) direction[i] = static_cast<int8_t>(std::lround(turned[i] * 127));
        };
        vertex.position = bend * Vector4(vertex.position, 1);
        turn(vertex.normal);
        turn(vertex.outline);
    }
    return Mesh::Make(std::move(baked));
}

// ---- bands

void LineRenderer::Draw(DrawList& list) {
    auto material = SharedMaterial();
    auto place = transform()->LocalToWorld();
    auto at = [&](float part) { return Vector3(place * Vector4(0, 0, length * part, 1)); };
    int pieces = jagged > 0 ? 10 : 1;
    // Lightning jumps to another way several times a second.
    auto stray = [&](int piece, int axis) {
        // Both ends stay in place, so a jagged band still starts at the object and ends at its
        // length.
        if (piece == 0 || piece == pieces) return 0.0f;
        // The floor holds the seed still for a 24th of a second; Id sets apart bands drawn at the
        // same moment.
        float seed = std::sin(std::floor(time::SinceStart() * 24) * 12.9898f + piece * 78.233f + axis * 37.719f +
                              static_cast<float>(Id() % 100)) *
                     43758.547f; // each its own way
        // The fraction, 0 to 1, becomes a stray of up to `jagged` either way: 0.75 gives half of
        // it.
        return (seed - std::floor(seed) - 0.5f) * 2 * jagged;
    };
    auto& points = list.NewBand();
    for (int piece = 0; piece <= pieces; ++piece) {
        float part = static_cast<float>(piece) / static_cast<float>(pieces);
        auto position = at(part) + transform()->right() * stray(piece, 0) + transform()->up() * stray(piece, 1);
        points.push_back({position, Lerp(startWidth, endWidth, part), Lerp(startColor, endColor, part)});
    }
    // SharedMaterial has an answer for an empty list, too, so the list itself is asked, to make
    // such bands glow.
    list.AddBand(materials.empty() || !material ? Fallback("Glow") : *material);
}

void TrailRenderer::Clear() { points_.clear(); }

void TrailRenderer::OnDisable() {
    // Otherwise a trail enabled again elsewhere could stretch there from its old place.
    Clear();
    Renderer::OnDisable();
}

void TrailRenderer::OnLateFrame() {
    if (!render::Active()) return;
    double now = time::Exact();
    auto position = transform()->position();
    // `this->` picks the field, as plain `time` followed by :: means the namespace.
    std::erase_if(points_, [&](auto& point) { return now - point.time > this->time; });
    // An object that stands still adds no points, so its trail runs out after `time` seconds.
    if (points_.empty() || Distance(points_.back().position, position) > 0.02f) points_.push_back({position, now});
}

void TrailRenderer::Draw(DrawList& list) {
    if (points_.size() < 2) return;
    auto material = SharedMaterial();
    double now = time::Exact();
    auto& points = list.NewBand();
    // From the newest to the oldest, so the start width and colour lie at the object.
    for (auto point = points_.rbegin(); point != points_.rend(); ++point) {
        // With a time of 0.3, a point 0.15 seconds old is at 0.5. A time of 0 counts as fully aged
        // instead of dividing by it.
        float age = this->time > 0 ? static_cast<float>((now - point->time) / this->time) : 1;
        points.push_back({point->position, Lerp(startWidth, endWidth, age), Lerp(startColor, endColor, age)});
    }
    list.AddBand(materials.empty() || !material ? Fallback("Glow") : *material);
}

} // namespace platform

RECORD(platform::Renderer)
RECORD(platform::MeshRenderer)
RECORD(platform::SkinnedMeshRenderer)
RECORD(platform::LineRenderer)
RECORD(platform::TrailRenderer)
