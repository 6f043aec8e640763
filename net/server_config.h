/*
 * Describes the list of servers as an asset, in which an entry tells where a server comes from and
 * how to reach it by host and port.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/assets/asset.h"

namespace Tessar {

enum class ServerSourceType { Internal, Vorn, External };
ENUM_NAMES(ServerSourceType, Internal, Vorn, External)

namespace Config {

struct ServerDefinition {
    // Zero, which is Internal.
    ServerSourceType type = {};
    std::string host; // name or address
    int port = 0;
    FIELDS(ServerDefinition, type, host, port)
};

// "Prefabs/Config/ServerConfig.asset"
struct ServerConfig : platform::Asset {
    std::vector<ServerDefinition> servers;
    FIELDS_OF(ServerConfig, platform::Asset, servers)
};

} // namespace Config
} // namespace Tessar
