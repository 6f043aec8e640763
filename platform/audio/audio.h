#pragma once
// The way from the sources to the ears: a sound device, or a file that holds what would be heard.

#include <filesystem>

namespace platform::audio {

bool OpenDevice(); // false, and a logged warning, when there is none; everything then goes on in silence

// Writes what the frames from now on sound like into a WAV file, until EndRecord or the game's end. For use without a
// device. Both are false, with a logged error, when it can't be written.
bool Record(const std::filesystem::path& wavFile);
bool EndRecord();

// For the engine.
void Update(float unscaledSeconds);
void Reset();

} // namespace platform::audio
