#include "platform/prefs/prefs.h"

#include <cstdio>
#include <fcntl.h>
#include <fstream>
#include <nlohmann/json.hpp>
#include <unistd.h>

#include "platform/core/log.h"
#include "platform/prefs/paths.h"

namespace platform::prefs {
namespace {

using Json = nlohmann::json;

struct Store {
    Json values = Json::object();
    bool loaded = false, changed = false;
} store;

std::filesystem::path File() { return paths::PersistentData() / "preferences.json"; }

Json& Values() {
    if (store.loaded) return store.values;
    store.loaded = true;
    std::ifstream file(File());
    if (!file) return store.values;
    auto read = Json::parse(file, nullptr, false);
    if (read.is_object()) {
        store.values = std::move(read);
        return store.values;
    }
    auto aside = File();
    aside += ".damaged";
    std::error_code error;
    std::filesystem::rename(File(), aside, error);
    log::Error("the stored preferences in {} are damaged: starting without them{}", File().string(),
               error ? "" : ", the old file is kept as " + aside.filename().string());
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
    store.changed = true;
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

float GetFloat(std::string_view key, float otherwise) {
    auto* value = Find(key);
    return value && value->is_number_float() ? value->get<float>() : otherwise;
}

std::string GetString(std::string_view key, std::string_view otherwise) {
    auto* value = Find(key);
    return value && value->is_string() ? value->get<std::string>() : std::string(otherwise);
}

void SetInt(std::string_view key, int value) { Set(key, value); }
void SetFloat(std::string_view key, float value) { Set(key, value); }
void SetString(std::string_view key, std::string_view value) { Set(key, value); }

bool Has(std::string_view key) { return Find(key) != nullptr; }

void Remove(std::string_view key) { store.changed |= Values().erase(std::string(key)) > 0; }

void RemoveAll() {
    store.changed |= !Values().empty();
    store.values = Json::object();
}

bool Flush() {
    if (!store.changed) return true;
    auto text = store.values.dump(2, ' ', false, Json::error_handler_t::replace) + "\n";
    if (!WriteWhole(File(), text)) {
        log::Error("can't write the preferences to {}: {}", File().string(), std::strerror(errno));
        return false;
    }
    store.changed = false;
    return true;
}

void Reset() {
    Flush();
    store = {};
}

} // namespace platform::prefs
