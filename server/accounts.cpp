#include "server/accounts.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sodium.h>
#include <sqlite3.h>
#include <stdexcept>
#include <unistd.h>

namespace Tessar::Server {

namespace {

std::string Hex(const uint8_t* bytes, size_t size) {
    std::string text(2 * size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, size);
    text.pop_back();
    return text;
}

// Enough for ids that nobody can guess; passwords need more.
std::string Hash(std::string_view secret) {
    uint8_t hash[crypto_generichash_BYTES];
    crypto_generichash(hash, sizeof hash, reinterpret_cast<const uint8_t*>(secret.data()), secret.size(), nullptr, 0);
    return Hex(hash, sizeof hash);
}

} // namespace

// One SQL statement with its values. Texts and blobs must live until it has run.
class Accounts::Statement {
public:
    template <class... Values> Statement(sqlite3* database, const char* sql, const Values&... values)
        : database_(database) {
        Check(sqlite3_prepare_v2(database, sql, -1, &statement_, nullptr));
        int index = 0;
        (Bind(++index, values), ...);
    }
    ~Statement() { sqlite3_finalize(statement_); }
    Statement(const Statement&) = delete;

    bool Step() { // true when there is a row
        int result = sqlite3_step(statement_);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Check(result);
        return result == SQLITE_ROW;
    }
    int Int(int column) { return sqlite3_column_int(statement_, column); }
    std::string_view Bytes(int column) {
        auto* data = static_cast<const char*>(sqlite3_column_blob(statement_, column));
        return {data, data ? static_cast<size_t>(sqlite3_column_bytes(statement_, column)) : 0};
    }

private:
    void Bind(int index, int value) { Check(sqlite3_bind_int(statement_, index, value)); }
    void Bind(int index, std::string_view text) {
        Check(sqlite3_bind_text(statement_, index, text.data(), static_cast<int>(text.size()), SQLITE_STATIC));
    }
    void Bind(int index, std::pair<const uint8_t*, size_t> blob) {
        Check(sqlite3_bind_blob64(statement_, index, blob.first, blob.second, SQLITE_STATIC));
    }
    void Check(int result) {
        if (result != SQLITE_OK) throw std::runtime_error(fmt::format("accounts: {}", sqlite3_errmsg(database_)));
    }

    sqlite3* database_;
    sqlite3_stmt* statement_ = nullptr;
};

Accounts::Accounts(const std::string& file) {
    if (sodium_init() < 0) throw std::runtime_error("no cryptography on this machine");
    if (file != ":memory:") { // nobody else's business; SQLite's other files take after this one
        int made = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
        if (made >= 0) close(made);
    }
    if (sqlite3_open(file.c_str(), &database_) != SQLITE_OK) {
        std::string error = sqlite3_errmsg(database_);
        sqlite3_close(database_);
        throw std::runtime_error(fmt::format("{}: {}", file, error));
    }
    sqlite3_busy_timeout(database_, 5000);
    for (const char* sql : {
             "PRAGMA journal_mode = WAL",
             "PRAGMA synchronous = NORMAL",
             "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT UNIQUE, "
             "password TEXT, device TEXT UNIQUE, state BLOB)",
             "CREATE TABLE IF NOT EXISTS tokens (token TEXT PRIMARY KEY, account INTEGER UNIQUE)",
         })
        Statement(database_, sql).Step();
}

Accounts::~Accounts() { sqlite3_close(database_); }

std::optional<int> Accounts::Register(std::string_view name, std::string_view passwordHash) {
    if (Find(name).id) return {};
    Statement(database_, "INSERT INTO accounts (name, password) VALUES (?, ?)", name, passwordHash).Step();
    return static_cast<int>(sqlite3_last_insert_rowid(database_));
}

Accounts::Login Accounts::Find(std::string_view name) {
    Statement account(database_, "SELECT id, password FROM accounts WHERE name = ?", name);
    if (!account.Step()) return {};
    return {account.Int(0), std::string(account.Bytes(1))};
}

std::string Accounts::HashPassword(const std::string& password) {
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                          crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        throw std::bad_alloc();
    return hash;
}

bool Accounts::IsPassword(const std::string& password, const std::string& passwordHash) {
    return crypto_pwhash_str_verify(passwordHash.c_str(), password.data(), password.size()) == 0;
}

Accounts::Guest Accounts::CheckGuest(std::string_view deviceId) {
    std::string hash = Hash(deviceId);
    Statement account(database_, "SELECT id FROM accounts WHERE device = ?", std::string_view(hash));
    if (account.Step()) return {account.Int(0), false};
    Statement(database_, "INSERT INTO accounts (device) VALUES (?)", std::string_view(hash)).Step();
    return {static_cast<int>(sqlite3_last_insert_rowid(database_)), true};
}

std::string Accounts::MakeToken(int id) {
    uint8_t random[24];
    randombytes_buf(random, sizeof random);
    std::string token = Hex(random, sizeof random);
    std::string hash = Hash(token);
    const char* sql = "INSERT OR REPLACE INTO tokens (token, account) VALUES (?, ?)";
    Statement(database_, sql, std::string_view(hash), id).Step();
    return token;
}

int Accounts::UseToken(std::string_view token) {
    std::string hash = Hash(token);
    int id = 0;
    {
        Statement found(database_, "SELECT account FROM tokens WHERE token = ?", std::string_view(hash));
        if (found.Step()) id = found.Int(0);
    }
    Statement(database_, "DELETE FROM tokens WHERE token = ?", std::string_view(hash)).Step();
    return id;
}

std::vector<uint8_t> Accounts::Load(int id) {
    Statement account(database_, "SELECT state FROM accounts WHERE id = ?", id);
    if (!account.Step()) return {};
    auto state = account.Bytes(0);
    return {state.begin(), state.end()};
}

void Accounts::Save(int id, const uint8_t* data, size_t size) {
    Statement(database_, "UPDATE accounts SET state = ? WHERE id = ?", std::pair(data, size), id).Step();
}

} // namespace Tessar::Server
