/*
 * Checks that preferences survive a restart, damaged, unreadable or unwritable files and a second
 * game writing the same file, and that repeated log lines are counted. Tests set values, change
 * preferences.json behind the module's back, and call prefs::Reset to make the next read start
 * from the file. Flush reports by its result whether saving worked. Where an error is expected,
 * LogCapture must exist before the call that reads or writes.
 */
#include <fstream>
#include <gmock/gmock.h>
#include <unistd.h>

#include "platform/core/log_repeats.h"
#include "platform/prefs/application.h"
#include "platform/prefs/paths.h"
#include "platform/prefs/prefs.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

TEST(Prefs, OutlastTheGame) {
    World world;
    std::string device;
    prefs::SetInt("level", -3);
    prefs::SetString("name", "小明");
    prefs::SetInt("gone", 1);
    prefs::Remove("gone");
    EXPECT_EQ(prefs::GetInt("level"), -3);
    device = application::DeviceId();
    EXPECT_EQ(device.size(), 32u);
    // No Flush comes before this, so the values must have reached the file by now at the latest,
    // or the reads below would find nothing.
    prefs::Reset(); // as at the end of a game
    EXPECT_EQ(prefs::GetInt("level"), -3);
    EXPECT_EQ(prefs::GetString("name"), "小明");
    EXPECT_FALSE(prefs::Has("gone"));
    EXPECT_EQ(prefs::GetInt("name", 7), 7) << "another kind of value is no value";
    EXPECT_EQ(application::DeviceId(), device);
}

TEST(Prefs, ADamagedFileIsToldAndKeptAside) {
    // The brackets are balanced, so this text is damaged only by its depth: 100,000 levels must be
    // refused rather than exhaust the stack. The other text simply lacks its last brace.
    std::string nested = R"({"level": 3, "deep": )" + std::string(100'000, '[') + std::string(100'000, ']') + "}";
    for (auto& text : {std::string("{\"level\": 3"), nested}) {
        World world;
        auto file = paths::PersistentData() / "preferences.json";
        std::ofstream(file) << text;
        LogCapture log;
        // The default of 1 comes back, not the 3 that can still be made out in the text.
        EXPECT_EQ(prefs::GetInt("level", 1), 1);
        EXPECT_TRUE(log.HasError("preferences.json are damaged"));
        prefs::SetInt("level", 2);
        EXPECT_TRUE(prefs::Flush());
        prefs::Reset();
        EXPECT_EQ(prefs::GetInt("level"), 2);
        // The new file took the old name, and the damaged text was kept beside it.
        EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
    }
}

// Another day it may be readable again.
TEST(Prefs, AFileThatCannotBeReadIsLeftAlone) {
    World world;
    auto file = paths::PersistentData() / "preferences.json";
    std::ofstream(file) << R"({"level": 3})";
    // Lets the user switched to below reach the folder, so that only the file's own permissions
    // stand in the way.
    std::filesystem::permissions(paths::PersistentData(), std::filesystem::perms::all);
    std::filesystem::permissions(file, std::filesystem::perms::none);
    uid_t user = geteuid();
    if (user == 0) {
        ASSERT_EQ(seteuid(65534), 0); // the administrator may read everything
    }
    LogCapture log;
    // These checks don't stop the test on failure, so the line that gives the process its user
    // back is still reached.
    EXPECT_EQ(prefs::GetInt("level", 1), 1);
    prefs::SetInt("level", 2);
    EXPECT_FALSE(prefs::Flush());
    // Must come before the permissions are restored, since only the file's owner or the
    // administrator may change them.
    ASSERT_EQ(seteuid(user), 0);
    EXPECT_TRUE(log.HasError("can't read the preferences"));
    std::filesystem::permissions(file, std::filesystem::perms::owner_all);
    prefs::Reset();
    EXPECT_EQ(prefs::GetInt("level"), 3) << "what was set in ignorance doesn't count";
}

TEST(Prefs, OfTwoGamesNeitherUndoesTheOther) {
    World world;
    prefs::SetInt("level", 1);
    prefs::SetInt("gone", 1);
    prefs::Flush();
    // Stands for a second game that saved in the meantime and added a key of its own.
    std::ofstream(paths::PersistentData() / "preferences.json") << R"({"level": 1, "gone": 1, "theirs": 5})";
    prefs::SetInt("level", 2);
    prefs::Remove("gone");
    // Saving must apply only what changed here, level and the removal of gone, to what the file
    // now holds. Writing the remembered values whole would lose "theirs"; forgetting the removal
    // would bring "gone" back.
    EXPECT_TRUE(prefs::Flush());
    prefs::Reset();
    EXPECT_EQ(prefs::GetInt("level"), 2);
    EXPECT_EQ(prefs::GetInt("theirs"), 5);
    EXPECT_FALSE(prefs::Has("gone"));
}

TEST(Prefs, ComeBackWhenTheirFolderIsDeleted) {
    World world;
    prefs::SetString("guest", "an id");
    prefs::Flush();
    std::filesystem::remove_all(paths::PersistentData());
    prefs::SetInt("level", 2);
    // Only level changed since the last save, yet guest must be written too, for with the folder
    // gone nothing else holds it.
    EXPECT_TRUE(prefs::Flush());
    prefs::Reset();
    EXPECT_EQ(prefs::GetString("guest"), "an id");
    EXPECT_EQ(prefs::GetInt("level"), 2);
}

TEST(Log, RepeatedLinesStandOnceWithTheirNumber) {
    testing::internal::CaptureStderr();
    for (int i = 0; i < 100; ++i) {
        log::Error("one of two that alternate");
        log::Error("the other");
    }
    log::EndRepeats();
    auto text = testing::internal::GetCapturedStderr();
    // Of 200 calls four lines remain: each message once, and once more with its number. As the two
    // alternate, comparing a line with the one just before it would not find the repeats.
    EXPECT_EQ(std::ranges::count(text, '\n'), 4);
    EXPECT_THAT(text, testing::HasSubstr("the other (99 times more)"));
}

TEST(Prefs, AFileThatCannotBeWrittenIsTold) {
    World world;
    // A folder by this name can't be opened as a file, which makes the save fail even for the
    // administrator.
    std::filesystem::create_directory(paths::PersistentData() / "preferences.json.new"); // in the way
    prefs::SetInt("level", 2);
    LogCapture log;
    EXPECT_FALSE(prefs::Flush());
    EXPECT_TRUE(log.HasError("can't write the preferences"));
}

} // namespace
} // namespace platform
