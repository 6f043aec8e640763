/*
 * Streams 16-bit stereo sound to disk without knowing its length beforehand. The constructor
 * writes a header that counts no samples, Write appends and counts, and Finish goes back to write
 * the same 44 bytes again with the real sizes.
 */
#include "platform/audio/wav.h"

#include <utility>

#include "platform/audio/audio_clip.h"
#include "platform/core/log.h"

namespace platform {

WavFile::WavFile(const std::filesystem::path& path) : path_(path), file_(path, std::ios::binary) { WriteHeader(); }

bool WavFile::Finish() {
    if (std::exchange(finished_, true)) return Good();
    file_.seekp(0);
    WriteHeader(); // now with the length
    file_.close();
    if (!Good()) log::Error("can't write {}", path_.string());
    return Good();
}

void WavFile::Write(std::span<const int16_t> values) {
    file_.write(reinterpret_cast<const char*>(values.data()), static_cast<std::streamsize>(values.size_bytes()));
    values_ += values.size();
}

void WavFile::WriteHeader() {
    auto number = [this](uint32_t value, int bytes) { file_.write(reinterpret_cast<const char*>(&value), bytes); };
    auto bytes = static_cast<uint32_t>(values_ * sizeof(int16_t));
    file_.write("RIFF", 4);
    // Counts what follows this field: 36 more header bytes, then the samples. Ten frames are 20
    // values or 40 bytes, which gives 76.
    number(36 + bytes, 4);
    file_.write("WAVEfmt ", 8);
    number(16, 4);
    number(1, 2); // whole numbers
    number(2, 2); // channels
    number(Samples::Rate, 4);
    number(Samples::Rate * 4, 4);
    number(4, 2);
    number(16, 2);
    file_.write("data", 4);
    number(bytes, 4);
}

} // namespace platform
