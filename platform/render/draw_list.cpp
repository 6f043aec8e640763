/*
 * Turns what is to be drawn in one view into sorted instances and batches. Begin empties
 * everything and takes the view; AddMesh then packs each mesh into an instance with a sort key,
 * and End sorts these and joins neighbours that are alike. Bands and quads skip the sorting: their
 * vertices are stored at once, in the order of the calls. Whatever is added passes through
 * `moved_`, which Begin sets back to no movement.
 */
#include "platform/render/draw_list.h"

#include <algorithm>
#include <cstring>

namespace platform {
namespace {

constexpr float ShadowReach = 4; // things this far outside the picture may still throw a shadow into it

uint32_t PointerBits(const void* pointer) {
    auto bits = reinterpret_cast<uintptr_t>(pointer);
    // The lowest bits of addresses are mostly zero through alignment, so they are dropped; the
    // upper half of the product is the best mixed. Two pointers may still get the same number, so
    // it serves for sorting only, not for telling things apart.
    return static_cast<uint32_t>((bits >> 4) * 0x9E3779B97F4A7C15ull >> 32);
}

// The half makes the cast round to the nearest: 0.5 becomes 128.
uint8_t Byte(float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }

} // namespace

void DrawList::Begin(const DrawView& from) {
    view = from;
    moved_ = Matrix4(1);
    instances.clear();
    batches.clear();
    bones.clear();
    bandVertices.clear();
    bandBatches.clear();
    items_.clear();
    unsorted_.clear();
    auto& seen = view.worldToClip;
    // Matrices are stored by columns, so a row has to be picked together.
    auto row = [&](int i) { return Vector4(seen[0][i], seen[1][i], seen[2][i], seen[3][i]); };
    // A point is in the picture when -w <= x <= w, and likewise for y, which gives left, right,
    // bottom and top; the last plane is the far one. Nothing is left out for lying before the near
    // plane.
    Vector4 planes[] = {row(3) + row(0), row(3) - row(0), row(3) + row(1), row(3) - row(1), row(3) - row(2)};
    // With normals of length 1, Sees gets true distances that it can compare with a radius.
    for (int i = 0; i < 5; ++i) planes_[i] = planes[i] / glm::length(Vector3(planes[i]));
}

bool DrawList::Sees(const MeshData& mesh, const Matrix4& place) const {
    Vector3 center = moved_ * (place * Vector4(mesh.center, 1));
    auto squared = [&](int i) { return glm::dot(Vector3(place[i]), Vector3(place[i])); };
    // The largest scale of the three axes counts, so that the sphere surely holds the mesh: radius
    // 3 scaled by (1, 2, 1) reaches 6, and 10 with the shadows.
    float reach = mesh.radius * std::sqrt(std::max({squared(0), squared(1), squared(2)})) + ShadowReach;
    for (auto& plane : planes_)
        if (glm::dot(Vector3(plane), center) + plane.w < -reach) return false;
    return true;
}

void DrawList::AddMesh(const MeshData& mesh, int meshMaterial, const Material& material, const Color& color,
                       const Matrix4& ownPlace, bool castsShadows, int firstBone) {
    auto place = moved_ * ownPlace;
    auto& look = material.Look();
    int queue = material.RenderQueue();
    DrawInstance instance;
    // Three rows are enough, as the fourth is 0, 0, 0, 1 for any mix of moving, turning and
    // scaling.
    for (int i = 0; i < 3; ++i) instance.place[i] = {place[0][i], place[1][i], place[2][i], place[3][i]};
    instance.color = look.color;
    if (!(color == Color())) {
        // The half is added after clamping, so the largest value is 255.5, which the cast cuts to
        // 255.
        auto times = [](uint8_t a, float b) { return static_cast<uint8_t>(std::clamp(a * b, 0.0f, 255.0f) + 0.5f); };
        instance.color = {times(look.color.r, color.r), times(look.color.g, color.g), times(look.color.b, color.b),
                          times(look.color.a, color.a)};
    }
    instance.hit = look.hit;
    instance.light = look.surroundings;
    instance.rim = look.rim;
    instance.textureArea = look.textureArea;
    // The first three are parts from 0 to 1; the variant is a number that is only cut to a whole
    // one, so 3.7 gives 3.
    instance.amounts = {Byte(look.dissolve), Byte(look.opacity), Byte(look.cover),
                        static_cast<uint8_t>(std::clamp(look.variant, 0.0f, 255.0f))};
    instance.bones = static_cast<float>(firstBone);

    // First and count stay 0 until End. Mesh and texture are bare pointers here, so both must live
    // until the list has been drawn.
    DrawBatch batch{&mesh, meshMaterial, look.kind, look.texture.get(), queue, castsShadows, 0, 0};
    // The queue takes the top 16 bits and so outweighs all else in the key.
    uint64_t order = uint64_t(std::clamp(queue, 0, 0xffff)) << 48;
    if (queue < SeeThroughQueue) {
        uint32_t alike = PointerBits(&mesh) ^ PointerBits(look.texture.get()) * 31 ^ PointerBits(look.kind) * 131;
        if (look.kind->style == ShaderKind::Style::Mark) { // the lowest first: paint covers paint
            float height = place[3].y + mesh.center.y;
            // Twelve bits in steps of 1/200 unit, from -8 up to about 12.5: height 0 gives 1600.
            // They fill bits 36 to 47, so the hash below gives up four bits to end at bit 35.
            order |= uint64_t(std::clamp((height + 8) * 200, 0.0f, 4095.0f)) << 36;
            alike >>= 4;
        }
        order |= uint64_t(alike) << 8 | uint64_t(meshMaterial & 0x7f) << 1 | uint64_t(castsShadows);
    } else { // the farthest first
        float distance = glm::dot(Vector3(place * Vector4(mesh.center, 1)) - view.eye, view.ahead);
        uint32_t bits;
        distance = std::max(distance, 0.0f);
        std::memcpy(&bits, &distance, 4);
        // The bits of floats that aren't negative sort like their values, hence the maximum above.
        // Inverting them turns the order round: 2.0 comes before 1.0.
        order |= uint64_t(~bits) << 8;
    }
    items_.push_back({order, batch, static_cast<int>(unsorted_.size())});
    unsorted_.push_back(instance);
}

int DrawList::AddBones(const std::vector<Matrix4>& all) {
    // Counted in bones, not in rows: 60 stored rows make the next bone number 20.
    int first = static_cast<int>(bones.size() / 3);
    for (auto& own : all) {
        auto bone = moved_ * own;
        for (int i = 0; i < 3; ++i) bones.emplace_back(bone[0][i], bone[1][i], bone[2][i], bone[3][i]);
    }
    return first;
}

// Hands out a shared buffer: fill it and call AddBand before asking for the next band.
std::vector<DrawList::BandPoint>& DrawList::NewBand() {
    band_.clear();
    return band_;
}

void DrawList::AddBand(const Material& material) {
    auto& points = band_;
    // One point has no direction, and the division by size - 1 below would be by zero.
    if (points.size() < 2) return;
    auto& look = material.Look();
    bool glowing = look.kind->style == ShaderKind::Style::Glowing;
    auto at = [&](size_t i) -> const BandPoint& { return points[std::min(i, points.size() - 1)]; };
    // Changes the buffer itself, so a second AddBand without a NewBand would move the points
    // twice. All are moved first because each side depends on its neighbours.
    for (auto& point : band_) point.position = moved_ * Vector4(point.position, 1);
    BandVertex left, right;
    int first = static_cast<int>(bandVertices.size());
    for (size_t i = 0; i < points.size(); ++i) {
        auto& point = points[i];
        auto along = at(i + 1).position - at(i ? i - 1 : 0).position;
        // At right angles to both the band and the line of sight, so the band turns its width to
        // the eye.
        auto side = Normalize(glm::cross(along, view.eye - point.position)) * (point.width / 2);
        // Runs from 0 to 1 over the points, whatever their distances: with 5 points the second is
        // at 0.25.
        float end = static_cast<float>(i) / static_cast<float>(points.size() - 1);
        Color color{point.color.r * look.color.r / 255, point.color.g * look.color.g / 255,
                    point.color.b * look.color.b / 255, point.color.a * look.color.a / 255};
        auto& area = look.textureArea;
        BandVertex newLeft{point.position - side, {area.x + end * area.z, area.y}, color};
        BandVertex newRight{point.position + side, {area.x + end * area.z, area.y + area.w}, color};
        // Two triangles join this pair of corners to the previous one, so n points give 6 * (n -
        // 1) vertices.
        if (i) bandVertices.insert(bandVertices.end(), {left, newLeft, newRight, left, newRight, right});
        left = newLeft;
        right = newRight;
    }
    CloseBand(first, look.texture.get(), glowing);
}

void DrawList::AddQuad(const BandVertex (&corners)[4], const Texture* texture) {
    int first = static_cast<int>(bandVertices.size());
    // The corners must go round the edge, as both triangles share the diagonal from 0 to 2.
    for (int corner : {0, 1, 2, 0, 2, 3}) {
        bandVertices.push_back(corners[corner]);
        bandVertices.back().position = moved_ * Vector4(corners[corner].position, 1);
    }
    CloseBand(first, texture, false);
}

// Takes the vertices from there on into the last batch, when they are drawn alike.
void DrawList::CloseBand(int first, const Texture* texture, bool glowing) {
    int count = static_cast<int>(bandVertices.size()) - first;
    if (!bandBatches.empty() && bandBatches.back().texture == texture && bandBatches.back().glowing == glowing)
        bandBatches.back().count += count;
    else bandBatches.push_back({texture, glowing, first, count});
}

void DrawList::End() {
    std::ranges::sort(
        items_, [](auto& a, auto& b) { return a.order != b.order ? a.order < b.order : a.instance < b.instance; });
    instances.reserve(unsorted_.size());
    auto alike = [](const DrawBatch& a, const DrawBatch& b) {
        return a.mesh == b.mesh && a.meshMaterial == b.meshMaterial && a.kind == b.kind && a.texture == b.texture &&
               a.renderQueue == b.renderQueue && a.castsShadows == b.castsShadows;
    };
    for (auto& item : items_) {
        // Compares the real values, since different meshes may share a key. Only neighbours join:
        // see-through things A, A, B, A make three batches, which keeps the farthest first.
        if (batches.empty() || !alike(batches.back(), item.batch)) {
            batches.push_back(item.batch);
            batches.back().first = static_cast<int>(instances.size());
        }
        ++batches.back().count;
        instances.push_back(unsorted_[item.instance]);
    }
}

} // namespace platform
