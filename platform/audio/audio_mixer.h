#pragma once

#include <map>

#include "platform/assets/asset.h"

namespace platform {

struct AudioParameter {
    std::string name;
    float decibels = 0; // at the start
    FIELDS(AudioParameter, name, decibels)
};

// The volumes that can be set by name. Its knobs stay where they are turned for as long as the game runs.
struct AudioMixer : Asset {
    std::vector<AudioParameter> parameters;

    void SetVolume(std::string_view parameter, float decibels) const; // one it doesn't have: a logged error
    float Volume(std::string_view parameter) const;                   // decibels; 0 for one that it doesn't have

    FIELDS_OF(AudioMixer, Asset, parameters)

private:
    mutable std::map<std::string, float, std::less<>> turned_;
};

// What sources play through, to be louder or softer together.
struct AudioGroup {
    AssetRef<AudioMixer> mixer;
    std::string volume; // the parameter that counts for this group
    FIELDS(AudioGroup, mixer, volume)
};

} // namespace platform
