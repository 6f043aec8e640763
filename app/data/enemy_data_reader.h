#pragma once

#include <optional>
#include <vector>

#include "app/data/room_tables.h"

namespace Tessar {

struct EnemyNumConfig {
    int EnemyId = 0;
    int EnemyNum = 0;
    bool operator==(const EnemyNumConfig&) const = default;
};

// Chooses the enemies of dungeon rooms. Nothing comes back when there is no group or it is malformed; that is logged.
class EnemyDataReader {
public:
    // A group that suits the room, drawn by weight, and not the last one again when there is a choice.
    // Style 0 suits every group.
    std::optional<std::vector<EnemyNumConfig>> GetEnemyConfig(int _roomStyleId, int _roomSize, int layer);
    std::optional<std::vector<EnemyNumConfig>> GetEnemyConfig(int id);

    static std::optional<std::vector<EnemyNumConfig>> ConvertConfig(const EnemyConfigCo& enemyConfig);

private:
    int _preEnemyConfigId = -1;
};

} // namespace Tessar
