#pragma once
// What one camera sees in this frame, put in order so that few calls to the graphics driver draw it all.

#include <vector>

#include "platform/render/material.h"
#include "platform/render/mesh.h"

namespace platform {

// One drawn thing as the graphics card takes it.
struct DrawInstance {
    Vector4 place[3]; // rows of the matrix from the mesh to the world
    Color32 color, hit, light, rim;
    Vector4 textureArea;         // offset, scale
    Color32 amounts{0, 0, 0, 0}; // dissolved, opaque, covered with its colour, variant of paint
    float bones = -1;            // where its bones begin in the list of all bones; -1 for none
};

// A vertex of the bands that lines and trails are made of.
struct BandVertex {
    Vector3 position;
    Vector2 uv; // along, across
    Color32 color;
};

struct DrawBatch {
    const MeshData* mesh;
    int meshMaterial;
    const ShaderKind* kind;
    const Texture* texture;
    int renderQueue;
    bool castsShadows;
    int first, count; // instances
};

// From where a list is seen.
struct DrawView {
    Matrix4 worldToClip;
    Vector3 eye, ahead; // ahead: length 1
    Vector3 right, up;  // likewise
    float pixel;        // size of a pixel of a screen of 720 lines, at distance 1
    Rect area;          // of the screen, in pixels
    int layers = -1;    // one bit for each that it sees
};

class DrawList {
public:
    static constexpr int SeeThroughQueue = 2500; // from here on things are drawn from back to front

    void Begin(const DrawView& view);
    void MoveNext(const Matrix4& by) { moved_ = by; } // what is added from now on stands elsewhere than it says

    // For renderers, while they draw themselves.
    bool Sees(const MeshData& mesh, const Matrix4& place) const;
    void AddMesh(const MeshData& mesh, int meshMaterial, const Material& material, const Color& color,
                 const Matrix4& place, bool castsShadows, int bones = -1);
    int AddBones(const std::vector<Matrix4>& bones); // their number for AddMesh
    // A band through some points, turned to the camera. Fill the new one's points, then add it.
    struct BandPoint {
        Vector3 position;
        float width;
        Color color;
    };
    std::vector<BandPoint>& NewBand();
    void AddBand(const Material& material);
    void AddQuad(const BandVertex (&corners)[4], const Texture* texture); // in order around it

    void End(); // sorts

    DrawView view;
    std::vector<DrawInstance> instances;
    std::vector<DrawBatch> batches;
    std::vector<Vector4> bones; // three rows for each
    std::vector<BandVertex> bandVertices;
    struct BandBatch {
        const Texture* texture;
        bool glowing;
        int first, count; // vertices, three make a triangle
    };
    std::vector<BandBatch> bandBatches;

private:
    struct Item {
        uint64_t order;
        DrawBatch batch;
        int instance;
    };
    Vector4 planes_[5];
    Matrix4 moved_{1};
    std::vector<Item> items_;
    std::vector<DrawInstance> unsorted_;
    std::vector<BandPoint> band_;
    void CloseBand(int first, const Texture* texture, bool glowing);
};

} // namespace platform
