#pragma once
// Tweens bring a value to its goal over some time, by themselves:
//
//     tween::MoveLocal(door, openPosition, 0.2f);
//     tween::Scale(icon, 1.2f, 0.5f).SetLoops(tween::Endless, Loop::YoYo);
//     tween::Sequence()
//         .Wait(2)
//         .Append(tween::Scale(tip, 1, 0.2f).SetEase(Ease::InOutQuad))
//         .Call({this, &Panel::Ready});
//
// They run on scaled game time unless told otherwise, whether their object is active or not, and end silently when it
// is destroyed.

#include <functional>

#include "platform/core/delegate.h"
#include "platform/scene/object.h"
#include "platform/tween/between.h"
#include "platform/tween/ease.h"

namespace platform {

class RectTransform;
struct TweenState;
namespace tween {
class Sequence;
}

enum class Loop { Restart, YoYo };

// Leads to a running tween. An ended one, and one that never was, takes every call without effect.
class Tween {
public:
    Tween(std::nullptr_t = nullptr) {}
    explicit operator bool() const { return static_cast<bool>(state_); } // still running

    Tween SetEase(Ease ease);                              // linear unless set
    Tween SetDelay(float seconds);                         // before it begins
    Tween SetLoops(int passes, Loop loop = Loop::Restart); // tween::Endless: until it is killed
    Tween SetUnscaled();                                   // goes on while game time is held
    Tween OnComplete(Action action);                       // replaces an earlier one

    // With `complete` the goal is reached at once, and what was still to come happens.
    // An endless yo-yo goes back to where it began.
    void Kill(bool complete = false);

protected:
    friend struct TweenState;
    friend class tween::Sequence;
    explicit Tween(Ref<TweenState> state) : state_(state) {}
    Ref<TweenState> state_;
};

} // namespace platform

namespace platform::tween {

inline constexpr int Endless = -1;

// Tweens one after the other or together. Each takes the value that it starts from when its turn comes. A part whose
// object is destroyed is left out; when that goes for all parts that have one, the sequence ends.
class Sequence : public Tween {
public:
    Sequence();
    Sequence& Append(Tween tween); // when all before it are over
    Sequence& Join(Tween tween);   // together with the one appended last
    Sequence& Wait(float seconds);
    Sequence& Call(Action action);

private:
    Sequence& Add(Tween part, bool together);
};

Tween Delay(float seconds, Action action);
Tween Delay(Ref<Tracked> target, float seconds, Action action); // not if the target is gone by then

Tween Move(Ref<Transform> target, Vector3 to, float seconds); // in the world
Tween MoveLocal(Ref<Transform> target, Vector3 to, float seconds);
enum class Axis { X, Y, Z };
Tween MoveLocal(Ref<Transform> target, Axis axis, float to, float seconds); // leaves the other two alone
Tween Scale(Ref<Transform> target, Vector3 to, float seconds);
inline Tween Scale(Ref<Transform> target, float to, float seconds) { return Scale(target, Vector3(to), seconds); }

Tween MoveAnchored(Ref<RectTransform> target, Vector2 to, float seconds); // within the user interface
Tween MoveAnchored(Ref<RectTransform> target, Axis axis, float to, float seconds);

// Any value: `get` and `set` are members of the target, or functions that take it.
//     tween::To(rect, &RectTransform::sizeDelta, &RectTransform::SetSizeDelta, {300, 240}, 0.5f);
template <class T, class Get, class Set>
Tween To(Ref<T> target, Get get, Set set, std::remove_cvref_t<std::invoke_result_t<Get&, T&>> to, float seconds);

// Any plain data member: tween::To(group, &CanvasGroup::alpha, 0, 1)
template <class T, class C, class V>
requires std::is_base_of_v<C, T> Tween To(Ref<T> target, V C::*member, std::type_identity_t<V> to, float seconds) {
    return To(
        target, member, [member](T& t, V value) { t.*member = value; }, to, seconds);
}

// For all that have a `color`, such as pictures, texts and meshes.
template <class T> Tween Color(Ref<T> target, platform::Color to, float seconds) {
    return To(target, &T::color, to, seconds);
}
template <class T> Tween Fade(Ref<T> target, float opacity, float seconds) { // leaves the colour itself alone
    return To(
        target, [](T& t) { return t.color.a; }, [](T& t, float a) { t.color.a = a; }, opacity, seconds);
}

// Ends all that belong to an object, whether they lead to the object itself or to a component of it. A sequence belongs
// to the objects of all its parts.
void Kill(Ref<Tracked> target, bool complete = false);
void KillAll(bool complete = false);

// For the engine.
void Step();
void Reset();

} // namespace platform::tween

// ---- how a value tween is made

namespace platform {

struct TweenState : Tracked {
    float seconds, delay = 0;
    int passes = 1; // tween::Endless: no end
    Loop loop = Loop::Restart;
    Ease ease = Ease::Linear;
    bool unscaled = false;
    bool stopped = false; // killed without completing, maybe by one of its own actions
    Action done;

    explicit TweenState(float seconds) : seconds(seconds) {}
    TweenState(Ref<Tracked> target, float seconds); // ends with its target
    static Tween Start(TweenState* state);          // takes over the state

    virtual void Begin() {}      // notes where the value stands
    virtual void Apply(float) {} // how far it has come, from 0 to 1
    virtual void NextPass() {}
    virtual bool HasTarget() const { return subject_ != 0; }
    virtual bool Gone() const { return HasTarget() && !target_; }
    virtual bool BelongsTo(uint64_t id) const { return subject_ == id; }

    double TotalSeconds() const { return delay + static_cast<double>(seconds) * passes; }
    bool MoveTo(double time); // counted from its start, delay included; true when that ends it
    void Complete();
    void Finish() const; // runs the completion action
    double Time() const { return time_; }
    void Rewind(); // to run once more, from the same values
    bool Over() const { return over_; }

private:
    void Run(double time);
    Ref<Tracked> target_;
    uint64_t subject_ = 0; // id of the scene object, or of another kind of target
    double time_ = 0;
    int pass_ = 0;
    bool begun_ = false, over_ = false;
};

namespace detail {
template <class T, class V, class Get, class Set> struct ValueTween final : TweenState {
    Ref<T> owner;
    Get get;
    Set set;
    V from{}, to;
    ValueTween(Ref<T> owner, Get get, Set set, V to, float seconds)
        : TweenState(owner, seconds), owner(owner), get(std::move(get)), set(std::move(set)), to(to) {}
    void Begin() override { from = std::invoke(get, *owner); }
    void Apply(float progress) override { std::invoke(set, *owner, Between(from, to, progress)); }
};
} // namespace detail

template <class T, class Get, class Set>
Tween tween::To(Ref<T> target, Get get, Set set, std::remove_cvref_t<std::invoke_result_t<Get&, T&>> to,
                float seconds) {
    return TweenState::Start(
        new detail::ValueTween<T, decltype(to), Get, Set>(target, std::move(get), std::move(set), to, seconds));
}

} // namespace platform
