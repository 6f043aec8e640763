#pragma once

#include <string>

namespace Tessar::SDK {

// The outside services that the game starts with.
struct SDKManager {
    static void Init();
    // Names this machine's guest account. Whoever knows it can play as that guest, so it is made at random and appears
    // nowhere else. A new one each time: the login keeps it.
    static std::string GetUniqueId();
};

} // namespace Tessar::SDK
