#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <queue>
#include <string>

#include "net/proto_wrapper.h"
#include "platform/core/delegate.h"

namespace Tessar::Network {

enum class NetEventType {
    Connect_Time_Out,
    Connect_Exception,
    Connect_Success,
    Disconnect,
    Exception,
    Message,
};

// Something that happened on a connection.
struct NetEvent {
    NetEventType Type;
    std::string Text{};                    // what went wrong
    std::optional<ProtoWrapper> Message{}; // none when a frame was to be ignored
    platform::Action Action{};             // what the main thread then does; added there
};

// Carries a connection's events from its worker thread to the main thread.
class NetEventManager {
public:
    void AddEvent(NetEvent event);
    std::optional<NetEvent> GetEvent();           // the oldest one
    bool Wait(std::chrono::milliseconds longest); // whether there is one by then

private:
    std::mutex lock_;
    std::condition_variable added_;
    std::queue<NetEvent> events_;
};

} // namespace Tessar::Network
