#pragma once
// Assets: what is loaded by path. An asset class describes its fields and is read from JSON, or overrides Load.
// Loaded assets are shared and never change: copy one (C++ copy constructor) before changing it.
//
//     {"class": "BossConfig", "base": "Prefabs/Config/Enemy/7061.asset", "enemyId": 7062}
//
// "class" is for fields that take several kinds. With a "base", only what differs from that asset is written.

#include <functional>
#include <optional>

#include "platform/core/fields.h"

namespace platform {

struct Asset : Described {
    std::string path; // full one, "Assets/Res/..."; empty when made by code or written inside another asset

    // Fills the asset from the file's bytes. Problems go to the context; false when nothing usable is there.
    virtual bool Load(std::string_view bytes, ReadContext& context);
    virtual void OnRead(ReadContext&) {} // its fields have been read, from a file of its own or inside another asset
    // Some need no file, such as the mesh "cube". False when there is none of that name.
    virtual bool LoadBuiltIn(std::string_view /*name*/) { return false; }
    FIELDS(Asset)
    Asset() = default;
};

} // namespace platform

namespace platform::assets {

inline constexpr std::string_view Root = "Assets/Res/"; // what paths inside assets are relative to

// The same object each time for the same path. `type` may be a base class: a "class" key in the file, else the path's
// ending, says what it is. Null when the file is missing or of another kind; `missing` is set for the former.
std::shared_ptr<Asset> Load(const std::string& fullPath, const RecordType& type, bool* missing = nullptr);
template <class T> std::shared_ptr<const T> Load(const std::string& fullPath) {
    return std::dynamic_pointer_cast<const T>(Load(fullPath, T::RecordFields()));
}
std::string FullPath(std::string_view path); // puts Root before paths that don't begin with "Assets/"

// Answers the bytes of a file by its full path: the game's packages, or files made by a test.
using Finder = std::function<std::optional<std::string>(const std::string& fullPath)>;
void SetFinder(Finder finder);
std::optional<std::string> Read(const std::string& fullPath);

void Reset(); // forgets all loaded assets and the finder

} // namespace platform::assets

namespace platform {

struct AssetRefBase {
    const std::string& path() const { return path_; } // as written, empty when there is none

protected:
    friend struct AssetRefType;
    std::shared_ptr<Asset> Resolve(const RecordType& type) const;
    std::string path_;
    mutable std::shared_ptr<Asset> asset_;
    mutable bool tried_ = false;
};

// A field that leads to another asset. In JSON it is the asset's path, or the asset itself as an object.
// Loaded when it is first asked for, so that assets may lead to each other in circles. The record with the field needs
// no more than a forward declaration of the asset's class.
template <class T> class AssetRef : public AssetRefBase {
public:
    AssetRef(std::nullptr_t = nullptr) {}
    explicit AssetRef(std::string path) { path_ = std::move(path); }
    AssetRef(std::shared_ptr<const T> asset) {
        asset_ = std::const_pointer_cast<T>(asset);
        tried_ = true;
    }

    std::shared_ptr<const T> get() const { return std::static_pointer_cast<const T>(Resolve(T::RecordFields())); }
    operator std::shared_ptr<const T>() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }
    const T* operator->() const {
        auto* asset = get().get();
        if (!asset) throw NullReference("no asset \"" + path_ + "\"");
        return asset;
    }
    const T& operator*() const { return *operator->(); }
    bool operator==(const AssetRef& o) const { return get() == o.get(); }

    static const FieldType& GetFieldType();
};

struct AssetRefType final : FieldType {
    std::string_view targetName;
    explicit AssetRefType(std::string_view targetName) : targetName(targetName) {}
    const RecordType& target() const;
    void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const override;
    void Copy(void* to, const void* from, CopyContext& context) const override;
    void Visit(const void* at, std::string_view field, FieldVisitor& visitor) const override;
};

namespace detail {
// The name of a class, without namespace, which may be no more than declared.
template <class T> constexpr std::string_view ClassName() {
    std::string_view text = __PRETTY_FUNCTION__; // "... [with T = Tessar::BuffGroupConfig; ..."
    text.remove_prefix(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    return text.substr(text.rfind(':') + 1);
}
} // namespace detail

template <class T> const FieldType& AssetRef<T>::GetFieldType() {
    static const auto& type = *new AssetRefType(detail::ClassName<T>());
    return type;
}

// A file taken as it is.
struct TextAsset : Asset {
    std::string text;
    bool Load(std::string_view bytes, ReadContext&) override {
        text = bytes;
        return true;
    }
    FIELDS_OF(TextAsset, Asset)
};

} // namespace platform
