/*
 * Keeps separate settings for each user by adding the user's id to the key before it reaches the
 * platform's store.
 */
#include "foundation/player_prefs_util.h"

#include "app/game_context.h"
#include "foundation/string_utils.h"
#include "platform/prefs/prefs.h"

namespace Tessar {

namespace prefs = platform::prefs;

namespace {
// "volume" for user 7 becomes "volume_7". The id is read at each call, so a change of user takes
// effect at once.
std::string KeyOfUser(std::string_view key) { return StringUtils::Concat(key, '_', GameContext::userId); }
} // namespace

int PlayerPrefsUtil::GetInt(std::string_view key) { return prefs::GetInt(KeyOfUser(key)); }
void PlayerPrefsUtil::SetInt(std::string_view key, int value) { prefs::SetInt(KeyOfUser(key), value); }
std::string PlayerPrefsUtil::GetString(std::string_view key) { return prefs::GetString(KeyOfUser(key)); }
void PlayerPrefsUtil::SetString(std::string_view key, std::string_view value) {
    prefs::SetString(KeyOfUser(key), value);
}
void PlayerPrefsUtil::Clear() { prefs::RemoveAll(KeyOfUser("")); }

} // namespace Tessar
