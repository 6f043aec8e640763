// Random play does no harm: nothing throws, nothing gets stuck, every game ends cleanly. A few games run with the tests;
// more of them, and longer ones, like this:
//
//     PLAY_FIRST=100 PLAY_GAMES=50 PLAY_SECONDS=600 ./test_play

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <set>

#include "platform/core/random.h"
#include "platform/core/time.h"
#include "tests/play/random_player.h"
#include "tests/support/log_capture.h"
#include "tests/support/stored_data.h"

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
        "服务器连接异常", "用户名和密码不能为空", // a login without a server, or without a name
        "没有缓存，正在即时生成",               // a cutscene that nobody foresaw
        "Boss坐标位置",                         // a boss who had to be put back into his arena
    };
    return std::ranges::any_of(known, [&](auto* part) { return error.find(part) != error.npos; });
}

std::string OneOfEach(const std::vector<std::string>& errors) {
    std::string text;
    for (auto& error : std::set(errors.begin(), errors.end()))
        if (!IsExpected(error)) text += error + "\n";
    return text;
}

TEST(RandomPlay, DoesNoHarm) {
    int first = Setting("PLAY_FIRST", 1), games = Setting("PLAY_GAMES", 5);
    for (int seed = first; seed < first + games; ++seed) {
        LogCapture log;
        std::string story, problem;
        {
            StoredData stored;
            platform::time::HoldRealTime(1'600'000'000'000 + seed * 1000);
            GameRun game({}, StartOf(seed));
            platform::random::Seed(seed);
            RandomPlayer player(game, seed);
            player.Play(static_cast<float>(Setting("PLAY_SECONDS", 60)));
            story = player.Story();
            problem = player.Problem();
        }
        problem += OneOfEach(log.errors);
        EXPECT_TRUE(problem.empty()) << "game " << seed << ": " << problem << story;
    }
}

} // namespace
} // namespace Tessar
