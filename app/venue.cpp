/*
 * Chooses the rules of the place being played and gives the defaults for places that have none of
 * their own. The choice follows GameContext::curScene at each call, so a venue fetched earlier
 * does not change with the scene.
 */
#include "app/venue.h"

#include "app/data/difficulty_helper.h"
#include "app/game_context.h"
#include "city/city_area_block_manager.h"
#include "dungeon/room_manager.h"
#include "enemies/bosses/boss_common.h"
#include "foundation/debugger.h"

namespace Tessar {

using platform::Vector3;

const Venue& Venue::Here() {
    // Serves the hall and None; made once, so the reference stays valid.
    static const Venue anywhere;
    switch (GameContext::curScene) {
    case SceneType::Copy: return Dungeon();
    case SceneType::City: return City();
    case SceneType::Boss: return Arena();
    case SceneType::BossTrain: return Training();
    case SceneType::Guide: return Tutorial();
    default: return anywhere;
    }
}

std::shared_ptr<const EnemyDifficultyCo> Venue::Difficulty(int enemyId) const {
    return DifficultyHelper::GetRunEnemyDifficultyCo(enemyId);
}

bool Venue::GoOn(Boss_Common&, const platform::Action&) const { return false; }
platform::Ref<platform::Transform> Venue::Grave(const Boss_Common&) const { return nullptr; }

void Venue::DropLoot(Enemy& enemy, Vector3 position) const { enemy.DropInCity(position); }

void Venue::DropBossLoot(Boss_Common& boss, Vector3 position) const {
    // Without a current city the boss drops nothing by default, whereas DropLoot above does not
    // ask.
    if (OpenCity::CityAreaBlockManager::CurrentCity()) boss.DropInCity(position);
}

std::optional<Venue::Points> Venue::EnemyPoints() const {
    auto& rooms = RoomManager::Instance();
    auto points = rooms.GetMonsterPoints(rooms.curRoom);
    // An empty list is logged and returned as nullopt, so a caller that gets points has at least
    // one.
    if (!points.empty()) return points;
    utils::Debugger::LogError("未配置刷怪点！");
    return std::nullopt;
}

} // namespace Tessar
