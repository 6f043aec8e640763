#pragma once

#include <filesystem>

namespace platform::paths {

// Where the game keeps what must outlast it. The user's data folder, unless set; made when it is first asked for.
std::filesystem::path PersistentData();
void SetPersistentData(std::filesystem::path folder); // an empty one brings back the user's

// Renames a file that can't be read, so that nothing overwrites it, and gives its new name: "x.db.damaged", or
// "x.db.damaged2" when there is such a one already. "" when that fails, which is logged.
std::string SetAside(const std::filesystem::path& file);

} // namespace platform::paths
