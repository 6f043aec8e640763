/*
 * Looks volumes up by name: a value set while the game runs comes before the one the mixer was
 * read with.
 */
#include "platform/audio/audio_mixer.h"

#include <algorithm>

#include "platform/core/log.h"

namespace platform {

void AudioMixer::SetVolume(std::string_view parameter, float decibels) const {
    if (std::ranges::find(parameters, parameter, &AudioParameter::name) != parameters.end())
        turned_[std::string(parameter)] = decibels;
    else log::Error("the mixer {} has no parameter \"{}\"", path, parameter);
}

float AudioMixer::Volume(std::string_view parameter) const {
    // Only parameters that were set are in turned_, so the others keep their starting decibels.
    if (auto now = turned_.find(parameter); now != turned_.end()) return now->second;
    auto known = std::ranges::find(parameters, parameter, &AudioParameter::name);
    return known == parameters.end() ? 0 : known->decibels;
}

} // namespace platform

RECORD(platform::AudioParameter)
RECORD(platform::AudioMixer)
RECORD(platform::AudioGroup)
