#pragma once

#include <filesystem>

namespace platform::paths {

// Where the game keeps what must outlast it. The user's data folder, unless set; made when it is first asked for.
std::filesystem::path PersistentData();
void SetPersistentData(std::filesystem::path folder); // an empty one brings back the user's

} // namespace platform::paths
