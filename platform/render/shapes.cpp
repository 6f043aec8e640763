/*
 * Builds the vertices and index lists of a mesh from its described parts. For each part MakeShape
 * makes a Surface in the part's own space, mostly by turning a line, extruding an outline or
 * rounding a box; Taper and Facet then change it, and Builder places it at its bone, packs it and
 * merges equal vertices. A part that holds a whole mesh skips these steps and has its finished
 * vertices copied. The shape functions needn't care which way round their triangles run, but their
 * normals must point outwards, because Builder::Triangle orders the corners by them.
 */
#include "platform/render/shapes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <map>

#include "platform/core/log.h"

namespace platform {
namespace {

// Triangles with smooth normals, before they are packed for the graphics card.
struct Surface {
    struct Point {
        Vector3 position, normal;
        Vector2 uv;
    };
    std::vector<Point> points;
    std::vector<int> triangles;

    int Add(Vector3 position, Vector3 normal, Vector2 uv) {
        points.push_back({position, Normalize(normal), uv});
        return static_cast<int>(points.size()) - 1;
    }
    void Triangle(int a, int b, int c) { triangles.insert(triangles.end(), {a, b, c}); }
    void Quad(int a, int b, int c, int d) {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }
    // Takes the position of the triangle's first entry in triangles, so a multiple of 3, not its
    // count. The result isn't normalized: its length is twice the area.
    Vector3 FaceNormal(int triangle) const {
        auto& a = points[triangles[triangle]].position;
        return glm::cross(points[triangles[triangle + 1]].position - a, points[triangles[triangle + 2]].position - a);
    }
};

// Lies near 45 degrees: the sides of an octagon (cosine 0.707) still blend, those of a hexagon
// (0.5) stay sharp.
constexpr float SharpEdge = 0.7f; // cosine between two faces that don't blend into each other

// Turns a line about the upright axis. It runs upwards on the outside; a closed one makes a ring.
Surface Turn(const std::vector<Vector2>& line, int sides, bool faceted) {
    Surface surface;
    int segments = static_cast<int>(line.size()) - 1;
    // The last point of a ring repeats the first, so the blending of normals can run on across the
    // joint.
    bool closed = segments > 2 && Distance({line[0], 0}, {line[segments], 0}) < 1e-5f;
    // Right of the direction of travel: a line going up, (0, 1), gives (1, 0), away from the axis.
    // A line running the other way would turn its normals inwards.
    auto normalOf = [&](int segment) {
        auto along = line[segment + 1] - line[segment];
        return Normalize(Vector2(along.y, -along.x));
    };
    // The normal at the end of a segment that touches `other`. At an open end or a sharp bend the
    // segment keeps its own, so a cylinder's wall (1, 0) and lid (0, 1) stay apart.
    auto blended = [&](int segment, int other) {
        if (closed) other = (other + segments) % segments;
        auto own = normalOf(segment);
        if (other < 0 || other >= segments || glm::dot(own, normalOf(other)) < SharpEdge) return own;
        return Normalize(own + normalOf(other));
    };
    for (int segment = 0; segment < segments; ++segment) {
        Vector2 ends[] = {line[segment], line[segment + 1]};
        Vector2 normals[] = {blended(segment, segment - 1), blended(segment, segment + 1)};
        for (int side = 0; side < sides; ++side) {
            int corners[4];
            for (int i = 0; i < 4; ++i) {
                int end = i == 1 || i == 2, step = side + (i >= 2);
                // Four sides are turned by half a step, so the faces look along the axes and not
                // the corners.
                float turn = 2 * Pi * (step + (sides == 4 ? 0.5f : 0)) / sides;
                // With facets both edges of a side take the direction of its middle, which makes
                // the side look flat.
                float facing = faceted ? 2 * Pi * (side + 0.5f + (sides == 4 ? 0.5f : 0)) / sides : turn;
                auto normal = normals[end];
                corners[i] = surface.Add({std::sin(turn) * ends[end].x, ends[end].y, std::cos(turn) * ends[end].x},
                                         {std::sin(facing) * normal.x, normal.y, std::cos(facing) * normal.x},
                                         {float(step) / sides, 1 - float(segment + end) / segments});
            }
            // Where an end lies on the axis its two corners fall together, so the triangle that
            // uses both would have no area and is left out.
            if (ends[1].x > 1e-5f) surface.Triangle(corners[0], corners[1], corners[2]);
            if (ends[0].x > 1e-5f) surface.Triangle(corners[0], corners[2], corners[3]);
        }
    }
    return surface;
}

std::vector<Vector2> Arc(Vector2 center, float radius, float fromDegrees, float toDegrees, int steps) {
    std::vector<Vector2> line;
    for (int i = 0; i <= steps; ++i) {
        float angle = glm::radians(fromDegrees + (toDegrees - fromDegrees) * i / steps);
        line.push_back(center + radius * Vector2(std::cos(angle), std::sin(angle)));
    }
    // The cosine of 90 degrees comes out slightly off zero. Exactly 0 makes the poles meet in one
    // point, and Turn can leave out the empty triangles there.
    for (auto& point : line)
        if (point.x < 1e-4f) point.x = 0;
    return line;
}

// A box of the given size whose edges are rounded off by `radius`.
Surface Box(Vector3 size, float radius) {
    Surface surface;
    Vector3 half = size * 0.5f;
    radius = std::clamp(radius, 0.0f, std::min({half.x, half.y, half.z}));
    // The grid lines across one side. A finer rounding gets a middle line at 0.414, the tangent of
    // 22.5 degrees, which halves the 45 degrees between the flat part and the edge. Reach 0.5 with
    // radius 0.2 gives 0.3, 0.383 and 0.5.
    auto steps = [&](float reach) -> std::vector<float> {
        if (radius <= 0) return {-reach, reach};
        float inner = reach - radius, mid = inner + radius * 0.414f;
        if (radius < 0.12f * std::max({size.x, size.y, size.z}) || radius < 0.12f)
            return {-reach, -inner, inner, reach};
        return {-reach, -mid, -inner, inner, mid, reach};
    };
    for (int axis = 0; axis < 3; ++axis) {
        int across = (axis + 1) % 3, along = (axis + 2) % 3;
        auto columns = steps(half[across]), rows = steps(half[along]);
        for (float side : {-1.0f, 1.0f}) {
            int first = static_cast<int>(surface.points.size()), width = static_cast<int>(columns.size());
            for (float row : rows)
                for (float column : columns) {
                    Vector3 point{0}, face{0};
                    point[axis] = half[axis] * side, point[across] = column, point[along] = row;
                    face[axis] = side;
                    // The nearest point of a core that is smaller by the radius all round. Pushing
                    // out from it by the radius rounds edges and corners alike and leaves the flat
                    // middle where it was; the direction of the push is the normal.
                    Vector3 inner = glm::clamp(point, -half + radius, half - radius);
                    Vector3 outwards = radius > 0 ? Normalize(point - inner) : face;
                    // A picture lies on the sides of a sharp box, and on a rounded one as seen from above: there the
                    // sides share their corners.
                    Vector2 uv{column / size[across] + 0.5f, 0.5f - row / size[along]};
                    if (radius > 0) uv = {point.z / size.z + 0.5f, 0.5f - point.x / size.x};
                    surface.Add(radius > 0 ? inner + outwards * radius : point, outwards, uv);
                }
            for (int row = 0; row + 1 < static_cast<int>(rows.size()); ++row)
                for (int column = 0; column + 1 < width; ++column) {
                    // Both sides of an axis use the same order of corners, so one of them runs the
                    // wrong way round until Builder::Triangle swaps it.
                    int at = first + row * width + column;
                    surface.Quad(at, at + 1, at + width + 1, at + width);
                }
        }
    }
    return surface;
}

// Positive when the outline runs counter-clockwise and negative otherwise; Extrude relies on that
// sign.
float Area(const std::vector<Vector2>& outline) {
    float twice = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        auto &a = outline[i], &b = outline[(i + 1) % outline.size()];
        twice += a.x * b.y - b.x * a.y;
    }
    return twice / 2;
}

// Cuts a polygon without holes, running counter-clockwise, into triangles.
std::vector<int> Triangulate(const std::vector<Vector2>& outline) {
    auto cross = [](Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); };
    std::vector<int> left(outline.size()), triangles;
    for (size_t i = 0; i < left.size(); ++i) left[i] = static_cast<int>(i);
    // Each round cuts off one corner, so n points give n - 2 triangles. A corner may go when it
    // bends outwards and no other remaining point lies in its triangle or on its border.
    while (left.size() > 2) {
        size_t ear = 0;
        for (; ear < left.size(); ++ear) {
            int a = left[(ear + left.size() - 1) % left.size()], b = left[ear], c = left[(ear + 1) % left.size()];
            if (cross(outline[a], outline[b], outline[c]) <= 0) continue;
            if (std::ranges::none_of(left, [&](int p) {
                    return p != a && p != b && p != c && cross(outline[a], outline[b], outline[p]) >= 0 &&
                           cross(outline[b], outline[c], outline[p]) >= 0 &&
                           cross(outline[c], outline[a], outline[p]) >= 0;
                }))
                break;
        }
        if (ear == left.size()) ear = 0; // it crosses itself: anything will do
        triangles.insert(triangles.end(),
                         {left[(ear + left.size() - 1) % left.size()], left[ear], left[(ear + 1) % left.size()]});
        left.erase(left.begin() + static_cast<long>(ear));
    }
    return triangles;
}

// An outline on the ground, drawn up to the height and there cut off at the edge by `bevel`.
Surface Extrude(std::vector<Vector2> outline, float height, float bevel) {
    Surface surface;
    if (outline.size() < 3) return surface;
    // Both the outward directions below and Triangulate need a counter-clockwise outline. Star and
    // heart arrive clockwise and are turned round here.
    if (Area(outline) < 0) std::ranges::reverse(outline);
    int count = static_cast<int>(outline.size());
    auto at = [&](int i) { return outline[(i + count) % count]; };
    auto outwards = [&](int i) { // of the edge that starts there
        auto edge = Normalize(at(i + 1) - at(i));
        return Vector2(edge.y, -edge.x);
    };
    std::vector<Vector2> inset;
    for (int i = 0; i < count; ++i) {
        // The sum of both edge normals, divided by its share along one of them, moves each edge
        // inwards by exactly `bevel`: at a right angle the share is 1, so 0.1 goes 0.1 along both.
        // The floor of 0.3 stops a needle-sharp tip from shooting far inwards.
        auto corner = outwards(i - 1) + outwards(i);
        inset.push_back(at(i) - corner * (bevel / std::max(glm::dot(corner, outwards(i)), 0.3f)));
    }
    for (int i = 0; i < count; ++i) {
        auto normal = [&](int own, int other) {
            auto n = outwards(own);
            return glm::dot(n, outwards(other)) < SharpEdge ? n : Normalize(n + outwards(other));
        };
        // Each wall has its own points, with normals blended per corner, so a round outline looks
        // smooth while a square one keeps hard edges.
        auto a = normal(i, i - 1), b = normal(i, i + 1);
        auto corner = [&](Vector2 p, float y, Vector2 n, float up, float u) {
            return surface.Add({p.x, y, p.y}, {n.x, up, n.y}, {u, 1 - y / std::max(height, 1e-5f)});
        };
        int next = (i + 1) % count;
        float shoulder = height - bevel;
        surface.Quad(corner(at(i), 0, a, 0, 0), corner(at(i), shoulder, a, 0, 0), corner(at(next), shoulder, b, 0, 1),
                     corner(at(next), 0, b, 0, 1));
        if (bevel > 0)
            surface.Quad(corner(at(i), shoulder, a, 1, 0), corner(inset[i], height, a, 1, 0),
                         corner(inset[next], height, b, 1, 1), corner(at(next), shoulder, b, 1, 1));
    }
    // The top is made from the inset outline, where the bevel ends, the bottom from the full one.
    // Both need points of their own because their normals differ from those of the walls.
    for (bool upper : {true, false}) {
        int first = static_cast<int>(surface.points.size());
        for (auto& point : upper ? inset : outline)
            surface.Add({point.x, upper ? height : 0, point.y}, {0, upper ? 1 : -1, 0},
                        {point.x + 0.5f, 0.5f - point.y});
        for (int index : Triangulate(upper ? inset : outline)) surface.triangles.push_back(first + index);
    }
    return surface;
}

std::vector<Vector2> StarOutline(int corners) {
    std::vector<Vector2> outline;
    for (int i = 0; i < corners * 2; ++i) {
        float angle = Pi * i / corners, reach = i % 2 ? 0.23f : 0.5f;
        outline.push_back({std::sin(angle) * reach, std::cos(angle) * reach});
    }
    return outline;
}

// With t at 0 the notch lies at 5 / 32 + 0.05, about 0.21; halfway round the tip lies at about
// -0.48. The width runs from -0.5 to 0.5.
std::vector<Vector2> HeartOutline() {
    std::vector<Vector2> outline;
    for (int i = 0; i < 24; ++i) {
        float t = 2 * Pi * i / 24, s = std::sin(t);
        outline.push_back(
            {s * s * s * 0.5f,
             (13 * std::cos(t) - 5 * std::cos(2 * t) - 2 * std::cos(3 * t) - std::cos(4 * t)) / 32 + 0.05f});
    }
    return outline;
}

// Enough to look round from where the camera stands.
int SidesFor(float width) { return width < 0.2f ? 7 : width < 0.45f ? 9 : width < 0.8f ? 12 : 14; }

// A part's shape, already in its size.
Surface MakeShape(const MeshPart& part) {
    Vector3 size = part.scale;
    auto scaled = [&](Surface surface) {
        for (auto& point : surface.points) {
            point.position *= size;
            // Normals go the opposite way of the scale: flattened to half its height, a slope's
            // normal gets steeper. The sign keeps them outwards when a negative size mirrors the
            // shape, and the floor avoids dividing by zero.
            point.normal = Normalize(point.normal / glm::max(glm::abs(size), Vector3(1e-4f)) * glm::sign(size));
        }
        return surface;
    };
    auto turned = [&](std::vector<Vector2> line, int sides, bool hard = false) {
        // Three or more sides in the part win over the shape's default, and below seven sides the
        // result is faceted.
        if (part.sides > 2) sides = part.sides;
        return scaled(Turn(line, sides, hard || part.flat || sides < 7));
    };
    auto joined = [](std::vector<Vector2> a, const std::vector<Vector2>& b) {
        a.insert(a.end(), b.begin(), b.end());
        return a;
    };
    auto extruded = [&](std::vector<Vector2> outline) {
        // The outline is scaled before extruding, not after, so the bevel stays equally wide in a
        // stretched shape.
        for (auto& point : outline) point *= Vector2(size.x, size.z);
        return Extrude(std::move(outline), size.y, part.round * std::min({size.x, size.y, size.z}));
    };
    int around = part.sides ? part.sides : SidesFor(std::max(std::abs(size.x), std::abs(size.z)));
    switch (part.shape) {
    case MeshShape::cube: return Box(size, part.round * std::min({size.x, size.y, size.z}));
    case MeshShape::sphere: return turned(Arc({0, 0}, 0.5f, -90, 90, std::max(around / 2, 3)), around);
    // Two half circles around -0.5 and 0.5 make a capsule 2 high and 1 wide at scale 1, and the
    // line between them is its wall. A different ratio in scale squashes the caps.
    case MeshShape::capsule:
        return turned(joined(Arc({0, -0.5f}, 0.5f, -90, 0, 3), Arc({0, 0.5f}, 0.5f, 0, 90, 3)), around);
    case MeshShape::cylinder: {
        float r = std::min(part.round, 0.5f);
        if (r <= 0) return turned({{0, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {0, 0.5f}}, around);
        return turned({{0, -0.5f}, {0.5f - r, -0.5f}, {0.5f, -0.5f + r}, {0.5f, 0.5f - r}, {0.5f - r, 0.5f}, {0, 0.5f}},
                      around);
    }
    case MeshShape::cone: return turned({{0, -0.5f}, {0.5f, -0.5f}, {0, 0.5f}}, around);
    case MeshShape::pyramid: return turned({{0, -0.5f}, {0.7071f, -0.5f}, {0, 0.5f}}, 4, true);
    case MeshShape::gem: return turned({{0, -0.5f}, {0.5f, 0.1f}, {0.3f, 0.5f}, {0, 0.5f}}, 6, true);
    case MeshShape::ring: {
        // The outer edge stays at 0.5 whatever the thickness: 0.4 gives a band of 0.1 around 0.4,
        // so the ring reaches from 0.3 to 0.5. At 1 the hole closes.
        float band = std::clamp(part.thickness, 0.01f, 1.0f) * 0.25f;
        return turned(Arc({0.5f - band, 0}, band, -180, 180, 6), part.sides ? part.sides : 24);
    }
    case MeshShape::dome: return turned(joined({{0, 0}}, Arc({0, 0}, 0.5f, 0, 90, 4)), around);
    // The line runs towards the axis, so its normal points up. There is no underside.
    case MeshShape::disc: return turned({{0.5f, 0}, {0, 0}}, part.sides ? part.sides : 24);
    case MeshShape::wedge: {
        Surface wedge = Extrude({{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}}, 1, 0);
        for (auto& point : wedge.points) { // the outline stands upright, seen from the side
            // Moves the axes round by one: the extruded height becomes x and the outline lies in z
            // and y. Taking 0.5 off x centres it, and the slope climbs towards +z.
            auto upright = [](Vector3 v) { return Vector3(v.y, v.z, v.x); };
            point.position = upright(point.position) - Vector3(0.5f, 0, 0);
            point.normal = upright(point.normal);
        }
        return scaled(wedge);
    }
    case MeshShape::plane:
    case MeshShape::quad: {
        Surface flat;
        bool lies = part.shape == MeshShape::plane;
        for (int i = 0; i < 4; ++i) {
            float x = i == 0 || i == 3 ? -0.5f : 0.5f, y = i < 2 ? -0.5f : 0.5f;
            flat.Add(lies ? Vector3(x, 0, y) : Vector3(x, y, 0), lies ? Vector3(0, 1, 0) : Vector3(0, 0, -1),
                     {x + 0.5f, 0.5f - y});
        }
        flat.Quad(0, 1, 2, 3);
        return scaled(flat);
    }
    case MeshShape::star: return extruded(StarOutline(part.sides > 2 ? part.sides : 5));
    case MeshShape::heart: return extruded(HeartOutline());
    case MeshShape::arrow:
        return extruded({{-0.15f, -0.5f}, {0.15f, -0.5f}, {0.15f, 0}, {0.4f, 0}, {0, 0.5f}, {-0.4f, 0}, {-0.15f, 0}});
    case MeshShape::lathe: return turned(part.points, around);
    case MeshShape::extrude: return extruded(part.points);
    }
    return {};
}

// Narrows the upper end.
void Taper(Surface& surface, float top) {
    float low = 1e9f, high = -1e9f;
    for (auto& point : surface.points) low = std::min(low, point.position.y), high = std::max(high, point.position.y);
    // A flat shape has no upper end, and dividing by its height would fail.
    if (top == 1 || high <= low) return;
    float slope = (top - 1) / (high - low);
    for (auto& [position, normal, uv] : surface.points) {
        // With top 0.5 and height 2 the slope is -0.25: width 1 below, 0.5 at the top. The normal
        // tilts with the new wall and needs the old x and z, so it must be worked out before they
        // are changed. The floor of 0.01 lets a top of 0 pass without dividing by zero.
        float width = std::max(1 + slope * (position.y - low), 0.01f);
        normal = Normalize(Vector3(normal.x / width,
                                   normal.y - slope * (position.x * normal.x + position.z * normal.z) / width,
                                   normal.z / width));
        position.x *= width;
        position.z *= width;
    }
}

// Gives each triangle three points of its own with the true normal of its face, flipped where it
// disagrees with the old one. It must come after Taper, which would otherwise bend the faces'
// normals again.
void Facet(Surface& surface) {
    Surface split;
    for (size_t i = 0; i < surface.triangles.size(); i += 3) {
        auto normal = surface.FaceNormal(static_cast<int>(i));
        if (glm::dot(normal, surface.points[surface.triangles[i]].normal) < 0) normal = -normal;
        for (int corner = 0; corner < 3; ++corner) {
            auto& point = surface.points[surface.triangles[i + corner]];
            split.triangles.push_back(split.Add(point.position, normal, point.uv));
        }
    }
    surface = std::move(split);
}

// Fits -1 to 1 into -127 to 127, and the last value from 0 to 1 into 0 to 127, so 0.5 becomes 64.
// What lies beyond is cut off, since it would wrap round in a byte.
void Pack(Vector3 direction, float last, int8_t (&to)[4]) {
    for (int i = 0; i < 3; ++i) to[i] = static_cast<int8_t>(std::lround(std::clamp(direction[i], -1.0f, 1.0f) * 127));
    to[3] = static_cast<int8_t>(std::lround(std::clamp(last, 0.0f, 1.0f) * 127));
}

// Collects all parts of one mesh in `data`. It only refers to the mesh, which must outlive it.
struct Builder {
    const Mesh& mesh;
    MeshData data;

    int BoneNumber(const std::string& name) const {
        for (size_t i = 0; i < mesh.bones.size(); ++i)
            if (mesh.bones[i].name == name) return static_cast<int>(i);
        return 0; // was told when the mesh was read
    }

    // One list per material, made when first asked for; numbers beyond 15 share the last. Growing
    // the outer vector can move the lists, so a returned reference holds only until the next call.
    std::vector<uint16_t>& Indices(int material) {
        material = std::clamp(material, 0, 15);
        if (data.indices.size() <= static_cast<size_t>(material)) data.indices.resize(material + 1);
        return data.indices[material];
    }

    void Triangle(std::vector<uint16_t>& indices, size_t a, size_t b, size_t c) {
        auto at = [&](size_t i) { return data.vertices[i].position; };
        auto normal = [&](size_t i) {
            auto& n = data.vertices[i].normal;
            return Vector3(n[0], n[1], n[2]);
        };
        // Swaps two corners when the triangle faces against the sum of its normals. This also sets
        // mirrored parts right, whose order of corners is reversed by the mirroring.
        bool outside = glm::dot(glm::cross(at(b) - at(a), at(c) - at(a)), normal(a) + normal(b) + normal(c)) >= 0;
        for (size_t i : {a, outside ? b : c, outside ? c : b}) indices.push_back(static_cast<uint16_t>(i));
    }

    bool HasRoom(size_t vertices) {
        // Indices have 16 bits, so the highest one used is 65534. Points are counted before equal
        // ones merge, and a part that doesn't fit is left out whole.
        if (data.vertices.size() + vertices <= 65535) return true;
        log::Error("mesh {} has too many vertices", mesh.path);
        return false;
    }

    // Names of bones of the left side and the right one differ in that word, or in the last letter.
    static std::string OtherSide(std::string bone) {
        // The first word found decides: LeftArm becomes RightArm and ends there, or the second
        // pair would turn it back. Other names, such as a spine's, stay as they are.
        for (auto [from, to] : {std::pair("Left", "Right"), std::pair("Right", "Left")})
            if (auto at = bone.find(from); at != bone.npos) return bone.replace(at, std::strlen(from), to);
        if (bone.ends_with('L')) bone.back() = 'R';
        else if (bone.ends_with('R')) bone.back() = 'L';
        return bone;
    }

    void Add(const MeshPart& part, bool mirrored) {
        int bone = part.bone.empty() ? -1 : BoneNumber(mirrored ? OtherSide(part.bone) : part.bone);
        // Without a second bone both are the same and the part moves stiffly.
        int towards = part.towards.empty() ? bone : BoneNumber(mirrored ? OtherSide(part.towards) : part.towards);
        Vector3 origin = bone >= 0 ? mesh.bones[bone].position : Vector3(0);
        auto turn = FromEuler(part.rotation);
        Vector3 side{mirrored ? -1.0f : 1.0f, 1, 1};
        // Mirroring flips x around the bone, not around the whole mesh, because the bone of the
        // other side already brings its own position.
        auto place = [&](Vector3 point) { return origin + (turn * point + part.position) * side; };
        if (part.mesh) return AddMesh(*part.mesh, part, place, turn, side, bone, towards);

        auto surface = MakeShape(part);
        Taper(surface, part.top);
        if (part.flat) Facet(surface);
        if (!HasRoom(surface.points.size())) return;

        // Where several normals meet, the dark line around the shape must not tear open.
        auto key = [](Vector3 p) {
            auto round = [](float v) { return std::lround(v * 2000); };
            return std::tuple(round(p.x), round(p.y), round(p.z));
        };
        std::map<std::tuple<long, long, long>, Vector3> corners;
        Vector3 low{1e9f}, high{-1e9f};
        for (auto& point : surface.points) {
            auto& sum = corners[key(point.position)];
            // A normal counts only when it differs from the sum so far, so many pieces of one flat
            // side don't outweigh the others. At a box's corner (1, 0, 0), (0, 1, 0) and (0, 0, 1)
            // add up to the diagonal.
            if (glm::dot(Normalize(sum), point.normal) < 0.99f) sum += point.normal;
            low = glm::min(low, point.position);
            high = glm::max(high, point.position);
        }
        auto upwards = [&](Vector3 point, int axis) {
            return high[axis] > low[axis] ? (point[axis] - low[axis]) / (high[axis] - low[axis]) : 0;
        };
        // A shape without height blends its colours along z instead.
        int colorAxis = high.y - low.y > 1e-4f ? 1 : 2;

        std::vector<size_t> places; // of the surface's points among the vertices: alike ones become one
        // Compares whole vertices byte by byte, which is why they start out zeroed. Points with
        // other normals, colours or uv stay separate even in the same place.
        std::map<std::array<char, sizeof(MeshVertex)>, size_t> known;
        for (auto& point : surface.points) {
            MeshVertex vertex{};
            vertex.position = place(point.position);
            Pack(turn * point.normal * side, part.glow, vertex.normal);
            Pack(turn * Normalize(corners[key(point.position)]) * side, part.accent, vertex.outline);
            // A negative opacity in `to` means there is no second colour.
            vertex.color = part.to.a < 0 ? part.color : Lerp(part.color, part.to, upwards(point.position, colorAxis));
            vertex.uv = point.uv;
            float height = upwards(point.position, 1);
            vertex.bones[0] = static_cast<uint8_t>(std::max(bone, 0));
            vertex.bones[1] = static_cast<uint8_t>(std::max(towards, 0));
            // The second bone's share grows from 0 at the lower end to 255 at the upper, measured
            // before the part is turned; halfway is 128. This bends a limb smoothly between two
            // joints.
            vertex.bones[2] = static_cast<uint8_t>(towards != bone ? std::lround(height * 255) : 0);
            vertex.position += 0.0f; // -0 and 0 are alike
            std::array<char, sizeof(MeshVertex)> bytes;
            std::memcpy(bytes.data(), &vertex, sizeof vertex);
            auto [at, isNew] = known.emplace(bytes, data.vertices.size());
            if (isNew) data.vertices.push_back(vertex);
            places.push_back(at->second);
        }
        auto& indices = Indices(part.material);
        auto& corner = surface.triangles;
        for (size_t i = 0; i < corner.size(); i += 3)
            Triangle(indices, places[corner[i]], places[corner[i + 1]], places[corner[i + 2]]);
    }

    // Copies the finished vertices of another mesh, so its own shapes, merged points and outline
    // directions are kept. Vertices are taken by value because the source must stay as it is.
    template <class Place>
    void AddMesh(const Mesh& other, const MeshPart& part, Place place, Quaternion turn, Vector3 side, int bone,
                 int towards) {
        auto& source = other.Data();
        if (!HasRoom(source.vertices.size())) return;
        size_t first = data.vertices.size();
        auto direct = [&](int8_t(&packed)[4]) {
            // Divides by the scale for the same reason as in MakeShape, then turns and mirrors.
            // The fourth byte is unpacked and packed again, so glow and accent come through
            // unchanged.
            Vector3 direction = Normalize(Vector3(packed[0], packed[1], packed[2]) / part.scale);
            Pack(turn * direction * side, packed[3] / 127.0f, packed);
        };
        for (auto vertex : source.vertices) {
            vertex.position = place(vertex.position * part.scale);
            direct(vertex.normal);
            direct(vertex.outline);
            auto times = [](uint8_t a, float b) { return static_cast<uint8_t>(a * std::clamp(b, 0.0f, 1.0f) + 0.5f); };
            vertex.color = {times(vertex.color.r, part.color.r), times(vertex.color.g, part.color.g),
                            times(vertex.color.b, part.color.b), times(vertex.color.a, part.color.a)};
            // The bones of the included mesh are dropped: all of it rides on the part's bone.
            vertex.bones[0] = static_cast<uint8_t>(std::max(bone, 0));
            vertex.bones[1] = static_cast<uint8_t>(std::max(towards, 0));
            vertex.bones[2] = 0;
            data.vertices.push_back(vertex);
        }
        for (size_t material = 0; material < source.indices.size(); ++material) {
            // Materials shift by the part's number: 1 in the source with 2 in the part lands in
            // list 3.
            auto& indices = Indices(static_cast<int>(material) + part.material);
            auto& triangles = source.indices[material];
            // Source indices count from 0, so each moves up by the vertices that were there before
            // the copy.
            for (size_t i = 0; i + 2 < triangles.size(); i += 3)
                Triangle(indices, first + triangles[i], first + triangles[i + 1], first + triangles[i + 2]);
        }
    }
};

} // namespace

// Handles parts in their order, each followed by its mirrored twin if it has one. Measure comes
// after the last part, when all vertices are in place, and the data is moved out because the
// builder ends here.
MeshData BuildMesh(const Mesh& mesh) {
    Builder builder{mesh, {}};
    for (auto& part : mesh.parts) {
        builder.Add(part, false);
        if (part.mirror) builder.Add(part, true);
    }
    builder.data.Measure();
    return std::move(builder.data);
}

} // namespace platform
