/*
 * Starts and ends clips and keeps their time. Play enters a source in `sounding` and starts a
 * voice if something listens; Advance then passes loop and volume on to the mix and counts the
 * time, so clips also end without a device.
 */
#include "platform/audio/audio_source.h"

#include <cmath>

#include "platform/audio/mix.h"
#include "platform/core/time.h"

namespace platform {
namespace {

std::vector<Ref<AudioSource>> sounding; // in order of their start

float Gain(const AudioSource& source) {
    if (source.silentInPause && time::Scale() == 0) return 0;
    float decibels = source.output.mixer ? source.output.mixer->Volume(source.output.volume) : 0;
    // Decibels become a factor: -20 leaves a tenth of the volume.
    return source.volume * std::pow(10.0f, decibels / 20);
}

} // namespace

void AudioSource::Play() {
    Stop();
    auto now = clip.get();
    if (!now || !ActiveAndEnabled()) return;
    playing_ = true;
    length_ = now->Length();
    sounding.push_back(this);
    if (mix::Heard()) voice_ = mix::Start(now->GetSamples(), loop, Gain(*this));
}

void AudioSource::OnEnable() {
    if (playAtOnce) Play();
}

void AudioSource::Stop() {
    if (!playing_) return;
    playing_ = false;
    time_ = 0;
    std::erase(sounding, this);
    if (voice_) mix::Stop(std::exchange(voice_, 0));
}

void AudioSources::Advance(float seconds) {
    std::erase_if(sounding, [&](Ref<AudioSource> source) {
        if (!source) return true; // told to play, but destroyed before it was enabled
        if (source->voice_) mix::Set(source->voice_, source->loop, Gain(*source));
        source->time_ += seconds;
        if (source->time_ < source->length_) return false;
        if (source->loop) {
            // Keeps what ran over the end: 2.1 seconds into a clip of 2 become 0.1.
            source->time_ = std::fmod(source->time_, source->length_);
            return false;
        }
        // What the device still has to play of it, it plays.
        source->playing_ = false;
        source->time_ = 0;
        // The voice isn't stopped, only forgotten; without looping it ends by itself.
        source->voice_ = 0;
        return true;
    });
}

} // namespace platform

RECORD(platform::AudioSource)
