#pragma once
// Routines: functions that a component runs over several frames.
//
//     Routine Shoot(int shots) {              // arguments by value; never a capturing lambda
//         while (shots-- > 0) {
//             Fire();
//             co_await Seconds{0.2f};         // a wait is a statement of its own: GCC 12 miscompiles others
//         }
//     }
//     StartRoutine(Shoot(3));

#include <coroutine>
#include <cstdint>
#include <exception>
#include <utility>

namespace platform {

class Component;

struct Seconds {
    float seconds;
}; // of scaled game time; 0 still resumes in a later frame
struct NextFrame {};

using RoutineId = uint64_t; // 0 is none

class [[nodiscard]] Routine {
public:
    struct promise_type {
        double wakeTime = 0; // scaled game time
        std::exception_ptr exception;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { exception = std::current_exception(); }
        std::suspend_always await_transform(Seconds wait);
        std::suspend_always await_transform(NextFrame);
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& o) noexcept : handle_(std::exchange(o.handle_, {})) {}
    Routine& operator=(Routine&& o) noexcept {
        std::swap(handle_, o.handle_);
        return *this;
    }
    ~Routine() {
        if (handle_) handle_.destroy();
    }

private:
    friend struct Routines;
    explicit Routine(Handle handle) : handle_(handle) {}
    Handle handle_;
};

// All running routines. For Component and the engine; game code uses Component::StartRoutine.
struct Routines {
    static RoutineId Start(Component& owner, Routine routine);
    static void Stop(Component& owner, RoutineId id); // 0 stops all of the owner
    static void Resume();                             // those that are due in this frame
    static void Sweep();                              // releases ended ones; before the frame's bin is emptied
    static void Reset();
};

} // namespace platform
