/*
 * Completes clips after their fields are read and moves a playhead through them. OnRead settles
 * the length and the order of events, and Playhead relies on both. Advance hands out one event at
 * a time, so it is called again with the same variable until it returns null. CallMethods runs a
 * method by name on an object's components.
 */
#include "platform/animation/clip.h"

#include <cmath>

#include "platform/core/log.h"
#include "platform/scene/object.h"

namespace platform {
namespace {

constexpr double Tolerance = 1e-5; // seconds: frames don't add up exactly

bool SomeClassHas(std::string_view method) {
    for (auto* type : AllRecordTypes())
        for (; type; type = type->base)
            for (auto& own : type->methods)
                if (own.name == method) return true;
    return false;
}

} // namespace

void AnimationClip::OnRead(ReadContext& context) {
    if (name.empty()) {
        auto start = path.rfind('/') + 1;
        name = path.substr(start, path.rfind('.') - start);
    }
    float last = 0;
    auto take = [&](auto& curve) {
        last = std::max(last, curve.LastTime());
        for (auto& key : curve.keys)
            if (key.ease == Ease::Default) key.ease = ease;
    };
    for (auto& part : parts) {
        take(part.position);
        take(part.offset);
        take(part.rotation);
        take(part.scale);
        take(part.active);
        take(part.color);
        for (auto& field : part.fields) take(field.value);
    }
    std::ranges::stable_sort(events, {}, &ClipEvent::time);
    if (!events.empty()) last = std::max(last, events.back().time);
    if (length <= 0) length = over ? over->length : last;
    if (last > length) context.Problem(fmt::format("keys or events lie behind the end at {} s", length));
    // Done after the loop above, so this clip's ease doesn't reach the keys taken from `over`. The
    // events of `over` are not taken.
    if (over) parts.insert(parts.begin(), over->parts.begin(), over->parts.end());
    for (auto& event : events)
        if (!SomeClassHas(event.call))
            context.Problem(fmt::format("no component has a method \"{}\" for clips", event.call));
}

Playhead::Playhead(std::shared_ptr<const AnimationClip> clip, float normalizedTime) : clip_(std::move(clip)) {
    if (!clip_ || !(normalizedTime > 0)) return;
    // In a loop 2.25 means 2 passes and a quarter of the third; otherwise it is cut to 1, the end.
    passes_ = Loops() ? static_cast<int>(normalizedTime) : 0;
    time_ = static_cast<double>(std::min(normalizedTime - static_cast<float>(passes_), 1.0f)) * Length();
    while (nextEvent_ < clip_->events.size() && clip_->events[nextEvent_].time <= time_ + Tolerance) ++nextEvent_;
}

// A loop of length 0 would use up no time in Advance, which would then go round forever.
bool Playhead::Loops() const { return clip_ && clip_->loop && clip_->length > 0.001f; }
bool Playhead::Over() const { return !Loops() && time_ >= Length() - Tolerance; }
float Playhead::Seconds() const { return static_cast<float>(time_); }
// Over is true without a clip and at length 0, so the division never meets a zero.
float Playhead::NormalizedTime() const { return Over() ? 1 : static_cast<float>(passes_ + time_ / Length()); }

// In a loop of 0.6 s with an event at 0.2, going 0.4 s on from 0.5 passes the end with 0.3 left
// and returns the event with 0.1 left; the next call comes to rest at 0.3.
const ClipEvent* Playhead::Advance(double& seconds) {
    while (clip_) {
        bool hasEvent = nextEvent_ < clip_->events.size();
        double stop = hasEvent ? clip_->events[nextEvent_].time : Length();
        if (time_ + seconds < stop - Tolerance) break;
        // The tolerance lets a stop count slightly early, which would otherwise leave a negative
        // rest.
        seconds = std::max(time_ + seconds - stop, 0.0);
        time_ = stop;
        if (hasEvent) return &clip_->events[nextEvent_++];
        if (!Loops()) return nullptr;
        ++passes_;
        time_ = 0;
        nextEvent_ = 0;
    }
    time_ += seconds;
    seconds = 0;
    return nullptr;
}

void CallMethods(SceneObject& object, const std::string& method) {
    for (auto& component : object.GetComponents<Component>()) {
        if (!component) continue; // destroyed by one before
        auto& type = component->GetRecordType();
        Guarded(type.name, [&] { type.Call(component->RecordAddress(), method); });
    }
}

} // namespace platform

RECORD(platform::ClipEvent)
RECORD(platform::ClipField)
RECORD(platform::ClipPart)
RECORD(platform::AnimationClip)
