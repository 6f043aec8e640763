/*
 * Plays the clips of all tracks against a time that is set from outside. Play builds a run, a
 * sorted list of clips with fresh behaviours; Evaluate walks it and has Advance start, update and
 * end them. A behaviour may stop or replay the sequence from within a call, so the walks keep
 * their own reference to the run, and Evaluate and Resume give up once run_ is another.
 */
#include "platform/sequence/director.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/scene/object.h"

namespace platform {

void Director::Play() {
    Stop();
    auto run = std::make_shared<Run>();
    for (auto& track : tracks) {
        auto place = track.object.empty() ? nullptr : transform()->Find(track.object);
        if (!place && !track.object.empty())
            log::Error("{}: there is no \"{}\" to move", gameObject()->name(), track.object);
        // A path that leads nowhere falls back on the binding by name, as a track without a path
        // does.
        auto object = place ? place->gameObject() : Binding(track.name);
        for (auto& clip : track.clips) {
            if (!clip) continue; // told by the reader
            auto behaviour = clip->CreateBehaviour();
            behaviour->director = this;
            behaviour->object = object;
            run->clips.push_back({clip->start, clip->start + clip->length, std::move(behaviour)});
        }
    }
    std::ranges::stable_sort(run->clips, {}, &Entry::start);
    // Lies before any start from 0 on. Played from time 3 it is -1, so a clip from 0 to 2 counts
    // as passed and still has its effect in the first Evaluate.
    run->lastTime = std::min(time, 0.0f) - 1;
    paused_ = false;
    run_ = std::move(run);
}

void Director::Pause() { paused_ = true; }

void Director::Resume() {
    if (!IsPaused()) return;
    paused_ = false;
    auto run = run_;
    for (auto& entry : run->clips) {
        if (run != run_) return;
        if (entry.active) Guarded("a clip's start", [&] { entry.behaviour->OnStart(); });
    }
}

void Director::Stop() {
    // Cleared first, so an OnEnd that calls Stop again finds nothing to stop.
    auto run = std::exchange(run_, nullptr);
    if (!run) return;
    for (auto& entry : run->clips)
        if (std::exchange(entry.active, false)) Guarded("a clip's end", [&] { entry.behaviour->OnEnd(); });
}

void Director::Evaluate() {
    auto run = run_;
    if (!run) return;
    float last = std::exchange(run->lastTime, time);
    for (auto& entry : run->clips) {
        if (run != run_) return;
        Advance(entry, last);
    }
}

void Director::Advance(Entry& entry, float lastTime) {
    auto run = run_;
    auto behaviour = entry.behaviour;
    // The end is exclusive: a clip at 2 without length is never within, but a step from 1.9 to 2.1
    // passes it, and it starts and ends in this one call.
    bool within = entry.start <= time && time < entry.end;
    bool passed = lastTime < entry.start && entry.end <= time; // in a single step
    if (!entry.active && (within || passed)) {
        // Set before the call, so that a Stop from inside OnStart still brings the OnEnd.
        entry.active = true;
        Guarded("a clip's start", [&] { behaviour->OnStart(); });
        if (run != run_) return;
    }
    if (!entry.active) return;
    // A step from 1.98 to 2.02 gives a clip from 0 to 2 exactly 2 as its last frame; time set back
    // before the start gives 0.
    Guarded("a clip", [&] { behaviour->OnFrame(std::clamp(time, entry.start, entry.end) - entry.start); });
    if (run != run_ || within) return;
    entry.active = false;
    Guarded("a clip's end", [&] { behaviour->OnEnd(); });
}

bool Director::HasTrack(std::string_view name) const {
    return std::ranges::find(tracks, name, &SequenceTrack::name) != tracks.end();
}

Ref<SceneObject> Director::Binding(const std::string& track) const {
    auto found = bindings_.find(track);
    return found == bindings_.end() ? nullptr : found->second;
}

void Director::Bind(const std::string& track, Ref<SceneObject> object) { bindings_[track] = object; }

} // namespace platform

RECORD(platform::SequenceClip)
RECORD(platform::SequenceTrack)
RECORD(platform::Director)
