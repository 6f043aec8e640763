// What a boss leaves behind.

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

void Boss_Common::CalcDrop(Vector3 position) {
    bool tutorial = GameContext::game->config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0;
    if (tutorial && DropPart(position)) return;
    Venue::Here().DropBossLoot(*this, position);
}

} // namespace Tessar
