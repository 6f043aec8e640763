#pragma once

#include <string>

#include "app/asset_bundle_loader.h"
#include "platform/assets/asset.h"

namespace Tessar {

// The game that runs looks for its server there. Call it before the first login.
inline void NameServer(int port, const std::string& host = "127.0.0.1") {
    platform::assets::SetFinder([port, host](const std::string& path) -> std::optional<std::string> {
        if (path.ends_with("ServerConfig.asset"))
            return R"({"class": "ServerConfig", "servers": [{"host": ")" + host + R"(", "port": )" +
                   std::to_string(port) + "}]}";
        auto* package = AssetBundleLoader::Instance().LoadAssetBundle(path);
        auto bytes = package ? package->Find(path) : std::nullopt;
        return bytes ? std::optional<std::string>(*bytes) : std::nullopt;
    });
}

} // namespace Tessar
