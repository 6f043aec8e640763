#pragma once

#include "platform/assets/asset.h"

namespace platform {

// What shapes are made of. All stand in a cube of side 1 around the origin unless they say otherwise.
enum class MeshShape {
    cube,
    sphere,
    capsule, // upright, 1 wide and 2 high
    cylinder,
    cone,
    pyramid,
    ring,    // flat on the ground; `thickness` is that of its band
    dome,    // the upper half of a sphere
    wedge,   // a ramp that rises forward
    gem,     // two pyramids, base to base
    plane,   // a floor of 1 by 1, seen from above
    quad,    // an upright picture of 1 by 1, seen from the front, that is from -z
    disc,    // a flat round plate, seen from above
    star,    // a flat star that lies on the ground, `height` high
    heart,   // likewise
    arrow,   // likewise, points forward
    lathe,   // `points` turned about the upright axis: distances from it, and heights
    extrude, // the outline `points` (x, z) on the ground, 1 high
};
ENUM_NAMES(MeshShape, cube, sphere, capsule, cylinder, cone, pyramid, ring, dome, wedge, gem, plane, quad, disc, star,
           heart, arrow, lathe, extrude)

struct Mesh;

// One shape within a mesh.
struct MeshPart {
    MeshShape shape = MeshShape::cube;
    AssetRef<Mesh> mesh; // put here in place of a shape
    Vector3 position{0}, rotation{0}, scale{1};
    Color color;
    Color to{0, 0, 0, -1};       // the colour at its upper end, of flat ones at the far end; not given: the same
    float glow = 0;              // shines by itself, 0 to 1
    bool accent = false;         // changes its colour with the material's "_UV_ID"
    bool mirror = false;         // stands a second time on the other side (-x)
    float round = 0;             // how far edges are rounded off, as a part of the size: cubes and extruded outlines
    float top = 1;               // width of the upper end compared with the lower one
    float thickness = 0.25f;     // rings, as a part of the radius
    int sides = 0;               // of round shapes; 0 is enough to look round, fewer for small ones
    bool flat = false;           // shows its facets
    std::vector<Vector2> points; // lathe and extrude
    std::string bone;            // moves with this one; position and rotation are then relative to it
    std::string towards;         // the upper end moves with that one, as in a bending limb
    int material = 0;            // which of the renderer's materials it shows
    FIELDS(MeshPart, shape, mesh, position, rotation, scale, color, to, glow, accent, mirror, round, top, thickness,
           sides, flat, points, bone, towards, material)
};

// A joint of a mesh that can be bent, at rest. SkinnedMeshRenderer moves it with the scene object of the same name.
struct MeshBone {
    std::string name;
    std::string parent;  // the bone that takes it along; none for the object itself
    Vector3 position{0}; // in the mesh
    FIELDS(MeshBone, name, parent, position)
};

// What the graphics card takes.
struct MeshVertex {
    Vector3 position;
    int8_t normal[4];  // of 127; the last one is the glow
    int8_t outline[4]; // where the dark line around the shape is drawn to, likewise; the last one marks accents
    Color32 color;
    Vector2 uv;
    uint8_t bones[4]; // two bones, the weight of the second of 255, unused
};

struct MeshData {
    std::vector<MeshVertex> vertices;
    std::vector<std::vector<uint16_t>> indices; // for each material; three make a triangle, clockwise seen from outside
    Vector3 low{0}, high{0};                    // corners of the box that holds everything
    Vector3 center{0};
    float radius = 0; // of the sphere around `center` that does
    void Measure();

    mutable std::shared_ptr<struct GpuMesh> gpu; // its copy in the graphics driver, once it was drawn
};

// A shape to be drawn: one of the built-in ones by its name, such as "cube", or composed of parts in a text file:
//     {"parts": [
//         {"shape": "capsule", "position": [0, 1, 0], "color": "#3060ff"},
//         {"shape": "cube", "position": [0.3, 1.2, 0.4], "scale": [0.1, 0.1, 0.8], "color": "#202020", "mirror": true}
//     ]}
struct Mesh : Asset {
    std::vector<MeshPart> parts;
    std::vector<MeshBone> bones;

    const MeshData& Data() const;                     // made from the parts when it is first asked for
    static std::shared_ptr<Mesh> Make(MeshData data); // of triangles
    bool LoadBuiltIn(std::string_view name) override;
    void OnRead(ReadContext& context) override;

    FIELDS_OF(Mesh, Asset, parts, bones)

private:
    mutable std::shared_ptr<const MeshData> data_;
};

} // namespace platform
