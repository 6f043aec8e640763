#pragma once

#include <map>

#include "platform/scene/component.h"
#include "platform/sequence/sequence.h"

namespace platform {

// Plays a sequence. It has no clock of its own: whoever plays it sets the time and has it evaluated.
class Director : public Component {
public:
    std::vector<SequenceTrack> tracks;

    float time = 0; // seconds; takes effect with the next Evaluate

    void Play();   // with fresh clips, from the present time on
    void Pause();  // only a state to ask for, and to resume from
    void Resume(); // clips within which it stands start once more
    void Stop();
    bool IsPlaying() const { return run_ && !paused_; }
    bool IsPaused() const { return run_ && paused_; }
    void Evaluate(); // brings everything to the present time; paused or not, but not when stopped

    bool HasTrack(std::string_view name) const;
    Ref<SceneObject> Binding(const std::string& track) const;     // null when there is none
    void Bind(const std::string& track, Ref<SceneObject> object); // from the next Play on

    void OnDeactivate() override { Stop(); }
    void OnDestroy() override { Stop(); }
    FIELDS_OF(Director, Component, tracks)

private:
    struct Entry {
        float start, end;
        std::shared_ptr<ClipBehaviour> behaviour;
        bool active = false;
    };
    struct Run {
        std::vector<Entry> clips; // in order of their start
        float lastTime;           // at the last evaluation
    };
    void Advance(Entry& entry, float lastTime);

    std::shared_ptr<Run> run_; // null when stopped. A clip may stop it, and play it anew, while it is evaluated
    bool paused_ = false;
    std::map<std::string, Ref<SceneObject>> bindings_; // by track
};

} // namespace platform
