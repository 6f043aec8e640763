#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;

namespace Tessar::Server {

// Who may play, and what is stored of them. Every change is handed to the system when the call returns, so the server
// may be killed at any moment; a power cut can cost the last changes, but never damages the file. Of passwords, device
// ids and login tokens only hashes are kept.
class Accounts {
public:
    explicit Accounts(const std::string& file); // made when it is missing; ":memory:" forgets all at the end
    ~Accounts();
    Accounts(const Accounts&) = delete;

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

    std::string MakeToken(int id);        // lets its holder into the game once
    int UseToken(std::string_view token); // 0 when it isn't valid

    std::vector<uint8_t> Load(int id);    // the player's state; empty for a new one
    void Save(int id, const uint8_t* data, size_t size);

private:
    class Statement;
    sqlite3* database_ = nullptr;
};

} // namespace Tessar::Server
