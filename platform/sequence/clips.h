#pragma once
// The general kinds of clips. Times in curves are seconds from the clip's start.

#include "platform/animation/curve.h"
#include "platform/audio/audio_clip.h"
#include "platform/sequence/sequence.h"

namespace platform {

// Moves the track's object. One with an animator runs where it goes: its parameter "Speed" is 1 on the way, else 0.
struct MoveClip : SequenceClip {
    VectorCurve position; // local
    VectorCurve rotation; // Euler angles; without it the object faces the way that it goes
    std::shared_ptr<ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(MoveClip, SequenceClip, position, rotation)
};

// Has the object's animator, or the first one below it, change to a state.
struct StateClip : SequenceClip {
    std::string state;
    std::string parameter; // set to true as well, for states that last only while it is
    std::shared_ptr<ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(StateClip, SequenceClip, state, parameter)
};

// The object is active during the clip, and not after it.
struct ActiveClip : SequenceClip {
    std::shared_ptr<ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(ActiveClip, SequenceClip)
};

// Plays a sound with the object's audio source.
struct SoundClip : SequenceClip {
    AssetRef<AudioClip> clip;
    std::shared_ptr<ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(SoundClip, SequenceClip, clip)
};

// What the camera sees during the clip. The track is bound to a camera driver. Places are local to the director.
struct CameraShot : SequenceClip {
    VectorCurve position, lookAt;
    Curve fieldOfView{{{0, 30}}}; // vertical, degrees
    float blend = 0;              // seconds in which the picture glides here from the last one; 0 cuts
    std::shared_ptr<ClipBehaviour> CreateBehaviour() const override;
    FIELDS_OF(CameraShot, SequenceClip, position, lookAt, fieldOfView, blend)
};

} // namespace platform
