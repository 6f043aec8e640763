/*
 * Keeps the driver's copies of textures and meshes. Each Take creates the copy when it is first
 * needed and again after the graphics context has changed; for textures it also uploads the part
 * that changed since the last time. Destructors only note the names of what has ended, and Sweep
 * deletes them later, while the context is current. Reset is for a lost context: it forgets the
 * noted names and makes the existing copies out of date.
 */
#include "platform/render/gpu.h"

#include <GLES3/gl3.h>

#include "platform/render/mesh.h"
#include "platform/render/texture.h"

namespace platform {
namespace {

// Every copy notes this number when it is made. Names mean nothing in another context, so a copy
// with a different number is neither used nor deleted.
unsigned currentContext = 1; // counts the graphics contexts there have been

// Textures and meshes may end at any time, also after static destruction; the driver hears of it later.
struct Ended {
    std::vector<unsigned> textures, buffers;
};
Ended& EndedOnes() {
    // Never freed, so that destructors running at the very end of the program still find it.
    static auto& ended = *new Ended;
    return ended;
}

// The changed part of the pixels, as the driver is to have it.
std::vector<uint8_t> Cut(const uint8_t* pixels, int stride, int bytesPerPixel, int left, int top, int width,
                         int height) {
    std::vector<uint8_t> cut;
    cut.reserve(size_t(width) * height * bytesPerPixel);
    for (int y = top; y < top + height; ++y) {
        auto* at = pixels + (size_t(y) * stride + left) * bytesPerPixel;
        if (bytesPerPixel == 1) {
            cut.insert(cut.end(), at, at + width);
            continue;
        }
        for (int x = 0; x < width; ++x, at += 4) {
            // Multiplies by the opacity, which FlatPainter's blending expects. The 127 rounds to
            // the nearest: 200 at an opacity of 128 gives 100.
            auto times = [&](int part) { return static_cast<uint8_t>((part * at[3] + 127) / 255); };
            cut.insert(cut.end(), {times(at[0]), times(at[1]), times(at[2]), at[3]});
        }
    }
    return cut;
}

} // namespace

// Leaves the texture bound to the active unit on every path, also when nothing has changed;
// FlatPainter draws right after it without binding anything.
unsigned GpuTexture::Take(const Texture& texture) {
    bool color = texture.format_ == Texture::Format::Color;
    if (!texture.gpu_ || texture.gpu_->context != currentContext) {
        texture.gpu_ = std::make_shared<GpuTexture>();
        texture.gpu_->context = currentContext;
        glGenTextures(1, &texture.gpu_->name);
        glBindTexture(GL_TEXTURE_2D, texture.gpu_->name);
        for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, color ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        // Many sprites share one of this size. Beyond a quarter of it they would run into each other.
        if (texture.width_ >= 2048) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 2);
        if (!color) // white of that opacity
            for (GLenum part : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
                glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
        glTexImage2D(GL_TEXTURE_2D, 0, color ? GL_RGBA8 : GL_R8, texture.width_, texture.height_, 0,
                     color ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, nullptr);
        // The new storage has no content yet, so the whole picture counts as changed.
        texture.left_ = texture.top_ = 0;
        texture.right_ = texture.width_;
        texture.bottom_ = texture.height_;
    } else {
        glBindTexture(GL_TEXTURE_2D, texture.gpu_->name);
    }

    int width = texture.right_ - texture.left_, height = texture.bottom_ - texture.top_;
    if (width <= 0 || height <= 0) return texture.gpu_->name;
    auto pixels =
        Cut(texture.Pixels(), texture.width_, texture.BytesPerPixel(), texture.left_, texture.top_, width, height);
    // Cut leaves no gaps between rows. With the usual alignment of 4, rows of 5 one-byte pixels
    // would be read as if they were 8 bytes long.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, texture.left_, texture.top_, width, height, color ? GL_RGBA : GL_RED,
                    GL_UNSIGNED_BYTE, pixels.data());
    // The smaller levels are made from the first one, so they would show the old picture after an
    // upload.
    if (color) glGenerateMipmap(GL_TEXTURE_2D);
    // An empty area, so the next Take uploads nothing unless the texture changes again.
    texture.left_ = texture.top_ = texture.right_ = texture.bottom_ = 0;
    return texture.gpu_->name;
}

GpuTexture::~GpuTexture() {
    // The context may not be current here, so nothing is deleted directly. A name from an earlier
    // context is dropped, because the same number may belong to something else by now.
    if (name && context == currentContext) EndedOnes().textures.push_back(name);
}

const GpuMesh& GpuMesh::Take(const MeshData& mesh) {
    // The mesh isn't compared with what was uploaded: later changes to its vertices don't show
    // while this copy exists.
    if (mesh.gpu && mesh.gpu->context == currentContext) return *mesh.gpu;
    mesh.gpu = std::make_shared<GpuMesh>();
    auto& gpu = *mesh.gpu;
    gpu.context = currentContext;
    std::vector<uint16_t> indices;
    for (auto& material : mesh.indices) {
        // All materials share one index buffer, and each notes where its part begins and how long
        // it is: lists of 6 and 12 become {0, 6} and {6, 12}.
        gpu.materials.push_back({static_cast<int>(indices.size()), static_cast<int>(material.size())});
        indices.insert(indices.end(), material.begin(), material.end());
    }
    // Binding an index buffer changes the vertex array that is bound, which could be FlatPainter's
    // or another's.
    glBindVertexArray(0);
    glGenBuffers(1, &gpu.vertices);
    glBindBuffer(GL_ARRAY_BUFFER, gpu.vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(MeshVertex)),
                 mesh.vertices.data(), GL_STATIC_DRAW);
    glGenBuffers(1, &gpu.indices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gpu.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint16_t)), indices.data(),
                 GL_STATIC_DRAW);
    return gpu;
}

GpuMesh::~GpuMesh() {
    if (vertices && context == currentContext)
        EndedOnes().buffers.insert(EndedOnes().buffers.end(), {vertices, indices});
}

} // namespace platform

namespace platform::gpu {

// Must run with the graphics context current. The lists are emptied afterwards, so that no name is
// deleted twice.
void Sweep() {
    auto& ended = EndedOnes();
    if (!ended.textures.empty()) glDeleteTextures(static_cast<GLsizei>(ended.textures.size()), ended.textures.data());
    if (!ended.buffers.empty()) glDeleteBuffers(static_cast<GLsizei>(ended.buffers.size()), ended.buffers.data());
    ended.textures.clear();
    ended.buffers.clear();
}

void Reset() {
    // These names went with the old context. Deleting them in the new one could hit objects that
    // got the same numbers.
    EndedOnes() = {};
    ++currentContext;
}

} // namespace platform::gpu
