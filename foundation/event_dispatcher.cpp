/*
 * Keeps a list of handlers for each event type and calls them in the order they were added.
 */
#include "foundation/event_dispatcher.h"

#include <algorithm>

namespace Tessar::Event {

void EventDispatcher::Add(EventType type, Handler handler) { _actions[type].push_back(std::move(handler)); }

void EventDispatcher::Remove(EventType type) { _actions.erase(type); }

void EventDispatcher::Remove(EventType type, const Handler& handler) {
    auto& handlers = _actions[type];
    auto found = std::ranges::find(handlers, handler);
    // Only the first match goes, so a handler added twice still runs once.
    if (found != handlers.end()) handlers.erase(found);
}

void EventDispatcher::Execute(EventType type, const std::any& param) const {
    auto handlers = _actions.find(type);
    if (handlers == _actions.end()) return;
    // The copy keeps the loop valid when a handler calls Add or Remove.
    for (auto& handler : std::vector(handlers->second)) handler(param);
}

} // namespace Tessar::Event
