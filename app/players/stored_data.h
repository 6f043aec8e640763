#pragma once

#include <cerrno>
#include <cstdlib>
#include <system_error>

#include "platform/prefs/paths.h"

namespace Tessar {

// A fresh folder for what the game stores, removed with this. Nothing of the user's is read or touched.
class StoredData {
public:
    StoredData() {
        auto pattern = (std::filesystem::temp_directory_path() / "game-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::system_error(errno, std::generic_category(), pattern);
        folder_ = pattern;
        platform::paths::SetPersistentData(folder_);
    }
    ~StoredData() {
        platform::paths::SetPersistentData({});
        std::error_code ignored; // a leftover in the temporary folder harms nobody
        std::filesystem::remove_all(folder_, ignored);
    }
    StoredData(const StoredData&) = delete;

private:
    std::filesystem::path folder_;
};

} // namespace Tessar
