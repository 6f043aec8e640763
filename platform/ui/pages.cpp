#include "platform/ui/pages.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>

namespace platform::pages {
namespace {

constexpr int PageSize = 1024, LargestSprite = 256, Gap = 1;

// Parts stand side by side in rows of equal height.
struct Row {
    int y, height, used;
};
struct Page {
    std::shared_ptr<Texture> texture = std::make_shared<Texture>(PageSize, PageSize);
    std::vector<Row> rows;
    int height = 0; // of all rows

    bool Place(Part& part) {
        int width = part.width + Gap, height = part.height + Gap;
        Row* best = nullptr;
        for (auto& row : rows)
            if (row.height >= height && row.height <= height * 5 / 4 + 2 && row.used + width <= PageSize)
                if (!best || row.height < best->height) best = &row;
        if (!best) {
            if (this->height + height > PageSize) return false;
            best = &rows.emplace_back(Row{this->height, height, 0});
            this->height += height;
        }
        part.texture = texture;
        part.x = best->used;
        part.y = best->y;
        best->used += width;
        return true;
    }
};

struct Copy {
    std::shared_ptr<const Sprite> sprite; // kept, as its address is the key
    Part part;
};

std::vector<Page> all;
std::unordered_map<const Sprite*, Copy> copies;

// Copies a sprite with its outermost pixels once more around it, as they blend into what is drawn next to the edge.
Part CopyPixels(const Sprite& sprite) {
    auto& source = *sprite.texture;
    auto left = static_cast<int>(sprite.area.x), top = static_cast<int>(sprite.area.y);
    auto width = static_cast<int>(sprite.area.width), height = static_cast<int>(sprite.area.height);
    Part part = Take(width + 2, height + 2);
    for (int y = -1; y <= height; ++y) {
        auto* from = source.Pixels() + (size_t(top + std::clamp(y, 0, height - 1)) * size_t(source.width()) + size_t(left)) * 4;
        auto* to = part.texture->Pixels() + (size_t(part.y + y + 1) * PageSize + size_t(part.x + 1)) * 4;
        std::memcpy(to, from, size_t(width) * 4);
        std::memcpy(to - 4, from, 4);
        std::memcpy(to + size_t(width) * 4, from + size_t(width - 1) * 4, 4);
    }
    part.texture->Changed(part.x, part.y, part.width, part.height);
    return {part.texture, part.x + 1, part.y + 1, width, height};
}

} // namespace

Rect Part::TextureArea() const {
    if (!texture) return {};
    float w = static_cast<float>(texture->width()), h = static_cast<float>(texture->height());
    return {float(x) / w, float(y) / h, float(width) / w, float(height) / h};
}

Part Take(int width, int height) {
    Part part{nullptr, 0, 0, width, height};
    if (width > PageSize - Gap || height > PageSize - Gap) return part;
    for (auto& page : all)
        if (page.Place(part)) return part;
    all.emplace_back().Place(part);
    return part;
}

Part Find(const std::shared_ptr<const Sprite>& sprite) {
    if (!sprite || !sprite->texture) return {};
    auto width = static_cast<int>(sprite->area.width), height = static_cast<int>(sprite->area.height);
    Part own{sprite->texture, static_cast<int>(sprite->area.x), static_cast<int>(sprite->area.y), width, height};
    bool fixed = !sprite->path.empty(); // pictures made by code may still change
    if (!fixed || width < 1 || height < 1 || width > LargestSprite || height > LargestSprite ||
        sprite->texture->format() != Texture::Format::Color)
        return own;
    auto& copy = copies[sprite.get()];
    if (!copy.sprite) copy = {sprite, CopyPixels(*sprite)};
    return copy.part;
}

void Reset() {
    copies.clear();
    all.clear();
}

} // namespace platform::pages
