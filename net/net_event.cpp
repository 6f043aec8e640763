#include "net/net_event.h"

namespace Tessar::Network {

void NetEventManager::AddEvent(NetEvent event) {
    std::lock_guard hold(lock_);
    events_.push(std::move(event));
}

std::optional<NetEvent> NetEventManager::GetEvent() {
    std::lock_guard hold(lock_);
    if (events_.empty()) return {};
    std::optional<NetEvent> event(std::move(events_.front()));
    events_.pop();
    return event;
}

} // namespace Tessar::Network
