#pragma once

#include "app/data/enemy_config.h"
#include "units/unit.h"

namespace Tessar {

// Every hostile actor. EnemyManager owns and pools them.
class Enemy : public Unit {
public:
    explicit Enemy(int id) : id(id) {}

    int id;                                       // of its configuration
    bool bIsActive = false;                       // spawned, maybe dying
    std::shared_ptr<const EnemyConfig> enemyData_;

    const std::shared_ptr<const EnemyConfig>& GetEnemyData() const { return enemyData_; }
    bool ForceBanAtk = false;    // it may not attack
    virtual void EnterSearchState() {} // the fight begins
    void SetSelected(bool flag); // shows that the hero aims at it
};

} // namespace Tessar
