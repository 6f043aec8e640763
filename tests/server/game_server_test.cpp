/*
 * Tests the game server from a caller's side: who is let in, what the accounts file keeps, and how
 * callers who flood it, send nonsense or fall silent are dealt with. Tests start a server and
 * speak to it through Client, by its port or, as the owner does, through the server object itself.
 * Ask and AskFor wait for the answer, while Send doesn't, which lets a test pile up requests. The
 * accounts tests close the server, copy its folder or damage the file, and then open it again to
 * see what was kept.
 */
#include <arpa/inet.h>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <set>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include "tests/server/server_test.h"

namespace Tessar::Server {
namespace {

using namespace Proto;
using testing::ElementsAre;

struct GameServerTest : ServerTest {
    static AccountRegisterTocT Register(Client& client, const char* account, const char* password) {
        AccountRegisterTosT tos;
        tos.account = account;
        tos.password = password;
        return client.AskFor<AccountRegisterTocT>(tos);
    }
    static AccountLoginTocT LogIn(Client& client, const char* account, const char* password) {
        AccountLoginTosT tos;
        tos.account = account;
        tos.password = password;
        return client.AskFor<AccountLoginTocT>(tos);
    }
};

TEST_F(GameServerTest, LetsInWhoHasAnAccount) {
    Start();
    Client client(server->Port());
    // The same line asks again after each refusal, so a wrong name or password must not end it.
    EXPECT_EQ(LogIn(client, "ann", "secret").result, AccountLoginResultPo::AccountNotExist);
    EXPECT_EQ(Register(client, "ann", "").result, AccountRegisterResultPo::AccountOrPasswordIllegal);
    auto registered = Register(client, "ann", "secret");
    EXPECT_EQ(registered.result, AccountRegisterResultPo::Success);
    EXPECT_FALSE(registered.gameServer);
    EXPECT_EQ(Register(client, "ann", "other").result, AccountRegisterResultPo::AccountExist);
    EXPECT_EQ(LogIn(client, "ann", "other").result, AccountLoginResultPo::PasswordError);
    auto login = LogIn(client, "ann", "secret");
    EXPECT_EQ(client.EnterGame("made up").result, GameLoginResultPo::NoRole);
    EXPECT_EQ(client.EnterGame(registered.openAccount).result, GameLoginResultPo::NoRole)
        << "the new login replaced it";

    auto game = client.EnterGame(login.openAccount);
    EXPECT_TRUE(game.isNew);
    EXPECT_GT(game.serverTime, 1'600'000'000'000);
    EXPECT_GE(game.gameData->player->userId, 1);
    EXPECT_TRUE(game.gameData->pack && game.gameData->training->challengeInfo && game.gameData->bossTrain);
    EXPECT_EQ(game.gameData->guide->guideList.at(0)->value, "True");
    ASSERT_EQ(game.gameData->player->weapons.size(), 1u);
    EXPECT_EQ(game.gameData->player->weapons[0]->itemId, Gun);
    EXPECT_EQ(game.gameData->player->weapons[0]->weapon->weaponHole, 1);
    EXPECT_EQ(client.EnterGame(login.openAccount).result, GameLoginResultPo::NoRole) << "good for one login";
}

TEST_F(GameServerTest, TheSecondLoginEndsTheFirst) {
    Start();
    Client first(server->Port()), second(server->Port());
    // Both log in with the same default device, so they are one guest. The first is told why
    // before its line ends.
    first.LogInAsGuest();
    second.LogInAsGuest();
    EXPECT_EQ(first.Receive<KickOffTocT>().result, KickOffResultPo::LoginDuplicate);
    EXPECT_EQ(first.Next().Type, Network::NetEventType::Disconnect);
    EXPECT_EQ(second.Ask(GetGoldTosT{}).result, GetGoldResultPo::Success);
}

TEST_F(GameServerTest, NobodyElseMayAsk) {
    Start();
    Client stranger(server->Port());
    // An answer to this shows that a stranger's line works, so that it is the request for gold
    // that ends it.
    stranger.AskFor<HeartbeatTocT>(HeartbeatTosT{});
    stranger.Send(GetGoldTosT{});
    EXPECT_EQ(stranger.Next().Type, Network::NetEventType::Disconnect);
}

struct AccountsFile : GameServerTest {
    AccountsFile() { std::filesystem::create_directories(folder); }
    void Open() {
        // The old server has to let go of the file first. The new Accounts is built before Start()
        // is entered, and would find the file in use.
        server.reset();
        Start({.accounts = std::make_shared<Accounts>(file)});
    }
    // The gold of a guest, after some more.
    int Earn(Client& client, int gold) {
        GetGoldTosT tos;
        tos.gold = gold;
        return client.Ask(tos).totalGold;
    }
    int GoldOnFile() {
        Open();
        return Client(server->Port()).LogInAsGuest()->player->gold;
    }

    std::filesystem::path folder = platform::paths::PersistentData() / "accounts";
    std::string file = folder / "a.db";
};

// It holds whatever was answered, even if the server never gets to say goodbye.
TEST_F(AccountsFile, OutlivesTheServer) {
    Open();
    Client client(server->Port());
    Register(client, "ann", "a secret password");
    client.EnterGame(LogIn(client, "ann", "a secret password").openAccount);
    // Earn() returns only after the answer, and no pause follows: the copy has to hold the gold
    // already.
    int total = Earn(client, 77);

    auto copy = platform::paths::PersistentData() / "as it was"; // had the server been killed now
    // The whole folder is copied, since what was just written may lie in a file beside a.db.
    std::filesystem::copy(folder, copy);
    Start({.accounts = std::make_shared<Accounts>(copy / "a.db")});
    Client again(server->Port());
    auto login = LogIn(again, "ann", "a secret password");
    auto game = again.EnterGame(login.openAccount);
    EXPECT_FALSE(game.isNew);
    EXPECT_EQ(game.gameData->player->gold, total);
    for (auto& entry : std::filesystem::directory_iterator(copy)) {
        std::ifstream in(entry.path());
        std::string bytes(std::istreambuf_iterator<char>(in), {});
        // Neither the password nor the token may stand there in plain text; "secret" would be
        // found inside the longer password, too.
        EXPECT_EQ(bytes.find("secret"), bytes.npos);
        EXPECT_EQ(bytes.find(login.openAccount), bytes.npos);
    }
}

TEST_F(AccountsFile, HoldsTheLastRequestBeforeTheEnd) {
    for (bool isOwner : {false, true}) {
        auto call = [&] { return isOwner ? Client(*server) : Client(server->Port()); };
        Open();
        Client client = call();
        int gold = client.LogInAsGuest()->player->gold;
        constexpr int Requests = 200;
        GetGoldTosT one;
        one.gold = 1;
        // No answer is awaited, so many requests may still be on their way when Open() ends the
        // server. They count nevertheless: 200 requests for 1 gold each give 200 more.
        for (int i = 0; i < Requests; ++i) client.Send(one);
        Open();
        EXPECT_EQ(call().LogInAsGuest()->player->gold, gold + Requests);
    }
}

TEST_F(AccountsFile, BelongsToOneServer) {
    Accounts first(file);
    try {
        Accounts second(file);
        FAIL() << "both write";
    } catch (const std::exception& e) {
        EXPECT_THAT(e.what(), testing::HasSubstr("is in use"));
    }
}

TEST_F(AccountsFile, IsSetAsideWhenItIsDamaged) {
    Open();
    Client(server->Port()).LogInAsGuest();
    for (auto* kept : {"a.db.damaged", "a.db.damaged2"}) {
        // The server is closed first, so the size and the bytes no longer change. Of 4096 bytes
        // the second 2048 are overwritten; the size stays the same, which the check on the kept
        // file needs. The second round shows that an earlier damaged file isn't replaced.
        server.reset();
        auto size = std::filesystem::file_size(file);
        std::fstream(file).seekp(static_cast<int>(size) / 2) << std::string(size / 2, 'x');
        Open();
        EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr(file)));
        EXPECT_EQ(std::filesystem::file_size(folder / kept), size);
        Client client(server->Port());
        client.LogInAsGuest();
        EXPECT_THAT(client.Receive<BroadcastTipTocT>().tip, testing::HasSubstr(kept));
    }
}

// Stands for a full disk: no file may grow.
struct NoRoom {
    NoRoom() {
        // The limit holds for the whole process, the server's threads included. A write beyond it
        // raises SIGXFSZ, which would end the process; when that is ignored, the write fails with
        // an error instead.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        // The hard limit stays as it was, or the destructor couldn't raise the soft one again
        // without privileges.
        rlimit none{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~NoRoom() { setrlimit(RLIMIT_FSIZE, &before); }
    rlimit before;
};

TEST_F(AccountsFile, KeepsAPlayerWhomNobodyCanReadAnyMore) {
    int id = 0;
    {
        Accounts accounts(file);
        id = accounts.CheckGuest("a device").id;
        // Three bytes that can't be read as a player's state. The server begins him anew, but as
        // nothing can be written, the old bytes must still be in the file at the end.
        accounts.Save(id, {1, 2, 3});
    }
    Open();
    {
        NoRoom full;
        Client client(server->Port());
        EXPECT_GT(client.LogInAsGuest()->player->gold, 0) << "he begins anew";
        EXPECT_THAT(client.Receive<BroadcastTipTocT>().tip, testing::HasSubstr("无法保存"));
        EXPECT_THAT(client.Receive<BroadcastTipTocT>().tip, testing::HasSubstr("已损坏"));
    }
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("is damaged"), testing::HasSubstr("can't be saved")));
    server.reset();
    std::ifstream in(file);
    std::string bytes(std::istreambuf_iterator<char>(in), {});
    EXPECT_NE(bytes.find("\x01\x02\x03"), bytes.npos);
}

// One wrong byte could mean anything, even a state that ends the game at each start.
TEST_F(AccountsFile, NoticesAWrongByte) {
    std::string state;
    {
        Open();
        Client(server->Port()).LogInAsGuest();
        server.reset();
        auto bytes = *Accounts(file).Load(1);
        // The first 100 bytes are enough to find the state in the raw file, provided they lie
        // there in one piece; the ASSERT makes sure of that. The byte at offset 50 is then raised
        // by one, and Load() must return nothing rather than a changed state.
        state.assign(bytes.begin(), bytes.begin() + 100);
    }
    std::ifstream in(file);
    std::string bytes(std::istreambuf_iterator<char>(in), {});
    auto place = bytes.find(state);
    ASSERT_NE(place, bytes.npos);
    std::fstream(file).seekp(static_cast<int>(place) + 50).put(static_cast<char>(bytes[place + 50] + 1));
    EXPECT_FALSE(Accounts(file).Load(1));
}

TEST_F(AccountsFile, MayFindNoRoomForAWhile) {
    Open();
    int total = 0;
    {
        Client client(server->Port());
        client.LogInAsGuest();
        // Starts after the login, so that the earnings meet the full disk. Three of them can't be
        // saved, yet there is one error in the log.
        NoRoom full;
        Earn(client, 1);
        EXPECT_THAT(client.Receive<BroadcastTipTocT>().tip, testing::HasSubstr("无法保存"));
        Earn(client, 1);
        total = Earn(client, 1);
        Client again(server->Port());
        EXPECT_EQ(again.LogInAsGuest()->player->gold, total) << "it was only in memory";
        EXPECT_EQ(log.TakeErrors().size(), 1u);
    }
    {
        Client after(server->Port());
        after.LogInAsGuest();
        // With room again, a single request is enough to save the whole state, the gold earned
        // meanwhile included.
        total = Earn(after, 5);
    }
    EXPECT_EQ(GoldOnFile(), total);
}

// Whoever is new on a full disk plays like the others, and finds himself again as soon as there is room.
TEST_F(AccountsFile, TakesNewPlayersWithoutRoom) {
    Open();
    Client(server->Port()).LogInAsGuest("the first");
    Client guest(server->Port()), ann(server->Port());
    {
        NoRoom full;
        // The numbers go on from those on file: 1 is the first guest, 2 this one, 3 will be ann,
        // though neither of the last two can be written yet.
        EXPECT_EQ(guest.LogInAsGuest()->player->userId, 2);
        EXPECT_THAT(guest.Receive<BroadcastTipTocT>().tip, testing::HasSubstr("无法保存"));
        Register(ann, "ann", "secret");
        EXPECT_EQ(Register(ann, "ann", "other").result, AccountRegisterResultPo::AccountExist);
        EXPECT_EQ(ann.EnterGame(LogIn(ann, "ann", "secret").openAccount).gameData->player->userId, 3);
        EXPECT_EQ(log.TakeErrors().size(), 1u);
    }
    // One player's request brings the others onto the disk as well: ann asks for nothing more, and
    // still her account is found after the restart.
    int total = Earn(guest, 7);
    EXPECT_EQ(GoldOnFile(), total);
    Client again(server->Port());
    EXPECT_FALSE(again.EnterGame(LogIn(again, "ann", "secret").openAccount).isNew);
}

int UserId(Client&& client, const std::string& deviceId) { return client.LogInAsGuest(deviceId)->player->userId; }

TEST_F(AccountsFile, KnowsItsOwnerWhateverHisMachineForgets) {
    Open();
    UserId(Client(server->Port()), "a stranger");
    int owner = UserId(Client(*server), "an id");
    for (auto* id : {"an id", "owner"}) EXPECT_NE(UserId(Client(server->Port()), id), owner) << "it opens nothing";
    Open();
    EXPECT_EQ(UserId(Client(*server), "a lost id"), owner);
}

// From before the owner was marked. The version lies where all files of this kind have it.
TEST_F(AccountsFile, FindsTheOwnerAmongOldGuests) {
    struct {
        const char* what;
        std::vector<const char*> guests; // how far they have come; they are called "1", "2" and so on
        const char* deviceId;
        int owner;
    } cases[] = {
        {"the machine knows him", {"with a find", "far", "new"}, "1", 1},
        {"it has forgotten him", {"with a find", "far", "new"}, "lost", 2},
        {"a new one has taken his place", {"new", "with a find", "new"}, "3", 2},
        {"all are new", {"new", "new", "new"}, "2", 2},
        {"nobody has played", {}, "lost", 1},
    };
    for (auto& c : cases) {
        server.reset();
        std::filesystem::remove(file);
        Open();
        // The file is new, so the first guest gets number 1, and his device is called "1", which
        // lets a case name device and guest alike.
        for (int id = 1; std::string guest : c.guests) {
            Client client(server->Port());
            client.LogInAsGuest(std::to_string(id));
            server->ForEachPlayer([&](Player& player) {
                if (player.Info().userId != id) return; // the last one may just be leaving
                if (guest == "far") player.Game().training->completeDifficulty = 1;
                if (guest == "with a find") player.Store(player.Make(Part, 1));
            });
            ++id;
        }
        server.reset();
        // Sets the version back to 0, after the server has let go of the file, so that the next
        // Open() takes it for an old one.
        std::fstream(file).seekp(60).write("\0\0\0\0", 4);
        Open();
        // The device's own guest is preferred if he has come anywhere, or if nobody has; otherwise
        // it is the one who has come furthest. So device "1" gets guest 1 although guest 2 is
        // further, while device "3", with a new guest, gets guest 2.
        EXPECT_EQ(UserId(Client(*server), c.deviceId), c.owner) << c.what;
        Open();
        EXPECT_EQ(UserId(Client(*server), "another"), c.owner) << c.what << ": for good";
    }
}

// Each of them tries hard to get in.
TEST_F(AccountsFile, LetsInOneOfTwoGamesThatStartTogether) {
    for (int round = 0; round < 3; ++round) {
        std::atomic<int> in = 0, out = 0;
        auto play = [&] {
            try {
                Accounts accounts(file);
                // Whoever gets in holds the file until the other has tried as well, so a late
                // start can't make both succeed one after the other.
                for (++in; in + out < 2;) std::this_thread::yield();
            } catch (const std::exception&) {
                ++out;
            }
        };
        std::thread first(play), second(play);
        first.join();
        second.join();
        EXPECT_EQ(in, 1);
    }
}

TEST_F(AccountsFile, ComesBackWhenItsFolderIsDeleted) {
    Open();
    Client client(server->Port());
    client.LogInAsGuest();
    // An open file can be removed on Linux, so the server still holds one that no longer has a
    // name. It has to notice that and write everything to a new file.
    std::filesystem::remove_all(folder);
    {
        NoRoom full;
        Earn(client, 1);
        EXPECT_THAT(client.Receive<BroadcastTipTocT>().tip, testing::HasSubstr("无法保存"));
    }
    // A heartbeat asks for no change to the player, and yet it has to bring the file back.
    client.AskFor<HeartbeatTocT>(HeartbeatTosT{});
    EXPECT_TRUE(std::filesystem::exists(file)) << "he may have no more to say before the power goes";
    int total = Earn(client, 5);
    EXPECT_EQ(log.TakeErrors().size(), 2u);
    auto copy = platform::paths::PersistentData() / "as it was"; // had the server been killed now
    std::filesystem::copy(folder, copy);
    EXPECT_EQ(Client(server->Port()).LogInAsGuest()->player->gold, total);
    EXPECT_THROW(Accounts second(file), std::runtime_error);
    Start({.accounts = std::make_shared<Accounts>(copy / "a.db")});
    EXPECT_EQ(Client(server->Port()).LogInAsGuest()->player->gold, total);
}

TEST_F(AccountsFile, LeavesAloneWhatReplacesIt) {
    auto other = platform::paths::PersistentData() / "other.db";
    { Accounts(other).Register("ann", "a hash"); }
    Open();
    Client client(server->Port());
    client.LogInAsGuest();
    Earn(client, 1);
    // The rename puts another file under the same name while the server still holds the old one.
    // The next save must neither overwrite the newcomer nor lose the gold, so it goes to a.db.2.
    std::filesystem::rename(other, file);
    int total = Earn(client, 5);
    EXPECT_THAT(client.Receive<BroadcastTipTocT>().tip, testing::HasSubstr("a.db.2"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("a.db.2")));
    server.reset();
    EXPECT_TRUE(Accounts(file).Find("ann").id);
    EXPECT_TRUE(Accounts(file).CheckGuest("a device").isNew);
    file += ".2";
    EXPECT_EQ(GoldOnFile(), total);
}

TEST_F(AccountsFile, IsPlayedInMemoryWhereNothingCanBeWritten) {
    Open();
    int total = 0;
    {
        Client client(server->Port());
        client.LogInAsGuest();
        total = Earn(client, 5);
    }
    server.reset();
    namespace fs = std::filesystem;
    // Anybody may pass through the parent, while the folder and the file can't be written. Even
    // their owner couldn't create a new file beside it.
    fs::permissions(folder.parent_path(), fs::perms::all);
    fs::permissions(folder, fs::perms(0555));
    fs::permissions(file, fs::perms(0444)); // for everybody
    uid_t user = geteuid();
    if (user == 0) {
        ASSERT_EQ(seteuid(65534), 0); // the administrator may write everywhere
    }
    Start({.owned = file, .accounts = std::make_shared<Accounts>(file)});
    {
        Client client(server->Port());
        EXPECT_EQ(client.LogInAsGuest()->player->gold, total);
        EXPECT_THAT(client.Receive<BroadcastTipTocT>().tip, testing::HasSubstr("不会保存"));
        Earn(client, 5);
    }
    // The server ends while it still lacks the rights, so closing can't save anything either. The
    // last 5 gold are therefore missing from the total that is compared at the end.
    server.reset();
    ASSERT_EQ(seteuid(user), 0);
    fs::permissions(folder, fs::perms(0755));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("can only be read"), testing::HasSubstr(".socket")));
    EXPECT_EQ(GoldOnFile(), total);
}

TEST_F(GameServerTest, PlaysTricksOnDemand) {
    Start();
    GameServerPoT other;
    other.host = "127.0.0.1";
    other.port = 5;
    server->NameGameServer(other);
    Client client(server->Port());
    GuestLoginTosT guest;
    guest.deviceId = "x";
    auto login = client.AskFor<GuestLoginTocT>(guest);
    EXPECT_EQ(login.gameServer->port, 5);
    client.EnterGame(login.openAccount);

    // A late answer holds back the next one, too, so the order stays.
    server->Delay(ProtoType::GetMail, 30);
    // Both are sent before any answer is read, and the second has no delay of its own: it has to
    // wait behind the first.
    client.Send(GetMailTosT{});
    client.Send(ArrangePackTosT{});
    EXPECT_EQ(client.Next().Message->protoType, ProtoType::GetMail);
    EXPECT_EQ(client.Next().Message->protoType, ProtoType::ArrangePack);

    server->Withhold(ProtoType::GetMail);
    client.Send(GetMailTosT{});
    client.Send(ArrangePackTosT{});
    EXPECT_EQ(client.Next().Message->protoType, ProtoType::ArrangePack);

    server->SplitInto(3);
    EXPECT_EQ(client.Ask(ArrangePackTosT{}).packCells.size(), 0u);
    server->SplitInto(0);
    server->JoinAnswers(2);
    // Send instead of Ask, as the first answer may be held until there are two to join; waiting
    // for it alone might never end.
    client.Send(ArrangePackTosT{});
    client.Send(GetGoldTosT{});
    client.Receive<ArrangePackTocT>();
    client.Receive<GetGoldTocT>();
    server->JoinAnswers(1);

    BroadcastTipTocT tip;
    tip.tip = "hello";
    server->Push(tip);
    EXPECT_EQ(client.Receive<BroadcastTipTocT>().tip, "hello");
    server->SendBytes({0, 0, 0, 0, 0xff, 0xff, 0xff, 0xff, 1});
    EXPECT_FALSE(client.Next().Message);
    EXPECT_EQ(client.Next().Type, Network::NetEventType::Exception);

    Client last(server->Port());
    // The answer shows that the server has taken up the line, so CutLines() finds it.
    last.AskFor<HeartbeatTocT>(HeartbeatTosT{});
    server->CutLines();
    EXPECT_EQ(last.Next().Type, Network::NetEventType::Disconnect);
}

TEST_F(GameServerTest, DamagedRequestsHarmNobody) {
    Start();
    Client player(server->Port());
    player.LogInAsGuest();
    for (auto& bytes :
         std::vector<Network::Bytes>{{0xff, 0xff, 0xff, 0xff, 0}, {8, 0, 0, 0, 'z', 'd', 'v', 0x80, 1, 2, 3, 4}}) {
        Network::SocketClient rogue;
        rogue.ConnectServer("127.0.0.1", server->Port(), {}, {});
        rogue.GetEvent();
        rogue.WriteMessage(bytes);
        while (rogue.Connected()) std::this_thread::yield();
    }
    EXPECT_EQ(player.Ask(GetGoldTosT{}).result, GetGoldResultPo::Success);
}

// It asks and asks, and takes none of the answers.
TEST_F(GameServerTest, WhoDoesNotReadHoldsUpNobody) {
    Start();
    Client player(server->Port());
    player.LogInAsGuest();
    // Without blocking, send() fails once the buffers are full, which ends a round instead of
    // holding up the test.
    int deaf = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(server->Port()));
    connect(deaf, reinterpret_cast<sockaddr*>(&address), sizeof address);
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(HeartbeatTos::Pack(builder, std::make_unique<HeartbeatTosT>().get()));
    Network::Bytes many;
    for (int i = 0; i < 2000; ++i) {
        auto frame = Network::ProtoLayer::Encode(ProtoType::Heartbeat, i, builder);
        many.insert(many.end(), frame.begin(), frame.end());
    }
    size_t taken = 0, before = 1;
    while (taken < 100'000'000) { // until the server has had enough
        // In each round the socket is filled up, the player must still be answered, and the server
        // gets 50 ms to take more. A round in which nothing more fits shows that it has stopped
        // reading; reaching 100,000,000 bytes means that it never did.
        for (before = taken; ssize_t sent = send(deaf, many.data(), many.size(), MSG_NOSIGNAL);) {
            if (sent < 0) break;
            taken += sent;
        }
        EXPECT_EQ(player.Ask(GetGoldTosT{}).result, GetGoldResultPo::Success);
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        if (taken == before) break;
    }
    EXPECT_LT(taken, 100'000'000u);
    close(deaf);
}

// Whoever asks for a login and leaves must not keep those waiting who stay.
TEST_F(GameServerTest, NothingIsDoneForClosedLines) {
    Start();
    AccountRegisterTosT tos;
    tos.password = "secret";
    constexpr int Leaving = 20;
    for (int i = 1; i <= Leaving; ++i) {
        tos.account = "ann" + std::to_string(i);
        Client(server->Port()).Send(tos);
    }
    Client stays(server->Port());
    // The name is still the last one, ann20, so success also shows that the request of the caller
    // who left wasn't carried out; otherwise the account would exist.
    EXPECT_EQ(Register(stays, tos.account.c_str(), "secret").result, AccountRegisterResultPo::Success);
}

TEST_F(GameServerTest, StrangersSendOnlyWhatALoginNeeds) {
    Start();
    Client player(server->Port()), stranger(server->Port());
    player.LogInAsGuest();
    GuestLoginTosT tos;
    tos.deviceId = std::string(100'000, 'x'); // packs to next to nothing
    // So many equal letters could pass a limit on what is sent, so the server has to judge the
    // unpacked size.
    stranger.Send(tos);
    EXPECT_EQ(stranger.Next().Type, Network::NetEventType::Disconnect);
    UpdateGuideTosT guide;
    guide.pair = std::make_unique<KeyValuePairPoT>();
    guide.pair->value = tos.deviceId;
    EXPECT_EQ(player.Ask(guide).result, UpdateGuideResultPo::NoData) << "too long to keep, but no reason to part";
}

// A page in a browser can send anything to a port, but can't begin with it.
TEST_F(GameServerTest, HangsUpOnWhatCannotBeALogin) {
    Start();
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(CreateHeartbeatTos(builder));
    auto request = Network::ProtoLayer::Encode(ProtoType::Heartbeat, 1, builder);
    std::string post = "POST / HTTP/1.1\r\nContent-Length: 1000000\r\n\r\n";
    Network::Bytes page(post.begin(), post.end());
    // A whole valid request follows the page's header, and the server must not search its way to
    // it.
    page.insert(page.end(), request.begin(), request.end());
    Network::Bytes otherMarks{8, 0, 0, 0, 'a'}, tooLong{0, 0x20, 0, 0, 'z'};
    for (auto& bytes : {page, otherMarks, tooLong}) {
        Network::SocketClient stranger;
        stranger.ConnectServer("127.0.0.1", server->Port(), {}, {});
        stranger.GetEvent();
        stranger.WriteMessage(bytes);
        ASSERT_TRUE(stranger.WaitForEvent(std::chrono::seconds(20)));
        EXPECT_NE(stranger.GetEvent()->Type, Network::NetEventType::Message) << bytes.size() << " bytes";
    }
}

TEST_F(GameServerTest, StrangersKeepNobodyOut) {
    Start();
    Client owner(*server);
    std::deque<Client> strangers;
    // Each answer shows that the line is taken up before the next one calls, which fixes their
    // order: the oldest are cut first. With 100 idle lines allowed, 150 strangers and the silent
    // one are 51 too many, so strangers[50] is the last to go.
    for (int i = 0; i < 150; ++i) strangers.emplace_back(server->Port()).AskFor<HeartbeatTocT>(HeartbeatTosT{});
    EXPECT_EQ(strangers.front().Next().Type, Network::NetEventType::Disconnect);
    Client silent(server->Port());
    EXPECT_EQ(strangers[50].Next().Type, Network::NetEventType::Disconnect) << "at once, though nobody says anything";
    EXPECT_GT(strangers.back().LogInAsGuest()->player->userId, 0);
    EXPECT_GT(owner.LogInAsGuest()->player->userId, 0);
}

TEST_F(GameServerTest, WhoWaitsForHisHashOrHasHisTokenIsNotCutForIdleCallers) {
    constexpr int MostIdle = 100, MostWaiting = 400, TooMany = 20;
    rlimit files; // three for each caller
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    Start();
    Client player(server->Port());
    player.LogInAsGuest();
    // Works through the one player who is logged in, so the call runs exactly once; without him it
    // would never run.
    auto atOnce = [&](const std::function<void()>& call) { // the server stands still meanwhile
        server->ForEachPlayer([&](Player&) { call(); });
    };

    std::deque<Client> honest, idle;
    atOnce([&] {
        AccountRegisterTosT tos;
        tos.password = "secret";
        // 420 callers are waiting when the server goes on: the first 400 keep their place in the
        // row, the last 20 are cut.
        for (int i = 0; i < MostWaiting + TooMany; ++i) {
            tos.account = "ann" + std::to_string(i);
            honest.emplace_back(server->Port()).Send(tos);
        }
    });
    auto token = honest.front().Receive<AccountRegisterTocT>().openAccount;
    for (int i = 0; i < TooMany; ++i) EXPECT_EQ(honest[MostWaiting + i].Next().Type, Network::NetEventType::Disconnect);

    // Of 120 idle lines the oldest 20 are cut, so idle[20] is the first to stay. Lines with a
    // request or a token aren't counted among them, hence 400 of those are still connected at the
    // end.
    atOnce([&] {
        for (int i = 0; i < MostIdle + TooMany; ++i) idle.emplace_back(server->Port());
    });
    for (int i = 0; i < TooMany; ++i) EXPECT_EQ(idle[i].Next().Type, Network::NetEventType::Disconnect);
    idle[TooMany].AskFor<HeartbeatTocT>(HeartbeatTosT{});
    EXPECT_EQ(honest.front().EnterGame(token).result, GameLoginResultPo::Success);
    EXPECT_EQ(std::ranges::count_if(honest, &Client::Connected), MostWaiting);
}

TEST_F(GameServerTest, DebugCommandsNeedAServerThatWasStartedForThem) {
    for (bool debug : {false, true}) {
        Start({.debug = debug});
        Client player(server->Port());
        player.LogInAsGuest();
        DebugCommandTosT tos;
        tos.command = "tip";
        tos.parameter = {"hello"};
        EXPECT_EQ(player.Ask(tos).result == DebugCommandResult::Success, debug);
    }
}

TEST_F(GameServerTest, SilentLinesWithoutALoginEnd) {
    Start();
    Client player(server->Port()), stranger(server->Port());
    player.LogInAsGuest();
    stranger.AskFor<HeartbeatTocT>(HeartbeatTosT{});
    // Moves the server's clock on by ten minutes, 600,000 ms, without waiting. The stranger is
    // cut, while the player, who has been just as silent, stays because he is logged in.
    server->PassTime(10 * 60 * 1000);
    EXPECT_EQ(stranger.Next().Type, Network::NetEventType::Disconnect);
    EXPECT_EQ(player.Ask(GetGoldTosT{}).result, GetGoldResultPo::Success);
}

// Those before him in the row have their passwords hashed first.
TEST_F(GameServerTest, WhoWaitsForTheHashOfHisPasswordIsNotSilent) {
    Start();
    Client first(server->Port()), second(server->Port()), last(server->Port()), witness(server->Port());
    AccountRegisterTosT tos;
    tos.password = "secret";
    for (auto* client : {&first, &second, &last}) {
        client->AskFor<HeartbeatTocT>(HeartbeatTosT{});
        tos.account += "x";
        client->Send(tos);
    }
    witness.AskFor<HeartbeatTocT>(HeartbeatTosT{}); // by now the last one's request is taken up, too
    server->PassTime(10 * 60 * 1000);
    auto registered = last.Receive<AccountRegisterTocT>();
    EXPECT_EQ(last.EnterGame(registered.openAccount).result, GameLoginResultPo::Success);
}

TEST_F(GameServerTest, EveryRequestIsAnswered) {
    Start();
    Client client(server->Port());
    client.LogInAsGuest();
    // Messages that the server sends on its own, so there is no request to try, and none may turn
    // up among the answers.
    std::set<ProtoType> pushes{ProtoType::KickOff, ProtoType::UpdatePack, ProtoType::UpdatePlayerAttr,
                               ProtoType::NotifyNewMail, ProtoType::BroadcastTip};
    int sent = 0;
    // With nothing in them, so that each rule meets what it doesn't expect.
#define PROTO_SEND(number, Name)                                                                                       \
    if (ProtoType::Name != ProtoType::GameLogin && !pushes.contains(ProtoType::Name)) client.Send(Name##TosT{}), ++sent;
    // Runs through the list of messages itself, so a new one is tested without a change here.
    // GameLogin is left out, as the client is already in the game.
    PROTO_MESSAGES(PROTO_SEND)
#undef PROTO_SEND
    for (; sent > 0; --sent) {
        auto event = client.Next();
        ASSERT_EQ(event.Type, Network::NetEventType::Message) << sent << " answers are missing";
        EXPECT_FALSE(pushes.contains(event.Message->protoType));
    }
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

} // namespace
} // namespace Tessar::Server
