#pragma once

#include <string>

namespace Tessar::Server {

// The way from the owner's games to a server of his that plays with the same accounts: a socket beside their file. Only
// he can open either end of it, so nobody has to say who he is. Both give a socket that doesn't block.
int ListenForOwner(const std::string& accounts); // -1, which is logged, when there can't be one
int CallOwnServer(const std::string& accounts);  // -1 when none runs

} // namespace Tessar::Server
