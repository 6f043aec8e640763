#pragma once
// Large textures that letters and small sprites share, so that neighbours are drawn in one go.

#include <memory>

#include "platform/render/sprite.h"

namespace platform::pages {

struct Part {
    std::shared_ptr<Texture> texture; // null when it fits nowhere
    int x = 0, y = 0, width = 0, height = 0;
    Rect TextureArea() const;
};

// An empty part of a page, with free pixels around it.
Part Take(int width, int height);

enum class Use { Interface, Ground }; // each has pages of its own: letters stand on the first

// Where a sprite can be drawn from: a copy on a page when it is small and came from a file, else its own texture.
Part Find(const std::shared_ptr<const Sprite>& sprite, Use use = Use::Interface);

void Reset();

} // namespace platform::pages
