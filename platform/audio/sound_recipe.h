#pragma once
// How sounds are written down. A pistol shot is a few tones at once:
//
//     {"tones": [{"wave": "Noise", "length": 0.08, "lowpass": [6000, 900]},
//                {"pitch": [190, 70], "length": 0.12, "volume": 0.8}]}
//
// Music is made of tracks, each an instrument and its notes, step by step:
//
//     {"loops": true, "tempo": 90, "tracks": [
//         {"instrument": "AudioClip/Instruments/Piano.asset", "step": 0.5, "phrases": ["2x A3 - E4 . C4+E4 . . ."]}]}

#include "platform/assets/asset.h"

namespace platform {

enum class Wave { Sine, Triangle, Square, Saw, Noise };
ENUM_NAMES(Wave, Sine, Triangle, Square, Saw, Noise)

// One voice of a sound. Lists glide evenly from value to value over the length.
struct Tone {
    Wave wave = Wave::Sine;
    std::vector<float> pitch;   // Hz; in an instrument times the note's pitch, 1 when left out
    float delay = 0;            // seconds until it begins
    float length = 0.2f;        // seconds in which it dies away
    float attack = 0.003f;      // seconds until it is at its loudest
    float sustain = 0;          // the part, 0 to 1, that doesn't die away but sounds as long as the note is held
    float release = 0.02f;      // seconds to fall silent at its end
    float vibrato = 0;          // half tones up and down
    float vibratoSpeed = 5;     // times a second
    std::vector<float> lowpass; // Hz; what lies above is dampened
    float highpass = 0;         // Hz; what lies below is dampened
    float volume = 1;
    FIELDS(Tone, wave, pitch, delay, length, attack, sustain, release, vibrato, vibratoSpeed, lowpass, highpass, volume)
};

// The tones that each note of a track sets off.
struct Instrument : Asset {
    std::vector<Tone> tones;
    FIELDS_OF(Instrument, Asset, tones)
};

// A phrase is a row of steps with blanks between them: a note as "C4", "F#3" or "Bb2", several at once as "C4+E4+G4",
// "x" plays the instrument at its own pitch (drums), "-" holds the last note on, "." is a rest. "4x" at the beginning
// plays the phrase four times. Tracks that are shorter than the longest one start again.
struct Track {
    AssetRef<Instrument> instrument;
    float step = 1; // beats
    float volume = 1;
    float pan = 0; // -1 left, 1 right
    std::vector<std::string> phrases;
    FIELDS(Track, instrument, step, volume, pan, phrases)
};

} // namespace platform
