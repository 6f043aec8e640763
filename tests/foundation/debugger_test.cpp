/*
 * Covers the path of a message from Debugger to its listeners and on to the log files. Debugger
 * fills in the arguments, drops what the level excludes and hands the rest on. LogCollector queues
 * lines, and TextWrite or Quit puts them into files. The level and both switches are static and
 * outlive a test, so the teardown resets those of Debugger and shuts the collector down.
 */
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <thread>

#include "app/players/stored_data.h"
#include "foundation/debugger.h"
#include "foundation/log_collector.h"
#include "platform/core/fields.h"
#include "tests/support/log_capture.h"

namespace Tessar::utils {
namespace {

using testing::ElementsAre;

enum class Answer { Success, Full };
// Gives the values names as text, so that a message shows Full and not a number.
ENUM_NAMES(Answer, Success, Full)

class DebuggerTest : public testing::Test {
protected:
    void TearDown() override {
        Debugger::LogLevel = Debugger::LogLevel_ALL;
        Debugger::logCollectEnabled = false;
    }
    LogCapture log;
};

TEST_F(DebuggerTest, FillsPlaceholdersOnlyWithArguments) {
    // Without arguments the text is not treated as a pattern, so its braces stay as they are.
    Debugger::LogError("braces {0} {stay}");
    Debugger::LogError("{1}/{0}", 3, "a");
    Debugger::LogError("{0:F2}秒 {1:F0}", 1.256f, 2.0);
    Debugger::LogError("{0}失败: {1}", std::string("x"), Answer::Full);
    // With an argument missing, the whole text stays unfilled, even the {0} that has a value.
    Debugger::LogError("too few {0} {1}", 1);
    Debugger::LogError(std::runtime_error("lost"));
    EXPECT_THAT(log.errors,
                ElementsAre("braces {0} {stay}", "a/3", "1.26秒 2", "x失败: Full", "too few {0} {1}", "lost"));
}

TEST_F(DebuggerTest, LevelDropsLessImportantMessages) {
    // Each case lets through what the one before it did and more: two exceptions, then the error,
    // the warning and the plain message.
    struct {
        int level;
        size_t errors, others;
    } cases[] = {
        {Debugger::LogLevel_None, 0, 0}, {Debugger::LogLevel_EXCEPTION, 2, 0}, {Debugger::LogLevel_ERROR, 3, 0},
        {Debugger::LogLevel_WARN, 3, 1}, {Debugger::LogLevel_LOG, 3, 2},
    };
    for (auto& c : cases) {
        log.errors.clear();
        log.others.clear();
        Debugger::setLogLevel(c.level);
        Debugger::Log("log");
        Debugger::LogWarning("warning");
        Debugger::LogError("error");
        Debugger::LogException(std::runtime_error("a"));
        Debugger::LogException("while saving", std::runtime_error("b"));
        EXPECT_EQ(log.errors.size(), c.errors) << c.level;
        EXPECT_EQ(log.others.size(), c.others) << c.level;
    }
    // Left over from the last case. The text given with an exception stands on a line of its own
    // before the exception's message.
    EXPECT_EQ(log.errors.back(), "while saving\nb");
}

TEST_F(DebuggerTest, ListenerHearsWhatIsWritten) {
    std::vector<std::string> heard;
    Debugger::LogCallback listener = [&](const std::string& text, const std::string&, Debugger::Kind kind) {
        // The kind goes in front of the text as a number, so "2w1" is a warning and "4e" an
        // exception.
        heard.push_back(std::to_string(static_cast<int>(kind)) + text);
    };
    Debugger::AddLogMessageReceived(listener);
    Debugger::LogWarning("w{0}", 1);
    Debugger::LogException(std::runtime_error("e"));
    Debugger::RemoveLogMessageReceived(listener);
    Debugger::LogError("unheard");
    EXPECT_THAT(heard, ElementsAre("2w1", "4e"));
}

class LogFileTest : public DebuggerTest {
protected:
    // This lets Debugger pass messages to the collector. The collector has a switch of its own,
    // logEnabled, which the tests turn on themselves.
    void SetUp() override { Debugger::logCollectEnabled = true; }
    void TearDown() override {
        // Ends the collector's work before the base class resets the switches, so that the next
        // test starts without its open file or queue.
        LogCollector::Quit();
        DebuggerTest::TearDown();
    }
    // The lines of each file, the oldest file first.
    std::vector<std::vector<std::string>> Files() {
        std::vector<std::filesystem::path> paths;
        if (std::filesystem::exists(folder))
            for (auto& entry : std::filesystem::directory_iterator(folder)) paths.push_back(entry.path());
        // The directory gives its entries in no fixed order. Sorting by path puts the oldest first
        // as long as the names grow with time.
        std::ranges::sort(paths);
        std::vector<std::vector<std::string>> files;
        for (auto& path : paths) {
            auto& lines = files.emplace_back();
            std::ifstream in(path);
            for (std::string line; std::getline(in, line);) lines.push_back(line);
        }
        return files;
    }
    StoredData data;
    std::string folder = (platform::paths::PersistentData() / "LogsFile").string();
};

TEST_F(LogFileTest, NothingIsQueuedWhileTheFileSwitchIsOff) {
    Debugger::LogError("early");
    LogCollector::TextWrite();
    EXPECT_TRUE(Files().empty());
    EXPECT_THAT(log.errors, ElementsAre("early"));
}

TEST_F(LogFileTest, WritesNumberedLinesAndRollsOver) {
    // Keeps out the plain message that a new file causes, which would otherwise take a line number
    // of its own.
    Debugger::LogLevel = Debugger::LogLevel_ERROR;
    LogCollector::logEnabled = true;
    Debugger::LogError("first");
    LogCollector::TextWrite();
    // Together with "first" this makes 4001 lines. They still end up in one file, and only the
    // next write starts another.
    for (int i = 0; i < 4000; ++i) LogCollector::print("x");
    LogCollector::TextWrite();
    ASSERT_EQ(Files().size(), 1u);
    Debugger::LogError("second file");
    LogCollector::TextWrite();

    auto files = Files();
    ASSERT_EQ(files.size(), 2u);
    // Two heading lines stand before the 4001 messages.
    EXPECT_EQ(files[0].size(), 2 + 4001u);
    EXPECT_THAT(files[0][0], testing::StartsWith("Time: "));
    EXPECT_THAT(files[0][1], testing::StartsWith("URL : " + folder));
    const char* title = R"(\[[0-9]{2}:[0-9]{2}:[0-9]{2}(\.[0-9]{7})?\] )";
    auto line = [&](const char* number, const char* text) {
        // The time stamp appears twice after the number, and its fraction of seven digits may be
        // absent. Numbers begin again at 0 in each file.
        return testing::MatchesRegex(std::string(R"(\[)") + number + R"(\])" + title + title + text);
    };
    EXPECT_THAT(files[0][2], line("0", R"( \[Error\] first)"));
    EXPECT_THAT(files[1][2], line("0", R"( \[Error\] second file)"));
}

TEST_F(LogFileTest, KeepsLinesThatCouldNotBeWritten) {
    LogCollector::logEnabled = true;
    // A plain file with the folder's name stops the folder from being made, so the first write
    // fails and the line has to stay in the queue.
    std::ofstream(folder) << "in the way";
    LogCollector::print("kept");
    LogCollector::TextWrite();
    std::filesystem::remove(folder);
    LogCollector::TextWrite();
    ASSERT_EQ(Files().size(), 1u);
    EXPECT_THAT(Files()[0].back(), testing::EndsWith("kept"));
}

// With the level at LOG, the new file is itself a message that comes back to the collector.
TEST_F(LogFileTest, LosesNoLineOfManyThreads) {
    LogCollector::logEnabled = true;
    {
        // The jthreads are joined at the end of this block, so all their lines have been handed
        // over before Quit.
        std::vector<std::jthread> threads;
        for (int t = 0; t < 4; ++t)
            threads.emplace_back([] {
                for (int i = 0; i < 500; ++i) Debugger::Log("line");
            });
        // Writes while the other threads are still adding lines, which is when a line could get
        // lost or be written twice.
        for (int i = 0; i < 20; ++i) LogCollector::TextWrite();
    }
    LogCollector::Quit();
    size_t lines = 0;
    // Four threads with 500 lines each make 2000, spread over several files if they roll over. The
    // exact ending leaves out headings and messages about new files.
    for (auto& file : Files()) lines += std::ranges::count_if(file, [](auto& l) { return l.ends_with(" [Log] line"); });
    EXPECT_EQ(lines, 2000u);
}

} // namespace
} // namespace Tessar::utils
