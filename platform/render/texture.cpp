/*
 * Keeps pixels in memory, turns them from and into PNG, and gathers all writes into one dirty
 * rectangle. The constructor marks the whole picture, so a new texture counts as changed
 * everywhere.
 */
#include "platform/render/texture.h"

#include <algorithm>
#include <cstring>
#include <png.h>
#include <string>

namespace platform {

Texture::Texture(int width, int height, Format format)
    : width_(std::max(width, 1)), height_(std::max(height, 1)), format_(format),
      pixels_(size_t(width_) * height_ * BytesPerPixel()) {
    Changed();
}

std::shared_ptr<Texture> Texture::FromPng(std::string_view bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return nullptr;
    image.format = PNG_FORMAT_RGBA;
    constexpr unsigned Largest = 8192;
    // The size is checked before memory is taken for the pixels. Leaving before
    // png_image_finish_read means that libpng's state has to be freed here.
    if (image.width > Largest || image.height > Largest) {
        png_image_free(&image);
        return nullptr;
    }
    auto texture = std::make_shared<Texture>(image.width, image.height);
    if (!png_image_finish_read(&image, nullptr, texture->pixels_.data(), 0, nullptr)) return nullptr;
    return texture;
}

std::string Texture::ToPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width_;
    image.height = height_;
    image.format = format_ == Format::Color ? PNG_FORMAT_RGBA : PNG_FORMAT_GRAY;
    // An upper bound for the file; writing sets size to the bytes really used, and the string is
    // cut to that.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels_.data(), 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}

Color32 Texture::GetPixel(int x, int y) const {
    // x and y must lie within the picture; nothing checks them.
    auto* at = &pixels_[(size_t(y) * width_ + x) * BytesPerPixel()];
    return format_ == Format::Color ? Color32(at[0], at[1], at[2], at[3]) : Color32(255, 255, 255, at[0]);
}

void Texture::SetPixel(int x, int y, Color32 color) {
    std::memcpy(&pixels_[(size_t(y) * width_ + x) * 4], &color, 4);
    Changed(x, y, 1, 1);
}

void Texture::Changed(int x, int y, int width, int height) {
    // An empty rectangle starts anew, otherwise it grows: pixels (2, 2) and (5, 4) give left 2,
    // top 2, right 6, bottom 5.
    bool none = right_ <= left_ || bottom_ <= top_;
    left_ = std::clamp(none ? x : std::min(left_, x), 0, width_);
    top_ = std::clamp(none ? y : std::min(top_, y), 0, height_);
    right_ = std::clamp(none ? x + width : std::max(right_, x + width), 0, width_);
    bottom_ = std::clamp(none ? y + height : std::max(bottom_, y + height), 0, height_);
}

} // namespace platform
