#include "platform/scene/routine.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/component.h"

namespace platform {
namespace {

struct Entry {
    Component* owner;
    RoutineId id;
    Routine routine;
    int startedOrResumed; // frame
    bool onStack = false, ended = false;
};

std::vector<std::unique_ptr<Entry>> entries; // in order of their start
RoutineId lastId = 0;

} // namespace

std::suspend_always Routine::promise_type::await_transform(Seconds wait) {
    // What is left of this frame after the last wait counts towards this one, so that long frames lose nothing.
    bool dueInThisFrame = wakeTime > time::Exact() - time::Delta();
    wakeTime = (dueInThisFrame ? wakeTime : time::Exact()) + wait.seconds;
    return {};
}
std::suspend_always Routine::promise_type::await_transform(NextFrame) {
    wakeTime = 0;
    return {};
}

namespace {
void Run(Entry& entry, Routine::Handle handle) {
    entry.startedOrResumed = time::Frame();
    entry.onStack = true;
    handle.resume();
    entry.onStack = false;
    if (!handle.done()) return;
    entry.ended = true;
    if (auto exception = handle.promise().exception)
        Guarded(entry.owner->GetRecordType().name, [&] { std::rethrow_exception(exception); });
}
} // namespace

RoutineId Routines::Start(Component& owner, Routine routine) {
    auto id = ++lastId;
    auto handle = routine.handle_;
    entries.push_back(std::make_unique<Entry>(Entry{&owner, id, std::move(routine), 0}));
    auto& entry = *entries.back();
    ++owner.routines_;
    Run(entry, handle);
    return entry.ended ? 0 : id;
}

void Routines::Stop(Component& owner, RoutineId id) {
    if (!owner.routines_) return;
    for (auto& entry : entries)
        if (entry->owner == &owner && (id == 0 || entry->id == id)) entry->ended = true;
}

void Routines::Resume() {
    auto count = entries.size(); // those started meanwhile wait for a later frame
    for (size_t i = 0; i < count; ++i) {
        auto& entry = *entries[i];
        if (entry.ended || !entry.owner->Alive() || entry.startedOrResumed == time::Frame()) continue;
        auto handle = entry.routine.handle_;
        if (handle.promise().wakeTime <= time::Exact()) Run(entry, handle);
    }
}

void Routines::Sweep() {
    std::vector<std::unique_ptr<Entry>> ended;
    do {
        ended.clear(); // their locals may stop and start others while they go
        for (auto& entry : entries) {
            entry->ended |= !entry->owner->Alive(); // whoever began it was destroyed by then
            if (!entry->ended || entry->onStack) continue;
            --entry->owner->routines_;
            ended.push_back(std::move(entry));
        }
        std::erase(entries, nullptr);
    } while (!ended.empty());
}

void Routines::Reset() {
    for (auto& entry : entries) entry->ended = true;
    Sweep();
}

} // namespace platform
