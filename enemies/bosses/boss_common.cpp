#include "enemies/bosses/boss_common.h"

#include "app/data/boss_config.h"
#include "enemies/behaviour/enemy_fsm.h"

namespace Tessar {

void Boss_Common::InitFSM() {
    SetLayers(platform::Make<FSM::BossNormalFSM>(0, this), platform::Make<FSM::EnemyMoveFSM>(0, this));
}

const std::vector<ActionGroupWrapper>& Boss_Common::ActionGroups() const {
    auto* config = dynamic_cast<const BossConfig*>(enemyData_.get());
    return backAction && config ? config->backActionGroups : Enemy::ActionGroups();
}

std::optional<platform::Vector3> Boss_Common::BackDirection() const {
    return backAction ? std::optional(backDirection) : std::nullopt;
}

} // namespace Tessar
