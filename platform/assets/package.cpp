/*
 * Packs many files into one and reads them back, held in memory as a whole and checked by a CRC-32
 * before the list of files is read. Names and contents are views into bytes_, so that string must
 * not change once the constructor has filled files_. Write lays out what the constructor expects,
 * and a change to one needs the same change in the other.
 */
#include "platform/assets/package.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <cstring>
#include <fmt/format.h>
#include <fstream>
#include <stdexcept>
#include <vector>
#include <zlib.h>

// magic, checksum of the rest, number of files, then for each file: length of the name, length of the content, both.
// All numbers are 32 bits, little-endian.

namespace platform {
namespace {

constexpr std::string_view Magic = "PAK1";

uint32_t ChecksumOf(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

uint32_t TakeNumber(std::string_view& bytes) {
    uint32_t value;
    // Every read checks what is left first, so a wrong length ends in an exception and not beyond
    // the buffer.
    if (bytes.size() < sizeof(value)) throw std::runtime_error("it ends too early");
    std::memcpy(&value, bytes.data(), sizeof(value));
    bytes.remove_prefix(sizeof(value));
    return value;
}

std::string_view TakeText(std::string_view& bytes, uint32_t size) {
    if (bytes.size() < size) throw std::runtime_error("it ends too early");
    auto text = bytes.substr(0, size);
    bytes.remove_prefix(size);
    return text;
}

// Throws for what 32 bits can't hold, where a plain cast would silently cut the length.
void PutNumber(std::string& bytes, size_t value) {
    if (value > UINT32_MAX) throw std::runtime_error("too large for a package");
    auto number = static_cast<uint32_t>(value);
    bytes.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

} // namespace

Package::Package(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw std::runtime_error(fmt::format("package {} can't be opened", file));
    bytes_.assign(std::istreambuf_iterator<char>(stream), {});
    try {
        std::string_view rest = bytes_;
        if (!rest.starts_with(Magic)) throw std::runtime_error("it is no package");
        rest.remove_prefix(Magic.size());
        checksum_ = TakeNumber(rest);
        // Covers all that follows the checksum itself, the number of files included.
        if (checksum_ != ChecksumOf(rest)) throw std::runtime_error("its checksum is wrong");
        // One file "a" with the content "hi" takes 23 bytes: 4 for the magic, 4 for the checksum,
        // 4 for the count 1, 8 for the lengths 1 and 2, then "ahi".
        for (uint32_t count = TakeNumber(rest); count > 0; --count) {
            uint32_t nameSize = TakeNumber(rest), size = TakeNumber(rest);
            auto name = TakeText(rest, nameSize);
            files_[name] = TakeText(rest, size);
        }
    } catch (const std::runtime_error& e) {
        throw std::runtime_error(fmt::format("package {} is damaged: {}", file, e.what()));
    }
}

std::optional<std::string_view> Package::Find(std::string_view name) const {
    auto found = files_.find(name);
    return found == files_.end() ? std::nullopt : std::optional(found->second);
}

// The body is complete before the file is opened, so contents that are too large leave an existing
// file untouched. The map is sorted by name, so the same contents give the same checksum.
uint32_t Package::Write(const std::string& file, const std::map<std::string, std::string>& contents) {
    std::string body;
    PutNumber(body, contents.size());
    for (auto& [name, content] : contents) {
        PutNumber(body, name.size());
        PutNumber(body, content.size());
        body += name;
        body += content;
    }
    std::string head(Magic);
    uint32_t checksum = ChecksumOf(body);
    PutNumber(head, checksum);
    std::ofstream stream(file, std::ios::binary | std::ios::trunc);
    stream << head << body;
    // Closing writes out what is still buffered, so a full disk may show only now; the check has
    // to come after it.
    stream.close();
    if (!stream) throw std::runtime_error(fmt::format("{} can't be written", file));
    return checksum;
}

std::string ContentFolder() {
    char* path = SDL_GetBasePath();
    std::string folder = path ? path : "./";
    // SDL hands over the string, so it is freed here, after the copy. SDL_free accepts null.
    SDL_free(path);
    return folder;
}

} // namespace platform
