#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <type_traits>

#include "net/net_event.h"

namespace Tessar::Network {

class SocketClient;

// The game's one entry to the server. Answers and pushes reach the handler of their number, at most one each frame.
class NetProxy {
public:
    using Handler = platform::Delegate<void(const ProtoWrapper&)>;

    // Opens a line to the server with the player's own game, -1 when it doesn't run; none where he plays elsewhere. It
    // takes the place of the login server.
    static inline std::function<int()> OwnServer;

    void Init(); // back to the login server
    void SetServer(std::string host, int port);
    // Ends the old connection and waits until the new one is up or has failed. The actions run in a later frame; both,
    // when the connection comes up after all. Throws when the host is unknown; then none runs.
    void Connect(platform::Action onSuccess, platform::Action onFail);
    bool Connected() const;
    void Disconnect(); // what has arrived but wasn't handled is forgotten

    // Sends a request, given its fields in the order of its table: numbers, texts, lists of numbers, and for an inner
    // table a function that builds it. The answer goes to `callback`, as do all later ones of its number until somebody
    // else asks.
    //     NetClient->Request<Proto::DiscardItemTos>({this, &PackCtrl::TocDiscardItem}, oid, num);
    template <class Tos, class... Fields> void Request(Handler callback, const Fields&... fields) {
        flatbuffers::FlatBufferBuilder builder;
        builder.Finish(Tos::Traits::Create(builder, ToField(builder, fields)...));
        SendMessage<Tos>(builder, std::move(callback));
    }
    // The same for a request that is finished already.
    template <class Tos> void SendMessage(const flatbuffers::FlatBufferBuilder& builder, Handler callback) {
        static_assert(Proto::NumberOf<Tos> != Proto::ProtoType::None, "this table is no message");
        Send(Proto::NumberOf<Tos>, builder, std::move(callback));
    }
    void RegisterCallback(Proto::ProtoType protoType, Handler callback); // in place of an older one
    void UnRegisterCallback(Proto::ProtoType protoType);

    void DoUpdate(); // each frame
    // Lets no game time pass while the answer to a request is on its way, and leaves what comes during the next frame to
    // the one behind it. For players whose frames aren't those of a clock: they find the same each time.
    void WaitForAnswer();

    std::string Host; // empty for the own server
    int Port = 0;

private:
    static constexpr float HeartbeatInterval = 30; // seconds of real time
    // So long the server may leave a request without an answer, and say nothing else: while the player is waiting, and
    // while he plays, when heartbeats ask.
    static constexpr float LongestWait = 15, LongestSilence = 35;

    template <class Value> static auto ToField(flatbuffers::FlatBufferBuilder& builder, const Value& value) {
        if constexpr (std::is_invocable_v<Value, flatbuffers::FlatBufferBuilder&>) return value(builder);
        else if constexpr (std::is_convertible_v<Value, std::string>) return builder.CreateString(value);
        else if constexpr (requires { value.begin(); }) return builder.CreateVector(value);
        else return value;
    }
    void Send(Proto::ProtoType protoType, const flatbuffers::FlatBufferBuilder& builder, Handler callback);
    void CheckSilence(float now);
    void HandleEvent(const NetEvent& netEvent);
    void HandleMessage(const ProtoWrapper& wrapper);

    std::shared_ptr<SocketClient> _client;
    std::map<Proto::ProtoType, Handler> _callbackMap;
    std::multiset<Proto::ProtoType> _awaited; // answers of this connection
    bool _answers = true;                     // false once somebody has waited for an answer in vain
    bool _takesNothing = false;               // in this frame, as nothing had come when it began
    float _silence = 0;                       // seconds of waiting since the server was last heard
    float _lastUpdateTime = 0;
    float _lastHeartbeatTime = 0;
    int seq = 0; // of the last request on this connection
};

} // namespace Tessar::Network
