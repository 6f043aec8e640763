// usage: listen FOLDER assets/Res/AudioClip/SE/6001.mp3 ...
// Writes each sound into FOLDER as a WAV file, and tells its length and how loud it is. Run it in the project's folder.

#include <fmt/format.h>
#include <fstream>
#include <iostream>

#include "platform/audio/audio_clip.h"
#include "platform/audio/wav.h"

int main(int count, char** arguments) try {
    using namespace platform;
    if (count < 3) {
        std::cerr << "usage: listen FOLDER SOUND...\n";
        return 1;
    }
    std::filesystem::create_directories(arguments[1]);
    // The finder gets its own copy of the path because it changes the first letter. The loop below
    // asks for names that begin with "Assets/", and this turns them back into the folder's
    // spelling, which matters where file names are case-sensitive.
    assets::SetFinder([](std::string path) -> std::optional<std::string> {
        path[0] = 'a'; // "Assets/" lies in "assets/"
        std::ifstream file(path);
        if (!file) return std::nullopt;
        return std::string(std::istreambuf_iterator<char>(file), {});
    });
    // One missing or unwritten sound doesn't stop the others; it only makes the exit code 1 at the
    // end.
    bool good = true;
    for (int i = 2; i < count; ++i) {
        std::string path = arguments[i];
        path[0] = 'A';
        auto clip = assets::Load<AudioClip>(path);
        if (!clip) {
            std::cerr << "no sound in " << arguments[i] << "\n";
            good = false;
            continue;
        }
        auto& samples = clip->GetSamples().get();
        double sum = 0, peak = 0;
        for (double value : samples.values) {
            sum += value * value;
            peak = std::max(peak, std::abs(value));
        }
        // Samples are on the scale of 16 bits, so 32768 is 0 dB. A peak of 16384 is half of that
        // and gives about -6.0 dB; pure silence gives minus infinity.
        auto decibels = [](double value) { return 20 * std::log10(value / 32768); };
        fmt::print("{:10} {:6.2f} s  peak {:6.1f} dB  rms {:6.1f} dB\n", clip->name(), clip->Length(), decibels(peak),
                   decibels(std::sqrt(sum / static_cast<double>(samples.values.size()))));
        WavFile wav(std::filesystem::path(arguments[1]) / (clip->name() + ".wav"));
        wav.Write(samples.values);
        // Finish() stands first so that it runs even after an earlier sound has failed; the other
        // way round, && would skip it.
        good = wav.Finish() && good;
    }
    assets::Reset();
    return good ? 0 : 1;
} catch (const std::exception& e) {
    std::cerr << e.what() << '\n';
    return 1;
}
