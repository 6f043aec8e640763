#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <thread>

#include "net/proto/catalogue.h"
#include "server/accounts.h"
#include "server/player.h"
#include "server/side_thread.h"

namespace Tessar::Server {

class Session;

// The small game server, for this machine only: within the game, or as a program of its own for several players. It
// runs on a thread of its own from construction to destruction. All its operations may be called from other threads, and
// tests use them to play tricks.
class GameServer {
public:
    struct Settings {
        int port = 0;          // 0 takes any free one, -1 none
        std::string owned{};   // beside this file of accounts the owner's games find the server, too
        bool tutorial = false; // new players begin with it
        bool debug = false;    // players may send debug commands
        std::shared_ptr<Accounts> accounts = std::make_shared<Accounts>(":memory:");
    };
    GameServer(Settings settings, Tables tables); // throws when the port can't be used
    ~GameServer();                                // when all that has arrived is done

    int Port() const { return port_; }
    int Connect(); // opens a line for the owner of the accounts, who plays in this process; gives a socket, or -1

    // --- What the next answers do
    void NameGameServer(std::optional<Proto::GameServerPoT> server); // account answers send the player there
    void Delay(Proto::ProtoType answer, int milliseconds);           // all later answers wait, too
    void Withhold(Proto::ProtoType answer, bool withheld = true);
    void SplitInto(int bytes);   // sends everything in pieces; 0 as usual
    void JoinAnswers(int count); // sends so many at once

    // --- To everybody who is logged in
    template <class Toc> void Push(const Toc& toc) {
        ForEachPlayer([&](Player& player) { player.Push(toc); });
    }
    void ForEachPlayer(const std::function<void(Player&)>& change); // what it changes is stored
    void SendBytes(const std::vector<uint8_t>& bytes);              // as they are, to every connection
    void CutLines();                                                // of every connection
    void PassTime(int64_t milliseconds);                            // the server's clock goes ahead

private:
    friend class Session;
    void Listen();
    void Run();
    int TimeOut(); // milliseconds until somebody must be seen to, -1 for none
    void Accept();
    void Add(int line, bool isOwner);
    void LimitStrangers(); // hangs up on those who are too many
    bool HasWork();        // that has arrived, or is just arriving
    int64_t Now() const;
    void Wake();

    const Settings settings_;
    const Tables tables_;
    std::mutex lock_; // of all below; held while the thread works, but not while it waits
    Accounts& accounts_;
    std::vector<std::unique_ptr<Session>> sessions_;
    std::optional<Proto::GameServerPoT> gameServer_;
    std::map<Proto::ProtoType, int> delays_;
    std::set<Proto::ProtoType> withheld_;
    size_t pieces_ = 0;
    size_t joined_ = 1;
    int64_t passedTime_ = 0;

    std::optional<std::chrono::steady_clock::time_point> fullUntil_; // no more callers can be taken before
    int listener_ = -1, ownerListener_ = -1, wake_ = -1, port_ = -1;
    std::atomic<bool> over_ = false;
    std::unique_ptr<SideThread> hashing_; // of passwords
    std::thread thread_;
};

} // namespace Tessar::Server
