/*
 * Keeps a driver copy of each texture taken and sends it only the rectangle of pixels that
 * changed. Take makes the copy when the texture has none in the present context, then uploads the
 * rectangle stored in the texture and empties it. Release only queues a name; Sweep deletes what
 * is queued, while Reset forgets it and raises the context number, so that older names no longer
 * count.
 */
#include "platform/render/gpu_textures.h"

#include <GLES3/gl3.h>
#include <vector>

#include "platform/render/texture.h"

namespace platform {
namespace {

unsigned context = 1; // counts the graphics contexts there have been

std::vector<unsigned>& Released() {
    static auto& names = *new std::vector<unsigned>; // textures may outlive static destruction
    return names;
}

// The changed part of the pixels, as the driver is to have it.
std::vector<uint8_t> Cut(const uint8_t* pixels, int stride, int bytesPerPixel, int left, int top, int width, int height) {
    std::vector<uint8_t> cut;
    cut.reserve(size_t(width) * height * bytesPerPixel);
    for (int y = top; y < top + height; ++y) {
        // Stride and left count pixels, so the bytes of a pixel are multiplied in last.
        auto* at = pixels + (size_t(y) * stride + left) * bytesPerPixel;
        if (bytesPerPixel == 1) {
            cut.insert(cut.end(), at, at + width);
            continue;
        }
        for (int x = 0; x < width; ++x, at += 4) {
            // Adding 127 rounds to the nearest: 200 at opacity 128 gives (25600 + 127) / 255 =
            // 100, and opacity 255 changes nothing.
            auto times = [&](int part) { return static_cast<uint8_t>((part * at[3] + 127) / 255); };
            cut.insert(cut.end(), {times(at[0]), times(at[1]), times(at[2]), at[3]});
        }
    }
    return cut;
}

} // namespace

unsigned GpuTextures::Take(const Texture& texture) {
    bool color = texture.format_ == Texture::Format::Color, mipmaps = color && texture.smooth;
    if (texture.gpuContext_ != context) {
        texture.gpuContext_ = context;
        glGenTextures(1, &texture.gpu_);
        glBindTexture(GL_TEXTURE_2D, texture.gpu_);
        GLint wrap = texture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                        mipmaps ? GL_LINEAR_MIPMAP_LINEAR : texture.smooth ? GL_LINEAR : GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, texture.smooth ? GL_LINEAR : GL_NEAREST);
        // All four channels read the one byte, which equals white already multiplied by its
        // opacity.
        if (!color) // white of that opacity
            for (GLenum part : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
                glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
        glTexImage2D(GL_TEXTURE_2D, 0, color ? GL_RGBA8 : GL_R8, texture.width_, texture.height_, 0,
                     color ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, nullptr);
        // The new storage has no content yet, so the whole texture counts as changed and is
        // uploaded below.
        texture.left_ = texture.top_ = 0;
        texture.right_ = texture.width_;
        texture.bottom_ = texture.height_;
    } else {
        glBindTexture(GL_TEXTURE_2D, texture.gpu_);
    }

    int width = texture.right_ - texture.left_, height = texture.bottom_ - texture.top_;
    if (width <= 0 || height <= 0) return texture.gpu_;
    auto pixels = Cut(texture.Pixels(), texture.width_, texture.BytesPerPixel(), texture.left_, texture.top_, width, height);
    // Cut packs its rows without gaps; the usual alignment of 4 would skew one-byte rows whose
    // width is no multiple of 4.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, texture.left_, texture.top_, width, height, color ? GL_RGBA : GL_RED,
                    GL_UNSIGNED_BYTE, pixels.data());
    if (mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    texture.left_ = texture.top_ = texture.right_ = texture.bottom_ = 0;
    return texture.gpu_;
}

void GpuTextures::Release(const Texture& texture) {
    // A name from an earlier context is not queued, since the driver may have given its number to
    // another texture by now.
    if (texture.gpuContext_ == context) Released().push_back(texture.gpu_);
}

void GpuTextures::Sweep() {
    auto& names = Released();
    if (!names.empty()) glDeleteTextures(static_cast<GLsizei>(names.size()), names.data());
    names.clear();
}

void GpuTextures::Reset() {
    Released().clear();
    ++context;
}

} // namespace platform
