/*
 * A queue under one lock joins two threads: AddEvent appends and wakes, Wait sleeps until
 * something is there, and GetEvent takes without waiting.
 */
#include "net/net_event.h"

namespace Tessar::Network {

void NetEventManager::AddEvent(NetEvent event) {
    {
        std::lock_guard hold(lock_);
        events_.push(std::move(event));
    }
    added_.notify_one();
}

bool NetEventManager::Wait(std::chrono::milliseconds longest) {
    std::unique_lock hold(lock_);
    if (longest.count() == 0) return !events_.empty(); // the system would sleep a moment all the same
    // The condition is checked again after each waking, as a thread may wake without a notice.
    return added_.wait_for(hold, longest, [this] { return !events_.empty(); });
}

std::optional<NetEvent> NetEventManager::GetEvent() {
    std::lock_guard hold(lock_);
    if (events_.empty()) return {};
    std::optional<NetEvent> event(std::move(events_.front()));
    events_.pop();
    return event;
}

} // namespace Tessar::Network
