/*
 * Finds difficulty rows in the loaded tables and answers two questions about an enemy: whether a
 * level row admits it, and which enemy row that level row points to. The lookups for the present
 * moment start from the dungeon's current layer or from the city's difficulty, test admission, and
 * only then follow the id. IsBoss chooses between the ordinary and the boss columns in both steps,
 * so the two agree on what an enemy is. Nothing is cached here; each call reads the scene and the
 * tables again.
 */
#include "app/data/difficulty_helper.h"

#include "app/data/data_loader.h"
#include "app/data/difficulty_tables.h"
#include "app/data/room_tables.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "dungeon/dungeon.h"
#include "foundation/array_util.h"
#include "foundation/debugger.h"
#include "foundation/random_mananger.h"

namespace Tessar {
namespace {

// An empty list admits nobody, and 0 is a wildcard only as the first entry. With bossIds {0} and
// monsterIds {101}, boss 7001 passes and enemy 102 doesn't. The emptiness test has to come first,
// since ids[0] of an empty vector is undefined.
template <class Row> bool Admits(const Row& row, int enemyId) {
    auto& ids = DifficultyHelper::IsBoss(enemyId) ? row.bossIds : row.monsterIds;
    return !ids.empty() && (ids[0] == 0 || ArrayUtil::IntExist(ids, enemyId));
}

template <class Row> int EnemyRowId(const Row& row, int enemyId) {
    return DifficultyHelper::IsBoss(enemyId) ? row.bossDfId : row.enemyDfId;
}

// Logs a reference that leads to no row but still hands the null on, so callers must test the
// result.
template <class Row> std::shared_ptr<const Row> Told(std::shared_ptr<const Row> row, int id) {
    if (!row) utils::Debugger::LogError("未找到EnemyDifficulty：{0}", id);
    return row;
}

} // namespace

std::string DifficultyHelper::GetDifficultyName(int difficulty) {
    static constexpr const char* Names[] = {"简单", "一般", "困难", "专家", "大师", "痛苦", "折磨"};
    // Difficulties count from 1: 1 reads Names[0] and 7 reads Names[6]. The range test keeps other
    // values away from the array, so a longer list of names needs a new upper bound here.
    return difficulty >= 1 && difficulty <= 7 ? Names[difficulty - 1] : "未知";
}

std::shared_ptr<const LevelDifficultyCo> DifficultyHelper::GetCurLevelDifficultyCo() {
    auto& dungeon = SceneMain::Instance().Dungeon;
    return dungeon && dungeon->CurrentLayer ? dungeon->CurrentLayer->LevelDifficulty : nullptr;
}

int DifficultyHelper::GetCurCityDifficulty() {
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    return city ? city->Difficulty : 0;
}

std::shared_ptr<const CityLevelDifficultyCo> DifficultyHelper::GetCurCityLevelDifficultyCo() {
    auto city = OpenCity::CityAreaBlockManager::CurrentCity();
    return city ? GetCityLevelDifficultyCo(city->Difficulty) : nullptr;
}

std::shared_ptr<const EnemyDifficultyCo> DifficultyHelper::GetCurEnemyDifficultyCo(int enemyId) {
    auto row = GetCurLevelDifficultyCo();
    // Null has several causes here: no current layer row, an enemy that the row doesn't admit, or
    // an enemy row that is unset or not found.
    return row && IsInLevelDifficulty(*row, enemyId) ? GetEnemyDifficultyCo(*row, enemyId) : nullptr;
}

std::shared_ptr<const CityEnemyDifficultyCo> DifficultyHelper::GetCurCityEnemyDifficultyCo(int enemyId) {
    auto row = GetCurCityLevelDifficultyCo();
    return row && IsInLevelDifficulty(*row, enemyId) ? GetCityEnemyDifficultyCo(*row, enemyId) : nullptr;
}

std::shared_ptr<const EnemyDifficultyCo> DifficultyHelper::GetRunEnemyDifficultyCo(int enemyId) {
    if (SceneHelper::IsTraining()) return GetCurEnemyDifficultyCo(enemyId);
    // The city row type derives from EnemyDifficultyCo, so its shared pointer converts to the
    // return type and a null stays null.
    return GetCurCityEnemyDifficultyCo(enemyId);
}

std::shared_ptr<const CityLevelDifficultyCo> DifficultyHelper::GetCityLevelDifficultyCo(int difficulty) {
    return DataLoader::First(DataLoader::Instance().GetCityLevelDifficulty(),
                             [=](auto& row) { return row->difficulty == difficulty; });
}

std::shared_ptr<const LevelDifficultyCo> DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(int difficulty,
                                                                                              int level) {
    return DataLoader::First(DataLoader::Instance().GetLevelDifficulty(),
                             [=](auto& row) { return row->difficulty == difficulty && row->level == level; });
}

DataLoader::Rows<BossTrainLevelDifficultyCo> DifficultyHelper::GetBossTrainDifficultyCoByDiff(int difficulty) {
    // `auto` makes a local copy of the list, so the erasure below trims that copy and not a list
    // the loader may hold.
    auto rows = DataLoader::Instance().GetBossTrainLevelDifficulty();
    std::erase_if(rows, [=](auto& row) { return row->difficulty != difficulty; });
    return rows;
}

std::shared_ptr<const BossTrainLevelDifficultyCo>
DifficultyHelper::GetBossTrainDifficultyCoByDiffAndLevel(int difficulty, int level) {
    // The filtered list is a temporary; the result is a shared pointer and not a reference into
    // it, so it outlives the list.
    return DataLoader::First(GetBossTrainDifficultyCoByDiff(difficulty),
                             [=](auto& row) { return row->level == level; });
}

bool DifficultyHelper::IsInLevelDifficulty(const LevelDifficultyCo& row, int enemyId) { return Admits(row, enemyId); }
bool DifficultyHelper::IsInLevelDifficulty(const CityLevelDifficultyCo& row, int enemyId) {
    return Admits(row, enemyId);
}

std::shared_ptr<const EnemyDifficultyCo> DifficultyHelper::GetEnemyDifficultyCo(const LevelDifficultyCo& row,
                                                                                int enemyId) {
    int id = EnemyRowId(row, enemyId);
    // An id of 0 or below means that the row names no enemy row, which is normal and isn't logged.
    // A positive id that finds nothing goes through Told and is.
    return id <= 0 ? nullptr : Told(DataLoader::Instance().GetEnemyDifficulty(id), id);
}

std::shared_ptr<const CityEnemyDifficultyCo>
DifficultyHelper::GetCityEnemyDifficultyCo(const CityLevelDifficultyCo& row, int enemyId) {
    int id = EnemyRowId(row, enemyId);
    return id <= 0 ? nullptr : Told(DataLoader::Instance().GetCityEnemyDifficulty(id), id);
}

int DifficultyHelper::RandomBossTrapIdByGroup(int bossTrapGroupId) {
    auto traps = DataLoader::Instance().GetBossTrap();
    std::erase_if(traps, [=](auto& trap) { return trap->groupId != bossTrapGroupId; });
    // The emptiness test keeps Select from being asked to choose from nothing.
    return traps.empty() ? 0 : RandomMananger::Instance().Select(traps)->id;
}

} // namespace Tessar
