/*
 * Sends a debug command with its parameters to the server, and logs whether it succeeded once the
 * answer arrives.
 */
#include "services/debug_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/common_generated.h"

namespace Tessar::UDebug {

using utils::Debugger;

void DebugCtrl::TosDebugCommand(const std::string& command, const std::vector<std::string>& parameters) {
    // The lambda writes the strings into the request's own builder. It holds the parameters by
    // reference, so it may run only during this call.
    GameContext::NetClient->Request<Proto::DebugCommandTos>(
        {this, &DebugCtrl::TocDebugCommand}, command,
        [&](auto& builder) { return builder.CreateVectorOfStrings(parameters); });
}

void DebugCtrl::TocDebugCommand(const Network::ProtoWrapper& wrapper) {
    if (wrapper.As<Proto::DebugCommandToc>().result() == Proto::DebugCommandResult::Success) Debugger::Log("执行成功");
    else Debugger::LogError("执行失败");
}

} // namespace Tessar::UDebug
