/*
 * Keeps accounts and player states in one SQLite file, with every change queued in memory before
 * it is written. Lookups by name, device or id ask the queues before the database, so what
 * couldn't be written yet counts already. SaveAll empties the queues in a fixed order and drops an
 * entry only after its statement has run, so a failure leaves the rest for the next call. The
 * constructor takes a lock, then opens the file, and falls back to a new file or to memory. Login
 * tokens live in memory alone and end with the program.
 */
#include "server/accounts.h"

#include <algorithm>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <sodium.h>
#include <sqlite3.h>
#include <stdexcept>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <thread>
#include <tuple>
#include <unistd.h>

#include "platform/core/log.h"
#include "platform/prefs/paths.h"
#include "server/player.h"

namespace Tessar::Server {

namespace {

constexpr char OwnerMark[] = "owner"; // in the place of a device, where it can't be a hash

std::string Hex(const uint8_t* bytes, size_t size) {
    // One character more than the digits, for the zero that sodium_bin2hex writes at the end: 3
    // bytes need 7, and 6 remain after pop_back.
    std::string text(2 * size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, size);
    text.pop_back();
    return text;
}

// Enough for ids that nobody can guess, and to see damage; passwords need more.
std::string Hash(std::string_view bytes) {
    uint8_t hash[crypto_generichash_BYTES];
    crypto_generichash(hash, sizeof hash, reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), nullptr, 0);
    return Hex(hash, sizeof hash);
}

struct Failure : std::runtime_error {
    // SQLite's extended codes carry the basic one in their low byte: 261, a kind of busy, becomes
    // 5, which is SQLITE_BUSY. The constructor compares with basic codes only.
    Failure(int code, const char* text) : std::runtime_error(text), code(code & 0xff) {}
    int code; // SQLite's
};

void Check(sqlite3* database, int result) {
    if (result != SQLITE_OK) throw Failure(result, sqlite3_errmsg(database));
}

// The inode number tells a file from another one that has taken its path since.
uint64_t NumberOf(const std::string& file) { // the same for as long as it exists; 0 when there is none
    struct stat about {};
    return stat(file.c_str(), &about) == 0 ? about.st_ino : 0;
}

// How far somebody has come: whether he has found anything since the tutorial, the difficulties that he has completed,
// and the items that he has ever had.
std::tuple<bool, int, int> ProgressOf(const std::optional<std::vector<uint8_t>>& bytes) {
    // No state, an empty one and a malformed one all count as no progress: false, 0, 0.
    if (!bytes || !flatbuffers::Verifier(bytes->data(), bytes->size()).VerifyBuffer<State>(nullptr)) return {};
    StateT state;
    flatbuffers::GetRoot<State>(bytes->data())->UnPackTo(&state);
    const Tables none; // the rules don't matter here
    Player player(none, std::move(state));
    auto& game = player.Game();
    int completed = game.training->completeDifficulty + game.bossTrain->maxCompleteDifficulty +
                    (game.city ? game.city->maxCompleteStep : 0);
    // A novice has found nothing, whatever he holds, and a single carried thing isn't enough
    // either. Completing something counts as having played even so: with completed at 2 the result
    // starts with true.
    bool found = !player.IsNovice() && (!player.Pack().empty() || player.Carried().size() > 1);
    return {found || completed > 0, completed, player.state.nextOid};
}

} // namespace

// One SQL statement with its values. Texts and blobs must live until it has run.
class Accounts::Statement {
public:
    // Values go to the question marks from left to right, counted from 1 as SQLite does. A
    // temporary value is fine when Step follows in the same expression; a named statement needs
    // values that outlive it.
    template <class... Values>
    Statement(sqlite3* database, const char* sql, const Values&... values) : database_(database) {
        Check(sqlite3_prepare_v2(database, sql, -1, &statement_, nullptr));
        int index = 0;
        (Bind(++index, values), ...);
    }
    ~Statement() { sqlite3_finalize(statement_); }
    Statement(const Statement&) = delete;

    bool Step() { // true when there is a row
        int result = sqlite3_step(statement_);
        // Neither a row nor the end is SQLITE_OK, so Check would take both for errors.
        if (result != SQLITE_ROW && result != SQLITE_DONE) Check(result);
        return result == SQLITE_ROW;
    }
    int Int(int column) { return sqlite3_column_int(statement_, column); }
    // The view points into SQLite's memory and ends with the next Step or with the statement, so
    // whoever keeps the bytes must copy them. NULL gives an empty view.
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
        // An empty vector may have a null pointer, which SQLite stores as NULL; Bytes reads that
        // as empty again.
        Check(sqlite3_bind_blob64(statement_, index, blob.first, blob.second, SQLITE_STATIC));
    }
    void Check(int result) { Server::Check(database_, result); }

    sqlite3* database_;
    sqlite3_stmt* statement_ = nullptr;
};

Accounts::Accounts(std::string file) : file_(std::move(file)) {
    if (sodium_init() < 0) throw std::runtime_error("no cryptography on this machine");
    try {
        // At most 21 attempts with 20 pauses of 50 ms between them, so about a second.
        for (int tries = 20; !Lock(file_); --tries) { // the last game may just be ending
            if (tries == 0) throw Failure(SQLITE_BUSY, "");
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
        Open(file_);
    } catch (const Failure& e) {
        Close();
        if (e.code == SQLITE_BUSY || e.code == SQLITE_LOCKED) {
            // No destructor runs for an object whose constructor throws, so the lock is released
            // by hand.
            close(lock_);
            throw std::runtime_error(fmt::format("{} is in use: another game or server plays with it", file_));
        }
        platform::log::Error("{}: {}", file_, e.what());
        // Only real damage allows a new file in this place. After other errors, such as a file
        // that can only be read, it stays where it is and the game goes on in memory.
        bool isDamaged = e.code == SQLITE_CORRUPT || e.code == SQLITE_NOTADB;
        auto aside = isDamaged ? platform::paths::SetAside(file_) : "";
        if (aside.empty()) {
            CopyToMemory();
            return;
        }
        notice_ = fmt::format("存档文件已损坏，保留为 {}，游戏重新开始", aside);
        std::error_code ignored; // there may be none
        // The changes beside the file belong to it and move along under the matching name, where
        // SQLite looks for them. Left here, they would lie beside the new database.
        std::filesystem::rename(file_ + "-wal", std::filesystem::path(file_).replace_filename(aside + "-wal"), ignored);
        Open(file_);
    }
}

std::string Accounts::InDataFolder() { return platform::paths::PersistentData() / "accounts.db"; }

// The lock goes last, so that the next program gets in only after the database is closed.
Accounts::~Accounts() {
    SaveAll();
    Close();
    if (lock_ >= 0) close(lock_);
}

// A file of its own: on network drives a lock on the database could get into the way of its own ones. Where nothing can
// be written, there is nothing to guard.
bool Accounts::Lock(const std::string& file) {
    if (file == ":memory:") return true;
    // Only one lock is held at a time: BringBack comes here with one name after the other.
    if (lock_ >= 0) close(lock_);
    lock_ = open((file + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    // False only when somebody else holds the lock. A lock file that can't be made, or a file
    // system without such locks, counts as success.
    return lock_ < 0 || flock(lock_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

void Accounts::Open(const std::string& file) {
    if (file != ":memory:") { // nobody else's business; SQLite's other files take after this one
        // SQLite itself would make the file readable for others. One that exists keeps its rights
        // and its content, and an empty file is a valid empty database.
        int made = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
        if (made >= 0) close(made);
    }
    int opened = sqlite3_open(file.c_str(), &database_);
    // A call of its own, since the order in which arguments are evaluated is open: database_ must
    // be set before Check gets it.
    Check(database_, opened);
    // SQLite opens a file without write access for reading and reports no error. Thrown here, it
    // leads the constructor to CopyToMemory.
    if (sqlite3_db_readonly(database_, "main")) throw Failure(SQLITE_READONLY, "this file can only be read");
    // Exclusive locking comes before WAL, so SQLite needs no shared memory file for it.
    for (const char* setting : {"locking_mode = EXCLUSIVE", "journal_mode = WAL", "synchronous = NORMAL"})
        Statement(database_, (std::string("PRAGMA ") + setting).c_str()).Step();
    MakeTables();
    Statement check(database_, "PRAGMA quick_check");
    if (!check.Step() || check.Bytes(0) != "ok") throw Failure(SQLITE_CORRUPT, "the file is damaged");
    // BringBack compares this later, to tell our own file of changes from that of a replacement.
    changes_ = NumberOf(file + "-wal");
}

void Accounts::MakeTables() {
    // Must run before the tables are made, as only an empty database gets version 1. FindOldOwner
    // searches just where the version is still 0.
    if (!Statement(database_, "SELECT 1 FROM sqlite_master").Step())
        Statement(database_, "PRAGMA user_version = 1").Step(); // older files have 0, and guests without an owner
    for (const char* sql : {
             "CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT UNIQUE, "
             "password TEXT, device TEXT UNIQUE, state BLOB, hash TEXT)",
             "CREATE TABLE IF NOT EXISTS damaged (account INTEGER, state BLOB)",
         })
        Statement(database_, sql).Step();
    Statement hash(database_, "SELECT 1 FROM pragma_table_info('accounts') WHERE name = 'hash'");
    // Rows from before have NULL as their hash, and Load takes their states unchecked.
    if (!hash.Step()) Statement(database_, "ALTER TABLE accounts ADD COLUMN hash TEXT").Step(); // the file is older
}

void Accounts::Close() {
    // Closing a null database does nothing, so a second call is harmless.
    sqlite3_close(database_);
    database_ = nullptr;
}

// SQLite reads such a file only where it can write, so it gets a copy for a moment.
void Accounts::CopyToMemory() {
    notice_ = "存档无法写入，这次的进度不会保存";
    // Opened first, so that each way out below leaves a database that works, if only an empty one.
    Open(":memory:");
    std::error_code error;
    auto folder = (std::filesystem::temp_directory_path(error) / "accounts-XXXXXX").string();
    if (!std::filesystem::exists(file_, error) || !mkdtemp(folder.data())) return;
    sqlite3* copy = nullptr;
    try {
        auto place = folder + "/accounts.db";
        std::filesystem::copy_file(file_, place);
        // The copy inherits the rights of its original, which may forbid the writing that SQLite
        // needs here.
        std::filesystem::permissions(place, std::filesystem::perms(0600));
        if (std::filesystem::exists(file_ + "-wal")) std::filesystem::copy_file(file_ + "-wal", place + "-wal");
        int opened = sqlite3_open(place.c_str(), &copy);
        Check(copy, opened);
        // Leaving WAL mode moves the changes from the file beside it into the database itself, as
        // a database in memory can't use WAL.
        Statement(copy, "PRAGMA journal_mode = DELETE").Step();
        CopyFrom(copy);
        // The backup has replaced the tables made by Open, perhaps with those of an older file
        // that lacks a column.
        MakeTables();
    } catch (const std::exception& e) {
        platform::log::Error("{} can't be read either: {}", file_, e.what());
        Close(); // there may be half of it
        Open(":memory:");
    }
    sqlite3_close(copy);
    std::filesystem::remove_all(folder, error);
}

void Accounts::CopyFrom(sqlite3* other) {
    auto* backup = sqlite3_backup_init(database_, "main", other, "main");
    // -1 copies all pages in one go. An error of this step is reported by sqlite3_backup_finish
    // below.
    sqlite3_backup_step(backup, -1);
    Check(database_, sqlite3_backup_finish(backup));
}

// For this program a deleted file is still there. What it holds goes back to its place, or beside what lies there now.
void Accounts::BringBack() {
    int isGone = 0;
    // A database in memory doesn't know this question, and isGone stays 0.
    sqlite3_file_control(database_, "main", SQLITE_FCNTL_HAS_MOVED, &isGone);
    if (!isGone) return;
    auto changes = file_ + "-wal";
    if (NumberOf(changes) == changes_) unlink(changes.c_str()); // another database would take them for its own
    std::filesystem::create_directories(std::filesystem::absolute(file_).parent_path());
    auto place = file_;
    // Takes the lock, then makes the file with O_EXCL, so that nothing existing is overwritten. A
    // taken name leads to the next, from accounts.db to accounts.db.2 and accounts.db.3; any other
    // error throws, or the loop would never end.
    auto isFree = [&] {
        if (!Lock(place)) return false;
        int made = open(place.c_str(), O_CREAT | O_EXCL | O_RDWR | O_CLOEXEC, 0600);
        if (made < 0 && errno != EEXIST) throw std::system_error(errno, std::generic_category(), place);
        if (made >= 0) close(made);
        return made >= 0;
    };
    for (int i = 2; !isFree(); ++i) place = fmt::format("{}.{}", file_, i);

    // The old connection is the only way to the deleted content, so it stays open until the copy
    // is complete. After a failure it is put back, and the next SaveAll tries again.
    auto* old = std::exchange(database_, nullptr);
    try {
        Open(place);
        CopyFrom(old);
    } catch (...) {
        Close();
        database_ = old;
        unlink(place.c_str());
        throw;
    }
    sqlite3_close(old);
    platform::log::Error("{} was deleted or replaced: what it held is now in {}", file_, place);
    if (place != file_)
        notice_ = fmt::format("存档文件被替换，这次的进度另存为 {}", std::filesystem::path(place).filename().string());
    file_ = place;
}

std::string Accounts::Notice() const { return isFailing_ ? "进度暂时无法保存，请检查磁盘空间" : notice_; }

std::optional<int> Accounts::Register(std::string_view name, std::string_view passwordHash) {
    // Find also sees accounts that wait to be written, so their names are taken too.
    if (Find(name).id) return {};
    return Add({.name = std::string(name), .passwordHash = std::string(passwordHash)});
}

int Accounts::Add(Account account) {
    Statement last(database_, "SELECT max(id) FROM accounts");
    last.Step();
    // Waiting accounts have their numbers already: with 7 as the highest in the file and two
    // waiting as 8 and 9, the next is 10. An empty table gives NULL, read as 0, so ids start at 1.
    int id = account.id = last.Int(0) + static_cast<int>(added_.size()) + 1;
    added_.push_back(std::move(account));
    SaveAll();
    return id;
}

Accounts::Login Accounts::Find(std::string_view name) {
    // Without this, an empty name would match a guest in added_.
    if (name.empty()) return {}; // as guests are called
    if (auto added = std::ranges::find(added_, name, &Account::name); added != added_.end())
        return {added->id, added->passwordHash};
    Statement account(database_, "SELECT id, password FROM accounts WHERE name = ?", name);
    if (!account.Step()) return {};
    return {account.Int(0), std::string(account.Bytes(1))};
}

// The text holds the salt and the cost settings as well, so IsPassword needs nothing else, and the
// same password gives another text each time.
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
    int id = FindDevice(hash);
    return {id ? id : Add({.device = hash}), id == 0};
}

int Accounts::FindDevice(std::string_view device) {
    if (auto added = std::ranges::find(added_, device, &Account::device); added != added_.end()) return added->id;
    Statement account(database_, "SELECT id FROM accounts WHERE device = ?", device);
    return account.Step() ? account.Int(0) : 0;
}

Accounts::Guest Accounts::CheckOwner(std::string_view deviceId) {
    // owner_ is set while his mark isn't in the file yet; the search by mark alone would miss him.
    if (int id = owner_ ? owner_ : FindDevice(OwnerMark)) return {id, false};
    int id = owner_ = FindOldOwner(deviceId);
    if (!id) return {Add({.device = OwnerMark}), true};
    // Writes the mark over the hash of his device, so the search among old guests isn't repeated.
    SaveAll();
    return {id, false};
}

int Accounts::FindOldOwner(std::string_view deviceId) {
    if (Statement version(database_, "PRAGMA user_version"); version.Step() && version.Int(0) > 0) return 0;
    // Compared from left to right: has played, has this device, completed, items, id. A new guest
    // on this device (false, true, 0, 0, 5) loses to (true, false, 3, 40, 2), but once he has
    // played he wins, however far the other came. Without guests the id stays 0.
    std::tuple<bool, bool, int, int, int> best;
    auto hash = Hash(deviceId);
    Statement guests(database_, "SELECT id, device = ? FROM accounts WHERE device NOT NULL", std::string_view(hash));
    while (guests.Step()) {
        int id = guests.Int(0);
        auto [hasPlayed, completed, items] = ProgressOf(Load(id));
        best = std::max(best, {hasPlayed, guests.Int(1) != 0, completed, items, id});
    }
    return std::get<4>(best);
}

std::string Accounts::MakeToken(int id) {
    uint8_t random[24];
    randombytes_buf(random, sizeof random);
    // Replaces the player's earlier token, which is thereby invalid.
    return tokens_[id] = Hex(random, sizeof random);
}

int Accounts::UseToken(std::string_view token) {
    auto found = std::ranges::find(
        tokens_, token, [](auto& entry) -> auto& { return entry.second; });
    if (found == tokens_.end()) return 0;
    int id = found->first;
    // Erased at its first use, so a token works once.
    tokens_.erase(found);
    return id;
}

std::optional<std::vector<uint8_t>> Accounts::Load(int id) {
    // Newer than what the file holds.
    if (auto found = unsaved_.find(id); found != unsaved_.end()) return found->second;
    Statement account(database_, "SELECT state, hash FROM accounts WHERE id = ?", id);
    if (!account.Step()) return std::vector<uint8_t>();
    auto state = account.Bytes(0), hash = account.Bytes(1);
    // None rather than empty: an empty state would look like a new player's.
    if (!hash.empty() && hash != Hash(state)) return {};
    return std::vector<uint8_t>(state.begin(), state.end());
}

void Accounts::SetAside(int id) {
    damaged_.insert(id);
    SaveAll();
}

void Accounts::Save(int id, std::vector<uint8_t> state) {
    // A newer state replaces one still waiting, so only the last is written.
    unsaved_[id] = std::move(state);
    SaveAll();
}

void Accounts::SaveAll() try {
    // First, so that the statements below write to a file that still has its name.
    BringBack();
    while (!added_.empty()) {
        auto& added = added_.front();
        // The id is written as it was given out. Empty texts become NULL, because a UNIQUE column
        // takes many NULLs but only one empty text.
        Statement(database_,
                  "INSERT INTO accounts (id, name, password, device) "
                  "VALUES (?, nullif(?, ''), nullif(?, ''), nullif(?, ''))",
                  added.id, std::string_view(added.name), std::string_view(added.passwordHash),
                  std::string_view(added.device))
            .Step();
        added_.erase(added_.begin());
    }
    if (owner_)
        Statement(database_, "UPDATE accounts SET device = ? WHERE id = ?", std::string_view(OwnerMark), owner_).Step();
    owner_ = 0;
    while (!damaged_.empty()) { // before anything takes their places
        int id = *damaged_.begin();
        // If this copy fails, the exception skips the loop below, and the state to be kept isn't
        // overwritten.
        Statement(database_, "INSERT INTO damaged SELECT id, state FROM accounts WHERE id = ?", id).Step();
        damaged_.erase(id);
    }
    while (!unsaved_.empty()) {
        auto& [id, state] = *unsaved_.begin();
        std::pair blob(static_cast<const uint8_t*>(state.data()), state.size());
        auto hash = Hash({reinterpret_cast<const char*>(state.data()), state.size()});
        Statement(database_, "UPDATE accounts SET state = ?, hash = ? WHERE id = ?", blob, std::string_view(hash), id)
            .Step();
        unsaved_.erase(unsaved_.begin());
    }
    isFailing_ = false;
} catch (const std::exception& e) {
    // Logs only the first of several failures in a row; a complete run resets the flag.
    if (!std::exchange(isFailing_, true)) platform::log::Error("accounts can't be saved: {}", e.what());
}

} // namespace Tessar::Server
