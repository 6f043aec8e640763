// What a boss leaves behind.

#include <utility>

#include "app/game.h"
#include "app/game_context.h"
#include "app/venue.h"
#include "enemies/bosses/boss_common.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/guide_finds.h"
#include "guide/guide_manager.h"

namespace Tessar {

using platform::Vector3;

namespace {

// The first bosses of the tutorial leave a weapon's part. True when one was dropped.
bool DropPart(Vector3 position) {
    auto& guide = GuideManager::Instance();
    int itemId = 0;
    if (guide.CurBattleGuid == GuideStep::DefendEenmy3 && !guide.GetGuideStepState(GuideStep::PickUpPart)) {
        itemId = 2049;
    } else if (!guide.GetGuideStepState(GuideStep::DropPart2)) {
        guide.SetGuideState(GuideStep::DropPart2);
        itemId = 2001;
    }
    return itemId && DropWithHint(itemId, position, GuideStep::PickUpPart, 0.3f);
}

} // namespace

// The tutorial's story goes on at once when he has fallen.
void Boss_Common::CalcDrop(Vector3 position) {
    _looted = GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0;
    if (_looted && !DropPart(position)) Venue::Here().DropBossLoot(*this, position);
}

// Loot and victory come together: whoever quits in between would fight, and be paid, once more.
void Boss_Common::Beaten() {
    if (!std::exchange(_looted, true)) Venue::Here().DropBossLoot(*this, transform()->position());
    Venue::Here().BossBeaten(*this);
}

} // namespace Tessar
