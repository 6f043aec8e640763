#include "platform/prefs/prefs.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>

#include "platform/core/log.h"
#include "platform/prefs/paths.h"

namespace platform::prefs {
namespace {

using Json = nlohmann::json;

struct Store {
    Json values = Json::object();
    bool loaded = false;
    bool isUnread = false;                      // the file is there, but couldn't be read: nothing is written to it
    std::set<std::string, std::less<>> changed; // keys that aren't on disk yet as they are in `values`
} store;

std::filesystem::path File() { return paths::PersistentData() / "preferences.json"; }

// We store numbers and texts by key. Anything nested isn't ours, and might be too deep for the stack.
bool IsOurs(const Json& read) {
    return read.is_object() &&
           std::none_of(read.begin(), read.end(), [](auto& value) { return value.is_structured(); });
}

// What the file holds now, none when it can't be read. A damaged one is kept under another name.
std::optional<Json> ReadFile() {
    Json read;
    try {
        std::ifstream file(File());
        if (!file && errno == ENOENT) return Json::object();
        if (!file) throw std::system_error(errno, std::generic_category());
        read = Json::parse(file, nullptr, false);
    } catch (const std::system_error& e) { // also those of the stream
        log::Error("can't read the preferences in {}: {}", File().string(), e.what());
        return {};
    }
    if (IsOurs(read)) return read;
    auto aside = paths::SetAside(File());
    log::Error("the stored preferences in {} are damaged: starting without them{}", File().string(),
               aside.empty() ? "" : ", the old file is kept as " + aside);
    return Json::object();
}

Json& Values() {
    if (std::exchange(store.loaded, true)) return store.values;
    auto read = ReadFile();
    store.isUnread = !read;
    store.values = read.value_or(Json::object());
    return store.values;
}

const Json* Find(std::string_view key) {
    auto& values = Values();
    auto found = values.find(key);
    return found == values.end() ? nullptr : &*found;
}

void Set(std::string_view key, Json value) {
    auto& stored = Values()[std::string(key)];
    if (stored == value && stored.type() == value.type()) return;
    stored = std::move(value);
    store.changed.emplace(key);
}

// All or nothing: a crash in between leaves the old file.
bool WriteWhole(const std::filesystem::path& path, std::string_view text) {
    auto fresh = path.string() + ".new";
    int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    bool written = write(file, text.data(), text.size()) == static_cast<ssize_t>(text.size()) && fsync(file) == 0;
    written = close(file) == 0 && written;
    return written && std::rename(fresh.c_str(), path.c_str()) == 0;
}

} // namespace

int GetInt(std::string_view key, int otherwise) {
    auto* value = Find(key);
    return value && value->is_number_integer() ? value->get<int>() : otherwise;
}

std::string GetString(std::string_view key, std::string_view otherwise) {
    auto* value = Find(key);
    return value && value->is_string() ? value->get<std::string>() : std::string(otherwise);
}

void SetInt(std::string_view key, int value) { Set(key, value); }
void SetString(std::string_view key, std::string_view value) { Set(key, value); }

bool Has(std::string_view key) { return Find(key) != nullptr; }

void Remove(std::string_view key) {
    if (Values().erase(std::string(key)) > 0) store.changed.emplace(key);
}

void RemoveAll(std::string_view ending) {
    std::vector<std::string> keys;
    for (auto& entry : Values().items())
        if (entry.key().ends_with(ending)) keys.push_back(entry.key());
    for (auto& key : keys) Remove(key);
}

// Another game may have written meanwhile, so only what changed here is put into the file.
bool Flush() {
    if (store.changed.empty()) return true;
    if (store.isUnread) return false;
    int lock = open((File().string() + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock >= 0) flock(lock, LOCK_EX); // without it the file is still written whole
    auto fresh = ReadFile();
    bool written = false;
    if (fresh) {
        if (fresh->empty()) fresh = store.values; // somebody deleted it
        for (auto& key : store.changed) {
            if (auto found = store.values.find(key); found != store.values.end()) (*fresh)[key] = *found;
            else fresh->erase(key);
        }
        written = WriteWhole(File(), fresh->dump(2, ' ', false, Json::error_handler_t::replace) + "\n");
        if (!written) log::Error("can't write the preferences to {}: {}", File().string(), std::strerror(errno));
    }
    if (lock >= 0) close(lock);
    if (!written) return false;
    store.values = std::move(*fresh);
    store.changed.clear();
    return true;
}

void Reset() {
    Flush();
    store = {};
}

} // namespace platform::prefs
