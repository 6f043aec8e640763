#include "server/owner_line.h"

#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include "platform/core/log.h"

namespace Tessar::Server {

namespace {

// Calls `use` with a new socket and the address. That has room for 107 letters, so it names the folder by a number.
int Open(const std::string& accounts, int (*use)(int line, const sockaddr* address, socklen_t size)) {
    auto file = std::filesystem::absolute(accounts + ".socket");
    int folder = open(file.parent_path().c_str(), O_PATH | O_CLOEXEC);
    int line = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    constexpr int Room = sizeof address.sun_path;
    bool fits = std::snprintf(address.sun_path, Room, "/proc/self/fd/%d/%s", folder, file.filename().c_str()) < Room;
    if (!fits) errno = ENAMETOOLONG; // half a name may be another file's
    if (!fits || use(line, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) {
        close(line);
        line = -1;
    }
    int error = errno;
    close(folder);
    errno = error;
    return line;
}

} // namespace

int ListenForOwner(const std::string& accounts) {
    int line = Open(accounts, [](int line, const sockaddr* address, socklen_t size) {
        unlink(reinterpret_cast<const sockaddr_un*>(address)->sun_path); // of a server that was killed
        return fchmod(line, 0600) || bind(line, address, size) || listen(line, SOMAXCONN) ? -1 : 0;
    });
    if (line < 0) platform::log::Error("no game finds the server by {}.socket: {}", accounts, std::strerror(errno));
    return line;
}

int CallOwnServer(const std::string& accounts) { return Open(accounts, &connect); }

} // namespace Tessar::Server
