/*
 * Relays TCP traffic between the game and a server on this machine, handing on requests at once
 * and answers late, in pieces, or not at all when a connection breaks. Frame() drives it: it takes
 * up waiting connections, then carries each a step further and closes those that have ended.
 * Answers wait in a queue for a frame number, not for a moment in time. Every delay, cut and break
 * is drawn from one seeded generator, so changing the order of the draws changes what a seed
 * brings.
 */
#include "tests/play/bad_line.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <thread>

namespace Tessar {

namespace {

constexpr float BreakChance = 0.0007f; // in each frame: about every 45 s
constexpr int LongestDelay = 60;       // frames

sockaddr_in Local(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(port));
    return address;
}

// What has come, waiting so long for the first of it. The end of the line sets `over`.
std::vector<char> Receive(int socket, int milliseconds, bool& over) {
    std::vector<char> bytes;
    pollfd wait{socket, POLLIN, 0};
    while (poll(&wait, 1, milliseconds) == 1) {
        char part[64 * 1024];
        ssize_t count = recv(socket, part, sizeof part, 0);
        if (count <= 0) {
            over = true;
            break;
        }
        bytes.insert(bytes.end(), part, part + count);
        milliseconds = 1;
    }
    return bytes;
}

int PortOf(int socket, decltype(&getsockname) side) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    bool known = side(socket, reinterpret_cast<sockaddr*>(&address), &size) == 0 && address.sin_family == AF_INET;
    return known ? ntohs(address.sin_port) : 0;
}

// The game's own end of a connection, as it runs in this process.
int OtherEnd(int socket) {
    // The port that this end sees as its peer is the one the game's socket is bound to. If that is
    // 50000, the descriptor whose own port is 50000 is wanted.
    int port = PortOf(socket, &getpeername);
    for (int other = 0; other < 4096; ++other)
        if (PortOf(other, &getsockname) == port) return other;
    throw std::runtime_error("the game isn't here");
}

// So that the game has it in its next frame, however busy the machine is.
void WaitUntilRead(int socket) {
    for (int i = 0; i < 20'000; ++i) {
        std::this_thread::sleep_for(std::chrono::microseconds(100));
        // A poll with no wait only looks: 0 means that nothing is left unread. After 20,000
        // rounds, at least two seconds, it gives up without an error.
        pollfd wait{socket, POLLIN, 0};
        if (poll(&wait, 1, 0) == 0) return;
    }
}

void Send(int socket, const std::vector<char>& bytes) {
    for (size_t sent = 0; sent < bytes.size();) {
        ssize_t count = send(socket, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) return; // the other side has hung up
        sent += static_cast<size_t>(count);
    }
}

} // namespace

BadLine::BadLine(int serverPort, unsigned seed) : random_(seed), serverPort_(serverPort) {
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    auto address = Local(0);
    socklen_t size = sizeof address;
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) || listen(listener_, 8) ||
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size))
        throw std::runtime_error("no port to listen on");
    port_ = ntohs(address.sin_port);
}

BadLine::~BadLine() {
    for (auto& connection : connections_) close(connection.game), close(connection.server);
    close(listener_);
}

bool BadLine::Frame() {
    ++frame_;
    broken_ = false;
    Accept();
    std::erase_if(connections_, [this](Connection& connection) {
        if (Carry(connection)) return false;
        close(connection.game);
        close(connection.server);
        return true;
    });
    return broken_;
}

void BadLine::Accept() {
    while (true) {
        int game = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        if (game < 0) return;
        int server = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        auto address = Local(serverPort_);
        if (connect(server, reinterpret_cast<sockaddr*>(&address), sizeof address))
            throw std::runtime_error("no server");
        int on = 1;
        // Otherwise the system may hold back small pieces to join them, and the frame in which
        // they arrive would no longer be the one drawn.
        for (int end : {game, server}) setsockopt(end, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        connections_.push_back({game, OtherEnd(game), server});
    }
}

bool BadLine::Carry(Connection& connection) {
    if (Chance(BreakChance)) return broken_ = true, false;
    constexpr int LongestAnswer = 2000; // milliseconds; the server needs far less, but the machine may be busy
    bool gameIsGone = false;
    auto request = Receive(connection.game, 0, gameIsGone);
    Send(connection.server, request);
    if (gameIsGone) return false;
    // An answer is awaited in the same frame as its request, so its due frame depends on the draws
    // and not on how fast the server is.
    if (!connection.over)
        Hold(connection, Receive(connection.server, request.empty() ? 0 : LongestAnswer, connection.over));

    bool carried = false;
    for (auto& answers = connection.answers; !answers.empty() && answers.front().due <= frame_; answers.pop_front()) {
        Send(connection.game, answers.front().bytes);
        carried = true;
    }
    if (carried) WaitUntilRead(connection.gamesEnd);
    // After the server has hung up, the pieces still held are delivered before the connection
    // ends.
    return !connection.over || !connection.answers.empty();
}

void BadLine::Hold(Connection& connection, const std::vector<char>& bytes) {
    auto& answers = connection.answers;
    auto from = bytes.begin();
    while (from != bytes.end()) {
        auto left = bytes.end() - from;
        // With 10 bytes left, a draw of 4 cuts off 4, and the other 6 are rolled for again.
        auto to = Chance(0.2f) ? from + std::uniform_int_distribution<ptrdiff_t>(1, left)(random_) : bytes.end();
        int due = frame_ + (Chance(0.5f) ? 1 : std::uniform_int_distribution(2, LongestDelay)(random_));
        // Pieces may not overtake each other, or the stream would be garbled: after one due in
        // frame 50, one drawn for frame 12 waits until 50, too.
        if (!answers.empty()) due = std::max(due, answers.back().due);
        answers.push_back({due, {from, to}});
        from = to;
    }
}

} // namespace Tessar
