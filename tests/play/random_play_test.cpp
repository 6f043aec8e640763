// Random play does no harm: nothing throws, nothing gets stuck, every game ends cleanly. A few games run with the
// tests; more of them, and longer ones, like this:
//
//     PLAY_FIRST=100 PLAY_GAMES=50 PLAY_SECONDS=600 ./test_play
//
// PLAY_STORY=1 tells of those that go well, too.

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <set>

#include "app/players/stored_data.h"
#include "foundation/game_const.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/prefs/prefs.h"
#include "server/game_server.h"
#include "tests/play/bad_line.h"
#include "tests/play/random_player.h"
#include "tests/support/log_capture.h"
#include "tests/support/server_list.h"

namespace Tessar {
namespace {

int Setting(const char* name, int usual) {
    auto* text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

const char* StartOf(int seed) {
    constexpr const char* starts[] = {
        R"({"networkMode": false})",
        R"({"networkMode": false, "openCityConfig": {"openCity": true}})",
        R"({"networkMode": false, "playGameRoomId": [1, 2], "Difficulty": 1})",
        R"({"networkMode": false, "needGuide": true})",
        R"({"networkMode": true})", // and no server answers
    };
    return starts[seed % std::size(starts)];
}

// What the log tells of without any harm done.
bool IsExpected(const std::string& error) {
    constexpr const char* known[] = {
        "服务器连接异常",         // a login without a server
        "没有缓存，正在即时生成", // a cutscene that nobody foresaw
        "服务器连接已断开",
        "服务器通讯异常",
        "服务器没有应答",          // a bad line
        "ChallengeCountNotEnough", // he began another boss training today
        "同步区域位置失败",        // he left a new city before the server had heard of it
        "组件升级失败",
        "丢弃物品失败", // he asked twice before the first answer came, or has no gold
        "删除邮件失败",
        "一键删除失败",            // likewise
        "have no more hurt point", // more enemies want to bite than have room, or from far away
        "Boss坐标位置",            // a boss who had to be put back into his arena
    };
    return std::ranges::any_of(known, [&](auto* part) { return error.find(part) != error.npos; });
}

std::string OneOfEach(const std::vector<std::string>& errors) {
    std::string text;
    for (auto& error : std::set(errors.begin(), errors.end()))
        if (!IsExpected(error)) text += error + "\n";
    return text;
}

// A server, and the line that leads there. The accounts lie in a file: hours of play make many, which fill memory.
struct OnlineWorld {
    Server::GameServer server;
    BadLine line;
    OnlineWorld(bool tutorial, int seed)
        : server({.tutorial = tutorial, .accounts = std::make_shared<Server::Accounts>()}, Server::Tables::Read()),
          line(server.Port(), static_cast<unsigned>(seed)) {
        NameServer(line.Port());
    }
};

void Play(int seed, const char* start, bool online = false, bool tutorial = false) {
    LogCapture log;
    std::string story, problem;
    {
        StoredData stored;
        if (online) platform::prefs::SetInt(GamePlayerPrefs::SHOWOP, 1); // he knows the story
        GameRun game({}, start);
        platform::time::HoldRealTime(1'600'000'000'000 + seed * 1000);
        auto world = online ? std::make_unique<OnlineWorld>(tutorial, seed) : nullptr;
        platform::random::Seed(seed);
        RandomPlayer player(game, seed, world ? &world->line : nullptr);
        player.Play(static_cast<float>(Setting("PLAY_SECONDS", 60)));
        story = player.Story();
        problem = player.Problem();
    }
    problem += OneOfEach(log.errors);
    EXPECT_TRUE(problem.empty()) << "game " << seed << ": " << problem << story;
    if (Setting("PLAY_STORY", 0)) std::cout << "game " << seed << ":\n" << story;
}

TEST(RandomPlay, DoesNoHarm) {
    int first = Setting("PLAY_FIRST", 1), games = Setting("PLAY_GAMES", 5);
    for (int seed = first; seed < first + games; ++seed) Play(seed, StartOf(seed));
}

// He comes back as the same guest after each break.
TEST(RandomPlay, DoesNoHarmOverABadLine) {
    int first = Setting("PLAY_FIRST", 1), games = Setting("PLAY_GAMES", 2);
    for (int seed = first; seed < first + games; ++seed) {
        bool tutorial = seed % 4 == 0;
        Play(seed,
             tutorial ? R"({"testMode": false, "networkMode": true, "needGuide": true})"
                      : R"({"testMode": false, "networkMode": true})",
             true, tutorial);
    }
}

} // namespace
} // namespace Tessar
