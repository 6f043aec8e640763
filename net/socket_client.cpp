/*
 * Runs one TCP connection on a worker thread and reports its course through a queue of events.
 * ConnectServer resolves the host on the calling thread; Start launches Run and waits a limited
 * time for the attempt to end. Run tries the addresses in turn and, once connected, stays in
 * Exchange until the line ends. WriteMessage sends directly if it can and leaves the rest in
 * outgoing_ for the worker, which an eventfd wakes. writeLock_ keeps the two threads apart over
 * outgoing_ and the closing of the socket, attemptLock_ over the outcome of the attempt.
 */
#include "net/socket_client.h"

#include <cstring>
#include <fmt/format.h>
#include <memory>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

#include "foundation/debugger.h"
#include "net/proto_layer.h"

namespace Tessar::Network {

using utils::Debugger;

struct SocketClient::Address {
    sockaddr_storage address;
    socklen_t length;
};

namespace {

constexpr size_t ReadSize = 64 * 1024;

std::string ThreadName() {
    char name[16] = {};
    pthread_getname_np(pthread_self(), name, sizeof name);
    return name;
}

std::string ErrorText(int error) { return std::generic_category().message(error); }

} // namespace

SocketClient::SocketClient() : wake_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    if (wake_ < 0) throw std::system_error(errno, std::generic_category(), "eventfd");
}

SocketClient::~SocketClient() {
    DropConnection();
    if (worker_.joinable()) worker_.join(); // it never waits for anything but `wake_`
    // Only after the join, because the worker polls this descriptor until it ends.
    close(wake_);
}

// The first address decides whether IPv6 or IPv4 is used.
std::vector<SocketClient::Address> SocketClient::Resolve(const std::string& host, int port) {
    if (port < 0 || port > 65535) throw std::runtime_error(fmt::format("{}:{}: there is no such port", host, port));
    addrinfo hints{};
    hints.ai_family = AF_UNSPEC;
    hints.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found))
        throw std::runtime_error(fmt::format("{}:{}: {}", host, port, gai_strerror(error)));
    std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owner(found, &freeaddrinfo);

    std::vector<Address> addresses;
    for (auto* info = found; info; info = info->ai_next) {
        if (info->ai_family != found->ai_family) continue;
        auto& address = addresses.emplace_back();
        // sockaddr_storage has room for either family; connect needs the true length beside it.
        std::memcpy(&address.address, info->ai_addr, info->ai_addrlen);
        address.length = info->ai_addrlen;
    }
    return addresses;
}

void SocketClient::ConnectServer(const std::string& host, int port, platform::Action onSuccess,
                                 platform::Action onFail) {
    // Resolve runs before anything is stored or started, so its exception leaves the client as it
    // was.
    Start(Resolve(host, port), std::move(onSuccess), std::move(onFail));
}

// Without addresses, Run takes a socket of 0 or more as connected and reports -1 as a failed
// attempt. The socket is set before the thread starts, so the worker sees it.
void SocketClient::TakeLine(int socket, platform::Action onSuccess, platform::Action onFail) {
    socket_ = socket;
    Start({}, std::move(onSuccess), std::move(onFail));
}

// Once for each client: assigning a new thread to a joinable worker_ would end the program, and
// neither dropped_ nor attemptEnded_ is ever reset.
void SocketClient::Start(std::vector<Address> addresses, platform::Action onSuccess, platform::Action onFail) {
    onSuccess_ = std::move(onSuccess);
    onFail_ = std::move(onFail);
    try {
        worker_ = std::thread([this, addresses = std::move(addresses)] { Run(addresses); });
    } catch (const std::exception& e) {
        Debugger::Log("ConnectServer error, msg : {0}", e);
        Close(); // a line that was up already
        events_.AddEvent({NetEventType::Connect_Exception});
        return;
    }
    std::unique_lock hold(attemptLock_);
    if (attemptEnds_.wait_for(hold, std::chrono::milliseconds(ConnectTimeOut), [this] { return attemptEnded_; }))
        return;
    // Still under attemptLock_, so Run either has ended the attempt already or sees this flag and
    // keeps its own failure to itself. A late success is queued all the same, after the time-out.
    handleOutTime_ = true;
    Debugger::Log("Connecting Target Server is closed!");
    events_.AddEvent({NetEventType::Connect_Time_Out});
}

// Only attaches the action; running it is up to the caller. Taking the success is also what opens
// WriteMessage, since Connected needs successTaken_.
std::optional<NetEvent> SocketClient::GetEvent() {
    auto event = events_.GetEvent();
    if (!event) return {};
    switch (event->Type) {
    case NetEventType::Connect_Time_Out:
    case NetEventType::Connect_Exception: event->Action = onFail_; break;
    case NetEventType::Connect_Success:
        event->Action = onSuccess_;
        successTaken_ = true;
        break;
    default: break;
    }
    return event;
}

// The worker raises reading_ before it receives and lowers it once the frames of that read are
// queued, so the short spin gathers the messages that came along with the first.
bool SocketClient::WaitForEvent(std::chrono::milliseconds longest) {
    bool came = events_.Wait(longest);
    while (came && reading_) std::this_thread::yield();
    return came;
}

void SocketClient::DropConnection() {
    if (dropped_.exchange(true)) return;
    over_ = true;
    // After the flags, because the worker looks at dropped_ as soon as it wakes.
    eventfd_write(wake_, 1);
}

// Small messages leave at once, whatever happens to the connection afterwards. The worker sends what is left over.
bool SocketClient::WriteMessage(Bytes message) {
    if (dropped_) return false;
    Debugger::Log("[SocketClient] WriteMessage. write length : {0}, thread : {1}", message.size(), ThreadName());
    std::lock_guard hold(writeLock_);
    if (!Connected() || socket_ < 0) {
        Debugger::Log("[SocketClient] socket is close or disconnect, can not send message! thread : {0}", ThreadName());
        return false;
    }
    ssize_t sent = 0;
    // With older bytes still waiting, a direct send would put this message in front of them,
    // perhaps into the middle of a half-sent frame.
    if (outgoing_.empty()) {
        // Without MSG_NOSIGNAL, a line closed by the other side would raise SIGPIPE and end the
        // process.
        sent = send(socket_, message.data(), message.size(), MSG_NOSIGNAL);
        if (sent < 0 && errno != EAGAIN && errno != EINTR) {
            Debugger::Log("[SocketClient] OnWrite--->>>{0}", ErrorText(errno));
            return false;
        }
        sent = std::max<ssize_t>(sent, 0);
    }
    if (static_cast<size_t>(sent) < message.size()) {
        // If the socket takes 600 of 1000 bytes, the last 400 wait here, and the wake-up makes the
        // worker poll for room as well. The result true thus means accepted, not sent.
        outgoing_.insert(outgoing_.end(), message.begin() + sent, message.end());
        eventfd_write(wake_, 1);
    }
    return true;
}

void SocketClient::Run(const std::vector<Address>& addresses) {
    pthread_setname_np(pthread_self(), fmt::format("OnReceive_{}", gettid() % 100'000).c_str()); // 15 letters at most
    bool connected = socket_ >= 0;
    try {
        for (size_t i = 0; i < addresses.size() && !connected && !dropped_; ++i) connected = Connect(addresses[i]);
    } catch (const std::exception& e) {
        Debugger::LogError("OnConnect error, msg : {0}", e);
    }
    {
        std::lock_guard hold(attemptLock_);
        if (dropped_) {
            // nobody is interested any more
        } else if (connected) {
            events_.AddEvent({NetEventType::Connect_Success});
        } else if (!handleOutTime_) {
            Debugger::Log("Connecting Target Server is not launch!");
            events_.AddEvent({NetEventType::Connect_Exception});
        }
        attemptEnded_ = true;
    }
    attemptEnds_.notify_all();

    if (connected) {
        try {
            Exchange();
        } catch (const std::exception& e) {
            // Before the event, so that Connected is false by the time the main thread takes it.
            over_ = true;
            if (!dropped_) events_.AddEvent({NetEventType::Exception, e.what()});
        }
        // Needed when Exchange leaves in the middle of a read: WaitForEvent would otherwise spin
        // for good.
        reading_ = false;
    }
    Close();
}

bool SocketClient::Connect(const Address& address) {
    Close();
    int fd = socket(address.address.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (fd < 0) return false;
    {
        std::lock_guard hold(writeLock_);
        socket_ = fd;
    }
    int on = 1;
    setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    if (connect(fd, reinterpret_cast<const sockaddr*>(&address.address), address.length) == 0) return true;
    // The socket doesn't block, so connect usually just begins. POLLOUT marks the end of the
    // attempt, good or bad, and SO_ERROR tells which.
    if (errno != EINPROGRESS || !WaitFor(POLLOUT)) return false;
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(fd, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

// Reads and writes until the line ends.
void SocketClient::Exchange() {
    Bytes buffer(ReadSize);
    while (true) {
        bool writing;
        {
            std::lock_guard hold(writeLock_);
            writing = !outgoing_.empty();
        }
        reading_ = false;
        // Room to write is asked for only while bytes wait; an idle socket nearly always has room,
        // and poll would return at once, over and over.
        short ready = WaitFor(writing ? POLLIN | POLLOUT : POLLIN);
        if (dropped_) return;

        if (ready & POLLOUT) {
            std::lock_guard hold(writeLock_);
            ssize_t sent = send(socket_, outgoing_.data(), outgoing_.size(), MSG_NOSIGNAL);
            if (sent > 0) {
                outgoing_.erase(outgoing_.begin(), outgoing_.begin() + sent);
            } else if (errno != EAGAIN && errno != EINTR) {
                Debugger::Log("[SocketClient] OnWrite--->>>{0}", ErrorText(errno));
                outgoing_.clear(); // reading will find out what is wrong
            }
        }
        // Hang-ups and errors go on to recv as well, which tells what happened. A 0 means a
        // wake-up, and the next round looks at outgoing_ again.
        if (!(ready & ~POLLOUT)) continue;

        reading_ = true;
        ssize_t count = recv(socket_, buffer.data(), buffer.size(), 0);
        if (count < 0 && (errno == EAGAIN || errno == EINTR)) continue;
        if (count < 0) throw std::runtime_error(ErrorText(errno));
        if (count == 0) {
            over_ = true;
            events_.AddEvent({NetEventType::Disconnect, "bytesRead < 1"});
            return;
        }
        Debugger::Log("[SocketClient] OnReceive. read length : {0}, stream size : {1}, thread : {2}", count,
                      cutter_.RemainingBytes() + count, ThreadName());
        cutter_.Feed({buffer.data(), static_cast<size_t>(count)},
                     [this](Bytes frame) { OnReceivedMessage(std::move(frame)); });
    }
}

// Decoding happens on the worker. A damaged body throws out of Exchange, and Run turns that into
// an Exception event and closes the line.
void SocketClient::OnReceivedMessage(Bytes frame) {
    if (dropped_) return;
    events_.AddEvent({NetEventType::Message, {}, ProtoLayer::Decode(std::move(frame))});
}

short SocketClient::WaitFor(short events) {
    while (!dropped_) {
        pollfd waits[] = {{socket_, events, 0}, {wake_, POLLIN, 0}};
        if (poll(waits, 2, -1) < 0 && errno != EINTR) throw std::system_error(errno, std::generic_category(), "poll");
        if (waits[1].revents) {
            // Reading resets the counter; otherwise each further poll would return immediately.
            eventfd_t count;
            eventfd_read(wake_, &count);
        }
        if (waits[0].revents) return waits[0].revents;
        // A caller waiting for POLLOUT, in Connect or with bytes left over, has nothing to look up
        // and waits on.
        if (waits[1].revents && events == POLLIN) return 0; // there is something to write
    }
    return 0;
}

void SocketClient::Close() {
    // WriteMessage may be sending on the main thread; the lock keeps it from using a closed
    // descriptor.
    std::lock_guard hold(writeLock_);
    if (socket_ >= 0) close(socket_);
    socket_ = -1;
}

} // namespace Tessar::Network
