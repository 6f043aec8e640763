/*
 * Checks that preferences are stored under the key name, an underscore and the current user's id,
 * so that a user without a saved value gets 0 or an empty string and not another user's.
 */
#include <gmock/gmock.h>

#include "app/game_context.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "platform/prefs/prefs.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

TEST(PlayerPrefsUtil, KeepsTheValuesOfEachUserApart) {
    World world;
    platform::prefs::SetInt("GETGIFT_42", 7);
    GameContext::userId = 42;
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::GETGIFT), 7);
    PlayerPrefsUtil::SetString(GamePlayerPrefs::GIFTTIPTIME, "123");
    GameContext::userId = 43;
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::GETGIFT), 0);
    EXPECT_EQ(PlayerPrefsUtil::GetString(GamePlayerPrefs::GIFTTIPTIME), "");
    EXPECT_EQ(platform::prefs::GetString("GIFTTIPTIME_42"), "123");
    // The id is static, so it is put back for later tests.
    GameContext::userId = 0;
}

} // namespace
} // namespace Tessar
