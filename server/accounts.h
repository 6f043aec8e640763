#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct sqlite3;

namespace Tessar::Server {

// Who may play, and what is stored of them. Every change is handed to the system when the call returns, so the server
// may be killed at any moment; a power cut can cost the last changes, but never damages the file. Of passwords and
// device ids only hashes are kept. Nobody else can use the file meanwhile; if it is deleted or replaced all the same, the
// next request of a player brings back what it held.
class Accounts {
public:
    // Made when it is missing; ":memory:" forgets all at the end. A damaged file is set aside for a new one, and where
    // nothing can be written, all goes on in memory with what the file holds. Throws when another program uses it.
    explicit Accounts(std::string file = InDataFolder());
    static std::string InDataFolder(); // the file of this machine's player
    ~Accounts();
    Accounts(const Accounts&) = delete;

    // What the players must know of the file now, in their language; "" when all is well.
    std::string Notice() const;
    std::string TakeNotice() { return std::exchange(notice_, {}); } // by somebody who tells them

    // Ids are from 1.
    std::optional<int> Register(std::string_view name, std::string_view passwordHash); // none when the name is taken
    struct Login {
        int id = 0; // 0 when there is no such name
        std::string passwordHash;
    };
    Login Find(std::string_view name);
    // Both take long by intention. Callable from every thread.
    static std::string HashPassword(const std::string& password);
    static bool IsPassword(const std::string& password, const std::string& passwordHash);
    struct Guest {
        int id = 0;
        bool isNew = false;
    };
    Guest CheckGuest(std::string_view deviceId); // makes the account when it is missing
    // The one whose file this is, whatever his machine forgets and whoever else plays. Older files don't name him: there
    // he is the guest with this device id, unless that one is new and another has come far.
    Guest CheckOwner(std::string_view deviceId);

    std::string MakeToken(int id);        // lets its holder into the game once; the newest counts
    int UseToken(std::string_view token); // 0 when it isn't valid

    // The player's state: empty for a new one, none when it is damaged.
    std::optional<std::vector<uint8_t>> Load(int id);
    void SetAside(int id); // keeps a state that can't be read; the next one that is saved takes its place
    void Save(int id, std::vector<uint8_t> state);
    // What can't be written now isn't lost: this tries again, with each request of a player and at the end.
    void SaveAll();

private:
    class Statement;
    bool Lock(const std::string& file); // false when another program has it
    void Open(const std::string& file);
    void MakeTables(); // that are missing
    void Close();
    void CopyToMemory();
    void CopyFrom(sqlite3* other);
    void BringBack(); // what was deleted or replaced
    struct Account {
        int id = 0;
        std::string name{}, passwordHash{}; // empty for a guest
        std::string device{};               // the hash of his device id, or the owner's mark
    };
    int Add(Account account);                    // gives its id
    int FindDevice(std::string_view device);     // 0 when it has no account
    int FindOldOwner(std::string_view deviceId); // in an older file

    std::string file_;
    int lock_ = -1;        // the open file that tells other programs
    uint64_t changes_ = 0; // the number of the file beside it that holds the newest changes
    sqlite3* database_ = nullptr;
    std::string notice_;
    std::vector<Account> added_;                  // that aren't in the file yet
    int owner_ = 0;                               // who isn't marked yet
    std::set<int> damaged_;                       // accounts whose state must be kept aside
    std::map<int, std::vector<uint8_t>> unsaved_; // states by account
    bool isFailing_ = false;                      // which the log has been told
    std::map<int, std::string> tokens_;           // by account
};

} // namespace Tessar::Server
