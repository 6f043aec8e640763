// What fights ask of a dungeon's room.

#include "app/venue.h"
#include "app/game_context.h"

#include <algorithm>

#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/data/enemy_config.h"
#include "app/game.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "dungeon/boss_room.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/fight_rooms.h"
#include "dungeon/room_manager.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "services/analytics_sdk.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;
using platform::Vector3;
using utils::Debugger;

namespace {

// Drops by the monster row kept under the enemy's id; without a row it logs and drops nothing.
// Ordinary enemies get the rates of the current layer, looked up as index + 1, so index 0 asks for
// layer 1. If that lookup finds nothing, the rates stay as DropRate makes them.
void DropOfTraining(int enemyId, bool everything, Vector3 position) {
    auto& data = DataLoader::Instance();
    auto row = data.GetDropByTypeAndId(DropType::Monster, enemyId);
    if (!row) return Debugger::LogWarning("怪物掉落 {0} 未配置", enemyId);
    DropRate rates;
    DropExtraParam extra;
    if (everything) {
        extra.ignoreGoldDropRate = extra.ignoreEnergyDropRate = extra.ignoreItemDropRate = true;
    } else if (auto weights = data.GetDropLayerWeight(1, SceneMain::Instance().Dungeon->CurrentLayerIndex + 1)) {
        rates = {weights->monsterDropEnergy, weights->monsterDropGold, weights->monsterDropGroup};
    }
    int group = extra.TakeLevel(*row);
    DropManager::Instance().GeneralDrop(*row, rates, position, group, row->copyGoodsCount, extra);
}

// A positive bossDropGroupID of the current difficulty replaces the boss's own row. With no
// difficulty row, or a group of 0, the boss falls back to its own row with everything dropped.
void DropOfTrainingBoss(int bossId, Vector3 position) {
    auto level = DifficultyHelper::GetCurLevelDifficultyCo();
    if (!level || level->bossDropGroupID <= 0) return DropOfTraining(bossId, true, position);
    auto row = DataLoader::Instance().GetDrop(level->bossDropGroupID);
    if (!row) return Debugger::LogWarning("怪物掉落 {0} 未配置", bossId);
    DropExtraParam extra;
    extra.ignoreGoldDropRate = extra.ignoreEnergyDropRate = extra.ignoreItemDropRate = true;
    // Only a group set by the difficulty carries this factor; the fallback above leaves it as
    // DropExtraParam makes it.
    extra.goldMultiply = level->goldMultiply;
    DropManager::Instance().GeneralDrop(*row, {}, position, row->copyGroup, row->copyGoodsCount, extra);
}

// Adds no fields of its own: each answer is read afresh from the managers, so one const object can
// serve every fight.
struct InDungeon : Venue {
    // Ties the enemy to the room that is current now. The other answers compare this with curRoom
    // later, so an enemy stops counting once another room becomes current.
    void Join(Enemy& enemy) const override { enemy.room = RoomManager::Instance().curRoom; }

    // Gives 0 when there is no dungeon, when it isn't in a city or when the current room isn't a
    // boss room.
    int BossId() const override {
        auto& dungeon = SceneMain::Instance().Dungeon;
        auto room = platform::RefCast<BossRoom>(RoomManager::Instance().curRoom);
        return dungeon && dungeon->IsInCity() && room ? room->BossId : 0;
    }

    int MostArrows(const Enemy& enemy) const override {
        constexpr int Most = 5; // with more of them the arrows would only confuse
        // The room is tested for null first, since a missing room would otherwise equal a missing
        // current room and get arrows.
        return enemy.room && enemy.room == RoomManager::Instance().curRoom ? Most : 0;
    }

    void EnemyLeft() const override {
        auto& rooms = RoomManager::Instance();
        auto room = platform::RefCast<BattleRoom>(rooms.curRoom);
        if (!room || room->complete) return; // each enemy that leaves asks, but a fight is won once
        if (room->curWeaves == 0 && room->WaveCount() == 0) return; // there was none
        // A function and not a number, because CreateEnemies may add to the list between its two
        // uses. A single count taken beforehand would declare the room won while a new wave stands
        // in it.
        auto left = [] { return static_cast<int>(EnemyManager::Instance().GetAliveRoomEnemyList().size()); };
        if (left() <= GameContext::game->config.enemyLimit) rooms.CreateEnemies(); // the next wave, if there is one
        if (left() > 0) return;
        auto& dungeon = SceneMain::Instance().Dungeon;
        // Rooms of another style aren't reported from here, but their door opens all the same.
        if (room->RoomStyle == RoomStyle::Battle && dungeon) dungeon->TosCompleteRoom(*room);
        rooms.OpenRoomDoor();
    }

    void BossBeaten(Boss_Common& boss) const override {
        auto& dungeon = SceneMain::Instance().Dungeon;
        if (!dungeon) return;
        auto present = RoomManager::Instance().curRoom;
        // Only the last boss completes the room. The report further down lies outside this test,
        // so it is made for each boss beaten in a city at a positive difficulty.
        if (present && EnemyManager::Instance().GetAliveRoomBossCount(&boss) <= 0) {
            dungeon->TosCompleteRoom(*present);
            if (auto own = platform::RefCast<BossRoom>(present)) own->ShowTransport();
        }
        int difficulty = DifficultyHelper::GetCurCityDifficulty();
        if (difficulty > 0 && dungeon->IsInCity()) AnalyticsSdk::KillBoss(difficulty, boss.id);
    }

    Ref<Transform> Grave(const Boss_Common& boss) const override {
        return boss.room ? boss.room->transform() : nullptr;
    }

    void DropLoot(Enemy& enemy, Vector3 position) const override {
        // Comes before the training test, so a gold monster's room is told in both modes.
        if (auto nest = platform::RefCast<GoldMonsterRoom>(enemy.room)) nest->Given();
        if (!SceneHelper::IsTraining()) return Venue::DropLoot(enemy, position);
        constexpr int Treasure = 1004; // an enemy that drops everything it has, as bosses do
        bool everything = enemy.GetEnemyData()->enemyGrade == EnemyGrade::Boss || enemy.id == Treasure;
        DropOfTraining(enemy.id, everything, position);
    }

    // A training may have several: they leave it with the last one, since until then the fight may begin anew.
    void DropBossLoot(Boss_Common& boss, Vector3 position) const override {
        if (!SceneHelper::IsTraining()) return Venue::DropBossLoot(boss, position);
        std::vector<std::pair<int, Vector3>> fallen;
        auto room = platform::RefCast<BossRoom>(boss.room);
        // A reference, so that in a boss room the entry stays in the room's own list until a later
        // boss falls. With two bosses, the first death only adds its place; the second finds none
        // alive and both drop, each where it fell.
        auto& waiting = room ? room->fallen : fallen;
        waiting.emplace_back(boss.id, position);
        if (EnemyManager::Instance().GetAliveRoomBossCount(&boss) > 0) return;
        // The exchange empties the list before the first drop, so nothing in it can be dropped
        // twice.
        for (auto [id, place] : std::exchange(waiting, {})) DropOfTrainingBoss(id, place);
    }

    bool IsClosed(const Enemy& enemy) const override {
        return enemy.room && enemy.room == RoomManager::Instance().curRoom;
    }

    // Mirrors a place that lies outside back over the edge it crossed, then clamps it. With a
    // range of 0 to 10, 12 becomes 8 and -3 becomes 3, while 25 becomes -5 and is clamped to 0.
    // Height is left alone, and without a current room the place comes back unchanged.
    Vector3 KeepInside(Vector3 place) const override {
        if (!RoomManager::Exists() || !RoomManager::Instance().curRoom) return place;
        auto range = RoomManager::Instance().GetPositionRange(true);
        auto bounce = [](float value, float min, float max) {
            return std::clamp(value < min ? 2 * min - value : value > max ? 2 * max - value : value, min, max);
        };
        // The range holds the limits of x in its x and y, and those of z in its z and w.
        return {bounce(place.x, range.x, range.y), place.y, bounce(place.z, range.z, range.w)};
    }
};

} // namespace

const Venue& Venue::Dungeon() {
    // Made at the first call and kept until the program ends, so callers may hold on to the
    // reference.
    static const InDungeon venue;
    return venue;
}

} // namespace Tessar
