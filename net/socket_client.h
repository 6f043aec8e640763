#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "net/frame_cutter.h"
#include "net/net_event.h"

namespace Tessar::Network {

// One connection to the server, from the attempt to its end. A worker thread connects, reads and writes; all that
// happens is queued as events, which the main thread takes with GetEvent.
class SocketClient {
public:
    SocketClient();
    ~SocketClient(); // drops the connection
    SocketClient(const SocketClient&) = delete;

    // Returns when the attempt has ended or has taken too long. It then goes on, and may still succeed.
    // Throws when the host has no address; neither action runs then.
    void ConnectServer(const std::string& host, int port, platform::Action onSuccess, platform::Action onFail);
    // The same with a line that is up already, -1 when there is none. The client closes it.
    void TakeLine(int socket, platform::Action onSuccess, platform::Action onFail);
    bool WriteMessage(Bytes message); // false when it can't be sent
    void DropConnection();            // callable repeatedly and from every thread
    // From the moment that the main thread learns of the success, as requests are counted from there.
    bool Connected() const { return successTaken_ && !over_; }
    std::optional<NetEvent> GetEvent();
    bool WaitForEvent(std::chrono::milliseconds longest); // then all is there that has arrived with it

    int ConnectTimeOut = NetConst::CONNECT_TIME_OUT; // milliseconds

private:
    struct Address;
    static std::vector<Address> Resolve(const std::string& host, int port);
    void Start(std::vector<Address> addresses, platform::Action onSuccess, platform::Action onFail);

    // Worker thread
    void Run(const std::vector<Address>& addresses);
    bool Connect(const Address& address);
    void Exchange();
    void OnReceivedMessage(Bytes frame);
    short WaitFor(short events); // what the socket is ready for; 0 once the connection is dropped
    void Close();

    // Main thread
    platform::Action onSuccess_, onFail_;
    bool successTaken_ = false;

    std::thread worker_;
    int wake_;                          // an event that interrupts the worker's waiting
    std::atomic<bool> dropped_ = false; // the main thread wants no more of it
    std::atomic<bool> over_ = false;    // dropped, or nothing more will be read
    std::atomic<bool> reading_ = false; // more events may follow at once
    FrameCutter cutter_;
    NetEventManager events_;

    std::mutex attemptLock_;
    std::condition_variable attemptEnds_;
    bool attemptEnded_ = false;
    bool handleOutTime_ = false; // the caller has stopped waiting

    std::mutex writeLock_;
    int socket_ = -1;
    Bytes outgoing_; // what the socket hasn't taken yet
};

} // namespace Tessar::Network
