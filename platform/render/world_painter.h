#pragma once

#include <map>

#include "platform/render/draw_list.h"
#include "platform/render/program.h"

namespace platform {

struct Camera;
struct Light;

// Draws what cameras see, with OpenGL.
class WorldPainter {
public:
    WorldPainter();
    ~WorldPainter();

    // Everything that the cameras show, into a picture of the screen's size and from there to `target`, a framebuffer.
    void Paint(unsigned target, int width, int height);
    // Things of the world that hang in the user interface, over it.
    void PaintCanvas(unsigned target, int width, int height);

    int drawCalls = 0; // of the last frame
    long vertices = 0; // of meshes, in all passes, likewise

private:
    enum class Pass { Color, Outline, Shadow };
    struct Target { // something that can be drawn into
        unsigned framebuffer = 0, color = 0, depth = 0;
        int width = 0, height = 0;
    };

    void Resize(int width, int height);
    Target MakeTarget(int width, int height, int samples, bool depth);
    void Free(Target& target);

    void PaintCamera(const Camera& camera);
    void PaintList(const Matrix4& worldToShadow, Vector3 sun);
    void WriteFrame(const Matrix4& worldToShadow, Vector3 sun);
    void Upload();
    bool HasShadows() const;
    void PaintShadows();
    void PaintBatch(const DrawBatch& batch, Pass pass, bool blended);
    void Blend(unsigned own, bool shines);
    void PaintSeeThrough(const DrawBatch& batch);
    void PaintBands();
    void PaintBillboards();
    void Smooth();
    void Finish(unsigned target, int width, int height);
    const Program& MeshProgram(Pass pass, ShaderKind::Style style);

    DrawList list_;
    bool overCanvas_ = false; // the picture's opacity then tells where something is, not how much it shines
    std::map<std::pair<Pass, ShaderKind::Style>, Program> meshPrograms_;
    Program band_, billboard_, bright_, blur_, final_, copy_;
    Target smoothed_, picture_, shadows_, small_[2], smaller_[2];                 // smoothed_: several samples a pixel
    unsigned frame_ = 0, instances_ = 0, bands_ = 0, billboards_ = 0, bones_ = 0; // buffers; the last is a texture
    unsigned meshLayout_ = 0, bandLayout_ = 0, billboardLayout_ = 0, emptyLayout_ = 0;
    unsigned repeated_ = 0; // how textures are read that go on beyond their edges: again and again
    int boneRows_ = 0, samples_ = 0;
    std::shared_ptr<Texture> white_, pictures_;
    std::vector<Light*> lamps_; // for the moment; kept for its memory
};

} // namespace platform
