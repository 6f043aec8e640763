#pragma once

#include <chrono>
#include <deque>

#include "net/frame_cutter.h"
#include "net/proto/common_generated.h"
#include "net/proto/login_generated.h"
#include "net/proto_wrapper.h"
#include "server/game_server.h"

namespace Tessar::Server {

// One connection, and who plays at its other end.
class Session {
public:
    using Clock = std::chrono::steady_clock;

    Session(GameServer& server, int socket, bool isOwner)
        : server_(server), socket_(socket), isOwner_(isOwner), lastHeard_(server.Now()) {}
    ~Session();
    Session(const Session&) = delete;

    int Socket() const { return socket_; }
    Player* GetPlayer() { return player_.get(); }
    int Account() const { return player_ ? account_ : 0; }
    bool IsStranger() const { return !player_ && !hasToken_ && !isOwner_ && !cut_; }

    bool WantsToRead() const;                              // not before it has worked off what it has
    bool WaitsForHash() const { return hashing_.valid(); } // of a password; nobody waits for it once the line is closed
    void Read();
    bool HasWork() const;                              // a request, or bytes of one
    void TakeTurn();                                   // works off one request, so that nobody holds up the others
    void Write();                                      // what is due
    std::optional<Clock::time_point> NextTurn() const; // when there is something to do without new bytes
    void SendBytes(const std::vector<uint8_t>& bytes) { outgoing_.insert(outgoing_.end(), bytes.begin(), bytes.end()); }
    void SaveAndPush();         // after a change of the player
    void Cut() { cut_ = true; } // at once
    bool IsOver() const { return cut_ || (ending_ && held_.empty() && outgoing_.empty()); }

private:
    bool IsBlocked() const; // the client doesn't read, or a password is being hashed
    bool IsSilent() const;  // for so long that he must have gone
    void FinishHashing();
    std::optional<Clock::time_point> NextWriting() const;
    void Handle(const Network::ProtoWrapper& message, int seq);
    template <class Tos> void HandleAs(const Network::ProtoWrapper& message, int seq);
    void Announce(const std::string& text); // with the next SaveAndPush
    void Send(Proto::ProtoType type, int seq, const flatbuffers::FlatBufferBuilder& builder);

    // What may be asked without being logged in
    Proto::HeartbeatTocT Admit(const Proto::HeartbeatTosT&) { return {}; }
    // These two answer later, when the password has been hashed.
    using AnswerLater = std::future<SideThread::Finish>;
    template <class Toc> using Answering = std::function<void(const Toc&)>;
    AnswerLater Admit(const Proto::AccountRegisterTosT& tos, Answering<Proto::AccountRegisterTocT> answer);
    AnswerLater Admit(const Proto::AccountLoginTosT& tos, Answering<Proto::AccountLoginTocT> answer);
    Proto::SDKVerifyTocT Admit(const Proto::SDKVerifyTosT& tos);
    Proto::GuestLoginTocT Admit(const Proto::GuestLoginTosT& tos);
    Proto::GameLoginTocT Admit(const Proto::GameLoginTosT& tos);
    template <class Toc> void LetIn(Toc& toc, int account);

    GameServer& server_;
    int socket_;
    const bool isOwner_;    // the owner of the accounts speaks here, whatever he plays
    bool hasToken_ = false; // he has been let in, and is about to enter the game, or has
    bool cut_ = false;
    bool ending_ = false; // ends when all is written
    Network::FrameCutter cutter_;
    std::deque<Network::Bytes> requests_; // frames whose turn comes
    AnswerLater hashing_;
    std::shared_ptr<void> line_ = std::make_shared<char>(); // ends with this connection
    int64_t lastHeard_;                                     // the server's time
    std::unique_ptr<Player> player_;
    int account_ = 0;
    std::vector<uint8_t> saved_; // the player's state as it was handed to the accounts
    std::string notice_;         // of the accounts, that he has been told

    struct Held {
        Clock::time_point due;
        std::vector<uint8_t> frame;
    };
    std::deque<Held> held_; // answers in their order
    size_t heldBytes_ = 0;
    std::vector<uint8_t> outgoing_;
    Clock::time_point nextPiece_{};
};

} // namespace Tessar::Server
