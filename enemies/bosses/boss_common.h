#pragma once

#include "enemies/enemy.h"

namespace Tessar {

// A boss. So far it fights like any other enemy, but is shown at once and never used again.
class Boss_Common : public Enemy {
public:
    using Enemy::Enemy;

    bool backAction = false;            // it backs off
    platform::Vector3 backDirection{0}; // and that is where to

    void InitFSM() override;
    const std::vector<ActionGroupWrapper>& ActionGroups() const override;
    std::optional<platform::Vector3> BackDirection() const override;
};

} // namespace Tessar
