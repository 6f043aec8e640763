#pragma once

#include "platform/audio/audio_clip.h"
#include "platform/audio/audio_mixer.h"
#include "platform/scene/component.h"

namespace platform {

// Plays one clip at a time. It keeps time by the game's unscaled frames, with or without a sound device.
class AudioSource : public Component {
public:
    AssetRef<AudioClip> clip;
    bool loop = false;
    float volume = 1;           // 0 to 1
    bool playAtOnce = false;    // whenever it appears
    bool silentInPause = false; // not heard while game time stands still, such as motors
    AudioGroup output;

    void Play(); // from the beginning; nothing without a clip
    void Stop();
    bool IsPlaying() const { return playing_; }
    float Time() const { return static_cast<float>(time_); } // seconds into the clip

    void OnEnable() override;
    void OnDisable() override { Stop(); }

    FIELDS_OF(AudioSource, Component, clip, loop, volume, playAtOnce, silentInPause, output)

private:
    friend struct AudioSources;
    bool playing_ = false;
    double time_ = 0;
    double length_ = 0;  // of what is playing, whatever `clip` is by now
    uint64_t voice_ = 0; // in the mix
};

// For the engine's audio step.
struct AudioSources {
    static void Advance(float seconds);
};

} // namespace platform
