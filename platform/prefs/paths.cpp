/*
 * Finds the folder for stored data and moves unreadable files out of the way. A folder that was
 * set wins; otherwise it is one named by the application's id within the user's data folder.
 */
#include "platform/prefs/paths.h"

#include <cstdlib>

#include "platform/core/log.h"
#include "platform/prefs/application.h"

namespace platform::paths {
namespace {

std::filesystem::path chosen;

std::filesystem::path UserData() {
    // A relative path is passed over, as it would depend on the working directory.
    if (auto* folder = std::getenv("XDG_DATA_HOME"); folder && folder[0] == '/') return folder;
    if (auto* home = std::getenv("HOME"); home && *home) return std::filesystem::path(home) / ".local/share";
    return std::filesystem::temp_directory_path();
}

} // namespace

std::filesystem::path PersistentData() {
    auto folder = chosen.empty() ? UserData() / application::Id() : chosen;
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // The path is returned even so; callers notice when they open a file there.
    if (error) log::Error("can't make the folder {}: {}", folder.string(), error.message());
    return folder;
}

void SetPersistentData(std::filesystem::path folder) { chosen = std::move(folder); }

std::string SetAside(const std::filesystem::path& file) {
    std::error_code error;
    auto aside = file;
    aside += ".damaged";
    // Tries "x.db.damaged", then "x.db.damaged2", "x.db.damaged3". A failing exists() gives false,
    // which ends the search.
    for (int i = 2; std::filesystem::exists(aside, error); ++i) aside = file.string() + ".damaged" + std::to_string(i);
    std::filesystem::rename(file, aside, error);
    if (!error) return aside.filename().string();
    log::Error("can't rename the damaged {}: {}", file.string(), error.message());
    return {};
}

} // namespace platform::paths
