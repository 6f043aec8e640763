/*
 * Keeps one list of components for each per-frame callback, plus a queue of those still waiting
 * for their start callback. A component enters the lists that its class's callback bits ask for,
 * and is called only while it is alive, running and started. RunStarts sets the started mark for
 * classes that have a start callback, so it has to come before a pass in which new components
 * should take part. The lists hold plain pointers, which Sweep must drop before the dead
 * components are freed.
 */
#include "platform/scene/frame_lists.h"

#include <algorithm>
#include <vector>

#include "platform/core/log.h"

namespace platform {
namespace {

// Sorted by id, that is by creation. Walked as a copy, as callbacks add further ones.
struct List {
    std::vector<Component*> components, pass;

    void Add(Component& component) {
        // Ids decide the place, not the time of adding: with 3, 7 and 9 in the list, 5 goes
        // between 3 and 7.
        auto later = [](const Component* a, const Component* b) { return a->Id() < b->Id(); };
        components.insert(std::ranges::upper_bound(components, &component, later), &component);
    }
    void Sweep() {
        std::erase_if(components, [](auto* component) { return !component->Alive(); });
    }
};

List frames, animations, lateFrames, physicsSteps;
std::vector<Component*> waiting; // for their start callback
Ref<Component> first;

} // namespace

void FrameLists::Add(Component& component) {
    if (component.callbacks_ & Callbacks::Frame) frames.Add(component);
    if (component.callbacks_ & Callbacks::Animate) animations.Add(component);
    if (component.callbacks_ & Callbacks::LateFrame) lateFrames.Add(component);
    if (component.callbacks_ & Callbacks::PhysicsStep) physicsSteps.Add(component);
    // Without a start callback there is nothing to wait for, and Runs would otherwise refuse the
    // component for good.
    if (!(component.callbacks_ & Callbacks::Start)) component.started_ = true;
}

void FrameLists::WaitForStart(Component& component) {
    // The flag keeps a component from standing in the queue twice, which would start it twice.
    if (component.waitsForStart_) return;
    component.waitsForStart_ = true;
    waiting.push_back(&component);
}

void FrameLists::RunStarts() {
    while (!waiting.empty()) { // a start callback may make components, which start at once
        // Taken out of the queue first, as callbacks may push to it while this loop runs.
        auto pass = std::move(waiting);
        waiting.clear();
        for (auto* component : pass) {
            // Cleared even if the start is put off, or WaitForStart would turn the component away
            // later.
            component->waitsForStart_ = false;
            if (!component->Alive() || !component->running_) continue; // waits again when it is switched on
            component->started_ = true;
            Guarded(component->GetRecordType().name, [&] { component->OnStart(); });
        }
    }
}

namespace {
template <class Runs, class Callback> void Run(List& list, Runs runs, Callback callback) {
    // A component that dies or is switched off during the pass stays in the copy, so the check is
    // made just before each call.
    list.pass = list.components;
    for (auto* component : list.pass)
        if (runs(component)) Guarded(component->GetRecordType().name, [&] { callback(component); });
}
} // namespace

bool FrameLists::Runs(const Component* component) {
    return component->Alive() && component->running_ && component->started_;
}

void FrameLists::RunPhysicsSteps() {
    Run(physicsSteps, Runs, [](auto* c) { c->OnPhysicsStep(); });
}

void FrameLists::RunFrames() {
    auto* root = first.get();
    if (root && Runs(root)) Guarded(root->GetRecordType().name, [&] { root->OnFrame(); });
    // The copy is made after the first component's call, so what that call adds can still run in
    // this frame if it has no start to wait for.
    Run(
        frames, [&](auto* c) { return c != root && Runs(c); }, [](auto* c) { c->OnFrame(); });
}

void FrameLists::RunAnimations() {
    Run(animations, Runs, [](auto* c) { c->OnAnimate(); });
}

void FrameLists::RunLateFrames() {
    Run(lateFrames, Runs, [](auto* c) { c->OnLateFrame(); });
}

void FrameLists::Sweep() {
    for (auto* list : {&frames, &animations, &lateFrames, &physicsSteps}) list->Sweep();
    std::erase_if(waiting, [](auto* component) { return !component->Alive(); });
}

void FrameLists::Reset() {
    for (auto* list : {&frames, &animations, &lateFrames, &physicsSteps}) *list = {};
    waiting.clear();
    first = nullptr;
}

void FrameLists::SetFirst(Component& component) { first = &component; }

} // namespace platform
