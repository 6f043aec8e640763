/*
 * Moves values over time. Step advances the tweens in the list called running; TweenState::Run
 * turns a tween's time into a pass and a part of that pass, eases the part and hands it to Apply.
 * A sequence is itself a tween: it takes its parts out of the list and drives them by its own
 * progress. Actions may start or kill tweens in the middle of a walk through the list, so walks go
 * by index up to a count taken beforehand, and dead entries stay until the end of Step.
 */
#include "platform/tween/tween.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/ui/rect_transform.h"

namespace platform {
namespace {

constexpr double Tolerance = 1e-5; // seconds: ten frames of 0.02 s are to end a tween of 0.2 s

struct Running {
    Own<TweenState> tween;
    int startFrame; // its time counts from the end of this frame
};
std::vector<Running> running; // in order of their start

// A component counts as its scene object, so tweens on different components of one object share a
// subject and are killed together.
uint64_t SubjectOf(const Tracked* target) {
    if (!target) return ~0ull; // belongs to something that is gone already
    auto* component = dynamic_cast<const Component*>(target);
    return component ? component->gameObject()->Id() : target->Id();
}

void End(TweenState& tween, bool complete) {
    if (!tween.Alive()) return;
    // Dead before any action runs, so an action that kills the same tween again has no effect. The
    // entry itself stays in the list for Step to remove.
    tween.MarkDead();
    tween.stopped = !complete;
    if (!complete || tween.Gone()) return;
    tween.Complete();
    tween.Finish();
}

} // namespace

// ---- one tween

TweenState::TweenState(Ref<Tracked> target, float seconds)
    : seconds(seconds), target_(target), subject_(SubjectOf(target.get())) {}

Tween TweenState::Start(TweenState* state) {
    // May move the entries in memory, but not the states that they own. A walk may therefore keep
    // a pointer to a state across an action, but not a reference to an entry.
    running.push_back({Own<TweenState>(state), time::Frame()});
    return Tween(state);
}

void TweenState::Run(double time) {
    time_ = time;
    double since = time - delay;
    // Until the delay is over the target isn't touched. Once begun, a time before the start is
    // applied as progress 0, which a sequence needs on its way back.
    if (since < 0 && !begun_) return;
    if (!begun_) {
        begun_ = true;
        Begin();
    }
    auto goes = [&](int pass, double part) { // on the way back it does the same the other way round
        Apply(Eased(ease, static_cast<float>(loop == Loop::YoYo && pass % 2 ? 1 - part : part)));
    };
    bool endless = passes < 0 && seconds > 0;
    // With no passes, or no length, it is over as soon as the delay has passed, and goes to its
    // end at once.
    over_ = !endless && since >= static_cast<double>(seconds) * std::max(passes, 0) - Tolerance;
    int last = seconds > 0 ? static_cast<int>(std::max(since + Tolerance, 0.0) / seconds) : 0;
    if (!endless) last = std::min(last, std::max(passes, 1) - 1);
    // A long step still finishes each pass that it leaps over. With 0.2 s, 3 passes and since at
    // 0.5, passes 0 and 1 are brought to their ends, then pass 2 to its middle.
    while (pass_ < last) {
        goes(pass_++, 1);
        NextPass();
    }
    pass_ = last;
    // Without length the division is reached only with a negative since; that gives minus
    // infinity, which is clamped to 0.
    goes(last, over_ ? 1 : std::clamp(since / seconds - last, 0.0, 1.0));
}

bool TweenState::MoveTo(double time) {
    bool failed = true;
    Guarded("tween", [&] {
        Run(time);
        failed = false;
    });
    over_ |= failed; // it would fail again in each frame
    // True only for a proper end: a tween that failed is over as well, but its action is not to be
    // called.
    return over_ && !failed;
}

void TweenState::Complete() {
    if (passes >= 0) {
        MoveTo(TotalSeconds());
        return;
    }
    Guarded("tween", [&] {
        if (!begun_) Begin();
        begun_ = true;
        // An endless tween has no last moment, so it takes the end of a pass; for YoYo that is the
        // end of the way back, where it began.
        Apply(loop == Loop::YoYo ? 0 : 1);
    });
}

void TweenState::Finish() const {
    if (done) Guarded("tween", [&] { done(); });
}

// begun_ stays set, so Begin isn't called again and a repeated pass starts from the same values as
// the first.
void TweenState::Rewind() {
    time_ = 0;
    pass_ = 0;
    over_ = false;
}

// ---- the handle

Tween Tween::SetEase(Ease ease) {
    if (state_) state_->ease = ease;
    return *this;
}
// For a part of a sequence, delay and loops have to be set before it is added, because its length
// is read only then.
Tween Tween::SetDelay(float seconds) {
    if (state_) state_->delay = seconds;
    return *this;
}
Tween Tween::SetLoops(int passes, Loop loop) {
    if (state_) {
        state_->passes = passes;
        state_->loop = loop;
    }
    return *this;
}
Tween Tween::SetUnscaled() {
    if (state_) state_->unscaled = true;
    return *this;
}
// Replaces an earlier action. It isn't called when the tween is killed without completion or its
// target is gone.
Tween Tween::OnComplete(Action action) {
    if (state_) state_->done = std::move(action);
    return *this;
}
void Tween::Kill(bool complete) {
    if (auto* state = state_.get()) End(*state, complete);
}

} // namespace platform

namespace platform::tween {

// ---- sequences

namespace {

struct CallState final : TweenState {
    Action action;
    explicit CallState(Action action) : TweenState(0), action(std::move(action)) {}
    // Runs whenever progress is applied, whatever its value. That this happens once per pass is up
    // to the sequence, which skips parts that are over.
    void Apply(float) override {
        if (action) action();
    }
};

struct SequenceState final : TweenState {
    struct Part {
        double start;
        Own<TweenState> tween;
    };
    std::vector<Part> parts; // in order of their start
    double lastStart = 0, at = 0;

    SequenceState() : TweenState(0) {}

    void Add(double start, Own<TweenState> tween) {
        if (tween->passes < 0) {
            log::Error("a tween without end has no place in a sequence");
            tween->passes = 1;
        }
        // Remembered for Join. After a part of 2 s appended at 0, a joined one of 3 s starts at 0
        // too and makes the sequence 3 s long, so the next Append starts at 3.
        lastStart = start;
        seconds = std::max(seconds, static_cast<float>(start + tween->TotalSeconds()));
        parts.push_back({start, std::move(tween)});
    }

    void Apply(float progress) override {
        double to = static_cast<double>(progress) * seconds;
        // An ease that swings over, or the way back of YoYo, can make the time run backwards.
        bool forwards = to >= at;
        at = to;
        if (forwards) {
            // An action may add parts, so the size is read anew each time; stopped ends the walk
            // when an action has killed the sequence.
            for (size_t i = 0; i < parts.size() && !stopped; ++i) {
                auto& tween = *parts[i].tween;
                double time = at - parts[i].start;
                if (time < -Tolerance || tween.Over() || !tween.Alive() || tween.Gone()) continue;
                if (tween.MoveTo(std::max(time, 0.0))) tween.Finish();
            }
        } else {
            // Backwards the last part goes first, so where several move the same value, the
            // earliest has the last word.
            for (size_t i = parts.size(); i-- > 0;) {
                auto& tween = *parts[i].tween;
                double time = at - parts[i].start;
                if (time >= tween.TotalSeconds() || !tween.Alive() || tween.Gone()) continue;
                // Calls and waits have nothing to take back. They are only rewound below, so that
                // they happen again on the next way forwards.
                if (tween.HasTarget()) tween.MoveTo(std::max(time, 0.0));
                if (time <= 0) tween.Rewind();
            }
        }
    }

    void NextPass() override {
        if (loop == Loop::YoYo) return;
        // Otherwise the lower progress of the new pass would look like a way back. Rewinding the
        // parts lets them run again although they were over.
        at = 0;
        for (auto& part : parts) part.tween->Rewind();
    }

    bool HasTarget() const override {
        return std::ranges::any_of(parts, [](auto& part) { return part.tween->HasTarget(); });
    }
    bool Gone() const override {
        // Without any target, as with mere waits and calls, it is never gone; else it goes on
        // until the last target is lost.
        return HasTarget() &&
               std::ranges::all_of(parts, [](auto& part) { return part.tween->Gone() || !part.tween->HasTarget(); });
    }
    bool BelongsTo(uint64_t id) const override {
        // One matching part is enough, so killing by one target ends the whole sequence, with its
        // parts for other targets.
        return std::ranges::any_of(parts, [&](auto& part) { return part.tween->BelongsTo(id); });
    }
};

// A tween that becomes part of a sequence doesn't run by itself any more.
Own<TweenState> Take(const TweenState* state) {
    auto found =
        std::find_if(running.rbegin(), running.rend(), [&](auto& entry) { return entry.tween.get() == state; });
    // Leaves an empty entry behind, which is why the walks test for null. A tween already taken or
    // removed isn't found, and Add then ignores it.
    return found == running.rend() ? nullptr : std::move(found->tween);
}
} // namespace

// Runs from the moment it is made, but Step passes over it in that frame, which leaves time to add
// the parts.
Sequence::Sequence() : Tween(TweenState::Start(new SequenceState)) {}

Sequence& Sequence::Add(Tween part, bool together) {
    auto* state = static_cast<SequenceState*>(state_.get());
    if (auto tween = state ? Take(part.state_.get()) : nullptr)
        state->Add(together ? state->lastStart : state->seconds, std::move(tween));
    return *this;
}
Sequence& Sequence::Append(Tween tween) { return Add(tween, false); }
Sequence& Sequence::Join(Tween tween) { return Add(tween, true); }
Sequence& Sequence::Wait(float seconds) {
    auto* state = static_cast<SequenceState*>(state_.get());
    // Never enters the running list; the sequence owns it from the start. A Join after it begins
    // together with the wait.
    if (state) state->Add(state->seconds, Own<TweenState>(new TweenState(seconds)));
    return *this;
}
Sequence& Sequence::Call(Action action) {
    auto* state = static_cast<SequenceState*>(state_.get());
    if (state) state->Add(state->seconds, Own<TweenState>(new CallState(std::move(action))));
    return *this;
}

// ---- single tweens

Tween Delay(float seconds, Action action) {
    return TweenState::Start(new TweenState(seconds)).OnComplete(std::move(action));
}
// Because of the target, Kill can reach it, and the action is dropped if the target goes first.
Tween Delay(Ref<Tracked> target, float seconds, Action action) {
    return TweenState::Start(new TweenState(target, seconds)).OnComplete(std::move(action));
}

Tween Move(Ref<Transform> target, Vector3 to, float seconds) {
    return To(target, &Transform::position, &Transform::SetPosition, to, seconds);
}
Tween MoveLocal(Ref<Transform> target, Vector3 to, float seconds) {
    return To(target, &Transform::localPosition, &Transform::SetLocalPosition, to, seconds);
}
Tween MoveAnchored(Ref<RectTransform> target, Vector2 to, float seconds) {
    return To(target, &RectTransform::anchoredPosition, &RectTransform::SetAnchoredPosition, to, seconds);
}

namespace {
template <class T, class Get, class Set>
Tween MoveAlong(Axis axis, Ref<T> target, Get get, Set set, float to, float seconds) {
    auto index = static_cast<int>(axis);
    auto setOne = [=](T& t, float value) {
        // Reads the whole position anew at each step and changes one axis, so tweens on x and y of
        // the same target can run side by side.
        auto position = std::invoke(get, t);
        position[index] = value;
        std::invoke(set, t, position);
    };
    return To(
        target, [=](T& t) { return std::invoke(get, t)[index]; }, setOne, to, seconds);
}
} // namespace

Tween MoveLocal(Ref<Transform> target, Axis axis, float to, float seconds) {
    return MoveAlong(axis, target, &Transform::localPosition, &Transform::SetLocalPosition, to, seconds);
}
Tween MoveAnchored(Ref<RectTransform> target, Axis axis, float to, float seconds) {
    return MoveAlong(axis, target, &RectTransform::anchoredPosition, &RectTransform::SetAnchoredPosition, to, seconds);
}
Tween Scale(Ref<Transform> target, Vector3 to, float seconds) {
    return To(target, &Transform::localScale, &Transform::SetLocalScale, to, seconds);
}

// ---- all of them

void Kill(Ref<Tracked> target, bool complete) {
    // A null target would get the same id as tweens that were started for null, and end those.
    if (!target) return;
    auto subject = SubjectOf(target.get());
    for (size_t i = 0, count = running.size(); i < count; ++i)
        if (auto* tween = running[i].tween.get(); tween && tween->Alive() && tween->BelongsTo(subject))
            End(*tween, complete);
}

void KillAll(bool complete) {
    for (size_t i = 0, count = running.size(); i < count; ++i)
        if (auto* tween = running[i].tween.get()) End(*tween, complete);
}

void Step() {
    for (size_t i = 0, count = running.size(); i < count; ++i) { // those that begin meanwhile wait for the next frame
        auto* tween = running[i].tween.get();
        // Skips entries emptied by Take, dead ones, and those started in this frame, whose time
        // has not begun.
        if (!tween || !tween->Alive() || running[i].startFrame == time::Frame()) continue;
        if (tween->Gone()) {
            tween->MarkDead();
            continue;
        }
        float passed = tween->unscaled ? time::UnscaledDelta() : time::Delta();
        if (passed <= 0) continue;
        bool finished = tween->MoveTo(tween->Time() + passed);
        // Applying the value may have killed the tween; then End has already dealt with its
        // action.
        if (!tween->Over() || !tween->Alive()) continue;
        tween->MarkDead();
        if (finished) tween->Finish();
    }
    std::erase_if(running, [](auto& entry) { return !entry.tween || !entry.tween->Alive(); });
}

// Calls no actions. Not to be used from inside one, since a walk would go on by its old count.
void Reset() { running.clear(); }

} // namespace platform::tween
