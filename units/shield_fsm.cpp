/*
 * Refills a shield through three states: idle, waiting and recovering. An interrupt leads from
 * each of them to waiting, the end of the wait leads to recovering, and a full shield leads back
 * to idle. The length of the wait travels through a float parameter that ShieldWait writes on
 * entry and the timed transition reads.
 */
#include "units/shield_fsm.h"

#include <algorithm>

#include "app/data/player_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/effects/affix_helper.h"
#include "combat/property.h"
#include "dungeon/dungeon.h"
#include "foundation/cd_timer.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar::FSM::Player {

// Works the wait out anew on each entry, so the affixes of that moment count. Only a Player gets
// their addition; other units wait the configured time.
struct ShieldWait : UnitState<Unit> {
    void OnEnter() override {
        UnitState::OnEnter();
        float wait = GameContext::game->config.ShieldWaitTime;
        if (platform::RefCast<Tessar::Player>(Owner))
            wait += Battle::Affix::AffixHelper::GetFeatureFloatValue(Dungeon::CurrentAffixes(),
                                                                     AffixFeatureType::ShieldRecoverTime);
        FSM->Ctrl->SetFloatParam(PlayerFSMParam::ShieldWaitTime, wait);
    }
};

class ShieldRecover : public UnitState<Unit> {
public:
    void OnEnter() override {
        UnitState::OnEnter();
        if (!Owner->SuperShield()) _cdTimer.Start(SecondsForPoint());
    }
    void OnUpdate() override {
        UnitState::OnUpdate();
        // While a super shield lasts, no point is given and the timer isn't advanced either.
        if (Owner->SuperShield()) return;
        _cdTimer.DoUpdate();
        if (_cdTimer.IsCD()) return;
        if (auto hero = platform::RefCast<Tessar::Player>(Owner)) {
            hero->CostShild(-1);
        } else {
            auto& es = Owner->propertyMgr->UnitProperty.es;
            // The cap includes buffs: 4 of 5 becomes 5, and 5 of 5 stays.
            es = std::min(es + 1, Owner->EsMax());
        }
        // One point for each period at most, however long the frame was.
        _cdTimer.Start(SecondsForPoint());
    }

private:
    // Every shield grows as fast as the hero's.
    float SecondsForPoint() const {
        auto hero = platform::RefCast<Tessar::Player>(Owner);
        if (!hero) hero = GameContext::hero;
        // Seconds for each point, so a larger rate refills more slowly; 0 without a hero or
        // config.
        return hero && hero->playerConfig ? hero->playerConfig->playerProperty.shildRate : 0;
    }

    CDTimer _cdTimer{1};
};

void ShieldFSM::Init(FSMCtrl* ctrl) {
    UnitFSM::Init(ctrl);
    auto* none = AddState<None>(PlayerState::ShieldNone);
    auto* wait = AddState<ShieldWait>(PlayerState::ShieldWait);
    auto* recover = AddState<ShieldRecover>(PlayerState::ShiledRecover);
    DefaultState(none);

    auto unit = Owner;
    ConditionPtr interrupted = ConditionTrigger(ctrl->MakeTrigger(PlayerFSMParam::ShieldInterrupt));
    auto* waitTime = ctrl->MakeFloatParam(PlayerFSMParam::ShieldWaitTime, GameContext::game->config.ShieldWaitTime);
    ConditionFunc full([unit](const Transition&) { return unit->propertyMgr->UnitProperty.es >= unit->EsMax(); });

    none->MakeTransition(PlayerState::ShieldWait)->Condition = interrupted;
    // Needs no hit: if a buff raises the maximum from 5 to 7, the two new points fill without a
    // wait.
    none->MakeTransition(PlayerState::ShiledRecover)->Condition = ConditionNot(full);
    // A hit while waiting enters the same state again, so the wait starts over.
    wait->MakeTransition(PlayerState::ShieldWait)->Condition = interrupted;
    wait->MakeTransition(PlayerState::ShiledRecover)->Condition = ConditionTimerParam(waitTime);
    recover->MakeTransition(PlayerState::ShieldNone)->Condition = full;
    recover->MakeTransition(PlayerState::ShieldWait)->Condition = interrupted;
}

} // namespace Tessar::FSM::Player
