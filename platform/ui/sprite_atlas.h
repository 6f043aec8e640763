#pragma once
// Sprites that belong together, written in one file:
//
//     {"sprites": [{"name": "panel", "size": [48, 48], "border": [16, 16, 16, 16], "shapes": [...]}, ...]}
//
// Fields name them by the atlas and the sprite, "Style/panel", and single pictures by their path, "Icons/coin.png".

#include "platform/core/delegate.h"
#include "platform/render/drawing.h"

namespace platform {

struct AtlasSprite : Drawing {
    std::string name;
    FIELDS_OF(AtlasSprite, Drawing, name)
};

struct SpriteAtlas : Asset {
    std::vector<AtlasSprite> sprites;

    std::shared_ptr<const Sprite> Find(std::string_view name) const; // null when there is none
    FIELDS_OF(SpriteAtlas, Asset, sprites)

private:
    mutable std::vector<std::shared_ptr<const Sprite>> drawn_; // as they are first asked for
};

// A field that holds a sprite.
class SpriteRef {
public:
    SpriteRef() = default;
    SpriteRef(std::string name) : name_(std::move(name)) {}
    SpriteRef(std::shared_ptr<const Sprite> sprite) : sprite_(std::move(sprite)), tried_(true) {}

    SpriteRef(const AssetRef<Sprite>& sprite) : SpriteRef(sprite.get()) {}
    SpriteRef(std::shared_ptr<Sprite> sprite) : SpriteRef(std::shared_ptr<const Sprite>(std::move(sprite))) {}
    SpriteRef(std::nullptr_t) {}

    std::shared_ptr<const Sprite> get() const;
    std::shared_ptr<const Sprite> Soon() const; // null while other pictures take up this frame's time to load
    const Sprite* operator->() const { return get().get(); }
    explicit operator bool() const { return get() != nullptr; }
    const std::string& name() const { return name_; }
    bool operator==(const SpriteRef& o) const { return get() == o.get(); }

    static const FieldType& GetFieldType();

private:
    friend struct SpriteRefType;
    std::string name_;
    mutable std::shared_ptr<const Sprite> sprite_;
    mutable bool tried_ = false;
};

} // namespace platform

namespace platform::atlases {

void Register(std::string name, std::shared_ptr<const SpriteAtlas> atlas);

// Asked once for each atlas that a sprite needs and nobody has registered; answers null when there is none.
using Provider = Delegate<std::shared_ptr<const SpriteAtlas>(const std::string& name)>;
void SetProvider(Provider provider);

// By "Style/panel"; null, and an error once, when there is none.
std::shared_ptr<const Sprite> FindSprite(std::string_view name);
void Reset();

} // namespace platform::atlases
