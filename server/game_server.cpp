/*
 * Runs the server on one thread, whose loop waits for all sockets at once, then reads, gives every
 * session a turn, writes, drops those that are over and takes new callers. The sessions do the
 * talking; the server owns them and holds what they share, such as the clock and the tricks for
 * tests. The lock guards all this and is free only while the thread waits. Other threads therefore
 * change things under the lock, and call Wake where the loop must look again. At the end the
 * destructor lets the loop finish the work that has arrived, within a limit.
 */
#include "server/game_server.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cstring>
#include <fmt/format.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

#include "net/encryption.h"
#include "server/owner_line.h"
#include "server/session.h"

namespace Tessar::Server {

using Clock = Session::Clock;

namespace {

// When accept fails for lack of files, the caller stays in the queue and the listener stays
// readable. Without a rest the loop would turn at full speed.
constexpr auto RestWhenFull = std::chrono::seconds(1);
constexpr int MostIdle = 100;    // strangers who wait for nothing; for one more, the first of them must go
constexpr int MostHashing = 400; // strangers who wait for a password's hash; the last must go, as the first are next
constexpr auto LongestEnd = std::chrono::seconds(5); // whatever arrives meanwhile

} // namespace

GameServer::GameServer(Settings settings, Tables tables)
    : settings_(std::move(settings)), tables_(std::move(tables)), accounts_(*settings_.accounts) {
    EncryptionFactory::Instance().Init();
    if (settings_.port >= 0) Listen();
    if (!settings_.owned.empty()) ownerListener_ = ListenForOwner(settings_.owned);
    wake_ = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    if (wake_ < 0) throw std::system_error(errno, std::generic_category(), "eventfd");
    // Needs wake_, which its callback writes to.
    hashing_ = std::make_unique<SideThread>([this] { Wake(); });
    // Last, because the loop uses the listeners, wake_ and the sessions from its first round on,
    // and because a constructor that throws must not leave a thread running.
    thread_ = std::thread([this] { Run(); });
}

void GameServer::Listen() {
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    int on = 1;
    // Lets a restarted server have its port while old connections on it are still in their closing
    // wait.
    setsockopt(listener_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK); // nobody from outside
    address.sin_port = htons(static_cast<uint16_t>(settings_.port));
    socklen_t size = sizeof address;
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) || listen(listener_, SOMAXCONN) ||
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size)) {
        // The text is taken before close, which may change errno.
        std::string error = std::strerror(errno);
        close(listener_);
        throw std::runtime_error(fmt::format("port {}: {}", settings_.port, error));
    }
    // For port 0 the system has chosen one; getsockname put it into address.
    port_ = ntohs(address.sin_port);
}

GameServer::~GameServer() {
    over_ = true;
    Wake();
    // The thread has to be gone before anything it uses is taken down. The hashing goes next, as
    // its callback still writes to wake_, and the files are closed last.
    thread_.join();
    hashing_.reset();
    sessions_.clear();
    for (int file : {listener_, ownerListener_, wake_}) close(file);
}

// The eventfd remembers the call, so a wake that comes before the thread has begun to wait isn't
// lost, and several of them make one round.
void GameServer::Wake() { eventfd_write(wake_, 1); }

int64_t GameServer::Now() const {
    using namespace std::chrono;
    // PassTime shifts this clock only; the rest in fullUntil_ runs on the steady one.
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + passedTime_;
}

int GameServer::TimeOut() {
    std::optional<Clock::time_point> next = fullUntil_;
    for (auto& session : sessions_)
        if (auto due = session->NextTurn(); due && (!next || *due < *next)) next = due;
    if (!next) return -1;
    // Rounded up, as 0.4 ms cut down to 0 would make the loop spin until the time has come. What
    // is overdue gives 0, and the cap of a minute costs at most an idle round.
    auto left = std::chrono::ceil<std::chrono::milliseconds>(*next - Clock::now()).count();
    return static_cast<int>(std::clamp<int64_t>(left, 0, 60'000));
}

void GameServer::Run() {
    std::vector<pollfd> waits;
    std::optional<Clock::time_point> end;
    while (true) {
        int timeOut;
        {
            std::lock_guard hold(lock_);
            // The places are fixed: wake_ is 0, the listeners are 1 and 2, and session i is i + 3.
            // poll passes over negative files, so whoever isn't listened to gets -1 and keeps his
            // place.
            waits = {{wake_, POLLIN, 0}};
            for (int listener : {listener_, ownerListener_}) waits.push_back({fullUntil_ ? -1 : listener, POLLIN, 0});
            // Nothing is read from a session that waits for a hash, but its hanging up is still
            // noticed, so that it can be cut.
            for (auto& session : sessions_)
                if (session->WaitsForHash()) waits.push_back({session->Socket(), POLLRDHUP, 0});
                else waits.push_back({session->WantsToRead() ? session->Socket() : -1, POLLIN, 0});
            timeOut = TimeOut();
            // Set once, when the end is first noticed, so that new arrivals can't put it off. From
            // then on the loop looks every millisecond until no work is left or the limit has
            // passed.
            if (over_ && !end) end = Clock::now() + LongestEnd;
            if (end && (!HasWork() || Clock::now() > *end)) return;
            if (end) timeOut = 1;
        }
        poll(waits.data(), waits.size(), timeOut);

        std::lock_guard hold(lock_);
        eventfd_t count;
        // Sets the count back to 0; otherwise the next poll would return at once. It doesn't block
        // when nobody has called Wake.
        eventfd_read(wake_, &count);
        // Other threads may have added sessions during the wait, but only this thread removes any,
        // further down, so the indexes still fit.
        for (size_t i = 3; i < waits.size(); ++i) // new sessions come at the end only
            if (waits[i].revents & POLLRDHUP) sessions_[i - 3]->Cut();
            else if (waits[i].revents) sessions_[i - 3]->Read();
        for (auto& session : sessions_) session->TakeTurn();
        for (auto& session : sessions_) session->Write();
        LimitStrangers();
        std::erase_if(sessions_, [](auto& session) { return session->IsOver(); });
        Accept(); // last, so that nobody counts as idle before he has had a turn
    }
}

// Sessions stand in order of arrival. Of 102 idle strangers the first two go, as 102 and 101 are
// above 100. Those waiting for a hash are counted upwards instead, so the 401st and later ones go.
void GameServer::LimitStrangers() {
    auto isIdle = [](auto& session) { return session->IsStranger() && !session->WaitsForHash(); };
    auto idle = std::ranges::count_if(sessions_, isIdle);
    int hashing = 0;
    for (auto& session : sessions_) {
        if (!session->IsStranger()) continue;
        bool isTooMany = session->WaitsForHash() ? ++hashing > MostHashing : idle-- > MostIdle;
        if (isTooMany) session->Cut();
    }
}

bool GameServer::HasWork() {
    return std::ranges::any_of(sessions_, [](auto& session) { return session->HasWork(); });
}

// Whoever has connected counts, also when the thread hasn't noticed yet.
void GameServer::Accept() {
    if (fullUntil_ && Clock::now() < *fullUntil_) return;
    fullUntil_ = {};
    for (int listener : {listener_, ownerListener_})
        while (listener >= 0) {
            int caller = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
            // Takes callers until EAGAIN says that the queue is empty, which works only because
            // the listeners don't block. An interrupted call or a caller who has already hung up
            // just leads to the next try.
            if (caller >= 0) Add(caller, listener == ownerListener_);
            else if (errno == EAGAIN) break;
            else if (errno != EINTR && errno != ECONNABORTED) {
                fullUntil_ = Clock::now() + RestWhenFull; // the caller goes on waiting
                return;
            }
        }
}

// The caller must hold the lock; the new session gets the line.
void GameServer::Add(int line, bool isOwner) {
    int on = 1;
    // Short answers go out without waiting for more to send. On the local pair from Connect the
    // option doesn't apply, and the failure is ignored.
    setsockopt(line, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    sessions_.push_back(std::make_unique<Session>(*this, line, isOwner));
    Wake(); // he gets his turn and is counted, even if he says nothing
}

// One end becomes a session with the owner's rights, the other belongs to whoever called. Neither
// end blocks.
int GameServer::Connect() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0, ends) != 0) return -1;
    std::lock_guard hold(lock_);
    Add(ends[0], true);
    return ends[1];
}

void GameServer::NameGameServer(std::optional<Proto::GameServerPoT> server) {
    std::lock_guard hold(lock_);
    gameServer_ = std::move(server);
}

void GameServer::Delay(Proto::ProtoType answer, int milliseconds) {
    std::lock_guard hold(lock_);
    delays_[answer] = milliseconds;
}

void GameServer::Withhold(Proto::ProtoType answer, bool withheld) {
    std::lock_guard hold(lock_);
    if (withheld) withheld_.insert(answer);
    else withheld_.erase(answer);
}

void GameServer::SplitInto(int bytes) {
    std::lock_guard hold(lock_);
    pieces_ = bytes;
}

void GameServer::JoinAnswers(int count) {
    std::lock_guard hold(lock_);
    joined_ = count;
}

// The change runs while the lock is held, so it must not call the server's public operations that
// take the lock: the mutex can't be locked twice by one thread. Connections where nobody is logged
// in are passed over.
void GameServer::ForEachPlayer(const std::function<void(Player&)>& change) {
    std::lock_guard hold(lock_);
    for (auto& session : sessions_)
        if (auto* player = session->GetPlayer()) {
            // The player gets the present time first, so that the change works with the same clock
            // as the answers.
            player->SetTime(Now());
            change(*player);
            session->SaveAndPush();
        }
    Wake();
}

void GameServer::SendBytes(const std::vector<uint8_t>& bytes) {
    std::lock_guard hold(lock_);
    Accept();
    for (auto& session : sessions_) session->SendBytes(bytes);
    Wake();
}

void GameServer::CutLines() {
    std::lock_guard hold(lock_);
    Accept();
    for (auto& session : sessions_) session->Cut();
    Wake();
}

void GameServer::PassTime(int64_t milliseconds) {
    std::lock_guard hold(lock_);
    passedTime_ += milliseconds;
    // The loop may be in a long wait that was worked out before the clock moved.
    Wake();
}

} // namespace Tessar::Server
