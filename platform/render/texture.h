#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/math.h"

namespace platform {

// Pixels that can be drawn. They live in memory, so that textures work without graphics, too; the renderer takes them
// over when they are first drawn, and again what has changed since.
// Rows go from the top of the picture down, and texture coordinates likewise: (0, 0) is the upper left corner.
class Texture {
public:
    enum class Format {
        Color, // four bytes a pixel: red, green, blue, opacity
        Alpha, // one byte a pixel: the opacity of white, for glyphs
    };

    Texture(int width, int height, Format format = Format::Color); // all zero, that is transparent
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Null when the bytes are no PNG picture.
    static std::shared_ptr<Texture> FromPng(std::string_view bytes);
    std::string ToPng() const;

    int width() const { return width_; }
    int height() const { return height_; }
    Format format() const { return format_; }
    int BytesPerPixel() const { return format_ == Format::Color ? 4 : 1; }

    // The pixels, to be read or written. Tell the part that was written by Changed.
    uint8_t* Pixels() { return pixels_.data(); }
    const uint8_t* Pixels() const { return pixels_.data(); }
    Color32 GetPixel(int x, int y) const;       // how tests look at a picture
    void SetPixel(int x, int y, Color32 color); // of a Color texture; tells Changed itself
    void Changed(int x, int y, int width, int height);
    void Changed() { Changed(0, 0, width_, height_); }

private:
    friend struct GpuTexture;
    int width_, height_;
    Format format_;
    std::vector<uint8_t> pixels_;
    mutable std::shared_ptr<struct GpuTexture> gpu_;          // its copy in the graphics driver, once it was drawn
    mutable int left_ = 0, top_ = 0, right_ = 0, bottom_ = 0; // written since then
};

} // namespace platform
