/*
 * Adds all running voices up to one stereo stream, for the sound device or for a WAV file. The
 * sources start, change and stop voices through the mix functions, while Mix moves the voices on
 * and marks the finished ones; it runs on the device's thread, or within Update when recording.
 * Both sides meet in the list of voices, which the mutex guards. Update belongs in every frame, as
 * it also advances the sources and removes finished voices.
 */
#include "platform/audio/audio.h"

#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <mutex>
#include <utility>

#include "platform/audio/audio_source.h"
#include "platform/audio/mix.h"
#include "platform/audio/synthesizer.h"
#include "platform/audio/wav.h"
#include "platform/core/log.h"
#include "platform/window/window.h"

namespace platform {
namespace {

constexpr int BlockFrames = 512; // volumes change smoothly over one block

// `gain` is what is heard now, `target` what it reaches by the end of the next block. A voice that
// is done is skipped by Mix and stays in the list until Update erases it.
struct Voice {
    uint64_t id;
    std::shared_future<Samples> samples;
    bool loop;
    float gain, target;
    size_t at = 0; // frame
    bool stopping = false, done = false;
};

// Holds the whole mix just below full scale: turns it down quickly when it gets too loud, and up again slowly.
struct Limiter {
    static constexpr float Ceiling = 0.7f;
    float level = 0;
    void Apply(float& left, float& right) {
        constexpr float Attack = 0.05f, Release = 1.0f / (0.3f * Samples::Rate);
        float peak = std::max(std::abs(left), std::abs(right));
        // Per frame the level closes a twentieth of the gap to a louder peak, but only 1/9600 of
        // the gap to a softer one, which is about 0.3 seconds to recover.
        level += (peak - level) * (peak > level ? Attack : Release);
        // A level of 1.4 gives a gain of 0.5. Peaks that the level hasn't caught up with yet are
        // bent below 1 by SoftLimit.
        float gain = level > Ceiling ? Ceiling / level : 1;
        left = SoftLimit(left * gain);
        right = SoftLimit(right * gain);
    }
};

// Shared with the device's thread: only touched under the lock.
std::mutex mutex;
std::vector<Voice> voices;
Limiter limiter;

SDL_AudioDeviceID device = 0;
std::unique_ptr<WavFile> recording;
double recordedSeconds = 0; // asked for

void AddVoice(Voice& voice, float* out, int frames) {
    // The device's thread must not wait for samples in the making. Until they are there the voice
    // is silent and keeps its place at the beginning; if it is stopped before that, it is done at
    // once.
    if (voice.samples.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        voice.done = voice.stopping;
        return;
    }
    auto& samples = voice.samples.get();
    auto& values = samples.values;
    float step = (voice.target - voice.gain) / static_cast<float>(frames);
    for (int i = 0; i < frames && !voice.done; ++i) {
        voice.gain += step;
        out[i * 2] += static_cast<float>(values[voice.at * 2]) * voice.gain / 32768;
        out[i * 2 + 1] += static_cast<float>(values[voice.at * 2 + 1]) * voice.gain / 32768;
        if (++voice.at < samples.Frames()) continue;
        voice.at = 0;
        voice.done = !voice.loop;
    }
    // Set exactly, so that rounding in the many small steps doesn't add up.
    voice.gain = voice.target;
    // A stopped voice had this one block to fade to 0, at 512 frames about 16 milliseconds.
    voice.done |= voice.stopping;
}

// Goes block by block whatever length is asked for: 1000 frames become 512 and 488. The buffer has
// to be cleared first because voices add to it, and the limiter needs their finished sum.
void Mix(float* out, int frames) {
    std::lock_guard lock(mutex);
    std::fill_n(out, frames * 2, 0.0f);
    for (int begin = 0; begin < frames; begin += BlockFrames)
        for (auto& voice : voices)
            if (!voice.done) AddVoice(voice, out + begin * 2, std::min(BlockFrames, frames - begin));
    for (int i = 0; i < frames; ++i) limiter.Apply(out[i * 2], out[i * 2 + 1]);
}

void RecordMix(float seconds) {
    recordedSeconds += seconds;
    // The total is rounded, not each share, so that the file never drifts from the game's time:
    // frames of 1/60 second write 533, 534 and 533 pairs, together 1600.
    auto until = std::llround(recordedSeconds * Samples::Rate);
    auto frames = static_cast<int>(until - static_cast<int64_t>(recording->Frames()));
    std::vector<float> mixed(static_cast<size_t>(frames) * 2);
    Mix(mixed.data(), frames);
    std::vector<int16_t> values(mixed.size());
    std::ranges::transform(mixed, values.begin(), ToSample);
    recording->Write(values);
}

// Does nothing for a voice that has ended and been erased, so a source may hold on to an old
// number.
template <class F> void WithVoice(uint64_t id, F&& change) {
    std::lock_guard lock(mutex);
    for (auto& voice : voices)
        if (voice.id == id) change(voice);
}

} // namespace
} // namespace platform

namespace platform::mix {

bool Heard() { return device != 0 || recording != nullptr; }

uint64_t Start(std::shared_future<Samples> samples, bool loop, float gain) {
    if (recording) samples.wait(); // a recording is the same each time
    static uint64_t last = 0;
    std::lock_guard lock(mutex);
    // Gain and target begin equal, so there is no fade at the start. Counting up first keeps 0
    // free, which means "no voice" to the sources.
    voices.push_back({++last, std::move(samples), loop, gain, gain});
    return last;
}

void Set(uint64_t id, bool loop, float gain) {
    WithVoice(id, [&](Voice& voice) {
        voice.loop = loop;
        // A late change of volume must not bring back a voice that is fading out.
        if (!voice.stopping) voice.target = gain;
    });
}

void Stop(uint64_t id) {
    WithVoice(id, [](Voice& voice) {
        voice.target = 0;
        voice.stopping = true;
    });
}

} // namespace platform::mix

namespace platform::audio {

bool OpenDevice() {
    if (device) return true;
    SDL_AudioSpec wanted{};
    wanted.freq = Samples::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = BlockFrames;
    wanted.callback = [](void*, Uint8* out, int bytes) {
        Mix(reinterpret_cast<float*>(out), bytes / static_cast<int>(2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        // No deviation from `wanted` is allowed, so SDL converts where needed and Mix can count on
        // stereo floats at Samples::Rate.
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (!device) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    // SDL opens a device paused.
    if (device) SDL_PauseAudioDevice(device, 0);
    else log::Warning("no sound: {}", SDL_GetError());
    return device != 0;
}

bool Record(const std::filesystem::path& wavFile) {
    recordedSeconds = 0;
    recording = std::make_unique<WavFile>(wavFile);
    return recording->Good() || EndRecord();
}

bool EndRecord() {
    // Without a recording there is nothing to finish, and the answer is true.
    auto ended = std::exchange(recording, nullptr);
    return !ended || ended->Finish();
}

void Update(float unscaledSeconds) {
    if (device) { // in the background the game is silent, and goes on where it was
        SDL_PauseAudioDevice(device, !window::HasFocus());
        if (!window::HasFocus()) return;
    }
    if (recording) RecordMix(unscaledSeconds);
    AudioSources::Advance(unscaledSeconds);
    // Locked only now: Advance takes the same mutex through mix::Set, and a thread can't lock a
    // std::mutex twice.
    std::lock_guard lock(mutex);
    std::erase_if(voices, [](auto& voice) { return voice.done; });
}

void Reset() {
    // The device goes first. Once it is closed its callback no longer runs, and the voices can be
    // cleared without the lock.
    if (device) {
        SDL_CloseAudioDevice(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        device = 0;
    }
    recording = nullptr;
    voices.clear();
    limiter = {};
}

} // namespace platform::audio
