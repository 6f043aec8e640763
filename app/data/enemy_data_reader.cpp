/*
 * Picks a group of enemies for a room, by weighted draw or by id, and turns its flat Count list
 * into pairs of enemy and number. Both ways of picking store the group's id in _preEnemyConfigId,
 * which the next draw reads to avoid a repeat, so a lookup by id also influences that draw.
 */
#include "app/data/enemy_data_reader.h"

#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "foundation/array_util.h"
#include "foundation/debugger.h"
#include "foundation/random_mananger.h"

namespace Tessar {

std::optional<std::vector<EnemyNumConfig>> EnemyDataReader::GetEnemyConfig(int _roomStyleId, int _roomSize, int layer) {
    auto groups = DataLoader::Instance().GetEnemyConfig();
    std::erase_if(groups, [&](auto& group) {
        return group->roomSize != _roomSize || !ArrayUtil::IntExist(group->layers, layer) ||
               (_roomStyleId != 0 && !ArrayUtil::IntExist(group->roomStyleIds, _roomStyleId));
    });
    // The size is tested before the last group is removed, so a room with a single suitable group
    // gets it again instead of nothing.
    if (groups.size() > 1) std::erase_if(groups, [&](auto& group) { return group->id == _preEnemyConfigId; });
    // A lone group is taken at index 0 without a draw, whatever its weight.
    int index = 0;
    if (groups.size() > 1)
        index = RandomMananger::Instance().RandomWeights(groups, [](auto& group) { return group->weight; });
    if (groups.empty() || index < 0) {
        utils::Debugger::LogError("roomStyleId为{0},roomSize为{1},第{2}层的怪物配置不存在", _roomStyleId, _roomSize,
                                  layer);
        return std::nullopt;
    }
    // Stored before the conversion, so a group that turns out malformed still counts as the last
    // one.
    _preEnemyConfigId = groups[index]->id;
    return ConvertConfig(*groups[index]);
}

std::optional<std::vector<EnemyNumConfig>> EnemyDataReader::GetEnemyConfig(int id) {
    auto group = DataLoader::Instance().GetEnemyConfig(id);
    if (!group) {
        utils::Debugger::LogError("怪物组{0}不存在", id);
        return std::nullopt;
    }
    _preEnemyConfigId = id;
    return ConvertConfig(*group);
}

std::optional<std::vector<EnemyNumConfig>> EnemyDataReader::ConvertConfig(const EnemyConfigCo& enemyConfig) {
    auto& counts = enemyConfig.Count;
    if (counts.size() % 2 != 0) {
        utils::Debugger::LogError("id为{0}的怪物配置文件异常,配置敌人id-数量值应为偶数", enemyConfig.id);
        return std::nullopt;
    }
    std::vector<EnemyNumConfig> pairs;
    // {101, 3, 102, 1} becomes {101, 3} and {102, 1}. The even size checked above keeps i + 1 in
    // range; an empty Count gives an empty list, not nullopt.
    for (size_t i = 0; i < counts.size(); i += 2) pairs.push_back({counts[i], counts[i + 1]});
    return pairs;
}

} // namespace Tessar
