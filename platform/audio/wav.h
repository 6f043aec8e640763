#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <span>

namespace platform {

// Writes sound into a file as it comes: left and right in turn.
class WavFile {
public:
    explicit WavFile(const std::filesystem::path& path);
    ~WavFile() { Finish(); }
    WavFile(const WavFile&) = delete;

    bool Good() const { return file_.good(); }
    void Write(std::span<const int16_t> values);
    bool Finish(); // makes it complete; false, and a logged error, when it couldn't be written
    size_t Frames() const { return values_ / 2; }

private:
    void WriteHeader();
    std::filesystem::path path_;
    std::ofstream file_;
    size_t values_ = 0;
    bool finished_ = false;
};

} // namespace platform
