/*
 * Loads assets by path and keeps some of them in two separate stores. SyncLoad(), Instantiate()
 * and GetText() all go through Load(), which puts RESOUCE_PATH in front, looks in the cache and
 * only then asks the platform. The temporary store is filled and emptied by its callers alone and
 * is never searched by Load().
 */
#include "app/resource_manager.h"

#include "app/asset_bundle_loader.h"
#include "app/data/data_loader.h"
#include "foundation/debugger.h"
#include "platform/assets/template.h"

namespace Tessar {

ResourceManager::ResourceManager() : _dataLoader(std::make_unique<DataLoader>()) {}
ResourceManager::~ResourceManager() = default;

std::shared_ptr<const platform::Asset> ResourceManager::Load(std::string_view assetPath,
                                                             const platform::RecordType& type, bool cache) {
    std::string fullPath = RESOUCE_PATH;
    fullPath += assetPath;
    // The cache is searched even when `cache` is false; the flag only decides whether a newly
    // loaded asset is kept.
    if (auto cached = Cached(fullPath, type)) return cached;
    if (fullPath.ends_with("Warning1.prefab")) utils::Debugger::LogError("Warning1.prefab");
    std::shared_ptr<const platform::Asset> asset = platform::assets::Load(fullPath, type);
    // A failed load is not remembered, so the next request tries again and logs again.
    if (!asset) utils::Debugger::LogError("SyncLoad Object Error, Path = " + fullPath);
    else if (cache) _assetDic[fullPath][&type] = asset;
    return asset;
}

std::shared_ptr<const platform::Asset> ResourceManager::Cached(const std::string& assetPath,
                                                               const platform::RecordType& type) {
    auto byType = _assetDic.find(assetPath);
    if (byType == _assetDic.end()) return nullptr;
    // The key is the address of the record type, so RecordFields() must return the same object
    // each time for a class.
    auto asset = byType->second.find(&type);
    return asset == byType->second.end() ? nullptr : asset->second;
}

platform::Ref<platform::SceneObject> ResourceManager::Instantiate(std::string_view assetPath,
                                                                  platform::Ref<platform::Transform> parent) {
    auto original = SyncLoad<platform::Template>(assetPath);
    return original ? original->Instantiate(parent) : nullptr;
}

// Unlike in Load(), the path is passed on as it is, without RESOUCE_PATH.
void ResourceManager::LoadScene(const std::string& scenePath) {
    AssetBundleLoader::Instance().LoadSceneBundle(scenePath);
}

std::optional<std::string> ResourceManager::GetText(std::string_view assetPath) {
    auto asset = SyncLoad<platform::TextAsset>(assetPath);
    // An empty file gives an empty string, not an absent one.
    return asset ? std::optional(asset->text) : std::nullopt;
}

void ResourceManager::AddTempAsset(const std::string& path, std::shared_ptr<const platform::Asset> asset) {
    // try_emplace keeps an entry that is already there; ClearTempAsset() must run before a path
    // can get another asset.
    _assetTempDic.try_emplace(path, std::move(asset));
}

std::shared_ptr<const platform::Asset> ResourceManager::GetTempAsset(const std::string& path) {
    auto found = _assetTempDic.find(path);
    if (found != _assetTempDic.end()) return found->second;
    utils::Debugger::LogError("未缓存资源 : " + path);
    return nullptr;
}

} // namespace Tessar
