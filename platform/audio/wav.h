#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <span>

namespace platform {

// Writes sound into a file as it comes: left and right in turn. Complete once it is destroyed.
class WavFile {
public:
    explicit WavFile(const std::filesystem::path& path);
    ~WavFile();
    WavFile(const WavFile&) = delete;

    bool Good() const { return file_.good(); }
    void Write(std::span<const int16_t> values);
    size_t Frames() const { return values_ / 2; }

private:
    void WriteHeader();
    std::ofstream file_;
    size_t values_ = 0;
};

} // namespace platform
