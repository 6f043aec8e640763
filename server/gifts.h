#pragma once

#include "server/player.h"

namespace Tessar::Server {

// A mail with the first gift code, at each login until he has used it: who deleted it would look for it for ever.
void Welcome(Player& player);

} // namespace Tessar::Server
