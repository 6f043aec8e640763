#pragma once
// Packages: many files in one, as the pack tool writes them and the game opens them.

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

class Package {
public:
    // Reads and checks the whole package. Throws std::runtime_error, naming the file, when it is missing or damaged.
    explicit Package(const std::string& file);

    std::optional<std::string_view> Find(std::string_view name) const; // valid as long as the package

    // Changes with any change of its files.
    uint32_t Checksum() const { return checksum_; }

    // Gives its checksum.
    static uint32_t Write(const std::string& file, const std::map<std::string, std::string>& contents);

private:
    std::string bytes_;
    uint32_t checksum_ = 0;
    std::map<std::string_view, std::string_view> files_;
};

// Where the game's own read-only files lie: beside the program.
std::string ContentFolder();

} // namespace platform
