#pragma once

#include "server/player.h"

namespace Tessar::Server {

void Welcome(Player& player); // a mail with the first gift code

} // namespace Tessar::Server
