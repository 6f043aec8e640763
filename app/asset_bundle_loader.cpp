/*
 * Answers a request for an asset path by finding the package that holds it and opening that
 * package after those it depends on. One text maps assets to packages, another lists dependencies;
 * both are read on first use and kept in the singleton, as are the opened packages. Failures on
 * this path are logged and leave an empty map or a null entry, while CheckAll throws instead.
 */
#include "app/asset_bundle_loader.h"

#include "foundation/debugger.h"
#include "platform/assets/asset.h"

namespace Tessar {
namespace {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view Blanks = " \t\r\n";
    size_t begin = text.find_first_not_of(Blanks);
    return begin == text.npos ? "" : text.substr(begin, text.find_last_not_of(Blanks) - begin + 1);
}

// A text inside a package that must be there.
std::string ReadText(const platform::Package& package, const char* name) {
    auto text = package.Find(name);
    if (!text) throw std::runtime_error(std::string("the package lacks ") + name);
    return std::string(*text);
}

} // namespace

// An asset that the map doesn't know, or that its package lacks, gives nullopt. Bytes that are
// found are copied into a string of their own.
void AssetBundleLoader::AnswerAssets() {
    platform::assets::SetFinder([](const std::string& path) -> std::optional<std::string> {
        auto* package = Instance().LoadAssetBundle(path);
        auto bytes = package ? package->Find(path) : std::nullopt;
        return bytes ? std::optional<std::string>(*bytes) : std::nullopt;
    });
}

// "a.ab\r\n\tx\r\n\ty" gives (a.ab, x) and (a.ab, y). The last line may lack its line end, empty
// lines are skipped, and entries before the first package name are dropped.
std::vector<std::pair<std::string, std::string>> AssetBundleLoader::ReadList(std::string_view text) {
    std::vector<std::pair<std::string, std::string>> entries;
    std::string package;
    while (!text.empty()) {
        size_t end = std::min(text.find("\r\n"), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 2, text.size()));
        if (line.empty()) continue;
        if (line[0] != '\t') package = Trim(line);
        else if (!package.empty()) entries.emplace_back(package, Trim(line));
    }
    return entries;
}

const platform::Package* AssetBundleLoader::LoadAssetBundle(const std::string& assetPath) {
    std::string name = AssetToABPath(assetPath);
    if (name.empty()) return nullptr;
    std::vector<std::string> dependencies;
    GetDependencies(name, dependencies);
    // The results are ignored: a dependency that can't be opened doesn't keep the package itself
    // from being opened.
    for (auto& dependency : dependencies) LoadCachedAssetBundle(dependency);
    return LoadCachedAssetBundle(name);
}

std::string AssetBundleLoader::AssetToABPath(const std::string& assetPath) {
    LoadAssetToBundleMap();
    auto found = assetToBundleMap.find(assetPath);
    return found == assetToBundleMap.end() ? "" : found->second;
}

// Appends to the list without clearing it, and adds just the names listed for this package,
// without following theirs. The result is true even when nothing is known of the package.
bool AssetBundleLoader::GetDependencies(const std::string& abPath, std::vector<std::string>& dependencies) {
    if (!std::exchange(manifestLoaded_, true)) {
        try {
            platform::Package package(FullABPath(AssetBundleConst::Manifest));
            for (auto& [name, dependency] : ReadList(ReadText(package, AssetBundleConst::ManifestAsset)))
                manifest_[name].push_back(dependency);
        } catch (const std::exception& e) {
            utils::Debugger::LogException(e);
        }
    }
    if (auto found = manifest_.find(abPath); found != manifest_.end())
        dependencies.insert(dependencies.end(), found->second.begin(), found->second.end());
    return true;
}

const platform::Package* AssetBundleLoader::LoadCachedAssetBundle(const std::string& abPath) {
    // The null entry is made before the attempt, so a failure leaves it behind and the next call
    // returns null without opening the file again.
    auto [entry, isNew] = cachedBundles.try_emplace(abPath);
    if (isNew) {
        try {
            entry->second = std::make_unique<platform::Package>(FullABPath(abPath));
        } catch (const std::exception& e) {
            utils::Debugger::LogException(e);
        }
    }
    return entry->second.get();
}

void AssetBundleLoader::CheckAll() {
    platform::Package mapping(FullABPath(AssetBundleConst::Mapping));
    for (auto& [name, checksum] : ReadList(ReadText(mapping, AssetBundleConst::Checksums))) {
        auto package = std::make_unique<platform::Package>(FullABPath(name));
        if (std::to_string(package->Checksum()) != checksum)
            throw std::runtime_error("package " + FullABPath(name) + " is from another build");
        // Replaces an entry that is there already, a null one from an earlier failure included.
        cachedBundles.insert_or_assign(name, std::move(package));
    }
}

void AssetBundleLoader::LoadAssetToBundleMap() {
    // The flag is set before reading, so a failed read isn't repeated and every later lookup finds
    // nothing.
    if (std::exchange(mapLoaded_, true)) return;
    try {
        platform::Package package(FullABPath(AssetBundleConst::Mapping));
        for (auto& [name, asset] : ReadList(ReadText(package, AssetBundleConst::MappingAsset)))
            assetToBundleMap[asset] = name;
    } catch (const std::exception& e) {
        utils::Debugger::LogException(e);
    }
}

} // namespace Tessar
