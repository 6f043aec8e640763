#pragma once
// Adds up what is sounding, on whatever thread the sound device asks from. For the sources.

#include <cstdint>
#include <memory>

#include "platform/audio/audio_clip.h"

namespace platform::mix {

bool Heard(); // whether a device or a recording listens; without one there is nothing to start

uint64_t Start(std::shared_ptr<const Samples> samples, bool loop, float gain); // a number for the other calls, not 0
void Set(uint64_t voice, bool loop, float gain);
void Stop(uint64_t voice); // fades out within a moment

} // namespace platform::mix
