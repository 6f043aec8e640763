#pragma once

#include "app/data/enemy_config.h"

namespace platform {
struct Template;
}

namespace Tessar {

// How a boss dies. Paths lead to children of the living model.
struct EnemyDieConfig : platform::Asset {
    platform::AssetRef<platform::Template> dieModel; // takes the place of the living one
    float delay = 0.5f;                              // seconds until then
    std::vector<std::string> hideRenders;            // renderers hidden at death
    std::string keepPoint;                           // this point stays where it is,
    std::string keepPointAtDieModel;                 // as this one of the death model
    FIELDS_OF(EnemyDieConfig, platform::Asset, dieModel, delay, hideRenders, keepPoint, keepPointAtDieModel)
};

enum class RotateAxis { x, y, z };
ENUM_NAMES(RotateAxis, x, y, z)

// Parts of a boss that turn to the target.
struct BossRotateNodeConfig {
    std::vector<std::string> transformPaths;
    float rotateOffset = 0;
    Tessar::RotateAxis RotateAxis = Tessar::RotateAxis::y;
    FIELDS(BossRotateNodeConfig, transformPaths, rotateOffset, RotateAxis)
};

struct BossConfig : EnemyConfig {
    RangeFloatArea attackIntervalRange;                // the boss with two lives: seconds between attacks
    bool detoryBossBody = false;                       // the body is removed after death
    float bossStepHpRate = 0.5f;                       // share of hit points at which he leaves his route, or changes
    platform::AssetRef<platform::Template> deathModel; // shown after death
    platform::AssetRef<EnemyDieConfig> dieConfig;
    std::vector<ActionGroupWrapper> backActionGroups; // his attacks while he backs off
    std::vector<BossRotateNodeConfig> rotateNodes;
    FIELDS_OF(BossConfig, EnemyConfig, attackIntervalRange, detoryBossBody, bossStepHpRate, deathModel, dieConfig,
              backActionGroups, rotateNodes)
};

struct Enemy7001Config : BossConfig {
    std::string upperBody; // path
    FIELDS_OF(Enemy7001Config, BossConfig, upperBody)
};

} // namespace Tessar
