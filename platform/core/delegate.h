#pragma once
// A handler that can be compared, and so removed again.

#include <cstring>
#include <functional>
#include <memory>

#include "platform/core/ref.h"

namespace platform {

template <class> class Delegate;

// Either a free function, a method with its target, or a function object (equal to its own copies only).
// A method of a destroyed target is not called.
template <class R, class... Args> class Delegate<R(Args...)> {
public:
    Delegate(std::nullptr_t = nullptr) {}
    Delegate(R (*function)(Args...)) {
        if (!function) return;
        Store(function);
        call_ = [](const Delegate& d, Args... args) -> R {
            return d.Load<R (*)(Args...)>()(std::forward<Args>(args)...);
        };
    }
    template <class T, class U>
    requires std::is_base_of_v<U, T> Delegate(T* target, R (U::*method)(Args...)) : target_(static_cast<U*>(target)) {
        if constexpr (std::is_base_of_v<Tracked, T>) {
            life_ = static_cast<Tracked*>(target);
            tracked_ = true;
        }
        Store(method);
        call_ = [](const Delegate& d, Args... args) -> R {
            return (static_cast<U*>(d.target_)->*d.Load<R (U::*)(Args...)>())(std::forward<Args>(args)...);
        };
    }
    template <class F>
    requires(!std::is_same_v<std::decay_t<F>, Delegate> && std::is_class_v<std::decay_t<F>> &&
             std::is_invocable_r_v<R, std::decay_t<F>&, Args...>) Delegate(F&& function)
        : object_(std::make_shared<std::function<R(Args...)>>(std::forward<F>(function))) {
        call_ = [](const Delegate& d, Args... args) -> R { return (*d.object_)(std::forward<Args>(args)...); };
    }

    explicit operator bool() const { return call_ != nullptr; }
    R operator()(Args... args) const {
        if (!call_) throw std::bad_function_call();
        if (tracked_ && !life_) {
            if constexpr (std::is_void_v<R>) return;
            else return R{};
        }
        Delegate copy = *this; // the handler may replace the very member that holds it
        return copy.call_(copy, std::forward<Args>(args)...);
    }
    bool operator==(const Delegate& o) const {
        return call_ == o.call_ && target_ == o.target_ && object_ == o.object_ &&
               !std::memcmp(method_, o.method_, sizeof method_);
    }

private:
    template <class M> void Store(M method) {
        static_assert(sizeof method <= sizeof method_);
        std::memcpy(method_, &method, sizeof method);
    }
    template <class M> M Load() const {
        M method;
        std::memcpy(&method, method_, sizeof method);
        return method;
    }

    R (*call_)(const Delegate&, Args...) = nullptr;
    void* target_ = nullptr;
    Ref<Tracked> life_; // of the target, when it is a tracked object
    bool tracked_ = false;
    char method_[2 * sizeof(void*)] = {};
    std::shared_ptr<std::function<R(Args...)>> object_;
};

using Action = Delegate<void()>;

} // namespace platform
