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
// device ids only hashes are kept. Nobody else can use the file meanwhile.
class Accounts {
public:
    // Made when it is missing; ":memory:" forgets all at the end. A damaged file is set aside for a new one, and where
    // nothing can be written, all goes on in memory with what the file holds. Throws when another program uses it.
    explicit Accounts(const std::string& file = InDataFolder());
    static std::string InDataFolder(); // the file of the game's own player
    ~Accounts();
    Accounts(const Accounts&) = delete;

    // What the players must know of the file, in their language; "" when all is well.
    const std::string& Notice() const { return notice_; }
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
    // The only guest goes on under this id: the machine may have lost the one that he had.
    void KeepOnlyGuest(std::string_view deviceId);

    std::string MakeToken(int id);               // lets its holder into the game once; the newest counts
    int UseToken(std::string_view token);        // 0 when it isn't valid

    // The player's state: empty for a new one, none when it is damaged.
    std::optional<std::vector<uint8_t>> Load(int id);
    void SetAside(int id); // keeps a state that can't be read; the next one that is saved takes its place
    // False when it can't be written now. It isn't lost: the next change of anybody tries again, and so does the end.
    bool Save(int id, std::vector<uint8_t> state);

private:
    class Statement;
    void Open(const std::string& file);
    void MakeTables();                      // that are missing
    void Close();
    void CopyToMemory(const std::string& file);
    struct Account {
        int id = 0;
        std::string name{}, passwordHash{}; // empty for a guest
        std::string device{};               // the hash of his device id
    };
    int Add(Account account);               // gives its id
    bool SaveAll();

    sqlite3* database_ = nullptr;
    std::string notice_;
    std::vector<Account> added_;                  // that aren't in the file yet
    std::set<int> damaged_;                       // accounts whose state must be kept aside
    std::map<int, std::vector<uint8_t>> unsaved_; // states by account
    bool isFailing_ = false;                      // which the log has been told
    std::map<int, std::string> tokens_;           // by account
};

} // namespace Tessar::Server
