/*
 * Loads assets by path, one shared object for each, and reads the fields that refer to them. Such
 * a field keeps just the path until it is first asked for. Resolve then calls assets::Load, which
 * looks among the loaded assets, asks the finder for the bytes, picks a class and lets the new
 * asset read itself. The loaded assets, the finder and the record of who first named a path are
 * shared by the whole program until Reset.
 */
#include "platform/assets/asset.h"

#include <map>
#include <nlohmann/json.hpp>
#include <unordered_map>

#include "platform/assets/palette.h"
#include "platform/assets/source.h"
#include "platform/core/log.h"

namespace platform {

using Json = nlohmann::ordered_json;

bool Asset::Load(std::string_view bytes, ReadContext& context) {
    auto layers = source::ReadLayers(bytes, context);
    // The layers come with the deepest base first, all read into the same record, so a later one
    // overrides what it names and leaves the rest. OnRead follows once, after the last.
    for (auto& layer : layers) GetRecordType().Read(RecordAddress(), layer, context);
    if (layers.empty()) return false;
    OnRead(context);
    return true;
}

// Who first named a path, to be told when nothing is there.
static std::unordered_map<std::string, std::string>& Askers() {
    static std::unordered_map<std::string, std::string> askers;
    return askers;
}

std::shared_ptr<Asset> AssetRefBase::Resolve(const RecordType& type) const {
    if (tried_ || path_.empty()) return asset_;
    // Set before loading, so a reference asks only once. A null result stays, even if the asset
    // could be loaded later.
    tried_ = true;
    bool missing = false;
    asset_ = assets::Load(assets::FullPath(path_), type, &missing);
    if (!missing) return asset_;
    auto asker = Askers().find(path_);
    if (asker == Askers().end()) log::Error("no asset {}", path_);
    else log::Error("no asset {}, which {} names", path_, asker->second);
    return asset_;
}

const RecordType& AssetRefType::target() const {
    auto* type = FindRecordType(targetName);
    return type ? *type : Asset::RecordFields(); // no such class in this program
}

void AssetRefType::Read(void* to, const Json& from, ReadContext& context) const {
    auto& reference = *static_cast<AssetRefBase*>(to);
    // Starts afresh, so an asset written inside a field replaces the one from a base layer as a
    // whole; their fields are not merged. After a problem the reference stays empty.
    reference = {};
    if (from.is_string()) {
        reference.path_ = from.get<std::string>();
        // The key is the path as written, not the full one, because Resolve looks it up by path_.
        // A path that is already known keeps its first asker.
        Askers().try_emplace(reference.path_, context.File() + " at " + context.CurrentPlace());
        return;
    }
    if (from.is_null()) return;
    if (!from.is_object()) return context.Problem("expected the path of an asset, or the asset itself");
    auto* type = &target();
    if (auto name = from.find("class"); name != from.end() && name->is_string())
        if (auto* named = FindRecordType(name->get_ref<const std::string&>())) type = named;
    // The class named in the JSON may be a derived one, but get() casts without a check, so
    // nothing else than a kind of the target may pass here.
    if (!type->Is(target()) || !type->create)
        return context.Problem(fmt::format("expected a kind of {}", target().name));
    std::shared_ptr<Asset> asset(static_cast<Asset*>(type->create()));
    type->Read(asset->RecordAddress(), from, context);
    asset->OnRead(context);
    reference.asset_ = std::move(asset);
    reference.tried_ = true;
}

void AssetRefType::Copy(void* to, const void* from, CopyContext&) const {
    *static_cast<AssetRefBase*>(to) = *static_cast<const AssetRefBase*>(from);
}

// A path is only reported, never loaded, so assets that lead to each other in circles can't make
// this endless. An asset written inside the field is visited in place, as part of its owner.
void AssetRefType::Visit(const void* at, std::string_view field, FieldVisitor& visitor) const {
    auto& [path, asset, tried] = *static_cast<const AssetRefBase*>(at);
    if (!path.empty()) visitor.Asset(assets::FullPath(path), target(), field);
    else if (asset) asset->GetRecordType().Visit(asset->RecordAddress(), field, visitor);
}

} // namespace platform

namespace platform::assets {
namespace {

Finder finder;
std::map<std::string, std::shared_ptr<Asset>> loaded;

// What a file is whose content doesn't say so.
const RecordType* TypeByEnding(std::string_view path) {
    static constexpr std::pair<std::string_view, std::string_view> Endings[] = {
        {".prefab", "Template"},    {".scene", "SceneAsset"},
        {".txt", "TextAsset"},      {".json", "TextAsset"},
        {".mp3", "AudioClip"},      {".wav", "AudioClip"},
        {".mat", "Material"},       {".mesh", "Mesh"},
        {".anim", "AnimationClip"}, {".spriteatlas", "SpriteAtlas"},
        {".png", "Sprite"},         {".controller", "AnimatorController"},
    };
    for (auto& [ending, type] : Endings)
        if (path.ends_with(ending)) return FindRecordType(type);
    return nullptr;
}

// For an .asset file the class it names counts, even if it is unknown and gives null; without one
// it is the wanted class, if that can be created. For other files the ending decides, and the
// wanted class stands in where the ending tells nothing.
const RecordType* TypeOf(const std::string& path, std::string_view bytes, const RecordType& wanted) {
    if (path.ends_with(".asset")) { // only these can be of several kinds
        auto json = Json::parse(bytes, nullptr, false, true);
        if (json.is_object() && json.contains("class") && json["class"].is_string())
            return FindRecordType(json["class"].get_ref<const std::string&>());
        return wanted.create ? &wanted : nullptr;
    }
    auto* type = TypeByEnding(path);
    return type ? type : &wanted;
}

// What to name in problems: of what was made from a family, that one, which stands in its first line.
std::string SourceOf(const std::string& fullPath, std::string_view bytes) {
    // With a first line "// Assets/Res/Enemy.family", the file "Assets/Res/Enemy/7061.asset" is
    // named "Assets/Res/Enemy.family (7061.asset)".
    auto line = bytes.substr(0, bytes.find('\n'));
    if (!line.starts_with("// Assets/") || !line.ends_with(".family")) return fullPath;
    return fmt::format("{} ({})", line.substr(3), fullPath.substr(fullPath.rfind('/') + 1));
}

// Here the wanted class decides, as there is no content to ask: "Assets/Res/cube" becomes the name
// "cube" for that class to try.
std::shared_ptr<Asset> LoadBuiltIn(const std::string& fullPath, const RecordType& type) {
    if (!type.create || !fullPath.starts_with(Root)) return nullptr;
    std::shared_ptr<Asset> asset(static_cast<Asset*>(type.create()));
    if (!asset->LoadBuiltIn(std::string_view(fullPath).substr(Root.size()))) return nullptr;
    asset->path = fullPath;
    return loaded[fullPath] = asset;
}

} // namespace

std::string FullPath(std::string_view path) {
    return path.starts_with("Assets/") ? std::string(path) : std::string(Root) + std::string(path);
}

std::optional<std::string> Read(const std::string& fullPath) { return finder ? finder(fullPath) : std::nullopt; }

std::shared_ptr<Asset> Load(const std::string& fullPath, const RecordType& wanted, bool* missing) {
    auto fits = [&](const std::shared_ptr<Asset>& asset) {
        return asset && asset->GetRecordType().Is(wanted) ? asset : nullptr;
    };
    // An entry may be null, after a failure or while the asset is still being read. That gives
    // null without setting missing, so Resolve doesn't report a file that exists as absent.
    if (auto known = loaded.find(fullPath); known != loaded.end()) return fits(known->second);
    auto bytes = Read(fullPath);
    if (!bytes) {
        auto builtIn = LoadBuiltIn(fullPath, wanted);
        if (!builtIn && missing) *missing = true;
        return builtIn;
    }
    auto* type = TypeOf(fullPath, *bytes, wanted);
    auto source = SourceOf(fullPath, *bytes);
    if (!type || !type->create || !type->Is(Asset::RecordFields())) {
        auto json = Json::parse(*bytes, nullptr, false, true);
        auto name = json.is_object() ? json.find("class") : json.end();
        if (name != json.end()) log::Error("{}: there is no class {} of assets", source, name->dump());
        else log::Error("{} doesn't say by a \"class\" which kind of asset it is", source);
        return nullptr;
    }
    std::shared_ptr<Asset> asset(static_cast<Asset*>(type->create()));
    asset->path = fullPath;
    ReadContext context(source);
    // The entry also ends the recursion when reading leads back to the same path. A reference
    // resolved in that moment stays null for good, so OnRead shouldn't follow references that may
    // lead back here.
    loaded[fullPath] = nullptr; // what needs itself to be read finds nothing
    if (!asset->Load(*bytes, context)) asset = nullptr;
    loaded[fullPath] = asset; // also a failure: it is told once
    if (asset && !fits(asset)) log::Error("{} is a {}, not a {}", fullPath, type->name, wanted.name);
    return fits(asset);
}

void SetFinder(Finder newFinder) {
    finder = std::move(newFinder);
    // The palette is read through the finder, so its colours would otherwise still be those of the
    // old one. Assets already loaded stay.
    palette::Reset();
}

void Reset() {
    Askers().clear();
    loaded.clear();
    finder = {};
    palette::Reset();
}

} // namespace platform::assets

RECORD(platform::Asset)
RECORD(platform::TextAsset)
