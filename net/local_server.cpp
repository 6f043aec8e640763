/*
 * Tries a TCP connection to each configured server with a loopback address until one succeeds, and
 * closes it at once, since only the answer counts.
 */
#include "net/local_server.h"

#include <algorithm>
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "app/asset_bundle_loader.h"
#include "app/resource_manager.h"
#include "net/server_config.h"

namespace Tessar {

bool LocalServerRuns() {
    AssetBundleLoader::AnswerAssets();
    auto config = ResourceManager::Instance().SyncLoad<Config::ServerConfig>("Prefabs/Config/ServerConfig.asset");
    return config && std::ranges::any_of(config->servers, [](auto& server) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(server.port));
        // Takes numeric IPv4 addresses only; a host given by name is passed over without a lookup.
        if (inet_pton(AF_INET, server.host.c_str(), &address.sin_addr) != 1) return false;
        // In host order the first number is the top byte, so the whole loopback block counts.
        if (ntohl(address.sin_addr.s_addr) >> 24 != 127) return false; // elsewhere
        int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        bool runs = connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
        close(line);
        return runs;
    });
}

} // namespace Tessar
