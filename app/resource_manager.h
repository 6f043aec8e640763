#pragma once
// Everything that the game loads by path, at once and on the calling frame:
//
//     auto config = ResourceManager::Instance().SyncLoad<EnemyConfig>("Prefabs/Config/Enemy/1001.asset");

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

#include "app/data/data_loader.h"
#include "foundation/singleton.h"
#include "platform/assets/asset.h"

namespace platform {
class SceneObject;
class Transform;
} // namespace platform

namespace Tessar {

class DataLoader;

// Beginnings of common paths. Only ROOM is in use so far.
struct ResoucePath {
    static constexpr const char* UI = "Prefabs/UI/";
    static constexpr const char* CHAR = "Prefabs/Char/";
    static constexpr const char* ROOM = "Prefabs/Room/";
    static constexpr const char* BULLET = "Prefabs/BulletGroup/";
    static constexpr const char* WEAPON = "Prefabs/Weapon/";
    static constexpr const char* MONSTER = "Prefabs/Monster/";
    static constexpr const char* GAME = "Prefabs/Game/";
};

// Some of it has no caller yet.
class ResourceManager : public Singleton<ResourceManager> {
public:
    ResourceManager();
    ~ResourceManager();

    static constexpr const char* RESOUCE_PATH = "Assets/Res/"; // what all paths are relative to

    // The asset at the path, null when it is missing or of another kind. With `cache`, asking again costs next to
    // nothing. Everyone gets the same object, so it never changes: copy it to change it.
    template <class T>
    std::shared_ptr<const T> SyncLoad(std::string_view assetPath, int /*loadType*/ = 0, bool cache = false) {
        return std::static_pointer_cast<const T>(Load(assetPath, T::RecordFields(), cache));
    }

    // A copy of the template at the path, null when it is missing.
    platform::Ref<platform::SceneObject> Instantiate(std::string_view assetPath,
                                                     platform::Ref<platform::Transform> parent = nullptr);

    // Opens the packages of a scene, by the full path of its file.
    void LoadScene(const std::string& scenePath);

    // The text of a file, absent when it is missing.
    std::optional<std::string> GetText(std::string_view assetPath);

    DataLoader& dataLoader() { return *_dataLoader; }

    // The cache, by full path and class.
    template <class T> std::shared_ptr<const T> GetAsset(const std::string& assetPath) {
        return std::static_pointer_cast<const T>(Cached(assetPath, T::RecordFields()));
    }
    template <class T> void AddAsset(const std::string& assetPath, std::shared_ptr<const T> asset) {
        if (asset) _assetDic[assetPath][&T::RecordFields()] = std::move(asset);
    }

    // A store for assets that are handed on from one scene to the next. The first one under a path stays.
    void AddTempAsset(const std::string& path, std::shared_ptr<const platform::Asset> asset);
    std::shared_ptr<const platform::Asset> GetTempAsset(const std::string& path);
    void ClearTempAsset() { _assetTempDic.clear(); }

private:
    std::shared_ptr<const platform::Asset> Load(std::string_view assetPath, const platform::RecordType& type,
                                                bool cache);
    std::shared_ptr<const platform::Asset> Cached(const std::string& assetPath, const platform::RecordType& type);

    using ByType = std::unordered_map<const platform::RecordType*, std::shared_ptr<const platform::Asset>>;
    std::unordered_map<std::string, ByType> _assetDic;
    std::unordered_map<std::string, std::shared_ptr<const platform::Asset>> _assetTempDic;
    std::unique_ptr<DataLoader> _dataLoader;
};

} // namespace Tessar
