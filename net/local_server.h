#pragma once

namespace Tessar {

// Whether a game server of this machine answers, among those that the configuration names.
bool LocalServerRuns();

} // namespace Tessar
