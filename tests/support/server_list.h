#pragma once

#include <string>

#include "app/asset_bundle_loader.h"
#include "platform/assets/asset.h"

namespace Tessar {

// The game that runs finds its server at this port of this machine.
inline void NameServer(int port) {
    platform::assets::SetFinder([port](const std::string& path) -> std::optional<std::string> {
        if (path.ends_with("ServerConfig.asset"))
            return R"({"class": "ServerConfig", "servers": [{"host": "127.0.0.1", "port": )" + std::to_string(port) + "}]}";
        auto* package = AssetBundleLoader::Instance().LoadAssetBundle(path);
        auto bytes = package ? package->Find(path) : std::nullopt;
        return bytes ? std::optional<std::string>(*bytes) : std::nullopt;
    });
}

} // namespace Tessar
