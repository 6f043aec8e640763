#include "platform/ui/pages.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <unordered_map>

#include "platform/render/model_picture.h"

namespace platform::pages {
namespace {

// Smaller copies of a page, which the graphics card blends from, join up to 4 by 4 pixels. So everything lies on a grid
// of 4, and the last pixels of a sprite go on for 4 more: no line of a neighbour ever shows.
constexpr int PageSize = 2048, LargestSprite = 448, Gap = 4;
constexpr int OnGrid(int length) { return (length + Gap - 1) / Gap * Gap; }

// Parts stand side by side in rows of equal height.
struct Row {
    int y, height, used;
};
struct Page {
    std::shared_ptr<Texture> texture = std::make_shared<Texture>(PageSize, PageSize);
    std::vector<Row> rows;
    int height = 0; // of all rows

    bool Place(Part& part) {
        int width = OnGrid(part.width + Gap), height = OnGrid(part.height + Gap);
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

struct Book {
    std::vector<Page> pages;
    std::unordered_map<const Sprite*, Copy> copies;

    Part Take(int width, int height) {
        Part part{nullptr, 0, 0, width, height};
        if (width > PageSize - Gap || height > PageSize - Gap) return part;
        for (auto& page : pages)
            if (page.Place(part)) return part;
        pages.emplace_back().Place(part);
        return part;
    }
};
std::array<Book, 2> books; // by Use

// Copies a sprite with its outermost pixels once more around it, as they blend into what is drawn next to the edge.
Part CopyPixels(const Sprite& sprite, Book& book) {
    auto& source = *sprite.texture;
    auto left = static_cast<int>(sprite.area.x), top = static_cast<int>(sprite.area.y);
    auto width = static_cast<int>(sprite.area.width), height = static_cast<int>(sprite.area.height);
    Part part = book.Take(width + 2 * Gap, height + 2 * Gap);
    for (int y = -Gap; y < height + Gap; ++y) {
        auto* from =
            source.Pixels() + (size_t(top + std::clamp(y, 0, height - 1)) * size_t(source.width()) + size_t(left)) * 4;
        auto* to = part.texture->Pixels() + (size_t(part.y + y + Gap) * PageSize + size_t(part.x + Gap)) * 4;
        std::memcpy(to, from, size_t(width) * 4);
        for (int x = 0; x < Gap; ++x) {
            std::memcpy(to - (x + 1) * 4, from, 4);
            std::memcpy(to + size_t(width + x) * 4, from + size_t(width - 1) * 4, 4);
        }
    }
    part.texture->Changed(part.x, part.y, part.width, part.height);
    return {part.texture, part.x + Gap, part.y + Gap, width, height};
}

} // namespace

Rect Part::TextureArea() const {
    if (!texture) return {};
    float w = static_cast<float>(texture->width()), h = static_cast<float>(texture->height());
    return {float(x) / w, float(y) / h, float(width) / w, float(height) / h};
}

Part Take(int width, int height) { return books[0].Take(width, height); }

Part Find(const std::shared_ptr<const Sprite>& sprite, Use use) {
    if (!sprite || !sprite->texture) return {};
    auto width = static_cast<int>(sprite->area.width), height = static_cast<int>(sprite->area.height);
    Part own{sprite->texture, static_cast<int>(sprite->area.x), static_cast<int>(sprite->area.y), width, height};
    // Pictures made by code may still change.
    bool fixed = !sprite->path.empty() && !model_pictures::IsUnfinished(*sprite->texture);
    if (!fixed || width < 1 || height < 1 || width > LargestSprite || height > LargestSprite ||
        sprite->texture->format() != Texture::Format::Color)
        return own;
    auto& book = books[static_cast<size_t>(use)];
    auto& copy = book.copies[sprite.get()];
    if (!copy.sprite) copy = {sprite, CopyPixels(*sprite, book)};
    return copy.part;
}

void Reset() { books = {}; }

} // namespace platform::pages
