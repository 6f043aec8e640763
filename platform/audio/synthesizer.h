#pragma once
// From recipes to samples.

#include "platform/audio/audio_clip.h"

namespace platform {

// Lays out when each tone of the clip sounds. Answers the clip's length in frames; problems go to the context.
size_t PlanTones(const AudioClip& clip, std::vector<PlannedTone>& plan, ReadContext& context);

// Everything in the plan together, brought to the clip's loudness.
Samples Synthesize(const AudioClip& clip, const std::vector<PlannedTone>& plan, size_t frames);

int16_t ToSample(float value); // from -1 to 1

// Bends what is louder than half of full scale so that it never passes full scale.
float SoftLimit(float value);

} // namespace platform
