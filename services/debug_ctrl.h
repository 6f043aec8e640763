#pragma once

#include <string>
#include <vector>

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

namespace UDebug {

// Commands for trying things out, which the server runs if it lets the player. Nothing sends any yet.
class DebugCtrl : public Singleton<DebugCtrl> {
public:
    void TosDebugCommand(const std::string& command, const std::vector<std::string>& parameters);
    void TocDebugCommand(const Network::ProtoWrapper& wrapper);
};

} // namespace UDebug
} // namespace Tessar
