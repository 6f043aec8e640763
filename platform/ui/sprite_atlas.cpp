/*
 * Turns the names of sprites into pictures and keeps what it found. A SpriteRef looks its name up
 * once: a name with a dot is loaded as an asset of its own, one without goes through FindSprite to
 * an atlas, which draws a sprite when it is first asked for. Atlases come from Register or,
 * failing that, from the provider, and both end up in one table.
 */
#include "platform/ui/sprite_atlas.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <nlohmann/json.hpp>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/window/window.h"

namespace platform {

std::shared_ptr<const Sprite> SpriteAtlas::Find(std::string_view name) const {
    auto found = std::ranges::find(sprites, name, &AtlasSprite::name);
    if (found == sprites.end()) return nullptr;
    // Pictures are kept by the place of their sprite in the list, so the list must keep its order
    // once one is drawn.
    drawn_.resize(sprites.size());
    auto& sprite = drawn_[static_cast<size_t>(found - sprites.begin())];
    if (!sprite) {
        auto drawn = found->Draw();
        drawn->path = path + "/" + found->name;
        sprite = drawn;
    }
    return sprite;
}

// ---- fields

namespace {
bool IsFile(std::string_view name) { return name.find('.') != name.npos; }
std::string AtlasOf(std::string_view name) { return std::string(name.substr(0, name.find('/'))); }
} // namespace

std::shared_ptr<const Sprite> SpriteRef::get() const {
    // A ref made from a sprite counts as tried, so it answers with that sprite, even a null one.
    if (tried_ || name_.empty()) return sprite_;
    // Set before the lookup, so that a sprite that isn't found isn't searched for again.
    tried_ = true;
    return sprite_ = IsFile(name_) ? AssetRef<Sprite>(name_).get() : atlases::FindSprite(name_);
}

std::shared_ptr<const Sprite> SpriteRef::Soon() const {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds Most(3); // of a frame
    static Clock::duration spent;
    static int frame = 0;
    if (tried_ || !IsFile(name_) || window::Current() != window::Display::Window) return get();
    if (std::exchange(frame, time::Frame()) != frame) spent = {};
    // Asked before a load, not during it: a picture begun below the limit is loaded to its end.
    // tried_ stays false here, so a later call tries again.
    if (spent >= Most) return nullptr;
    auto begin = Clock::now();
    get();
    spent += Clock::now() - begin;
    return sprite_;
}

struct SpriteRefType final : FieldType {
    void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const override {
        if (from.is_string()) *static_cast<SpriteRef*>(to) = SpriteRef(from.get<std::string>());
        else if (from.is_null()) *static_cast<SpriteRef*>(to) = {};
        else context.Problem("expected the name of a sprite, such as \"Style/panel\" or \"Icons/coin.png\"");
    }
    void Copy(void* to, const void* from, CopyContext&) const override {
        *static_cast<SpriteRef*>(to) = *static_cast<const SpriteRef*>(from);
    }
    void Visit(const void* at, std::string_view field, FieldVisitor& visitor) const override {
        auto& name = static_cast<const SpriteRef*>(at)->name_;
        if (name.empty()) return;
        // "Icons/coin.png" needs that file; "Style/panel" needs the whole of
        // "SpriteAtlas/Style.spriteatlas".
        if (IsFile(name)) visitor.Asset(assets::FullPath(name), Sprite::RecordFields(), field);
        else
            visitor.Asset(assets::FullPath("SpriteAtlas/" + AtlasOf(name) + ".spriteatlas"),
                          SpriteAtlas::RecordFields(), field);
    }
};

const FieldType& SpriteRef::GetFieldType() {
    static const auto& type = *new SpriteRefType;
    return type;
}

} // namespace platform

namespace platform::atlases {
namespace {
// A null atlas in here means that it was asked for and not found.
std::map<std::string, std::shared_ptr<const SpriteAtlas>, std::less<>> known;
Provider provider;
} // namespace

// Also replaces a remembered miss, but refs that have already tried keep their answer.
void Register(std::string name, std::shared_ptr<const SpriteAtlas> atlas) { known[std::move(name)] = std::move(atlas); }
void SetProvider(Provider newProvider) { provider = std::move(newProvider); }

std::shared_ptr<const Sprite> FindSprite(std::string_view name) {
    auto atlas = AtlasOf(name);
    auto found = known.find(atlas);
    if (found == known.end()) {
        std::shared_ptr<const SpriteAtlas> provided;
        if (provider) Guarded("sprite atlas", [&] { provided = provider(atlas); });
        found = known.emplace(atlas, provided).first;
        if (!provided) log::Error("no sprite atlas \"{}\"", atlas);
    }
    if (!found->second) return nullptr;
    // "Style/panel" is cut after 6 letters, which leaves "panel". For "Style" alone the minimum
    // stops at its end, where substr still gives an empty name instead of throwing.
    auto sprite = found->second->Find(name.substr(std::min(atlas.size() + 1, name.size())));
    if (!sprite) log::Error("no sprite \"{}\"", name);
    return sprite;
}

void Reset() {
    known.clear();
    provider = {};
}

} // namespace platform::atlases

RECORD(platform::AtlasSprite)
RECORD(platform::SpriteAtlas)
