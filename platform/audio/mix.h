#pragma once
// Adds up what is sounding, on whatever thread the sound device asks from. For the sources.

#include <cstdint>

#include "platform/audio/audio_clip.h"

namespace platform::mix {

bool Heard(); // whether a device or a recording listens; without one there is nothing to start

// Begins as soon as the samples are there. Answers a number for the other calls, never 0.
uint64_t Start(std::shared_future<Samples> samples, bool loop, float gain);
void Set(uint64_t voice, bool loop, float gain);
void Stop(uint64_t voice); // fades out within a moment

} // namespace platform::mix
