/*
 * Decides what the hero is doing: standing, winding up, attacking, charging, using a skill, being
 * pushed, changing weapons or lying dead. PlayerFSM::Init joins these states by triggers and
 * checks, and a press of attack leaves Idle by the way that IdleTransition allows. On foot the
 * states work on the current weapon and on Player's aim, speed and clips; in a vehicle, attacking
 * and charging are handed to it instead. The triggers are shared by the whole machine, so several
 * states clear the one that they wait for when they begin.
 */
#include "units/player_fsm.h"

#include <algorithm>
#include <cfloat>

#include "app/audio_manager.h"
#include "app/data/carrier_co.h"
#include "app/data/weapon_data.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "services/pack_ctrl.h"
#include "ui/ui.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"
#include "units/model_render_ctrl.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar::FSM::Player {

using platform::Ref;
using State = UnitState<Tessar::Player>;

namespace {

// Attack sets it once for each blow or shot, while Store renews it at every search, so it can't
// run out during a charge.
constexpr float LoopingAttack = 0.6f; // seconds that the hero keeps his attack stance and facing
constexpr float SeenWindUp = 0.15f;   // seconds

Ref<WeaponBase> Weapon(const Tessar::Player& hero) { return hero.WeaponCtrl->GetCurWeapon(); }

// Leaves a clip alone that is already playing, so a quick repeat doesn't throw it back to its
// start. Weapons without an animator are skipped.
void PlayOwnAnimation(Ref<WeaponBase> weapon, const char* state) {
    auto animator = weapon->gameObject()->GetComponentInChildren<platform::Animator>();
    if (animator && !animator->IsInState(state)) animator->Play(state);
}

void StandUp(Tessar::Player& hero) {
    if (!hero.GetAniBool("IsDead")) return;
    hero.SetAniBool("IsDead", false);
    hero.PlayAnimByName("Idle", 0, 0);
}

// What a state waits for belongs to it: left over from an earlier time it would cut the next one short.
void Forget(Tessar::Player& hero, int trigger) { hero.FSM->SetTrigger(trigger, false); }

bool IsHeldWeapon(WeaponStyle style) { return style == WeaponStyle::STORE || style == WeaponStyle::LASER; }

// Whether he may go from standing to that state now.
bool IdleTransition(const Tessar::Player& hero, int to) {
    // On foot the three cases exclude each other: enough energy leads to STOREFORCE with a held
    // weapon and to PREATTACK with any other, and too little leads to ATTACK. In a vehicle its
    // store type decides, but ATTACK is allowed for every type and so overlaps with the other two.
    auto carrier = hero.PlayerCarrier;
    auto storeType = carrier ? carrier->CarrierDate.OriginCfg->carrierStoreType : Carrier::CarrierStoreState::Normal;
    switch (to) {
    case PlayerState::PREATTACK:
        if (!hero.CanAttack()) return false;
        return carrier ? storeType == Carrier::CarrierStoreState::Normal
                       : hero.EgEnough() && !IsHeldWeapon(Weapon(hero)->GetWeaponStyle());
    case PlayerState::STOREFORCE:
        if (!hero.CanAttack()) return false;
        return carrier ? storeType == Carrier::CarrierStoreState::StoreForce
                       : hero.EgEnough() && IsHeldWeapon(Weapon(hero)->GetWeaponStyle());
    // Without energy there is neither wind-up nor charge; Attack then puts the weapon into its
    // no-energy state.
    case PlayerState::ATTACK: return hero.CanAttack() && (carrier || !hero.EgEnough());
    default: return false;
    }
}

} // namespace

struct Idle : State {
    void OnEnter() override {
        State::OnEnter();
        if (Owner->PlayerCarrier) return;
        auto weapon = Weapon(*Owner);
        // While the looping flag is set a gun keeps its attack stance, so that pauses between
        // shots don't drop it.
        if (weapon && weapon->GetWeaponStyle() == WeaponStyle::GUN && !Owner->GetAniBool("IsInLooping")) {
            Owner->PlayAnimByName("Idle", 0, 0);
            Owner->ResetPlayerMoveAniRate();
        }
        // Die sets the flag and leaves it set when it ends, so a revived hero gets up here.
        StandUp(*Owner);
    }
};

class PreAttack : public State {
public:
    void OnEnter() override {
        State::OnEnter();
        auto ctrl = Owner->FSM.get();
        Forget(*Owner, PlayerFSMParam::AttackUp);
        // Zero first, because each early return below relies on it: with no wait set, the attack
        // follows without a wind-up.
        ctrl->SetFloatParam(PlayerFSMParam::PreAttack, 0);
        if (Owner->PlayerCarrier) return;
        Owner->SearchTarget();
        _aims = true;
        auto weapon = Weapon(*Owner);
        if (!weapon) return;
        Owner->SetPlayerMoveRate(weapon->GetWeaponAtkSpeedRate(), weapon->GetWeaponAtkMoveSpeedRate());
        float windUp = weapon->GetWeaponData()->preAtkTime;
        // In the looping stance the weapon is already raised, so a follow-up attack skips the
        // wind-up even if the weapon has one.
        if (windUp <= FLT_MIN || Owner->GetAniBool("IsInLooping")) return;
        ctrl->SetFloatParam(PlayerFSMParam::PreAttack, windUp);
        Owner->SetAniTrigger("StoreForce");
        PlayOwnAnimation(weapon, "AttackStart");
    }
    void OnExit() override {
        State::OnExit();
        Owner->ResetPlayerMoveAniRate();
        if (std::exchange(_aims, false)) Owner->SetReserveTurn(0); // at once, unless an attack follows and sets it anew
    }

private:
    bool _aims = false; // faces his target, wherever he goes
};

class Attack : public State {
public:
    // While the button is held the next attack doesn't wait for the end of the picture: that would hold up fast weapons.
    bool MayRepeat() const {
        // A vehicle's attack is never cut short this way; it has to end before the next.
        if (Owner->PlayerCarrier || !Owner->CanAttack()) return false;
        auto weapon = Weapon(*Owner); // perhaps another by now, which may have to be held
        // The counter shows that the blow or shot has really come: begun at 7, the attack may
        // repeat once it reads 8. A held weapon is refused because it must start from Idle, by way
        // of STOREFORCE.
        return !IsHeldWeapon(weapon->GetWeaponStyle()) && weapon->attacks != _attacksBefore;
    }

    void OnEnter() override {
        State::OnEnter();
        // The vehicle and the missing weapon return before a style is set, yet OnUpdate still runs
        // for them and must not see that of an earlier attack.
        _curWeaponStyle = {};
        Forget(*Owner, PlayerFSMParam::AttackAnimEnd);
        if (Owner->PlayerCarrier) return Owner->PlayerCarrier->OnAttack();
        auto weapon = Weapon(*Owner);
        if (!weapon) return Owner->FSM->SetTrigger(PlayerFSMParam::AttackAnimEnd, true); // lost since he began
        auto data = weapon->GetWeaponData();
        _attacksBefore = weapon->attacks;

        float usual = weapon->GetWeaponAtkSpeedRate();
        int faster = Owner->buffMgr->GetIntValueByType(Buff::BuffType::ST_AtkMoveSpd);
        // The buff counts in hundredths. With a usual rate of 1.0, a buff of 30 and a limit of
        // 1.2, the sum of 1.3 is cut to 1.2. The inner max keeps the upper bound from falling
        // below the lower one, which std::clamp doesn't allow.
        float rate =
            std::clamp(usual + static_cast<float>(faster) * 0.01f, 0.0f, std::max(0.0f, data->atkMaxMoveSpeedRate));
        // Steps quicken in proportion to the attack: 1.2 over 1.0 makes the move animation 1.2
        // times as fast. A usual rate of zero would divide by zero, so it leaves the steps as they
        // are.
        float steps = usual > 0 ? rate / usual : 1;
        Owner->SetPlayerMoveRate(rate, steps * weapon->GetWeaponAtkMoveSpeedRate());

        // Kept for OnUpdate, so that the sweep follows the weapon that began the attack even if he
        // holds another before it ends.
        _curWeaponStyle = weapon->GetWeaponStyle();
        _startShildTime = data->shildStartTime;
        _endShildTime = data->shildEndTime;
        _shildAngle = data->shildAngle;
        _shildDis = data->shilddis;

        if (Owner->EgEnough()) {
            weapon->ChangeToNormalState();
            Owner->CostEnergy(Owner->EpCost());
        } else {
            weapon->ChangeToNoEgState(false);
        }
        PlayOwnAnimation(weapon, "Attack");

        // With two steps the index swings between 0 and 1: a combo at 0 goes to 1 and plays
        // AttackStep2, and the next one returns to AttackStep1. Outside a combo the index stays as
        // it is.
        if (Owner->IsInCombo) Owner->ComboIndex = (Owner->ComboIndex + 1) % Tessar::Player::ComboMaxNum;
        Owner->CountComboTimer = false;
        Owner->PlayAnimByName("AttackStep" + std::to_string(Owner->ComboIndex + 1), 0, 0);
        Owner->SetReserveTurn(LoopingAttack);
        Owner->SetAtkAniLoopState(true);
    }
    void OnUpdate() override {
        State::OnUpdate();
        constexpr float Stuck = 3, Close = 0.25f;
        // Normally the trigger comes from outside this state. If it fails to, he is let go after
        // three seconds, in a vehicle too.
        if (StateTimer >= Stuck) Owner->FSM->SetTrigger(PlayerFSMParam::AttackAnimEnd, true);
        // A swing of the sword sweeps bullets out of the air.
        if (_curWeaponStyle == WeaponStyle::SWORD && StateTimer >= _startShildTime && StateTimer <= _endShildTime &&
            !Owner->buffMgr->HasBuffType(Buff::BuffType::ST_CloseAtkRebound))
            BulletGroupManager::Instance().ClearEnemyBulletsByRange(Owner->transform()->position(), Close, _shildDis,
                                                                    Owner->transform()->forward(), _shildAngle);
    }
    void OnExit() override {
        State::OnExit();
        auto weapon = Weapon(*Owner);
        if (!weapon) return;
        // Only a sword swung with energy carries a combo on. The weapon is fetched anew, as it may
        // have changed or gone since the attack began.
        if (weapon->GetWeaponStyle() == WeaponStyle::SWORD && weapon->curWeaponState != WeaponState::NoEg)
            Owner->SetPlayerCombo();
        weapon->SetEffectFlag(false);
    }

private:
    int _attacksBefore = 0; // of the weapon; one more when the blow or shot has come
    WeaponStyle _curWeaponStyle = {};
    float _startShildTime = 0, _endShildTime = 0; // seconds
    float _shildAngle = 0, _shildDis = 0;
};

struct ChangeWeapon : State {
    void OnEnter() override {
        State::OnEnter();
        // The state has no length of its own: he is sent back to Idle whether or not the switch is
        // asked for.
        Owner->FSM->SetTrigger(PlayerFSMParam::Idle, true);
        if (Owner->CanSwitch()) PackCtrl::Instance().TosSwitchWeapon(); // he may have lost it since
    }
};

// Pushed back by a hit.
struct Shift : State {
    void OnEnter() override {
        State::OnEnter();
        // Overwrites only the working speed. PlayerProperty keeps his own, from which OnExit
        // restores it, so a change made there during the push isn't lost.
        Owner->propertyMgr->UnitProperty.mvSpd = 2.5f;
        Owner->MoveInDirection(Owner->hurtDir);
    }
    void OnExit() override {
        State::OnExit();
        auto& properties = static_cast<Property::PlayerPropertyMgr&>(*Owner->propertyMgr);
        properties.UnitProperty.mvSpd = properties.PlayerProperty.mvSpd;
        // Without this he would go on in the direction of the hit after the push is over.
        Owner->MoveInDirection(platform::Vector3(0));
    }
};

// Charging a weapon, or holding a beam.
class Store : public State {
public:
    void OnEnter() override {
        State::OnEnter();
        Forget(*Owner, PlayerFSMParam::AttackUp);
        if (Owner->PlayerCarrier) return Owner->PlayerCarrier->OnEnterStoreForce();
        // Starts full, so that the first update already looks for a target instead of waiting a
        // tenth of a second.
        storeForceTimer = SearchInterval;
        if (auto weapon = Weapon(*Owner)) {
            weapon->ChangeToNormalState();
            weapon->BeginToStoreForce();
        }
    }
    void OnUpdate() override {
        State::OnUpdate();
        if (Owner->PlayerCarrier) return;
        storeForceTimer += platform::time::Delta();
        if (storeForceTimer <= SearchInterval) return;
        storeForceTimer = 0;
        Owner->SearchTarget();
        // Renewed about every 0.1 seconds for 0.6, so he faces his target throughout the charge
        // and for a short while after it.
        Owner->SetReserveTurn(LoopingAttack);
    }
    // Reached by every way out, whether the button is let go, the energy runs out, or a skill, a
    // hit or death cuts in, so a charge that was begun is also ended.
    void OnExit() override {
        State::OnExit();
        if (Owner->PlayerCarrier) return Owner->PlayerCarrier->OnExitStoreForce();
        if (auto weapon = Weapon(*Owner)) weapon->ExitToStoreForce();
    }

private:
    static constexpr float SearchInterval = 0.1f; // seconds
    float storeForceTimer = 0;                    // since the last search for a target
};

// Only marks the beginning, course and end of a skill for Player. A push or death can end it
// before SkillEnd comes, and ExitSkillState must cope with that.
struct Skill : State {
    void OnEnter() override {
        State::OnEnter();
        Forget(*Owner, PlayerFSMParam::SkillEnd);
        Owner->EnterSkillState();
    }
    void OnUpdate() override {
        State::OnUpdate();
        Owner->StaySkillState();
    }
    void OnExit() override {
        State::OnExit();
        Owner->ExitSkillState();
    }
};

struct Die : State {
    void OnEnter() override {
        State::OnEnter();
        Carrier::CarrierCtrl::Instance().ExitCarrier(false); // where nobody would see him fall
        // What was still due for the living must not bring him back, nor wait for him until then.
        Forget(*Owner, PlayerFSMParam::Relive);
        Owner->ForgetCommands();
        Owner->HeedControls();
        Owner->RenderCtrl->ChangeMaterial(Enums::ModelRenderType::None, nullptr, 0);
        Owner->SetAniBool("IsDead", true);
        AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::DieClip);
    }
    // The bars are filled before HeedControls, so that he has his health back when control is
    // worked out again. The IsDead flag of the animator is left for Idle to clear.
    void OnExit() override {
        State::OnExit();
        Owner->ForgetCommands();
        UI::Close(UI::RELIVE);
        Owner->FullHp();
        Owner->FullEnergy();
        Owner->FullShield();
        Owner->HeedControls();
    }
};

void PlayerFSM::Init(FSMCtrl* ctrl) {
    UnitFSM::Init(ctrl);
    auto* any = RegisterState(platform::Make<FSM::Any>());
    auto* idle = AddState<Idle>(PlayerState::IDLE);
    auto* preAttack = AddState<PreAttack>(PlayerState::PREATTACK);
    auto* attack = AddState<Attack>(PlayerState::ATTACK);
    auto* changeWeapon = AddState<ChangeWeapon>(PlayerState::CHANGEWEAPON);
    auto* shift = AddState<Shift>(PlayerState::SHIFT);
    auto* store = AddState<Store>(PlayerState::STOREFORCE);
    auto* skill = AddState<Skill>(PlayerState::SKILL);
    auto* die = AddState<Die>(PlayerState::DIE);
    DefaultState(idle);

    // The same id is asked for several times, and the transitions rely on getting the same trigger
    // for it each time.
    auto trigger = [ctrl](int id) { return ConditionTrigger(ctrl->MakeTrigger(id)); };
    auto hero = Owner;
    // One check serves all three ways out of Idle, since the transition itself tells which state
    // is being asked about.
    ConditionFunc idleCheck([hero](const Transition& way) { return IdleTransition(*hero, way.To->Id); });
    // A vehicle needs no energy.
    ConditionFunc storeCheck([hero](const Transition&) { return !hero->PlayerCarrier && !hero->EgEnough(); });
    ConditionPtr skillStart = trigger(PlayerFSMParam::SkillStart);

    ConditionFunc alive([hero](const Transition&) { return hero->IsAlive(); }); // only a revival ends death
    any->MakeTransition(PlayerState::IDLE)->Condition = ConditionAnd{trigger(PlayerFSMParam::Idle), alive};
    any->MakeTransition(PlayerState::SHIFT)->Condition = ConditionAnd{trigger(PlayerFSMParam::Shift), alive};
    // Has no `alive` condition, which would bar the way if he already counts as dead when the
    // trigger comes.
    any->MakeTransition(PlayerState::DIE)->Condition = trigger(PlayerFSMParam::Die);

    idle->MakeTransition(PlayerState::CHANGEWEAPON)->Condition = trigger(PlayerFSMParam::ChangeWeapon);
    idle->MakeTransition(PlayerState::PREATTACK)->Condition =
        ConditionAnd{trigger(PlayerFSMParam::AttackDown), idleCheck};
    idle->MakeTransition(PlayerState::STOREFORCE)->Condition =
        ConditionAnd{trigger(PlayerFSMParam::AttackDown), idleCheck};
    idle->MakeTransition(PlayerState::SKILL)->Condition = skillStart;
    idle->MakeTransition(PlayerState::ATTACK)->Condition = ConditionAnd{trigger(PlayerFSMParam::AttackDown), idleCheck};

    // PreAttack writes this on entry and both of its timed ways out read it. With 0.1 the attack
    // comes after 0.1 seconds whatever the button does; with 0.3, letting go in time returns him
    // to Idle.
    auto* windUp = ctrl->MakeFloatParam(PlayerFSMParam::PreAttack, 0);
    preAttack->MakeTransition(PlayerState::ATTACK)->Condition = ConditionTimerParam(windUp);
    // Letting go calls a wind-up off only when it is long enough to be seen: a tap always strikes otherwise.
    preAttack->MakeTransition(PlayerState::IDLE)->Condition =
        ConditionAnd{trigger(PlayerFSMParam::AttackUp), ConditionParam<float>(windUp, SeenWindUp, Compare::NotSmaller)};
    preAttack->MakeTransition(PlayerState::SKILL)->Condition = skillStart;

    attack->MakeTransition(PlayerState::SKILL)->Condition = skillStart;
    // A waiting change refuses the repeat, so the attack runs out into Idle, where the change can
    // begin. Otherwise a held button could put it off again and again.
    auto* change = ctrl->MakeTrigger(PlayerFSMParam::ChangeWeapon); // only who stands idle can do that
    attack->MakeTransition(PlayerState::ATTACK)->Condition =
        ConditionAnd{trigger(PlayerFSMParam::AttackDown),
                     ConditionFunc([=](const Transition&) { return !change->Value && attack->MayRepeat(); })};
    // Only now: by way of standing the next attack would come two frames later, which are long on slow machines.
    attack->MakeTransition(PlayerState::IDLE)->Condition = trigger(PlayerFSMParam::AttackAnimEnd);

    changeWeapon->MakeTransition(PlayerState::IDLE)->Condition = ConditionOK();
    shift->MakeTransition(PlayerState::IDLE)->Condition = ConditionTimer(0.3f);

    // On foot a charge or beam also ends when the energy no longer suffices, even with the button
    // still down.
    store->MakeTransition(PlayerState::IDLE)->Condition = ConditionOr{trigger(PlayerFSMParam::AttackUp), storeCheck};
    store->MakeTransition(PlayerState::SKILL)->Condition = skillStart;

    skill->MakeTransition(PlayerState::IDLE)->Condition = trigger(PlayerFSMParam::SkillEnd);
    // The sole way out of death: the general ways to Idle and Shift demand that he is alive.
    die->MakeTransition(PlayerState::IDLE)->Condition = trigger(PlayerFSMParam::Relive);
}

} // namespace Tessar::FSM::Player
