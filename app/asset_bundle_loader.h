#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "foundation/singleton.h"
#include "platform/assets/package.h"

namespace Tessar {

struct AssetBundleConst {
    static constexpr const char* InternalOutputPath = "ab"; // the folder with the packages
    static constexpr const char* Postfix = ".ab";
    static constexpr const char* Manifest = "Android"; // the package that knows what packages need of each other
    static constexpr const char* ManifestAsset = "AssetBundleManifest";
    static constexpr const char* Mapping = "assettobundlemapping.ab"; // the one that knows where each asset is
    static constexpr const char* MappingAsset = "Assets/Res/AssetToBundleMapping.txt";
    static constexpr const char* Checksums = "Checksums.txt"; // of all packages, beside the map
};

// Finds the package of an asset. Packages are opened once, when first needed, and stay open.
class AssetBundleLoader : public Singleton<AssetBundleLoader> {
public:
    // From now on assets are looked for in the packages.
    static void AnswerAssets();

    explicit AssetBundleLoader(std::string folder = platform::ContentFolder() + AssetBundleConst::InternalOutputPath)
        : folder_(std::move(folder)) {}

    // The package that holds the asset or scene, opened after all that it depends on. Null when there is none.
    const platform::Package* LoadAssetBundle(const std::string& assetPath);
    const platform::Package* LoadSceneBundle(const std::string& scenePath) { return LoadAssetBundle(scenePath); }

    // The name of that package, empty when there is none.
    std::string AssetToABPath(const std::string& assetPath);
    std::string SceneToABPath(const std::string& scenePath) { return AssetToABPath(scenePath); }

    // Adds the names of all packages that this one depends on.
    bool GetDependencies(const std::string& abPath, std::vector<std::string>& dependencies);

    // Null when it can't be opened; that is logged, and not tried again.
    const platform::Package* LoadCachedAssetBundle(const std::string& abPath);

    void LoadAssetToBundleMap();
    // Opens every package. Throws, naming the first that is missing, damaged or from another build.
    void CheckAll();
    std::string FullABPath(const std::string& abPath) const { return folder_ + "/" + abPath; }

    // The map and the manifest are texts with CR LF line ends: the name of a package, then a line for each of its
    // entries, which begins with a tab. Gives pairs of package and entry.
    static std::vector<std::pair<std::string, std::string>> ReadList(std::string_view text);

private:
    std::string folder_;
    std::unordered_map<std::string, std::unique_ptr<platform::Package>> cachedBundles; // null: can't be opened
    std::unordered_map<std::string, std::string> assetToBundleMap;
    std::unordered_map<std::string, std::vector<std::string>> manifest_;
    bool mapLoaded_ = false, manifestLoaded_ = false;
};

} // namespace Tessar
