/*
 * Send numbers a request, stores its handler and gives the encoded frame to the client. DoUpdate
 * brings events back and passes them to HandleEvent and HandleMessage, which finds the handler by
 * message number. _awaited holds the numbers that are still unanswered; CheckSilence uses it to
 * notice a server that has gone quiet, and WaitForAnswer to know whether waiting makes sense.
 * Disconnect clears it together with the silence, while the handlers stay for the next connection.
 */
#include "net/net_proxy.h"

#include <algorithm>
#include <utility>

#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/transition_helper.h"
#include "foundation/debugger.h"
#include "net/proto/common_generated.h"
#include "net/proto_layer.h"
#include "net/socket_client.h"
#include "platform/core/time.h"
#include "services/analytics_sdk.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"

namespace Tessar::Network {

using utils::Debugger;

namespace {

// Without a line the only way is back to the login.
void LeadBack(const char* text) {
    Debugger::LogError(text);
    UI::Close(UI::NetWaiting, false);
    UIDialog::ShowLast(text, &TransitionHelper::ToStart);
}

} // namespace

void NetProxy::Init() {
    // The empty host is the sign by which Connect takes its line from OwnServer.
    if (OwnServer) return SetServer({}, 0);
    auto config = ResourceManager::Instance().SyncLoad<Config::ServerConfig>("Prefabs/Config/ServerConfig.asset");
    if (!config || config->servers.empty()) {
        Debugger::LogError("the server list is empty");
        return;
    }
    auto found =
        std::ranges::find(config->servers, Game::Instance().config.ServerSource, &Config::ServerDefinition::type);
    // The list isn't empty here, so its first entry can serve when none has the configured type.
    auto& server = found == config->servers.end() ? config->servers[0] : *found;
    SetServer(server.host, server.port);
}

void NetProxy::SetServer(std::string host, int port) {
    Host = std::move(host);
    Port = port;
}

void NetProxy::Connect(platform::Action onSuccess, platform::Action onFail) {
    Disconnect();
    _client = std::make_shared<SocketClient>();
    if (Host.empty() && OwnServer) _client->TakeLine(OwnServer(), std::move(onSuccess), std::move(onFail));
    else _client->ConnectServer(Host, Port, std::move(onSuccess), std::move(onFail));
}

bool NetProxy::Connected() const { return _client && _client->Connected(); }

void NetProxy::Disconnect() {
    if (_client) _client->DropConnection(); // DoUpdate may still be handling one of its events
    _client = nullptr;
    _awaited.clear();
    _silence = 0;
}

void NetProxy::Send(Proto::ProtoType protoType, const flatbuffers::FlatBufferBuilder& builder, Handler callback) {
    if (!Game::Instance().config.networkMode) {
        Debugger::LogWarning("非网络模式，不能发送消息");
        return;
    }
    ++seq;
    RegisterCallback(protoType, std::move(callback));
    Bytes frame = ProtoLayer::Encode(protoType, seq, builder);
    // Only what the client has accepted is awaited; otherwise a request that never left would
    // count as silence of the server.
    if (_client && _client->WriteMessage(std::move(frame))) _awaited.insert(protoType);
}

void NetProxy::RegisterCallback(Proto::ProtoType protoType, Handler callback) {
    _callbackMap[protoType] = std::move(callback);
}

void NetProxy::UnRegisterCallback(Proto::ProtoType protoType) { _callbackMap.erase(protoType); }

void NetProxy::DoUpdate() {
    auto client = _client; // its event may end it
    if (!client) return;
    float now = platform::time::Real();
    // The exchange reads the flag and clears it, so it holds back events for one frame only. Such
    // a frame goes to CheckSilence like one in which nothing came.
    if (auto netEvent = std::exchange(_takesNothing, false) ? std::nullopt : client->GetEvent()) {
        _silence = 0;
        _answers = true;
        HandleEvent(*netEvent);
    } else {
        CheckSilence(now);
    }
    _lastUpdateTime = now;
    if (!Connected() || now < _lastHeartbeatTime + HeartbeatInterval) return;
    _lastHeartbeatTime = now;
    // Nobody handles the answer, but it is awaited like others, so a dead line is noticed even
    // while the game asks for nothing.
    Request<Proto::HeartbeatTos>({});
}

void NetProxy::CheckSilence(float now) {
    constexpr float LongestFrame = 1; // while the whole process stood still, nobody could be heard
    if (_awaited.empty() || !Connected()) return;
    // After a standstill of 10 seconds just 1 is added, or the server would be blamed for a pause
    // of the game.
    _silence += std::min(now - _lastUpdateTime, LongestFrame);
    if (_silence < (UI::IsOpened(UI::NetWaiting) ? LongestWait : LongestSilence)) return;
    // This also empties _awaited, so the same silence isn't reported again in the next frame.
    Disconnect();
    LeadBack("服务器没有应答");
}

void NetProxy::WaitForAnswer() {
    constexpr std::chrono::seconds Patience(5);
    // After 5 seconds in vain _answers turns false, and further calls don't wait until DoUpdate
    // has taken an event again. A silent server thus costs one such pause and not one in each
    // frame.
    if (_answers && Connected() && !_awaited.empty()) _answers = _client->WaitForEvent(Patience);
    _takesNothing = _client && !_client->WaitForEvent({});
}

void NetProxy::HandleEvent(const NetEvent& netEvent) {
    switch (netEvent.Type) {
    case NetEventType::Connect_Time_Out: Debugger::LogError("服务器连接超时"); break;
    case NetEventType::Connect_Exception: Debugger::LogError("服务器连接异常"); break;
    // Happens before the event's Action runs, so a request sent from there is number 1 on the new
    // connection.
    case NetEventType::Connect_Success: seq = 0; break;
    case NetEventType::Disconnect: LeadBack("服务器连接已断开"); break;
    case NetEventType::Exception:
        LeadBack("服务器通讯异常");
        if (GameContext::userId >= 1) AnalyticsSdk::UserLogout(GameContext::userId);
        break;
    case NetEventType::Message:
        if (netEvent.Message) HandleMessage(*netEvent.Message);
        break;
    }
    if (netEvent.Action) netEvent.Action();
}

void NetProxy::HandleMessage(const ProtoWrapper& wrapper) {
    try {
        // Thrown to reach the catch below, which logs it: no handler sees the message, and its
        // number stays awaited. A handler that throws ends there too, and the connection goes on.
        if (wrapper.malformed)
            throw std::runtime_error(fmt::format("message {} is damaged", static_cast<int>(wrapper.protoType)));
        // Erases by iterator, which removes one entry; by number, all equal ones would go. With
        // two DiscardItem requests under way, the first answer leaves one awaited.
        if (auto asked = _awaited.find(wrapper.protoType); asked != _awaited.end()) _awaited.erase(asked);
        auto found = _callbackMap.find(wrapper.protoType);
        if (found == _callbackMap.end() || !found->second) return;
        Handler handler = found->second; // it may ask again under its own number
        handler(wrapper);
    } catch (const std::exception& e) {
        Debugger::LogException(e);
    }
}

} // namespace Tessar::Network
