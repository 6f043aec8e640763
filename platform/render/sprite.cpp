/*
 * Loads a picture from PNG bytes or from text layers. Text is recognised by its first visible
 * character; its last layer decides whether a model or a flat drawing is read, and DrawInto then
 * fills this sprite. PNG bytes become a texture that the area covers whole.
 */
#include "platform/render/sprite.h"

#include "platform/assets/source.h"
#include "platform/render/drawing.h"
#include "platform/render/model_picture.h"

namespace platform {

Rect Sprite::TextureArea() const {
    // A 64 pixel wide area that starts at 32 in a 128 pixel wide texture gives x 0.25 and width
    // 0.5.
    if (!texture) return {0, 0, 1, 1};
    float w = static_cast<float>(texture->width()), h = static_cast<float>(texture->height());
    return {area.x / w, area.y / h, area.width / w, area.height / h};
}

bool Sprite::Load(std::string_view bytes, ReadContext& context) {
    if (auto first = bytes.find_first_not_of(" \t\r\n");
        first != bytes.npos && (bytes[first] == '{' || bytes[first] == '/')) {
        auto layers = source::ReadLayers(bytes, context);
        if (layers.empty()) return false;
        if (layers.back().contains("model")) {
            ModelPicture picture;
            for (auto& layer : layers) picture.RecordFields().Read(&picture, layer, context);
            picture.DrawInto(*this);
            return true;
        }
        Drawing drawing;
        for (auto& layer : layers) { // each is drawn over its base
            // Reading starts with an empty list, then the base's shapes go in front: A, B below C
            // gives A, B, C.
            auto shapes = std::exchange(drawing.shapes, {});
            drawing.RecordFields().Read(&drawing, layer, context);
            drawing.shapes.insert(drawing.shapes.begin(), shapes.begin(), shapes.end());
        }
        drawing.DrawInto(*this);
        return true;
    }
    texture = Texture::FromPng(bytes);
    if (!texture) {
        context.Problem("this is no picture");
        return false;
    }
    area = {0, 0, float(texture->width()), float(texture->height())};
    return true;
}

} // namespace platform

RECORD(platform::Sprite)
