#pragma once

#include <any>
#include <map>
#include <vector>

#include "platform/core/delegate.h"

namespace Tessar::Event {

enum class EventType { None, HpUpdate, KillMonster, BuffUpdate }; // nobody tells of KillMonster yet

// What happens to one unit, told to whoever asked for it. Some of it has no caller yet.
class EventDispatcher {
public:
    using Handler = platform::Delegate<void(const std::any&)>;

    void Add(EventType type, Handler handler); // a handler added twice runs twice
    void Remove(EventType type);               // all of that type
    void Remove(EventType type, const Handler& handler);
    // Handlers added or removed meanwhile count from the next time on.
    void Execute(EventType type, const std::any& param) const;

private:
    std::map<EventType, std::vector<Handler>> _actions;
};

} // namespace Tessar::Event
