#include "platform/ui/pages.h"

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

void CopyPixels(const Sprite& sprite, const Part& to) {
    auto& source = *sprite.texture;
    auto left = static_cast<int>(sprite.area.x), top = static_cast<int>(sprite.area.y);
    for (int y = 0; y < to.height; ++y)
        std::memcpy(to.texture->Pixels() + (size_t(to.y + y) * PageSize + size_t(to.x)) * 4,
                    source.Pixels() + (size_t(top + y) * size_t(source.width()) + size_t(left)) * 4, size_t(to.width) * 4);
    to.texture->Changed(to.x, to.y, to.width, to.height);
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
    if (!fixed || width > LargestSprite || height > LargestSprite || sprite->texture->format() != Texture::Format::Color) return own;
    auto& copy = copies[sprite.get()];
    if (!copy.sprite) {
        copy = {sprite, Take(width, height)};
        CopyPixels(*sprite, copy.part);
    }
    return copy.part;
}

void Reset() {
    copies.clear();
    all.clear();
}

} // namespace platform::pages
