#pragma once

#include <future>

#include "platform/audio/sound_recipe.h"

namespace platform {

// Sound as numbers: left and right in turn.
struct Samples {
    static constexpr int Rate = 32'000; // pairs a second
    std::vector<int16_t> values;
    size_t Frames() const { return values.size() / 2; }
};

// A tone as it is to sound: when, how high, how long.
struct PlannedTone {
    const Tone* tone;
    size_t start;      // frames
    float pitch;       // of the note, Hz; 1 for a tone that has its own
    float held;        // seconds
    float left, right; // volumes
};

// A sound or a piece of music, whatever its path ends in: the file is a recipe, see sound_recipe.h.
struct AudioClip : Asset {
    std::vector<Tone> tones;
    std::vector<Track> tracks;
    float tempo = 120;       // beats a minute
    bool loops = false;      // its end leads back to its beginning; what still sounds there is heard at the beginning
    float echo = 0;          // seconds between echoes
    float echoVolume = 0.3f; // of each echo compared to the one before
    float loudness = -17;    // of its loudest moment, decibels: all sounds of a kind have much the same

    std::string name() const;                                                    // the path's file without its ending
    float Length() const { return static_cast<float>(frames_) / Samples::Rate; } // seconds
    // Made when first asked for; music on a thread of its own, so that nothing waits for it.
    const std::shared_future<Samples>& GetSamples() const;

    bool Load(std::string_view bytes, ReadContext& context) override;
    AudioClip() = default;
    ~AudioClip() override;
    AudioClip(const AudioClip&) = delete; // the plan leads to its own tones
    FIELDS_OF(AudioClip, Asset, tones, tracks, tempo, loops, echo, echoVolume, loudness)

private:
    size_t frames_ = 0;
    std::vector<PlannedTone> plan_;
    mutable std::shared_future<Samples> samples_;
};

} // namespace platform
