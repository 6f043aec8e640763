/*
 * Turns sound recipes into samples in two steps. PlanTones checks the recipe, lays the notes of
 * all tracks out in time and answers the length in frames; Synthesize then renders the planned
 * tones, adds them into one stereo mix, puts echoes on it and brings it to the wanted loudness.
 * The plan points into the tones of the clip and its instruments, so these must not move or change
 * in between. Times are counted in frames, while the mix holds two values for each, left before
 * right.
 */
#include "platform/audio/synthesizer.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <map>
#include <sstream>

namespace platform {
namespace {

constexpr float Rate = Samples::Rate;
constexpr float Silence = 0.01f; // what is softer than this part of the beginning is not heard

// ---- reading notes

struct Note {
    // `step` is where the note begins, `steps` how long it is held.
    int step, steps;
    std::vector<float> pitches; // Hz
};

// "C4", "F#3", "Bb2"; 0 when it is none.
float Pitch(std::string_view name) {
    // As a factor of 1 it leaves the instrument's pitches as they are written, in Hz.
    if (name == "x") return 1;
    static constexpr int HalfTones[] = {9, 11, 0, 2, 4, 5, 7}; // A to G, from C
    if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') return 0;
    int halfTone = HalfTones[name[0] - 'A'], octave = 0;
    name.remove_prefix(1);
    if (name[0] == '#' || name[0] == 'b') {
        halfTone += name[0] == '#' ? 1 : -1;
        name.remove_prefix(1);
    }
    auto read = std::from_chars(name.data(), name.data() + name.size(), octave);
    if (read.ec != std::errc() || read.ptr != name.data() + name.size()) return 0;
    // A in octave 4 is 440 Hz, and each octave doubles it. C4 lies 9 half tones lower: 440 *
    // 2^(-9/12) is about 261.6.
    return 440 * std::exp2(static_cast<float>(halfTone - 9) / 12 + static_cast<float>(octave - 4));
}

// Answers the number of steps.
int ReadPhrases(const Track& track, std::vector<Note>& notes, ReadContext& context) {
    int step = 0;
    for (auto& phrase : track.phrases) {
        std::istringstream words(phrase);
        std::string word;
        std::vector<Note> own;
        int times = 1, length = 0;
        while (words >> word) {
            // A count is taken only before the first step and only when digits reach right up to
            // the x; a lone "x" is a drum note. "3x C4 -" has a length of 2 and one note of 2
            // steps, which is placed at 0, 2 and 4, and the next phrase begins at 6.
            if (int count = 0; length == 0 && word.back() == 'x' && word.size() > 1 &&
                               std::from_chars(word.data(), word.data() + word.size() - 1, count).ptr == &word.back()) {
                times = count;
                continue;
            }
            if (word == "-") {
                // At the beginning of a phrase there is nothing to hold, and the step passes like
                // a rest.
                if (!own.empty()) ++own.back().steps;
            } else if (word != ".") {
                own.push_back({length, 1, {}});
                std::istringstream names(word);
                for (std::string name; std::getline(names, name, '+');) {
                    own.back().pitches.push_back(Pitch(name));
                    if (own.back().pitches.back() <= 0) context.Problem(fmt::format("\"{}\" is no note", name));
                }
            }
            ++length;
        }
        for (; times > 0; --times, step += length)
            for (auto note : own) {
                note.step += step;
                notes.push_back(std::move(note));
            }
    }
    return step;
}

// ---- tones

float Glide(const std::vector<float>& values, float part, float otherwise) {
    if (values.empty()) return otherwise;
    float at = std::clamp(part, 0.0f, 1.0f) * static_cast<float>(values.size() - 1);
    auto index = static_cast<size_t>(at);
    if (index + 1 >= values.size()) return values.back();
    // Glides by ratio, as pitch is heard: halfway from 100 to 400 is 200. This needs values above
    // 0, which Check asks for.
    return values[index] * std::pow(values[index + 1] / values[index], at - static_cast<float>(index));
}

float Duration(const Tone& tone, float held) { // seconds
    // With a sustain the note decides how long the tone lasts, without one only the tone's own
    // length does.
    return (tone.sustain > 0 ? held : tone.length) + tone.release;
}

size_t LastFrame(const PlannedTone& planned) { // the one behind it
    return planned.start + static_cast<size_t>(Duration(*planned.tone, planned.held) * Rate);
}

float SineOf(float phase) { // of a phase from 0 to 1
    static const auto table = [] {
        // One value more than the 1024 steps, so that index + 1 exists for every phase below 1.
        std::array<float, 1025> values;
        for (size_t i = 0; i < values.size(); ++i) values[i] = std::sin(static_cast<float>(i) * 2 * Pi / 1024);
        return values;
    }();
    float at = phase * 1024;
    auto index = static_cast<size_t>(at);
    return table[index] + (table[index + 1] - table[index]) * (at - static_cast<float>(index));
}

// Rounds the corner that a saw or square has at phase 0, which would ring otherwise.
float Corner(float phase, float step) {
    // The correction rises from -1 to 0 in the step after the jump, and from 0 to 1 in the step
    // before it. Taken off the saw, it makes both sides of the jump meet at 0.
    if (phase < step) {
        float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

float Oscillate(Wave wave, float phase, float step, uint32_t& noise) {
    switch (wave) {
    case Wave::Sine: return SineOf(phase);
    case Wave::Triangle: return 1 - 4 * std::abs(phase - 0.5f);
    case Wave::Saw: return 2 * phase - 1 - Corner(phase, step);
    case Wave::Square: {
        // A square jumps a second time at phase 0.5, in the other direction, so that corner is
        // taken half a turn on and with the opposite sign.
        float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
        return (phase < 0.5f ? 1.0f : -1.0f) + Corner(phase, step) - Corner(half, step);
    }
    case Wave::Noise: break;
    }
    // A xorshift generator: 0 would stay 0 forever, so `noise` must begin with something else.
    noise ^= noise << 13;
    noise ^= noise >> 17;
    noise ^= noise << 5;
    return static_cast<float>(static_cast<int32_t>(noise)) / 2147483648.0f;
}

// The part of the gap to its input that a simple lowpass closes in each frame, about 0.0156 for 80
// Hz. Cutoffs are held below half the rate.
float FilterPart(float cutoff) { return 1 - std::exp(-2 * Pi * std::min(cutoff, Rate * 0.45f) / Rate); }

// Renders one tone in mono, before panning. Pitch and lowpass glide over the tone's length and
// stay at their last value if it is held longer.
std::vector<float> Sound(const Tone& tone, float note, float held) {
    constexpr size_t Block = 32; // pitch and filters move once in so many frames
    float duration = Duration(tone, held), fadeStart = duration - tone.release;
    // Cut to whole frames just as in LastFrame, so the planned length has room for it.
    std::vector<float> sound(static_cast<size_t>(duration * Rate));
    float phase = 0, low = 0, lower = 0, rumble = 0, fading = 1;
    // Multiplied once per frame, this brings `fading` down to Silence after exactly the tone's
    // length.
    float fade = std::pow(Silence, 1 / (std::max(tone.length, 0.001f) * Rate));
    float highpass = tone.highpass > 0 ? FilterPart(tone.highpass) : 0;
    // The same start each time, so that a recipe always gives the same noise.
    uint32_t noise = 0x9e3779b9;
    for (size_t begin = 0; begin < sound.size(); begin += Block) {
        float time = static_cast<float>(begin) / Rate, part = time / tone.length;
        float pitch = Glide(tone.pitch, part, 1) * note;
        if (tone.vibrato > 0) pitch *= std::exp2(tone.vibrato / 12 * std::sin(2 * Pi * tone.vibratoSpeed * time));
        // Stays below half the rate, above which a pitch can't be represented; it also means that
        // one subtraction is enough to bring the phase back below 1.
        float step = std::min(pitch / Rate, 0.45f);
        float lowpass = tone.lowpass.empty() ? 1 : FilterPart(Glide(tone.lowpass, part, 0));
        for (size_t i = begin; i < std::min(begin + Block, sound.size()); ++i) {
            float value = Oscillate(tone.wave, phase, step, noise);
            phase += step;
            if (phase >= 1) phase -= 1;
            // Two lowpasses in a row dampen more steeply than one, and a part of 1 lets everything
            // through. `rumble` follows the lows that are taken off below; with a highpass of 0 it
            // stays 0.
            low += (value - low) * lowpass;
            lower += (low - lower) * lowpass;
            rumble += (lower - rumble) * highpass;
            float now = static_cast<float>(i) / Rate;
            // With a sustain of 0.25 the tone falls from 1 towards 0.25, without one towards 0.
            float envelope = tone.sustain + (1 - tone.sustain) * fading;
            fading *= fade;
            if (now < tone.attack) envelope *= now / tone.attack;
            if (now > fadeStart) envelope *= std::max(0.0f, (duration - now) / tone.release);
            sound[i] = (lower - rumble) * envelope * tone.volume;
        }
    }
    return sound;
}

// Sound divides by the length and Glide by the values, so neither may be 0. Empty lists pass, as
// pitch and lowpass may be left out.
void Check(const std::vector<Tone>& tones, ReadContext& context) {
    auto positive = [](auto& values) { return std::ranges::all_of(values, [](float value) { return value > 0; }); };
    for (auto& tone : tones)
        if (!positive(tone.pitch) || !positive(tone.lowpass) || tone.length <= 0 || tone.release < 0 || tone.delay < 0)
            context.Problem("pitch, lowpass and length of a tone must be more than 0, its delay and release no less");
}

// ---- the whole

void AddEchoes(const AudioClip& clip, std::vector<float>& mix) {
    // Counted in values and always even, so that the ^ 1 below changes the side and nothing else.
    auto delay = static_cast<size_t>(clip.echo * Rate) * 2;
    if (delay == 0 || delay >= mix.size()) return;
    auto dry = mix;
    float softer[2] = {0, 0};                             // each echo is a little duller, and comes from the other side
    for (int pass = clip.loops ? 2 : 1; pass > 0; --pass) // the second time around the end's echoes are there
        for (size_t i = 0; i < mix.size(); ++i) {
            if (i < delay && !clip.loops) continue;
            size_t source = ((i + mix.size() - delay) % mix.size()) ^ 1;
            auto& side = softer[i & 1];
            side += (mix[source] - side) * 0.4f;
            // The source already holds echoes of its own, so one pass makes the whole row: at an
            // echoVolume of 0.3 they come at about 0.3, 0.09 and so on.
            mix[i] = dry[i] + side * clip.echoVolume;
        }
}

// The loudest tenth of a second, leaving out the lows that small speakers lose.
float LoudestMoment(const std::vector<float>& mix) {
    const float highpass = FilterPart(80);
    // 3200 values, a twentieth of a second. Each half is summed with the one before it, so the
    // windows overlap and a loud moment across a border isn't missed.
    const size_t half = Samples::Rate / 20 * 2; // of a tenth of a second, in values
    float rumble[2] = {0, 0}, before = 0, loudest = 0;
    for (size_t begin = 0; begin < mix.size(); begin += half) {
        float sum = 0;
        for (size_t i = begin; i < std::min(begin + half, mix.size()); ++i) {
            auto& side = rumble[i & 1];
            side += (mix[i] - side) * highpass;
            sum += (mix[i] - side) * (mix[i] - side);
        }
        loudest = std::max(loudest, before + sum);
        before = sum;
    }
    return std::sqrt(loudest / static_cast<float>(half * 2));
}

} // namespace

size_t PlanTones(const AudioClip& clip, std::vector<PlannedTone>& plan, ReadContext& context) {
    Check(clip.tones, context);
    // A tone without a pitch glides at 1 and needs the 440 Hz from here; one with its own must be
    // multiplied by 1.
    for (auto& tone : clip.tones)
        plan.push_back(
            {&tone, static_cast<size_t>(tone.delay * Rate), tone.pitch.empty() ? 440.0f : 1.0f, tone.length, 1, 1});

    struct Part {
        const Track* track;
        std::vector<Note> notes;
        float step, length; // seconds
    };
    std::vector<Part> parts;
    float length = 0;
    for (size_t i = 0; i < clip.tracks.size(); ++i) {
        ReadContext::Place place(context, "tracks/" + std::to_string(i));
        if (!clip.tracks[i].instrument) {
            context.Problem("no instrument");
            continue;
        }
        Check(clip.tracks[i].instrument->tones, context);
        // Beats become seconds: a step of 0.5 at tempo 120 lasts 0.25.
        Part part{&clip.tracks[i], {}, clip.tracks[i].step * 60 / clip.tempo, 0};
        part.length = static_cast<float>(ReadPhrases(*part.track, part.notes, context)) * part.step;
        length = std::max(length, part.length);
        // An empty track must stay out of `parts`: the loop below moves on by the part's length
        // and would never end.
        if (part.length > 0) parts.push_back(std::move(part));
        else context.Problem("no notes");
    }
    // Shorter tracks start again until the longest one ends. The half step of margin keeps sums
    // that are rounded a little too low from starting one round too many.
    for (auto& part : parts)
        for (float begin = 0; begin < length - part.step / 2; begin += part.length)
            for (auto& note : part.notes) {
                float start = begin + static_cast<float>(note.step) * part.step;
                // The last round may be cut short. The notes are in the order of their steps, so
                // all further ones are too late as well.
                if (start >= length) break;
                // In the middle both sides are at full volume, and panning only lowers the far
                // one: 0.5 gives left 0.5 and right 1.
                float left = part.track->volume * std::min(1.0f, 1 - part.track->pan);
                float right = part.track->volume * std::min(1.0f, 1 + part.track->pan);
                for (float pitch : note.pitches)
                    for (auto& tone : part.track->instrument->tones)
                        plan.push_back({&tone, static_cast<size_t>((start + tone.delay) * Rate), pitch,
                                        static_cast<float>(note.steps) * part.step, left, right});
            }

    if (clip.loops) // a hum without notes is as long as its longest tone, whose end fades into the beginning
        for (auto& tone : clip.tones) length = std::max(length, tone.delay + tone.length);
    auto frames = static_cast<size_t>(length * Rate);
    // A loop keeps its musical length; what sounds beyond it is wrapped around by Synthesize.
    if (clip.loops) return frames;
    for (auto& planned : plan) frames = std::max(frames, LastFrame(planned));
    // Room for the echoes until they fall below Silence: at 0.3 that takes 4, so an echo of 0.25
    // seconds adds one second. At a volume of 1 or more they would never get there.
    if (clip.echo > 0 && clip.echoVolume > 0 && clip.echoVolume < 1)
        frames += static_cast<size_t>(clip.echo * Rate * std::ceil(std::log(Silence) / std::log(clip.echoVolume)));
    return frames;
}

Samples Synthesize(const AudioClip& clip, const std::vector<PlannedTone>& plan, size_t frames) {
    std::vector<float> mix(frames * 2);
    std::map<std::tuple<const Tone*, float, float>, std::vector<float>> sounds; // music repeats itself
    for (auto& planned : plan) {
        // The held time is part of the key only where it changes the sound, so that notes of
        // different lengths share one rendering otherwise.
        auto& sound = sounds[{planned.tone, planned.pitch, planned.tone->sustain > 0 ? planned.held : 0}];
        if (sound.empty()) sound = Sound(*planned.tone, planned.pitch, planned.held);
        // `frames` must be more than 0, which AudioClip::Load makes sure of.
        size_t at = planned.start % frames;
        for (float value : sound) {
            mix[at * 2] += value * planned.left;
            mix[at * 2 + 1] += value * planned.right;
            if (++at == frames) at = 0;
        }
    }
    AddEchoes(clip, mix);

    float loudest = LoudestMoment(mix);
    // Scales the loudest moment to the wanted level, -17 decibels being about 0.14. A silent mix
    // stays silent instead of dividing by 0.
    float gain = loudest > 0 ? std::pow(10.0f, clip.loudness / 20) / loudest : 0;
    Samples samples;
    samples.values.resize(mix.size());
    std::ranges::transform(mix, samples.values.begin(), [&](float value) { return ToSample(SoftLimit(value * gain)); });
    return samples;
}

// Takes -1 to 1, and more wouldn't fit into 16 bits; callers put the value through SoftLimit
// first.
int16_t ToSample(float value) { return static_cast<int16_t>(std::lround(value * 32767)); }

// Leaves values up to 0.5 alone and bends larger ones towards 1 without a kink: 1 becomes about
// 0.88.
float SoftLimit(float value) {
    constexpr float Straight = 0.5f;
    float size = std::abs(value);
    if (size <= Straight) return value;
    float over = (size - Straight) / (1 - Straight);
    return std::copysign(Straight + (1 - Straight) * std::tanh(over), value);
}

} // namespace platform
