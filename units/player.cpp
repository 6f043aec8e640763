/*
 * Sets up the hero's parts, drives his timers each frame, answers what he may do now, and hides,
 * shows or swaps his model. InitComponents builds the parts, InitFSM the two state machines, and
 * DoStart readies weapon and input. Each frame reads the input first, then updates the unit, then
 * the timers. Clip events such as OnShoot and OnSkillEnd check the state before they act, since a
 * clip can outlive it. Whatever refers to parts of the model has to be found anew when the model
 * changes.
 */
#include "units/player.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/data/carrier_co.h"
#include "app/data/player_config.h"
#include "app/data/weapon_data.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "combat/shield_ctrl.h"
#include "combat/skills/char_skill.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/event_dispatcher.h"
#include "foundation/fsm.h"
#include "foundation/input_ctrl.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "platform/tween/tween.h"
#include "services/pack_ctrl.h"
#include "units/carrier.h"
#include "units/drill.h"
#include "units/model_render_ctrl.h"
#include "units/player_fsm.h"
#include "units/player_guide_ctrl.h"
#include "units/player_skill_manager.h"
#include "units/player_state.h"
#include "units/unit_physics.h"

namespace Tessar {

using FSM::Player::PlayerFSMParam;
using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

namespace {

void ShowPets(bool show) {
    if (!PetManager::Exists()) return;
    // The pets are switched on before CallAll, so that it finds them active.
    for (auto& pet : PetManager::Instance().GetPetList()) pet->SetPetActiveState(show);
    if (show) PetManager::CallAll();
}

} // namespace

Player::Player() = default;
Player::~Player() = default;

// ---- set-up

void Player::InitComponents() {
    Unit::InitComponents();
    // The second child is taken as his model, so the order of children in his prefab matters.
    if (auto model = transform()->GetChild(1)) SetUnitModel(model->gameObject());
    playerConfig = ResourceManager::Instance().SyncLoad<PlayerConfig>("Prefabs/Config/Player/PlayerConfig1.asset");
    propertyMgr = std::make_unique<Property::PlayerPropertyMgr>();
    propertyMgr->InitByUnitId(1);

    SetAnimator();
    if (Animator) {
        // The override wraps the model's own controller, so that OverrideAnimClip can exchange
        // single clips.
        overrideController = platform::AnimatorController::MakeOverride(Animator->controller);
        Animator->SetController(overrideController);
    }
    if (auto smoke = ResourceManager::Instance().Instantiate("Prefabs/Effect/Run_Smoke.prefab", transform())) {
        smoke->transform()->SetLocalPosition(Vector3(0));
        smoke->transform()->SetLocalEulerAngles(Vector3(0));
        smoke->SetActive(false);
        // Passing true includes inactive objects, which is needed because the smoke was just
        // switched off.
        runSmoke_ = smoke->GetComponentInChildren<platform::ParticleSystem>(true);
    }
    FindModelParts();

    CostEnergy(0);
    CostHealth(0);
    CostShild(0);
    canHurt = true;
    shieldProtect = false;
    hurtTimer = _hpRecoverTime = _epRecoverTime = 0;

    WeaponCtrl = std::make_unique<Tessar::WeaponCtrl>(this);
    WeaponCtrl->UpdateWeaponTransform();
    ShieldCtrl = std::make_unique<Tessar::ShieldCtrl>(this);
    ShieldCtrl->Init();
    PlayerGuideCtrl = std::make_unique<Tessar::PlayerGuideCtrl>(this);
    MakeSkills();

    // Subscribed last, when the parts exist that the handlers may use.
    eventDispatcher->Add(Event::EventType::HpUpdate, {this, &Player::OnHpUpdate});
    eventDispatcher->Add(Event::EventType::BuffUpdate, {this, &Player::OnBuffUpdate});
}

// What hangs on the model, and so changes with it.
void Player::FindModelParts() {
    RenderCtrl = std::make_unique<ModelRenderCtrl>(this);
    RenderCtrl->Init();
    auto flash = UnitModel->transform()->Find("flash");
    _flashParticle = flash ? flash->gameObject()->GetComponent<platform::ParticleSystem>() : nullptr;
}

void Player::MakeSkills() {
    // Replaces the old manager together with its skills, so ChangeModel can call this again
    // without adding each skill twice. Without a configuration he has none.
    unitSkillMngr = std::make_unique<PlayerSkillManager>(this);
    if (!playerConfig) return;
    for (int id : playerConfig->skillId) unitSkillMngr->AddSkill(unitSkillMngr->CreateSkillByIndex(id));
}

void Player::InitFSM() {
    Unit::InitFSM();
    // Layer 0 holds the body's states, which BreakOff reaches through GetFSM(0), and layer 1 the
    // commands. Both are in place before Start.
    FSM->SetLayerFSM(0, platform::Make<Tessar::FSM::Player::PlayerFSM>(0, this));
    FSM->SetLayerFSM(1, platform::Make<Tessar::FSM::Player::PlayerCommandFSM>(0, this));
    FSM->Start();
}

void Player::DoStart() {
    WeaponCtrl->InitialWeapon();
    InputCtrl::Instance().Init();
    PackCtrl::Instance().SyncCheckRedPoint();
}

// ---- each frame

void Player::DoUpdate() {
    // Read before the unit updates, so that a command can take effect in the same frame.
    HandleInput();
    Unit::DoUpdate();
    Steer(); // a roll or a push may just have ended: he walks on without a halt
    UpdateShake();
    UpdateProtector();
    UpdateAffixRecovery();
    UpdateReserveTurn();
    UpdateHurtProtection();
    UpdateCombo();
    UpdateSuperShield();
    PlayerGuideCtrl->DoUpdate();
}

void Player::UpdateShake() {
    if (_shakeTime <= 0) return;
    constexpr float Speed = 5, Farthest = 0.05f;
    auto model = UnitModel->transform();
    _shakeTime -= platform::time::Delta();
    if (_shakeTime <= 0) return model->SetLocalPosition(Vector3(0));
    Vector3 at = model->localPosition();
    // The clamp below holds the model within 0.05 of its place even when a step is longer. With
    // frames of 0.016 seconds a step is 0.08: from 0 forwards it is stopped at 0.05 and turned
    // round, the next step leads to -0.03, and the one after is stopped at -0.05.
    at.z += platform::time::Delta() * static_cast<float>(_shakeDir) * Speed;
    if (at.z >= Farthest) _shakeDir = -1;
    if (at.z <= -Farthest) _shakeDir = 1;
    at.z = std::clamp(at.z, -Farthest, Farthest);
    model->SetLocalPosition(at);
}

void Player::UpdateProtector() {
    constexpr float Reach = 1.2f;
    // Both buffs are needed; either one alone bounces nothing.
    if (buffMgr->HasBuffType(Buff::BuffType::ST_Protect) && buffMgr->HasBuffType(Buff::BuffType::ST_CloseAtkRebound))
        BulletGroupManager::Instance().BounceBullet(transform()->position(), Reach);
}

void Player::UpdateReserveTurn() {
    if (!needReserveTurn) return;
    // Counts down what SetReserveTurn has set. A time of 0 runs out on the next update, and then
    // the attack's loop ends and he turns with his movement again.
    followTurnTime -= platform::time::Delta();
    if (followTurnTime > 0) return;
    followTurnTime = 0;
    needReserveTurn = false;
    SetAtkAniLoopState(false);
    Physics->TurnTo(TurnType::FollowMoving, 0);
}

// Slow blades would never get to their second swing if the time counted until they are ready again.
void Player::UpdateCombo() {
    constexpr float Patience = 0.5f;
    // The half second runs only while he could attack: if CanAttack is false for 0.8 seconds after
    // a swing, the combo lasts until about 1.3.
    if (!IsInCombo || !CountComboTimer || !CanAttack()) return;
    ComboTimer += platform::time::Delta();
    if (ComboTimer >= Patience) ResetComboState();
}

void Player::CheckMoveAnim() {
    if (!UnitModel->activeSelf() || !Animator) return;
    bool moving = Physics->Moving(), runs = GetAniFloat("Speed") >= 0.1f, listens = EnableInput();
    bool stands = !moving && (listens || !runs); // else a script lets him run
    if (stands && runSmoke_ && runSmoke_->gameObject()->activeSelf()) OnHideSmoke();
    // Speed is corrected only while he listens to input, because a script may be running him
    // otherwise, and not during a transition of the base layer. From 0.1 up it counts as running.
    if (listens && moving != runs && !Animator->InTransition(0)) SetAniFloat("Speed", moving ? 1.0f : 0.0f);
}

// ---- what he can do now

bool Player::CanWalk() const {
    // This holds him even in a vehicle; otherwise the vehicle decides, and on foot he can walk.
    if (IsPringSkill) return false;
    return !PlayerCarrier || PlayerCarrier->CarrierLogic.CanMove;
}

bool Player::CanAttack() const {
    // The vehicle's answer replaces that of his weapon, even if the weapon is ready.
    if (PlayerCarrier) return PlayerCarrier->CarrierLogic.CanAttack;
    auto weapon = WeaponCtrl->GetCurWeapon();
    return weapon && weapon->CanAttack();
}

bool Player::CanTurnImmdiately() const {
    // A vehicle turns at its own speed: it would throw its gun about between two shots.
    return GameContext::game->config.playerTurnInTime && !PlayerCarrier && !GetTarget() &&
           FSM->IsInState(PlayerState::IDLE);
}

bool Player::CanUseSkill(int index) const {
    // A trigger that is still waiting counts as busy too, else a second skill could be asked for
    // between the command and the change of state.
    bool busy = FSM->IsInState(PlayerState::SKILL) || FSM->MakeTrigger(PlayerFSMParam::SkillStart)->Value;
    return !busy && !PlayerCarrier && unitSkillMngr->CanSkillUseByIndex(index);
}

bool Player::CanSwitch() const { return WeaponCtrl->HasWeapon(1); }
bool Player::EgEnough() const { return propertyMgr->UnitProperty.ep >= EpCost(); }

// ---- attacks

void Player::SetPlayerMoveRate(float rate, float moveAniRate) {
    auto& properties = static_cast<Property::PlayerPropertyMgr&>(*propertyMgr);
    // Starts from the plain speed in PlayerProperty, so calls don't pile up: two with a rate of
    // 0.5 leave half the speed, not a quarter.
    properties.UnitProperty.mvSpd = properties.PlayerProperty.mvSpd * rate;
    SetAniFloat("AttackMoveSpeed", moveAniRate);
}

void Player::ResetPlayerMoveAniRate() {
    // In a vehicle nothing is put back, so that a speed set for driving stays.
    if (PlayerCarrier) return;
    auto& properties = static_cast<Property::PlayerPropertyMgr&>(*propertyMgr);
    // While IsSwept holds, his speed is left as it is and only the rate of the animation returns.
    if (!IsSwept()) properties.UnitProperty.mvSpd = properties.PlayerProperty.mvSpd;
    if (auto weapon = WeaponCtrl->GetCurWeapon())
        SetAniFloat("AttackMoveSpeed", weapon->GetWeaponNormalMoveSpeedRate());
}

void Player::SetAtkAniLoopState(bool flag) {
    SetAniBool("IsInLooping", flag);
    if (flag) return;
    // Leaving the loop also ends the slowdown of the attack, and the weapon's own animator is sent
    // to its end unless it is there already.
    ResetPlayerMoveAniRate();
    auto weapon = WeaponCtrl->GetCurWeapon();
    auto animator = weapon ? weapon->gameObject()->GetComponentInChildren<platform::Animator>() : nullptr;
    if (animator && !animator->IsInState("AttackEnd")) animator->Play("AttackEnd");
}

void Player::SetReserveTurn(float time) {
    // Arms the countdown in UpdateReserveTurn; another call replaces the time that was left.
    needReserveTurn = true;
    followTurnTime = time;
}

void Player::SetPlayerCombo() {
    // Opens or renews the time for the next swing. ComboIndex isn't touched, so the series goes on
    // until ResetComboState puts it back to 0.
    IsInCombo = CountComboTimer = true;
    ComboTimer = 0;
}

void Player::ResetComboState() {
    IsInCombo = CountComboTimer = false;
    ComboIndex = 0;
}

void Player::OverrideAnimClip(const std::string& animName, std::shared_ptr<const platform::AnimationClip> clip) {
    if (!overrideController) return;
    overrideController->SetClip(animName, std::move(clip));
    // Set again, so that the animator takes up the changed clip.
    Animator->SetController(overrideController);
}

void Player::EnterSkillState() {
    // The skill in use hooks into the state through these actions; one that isn't set is skipped.
    if (unitSkillMngr->EnterSkillStateAction) unitSkillMngr->EnterSkillStateAction();
}

void Player::StaySkillState() {
    if (unitSkillMngr->StaySkillStateAction) unitSkillMngr->StaySkillStateAction();
}

void Player::ExitSkillState() {
    if (unitSkillMngr->ExitSkillStateAction) unitSkillMngr->ExitSkillStateAction();
    ResetPlayerMoveAniRate(); // the skill may have interrupted an attack, which slows him down
    TriggerSkill(TriggerSkillType::UseCharSkillAndExit, {.unit = this});
}

// ---- told by the model's clips

void Player::OnShootReady() {
    // The clip may run on after its attack was broken off, and its event must not switch the
    // effect on then.
    if (!FSM->IsInState(PlayerState::ATTACK)) return;
    if (auto weapon = WeaponCtrl->GetCurWeapon()) weapon->SetEffectFlag(true);
}

void Player::OnShoot() {
    if (!FSM->IsInState(PlayerState::ATTACK)) return;
    // The target is sought again right before the weapon acts, as it may have changed since the
    // attack began.
    SearchTarget();
    if (!needReserveTurn) SetReserveTurn(0); // a late shot: he turns with his movement again already
    if (auto weapon = WeaponCtrl->GetCurWeapon()) weapon->SendDemage();
}

void Player::OnShootEnd() {
    // The effect goes off in whatever state he is, so a broken-off attack doesn't leave it on. The
    // trigger needs the state, else it could wait and end the next attack early.
    if (auto weapon = WeaponCtrl->GetCurWeapon()) weapon->SetEffectFlag(false);
    if (FSM->IsInState(PlayerState::ATTACK)) FSM->SetTrigger(PlayerFSMParam::AttackAnimEnd, true);
}

// Asked by both smoke methods, which leave the run smoke as it is in such a vehicle.
bool Player::DrivesSpiter() const {
    return PlayerCarrier && PlayerCarrier->CarrierDate.OriginCfg->CarrierBaseType == Carrier::CarrierBaseType::Spiter;
}

void Player::OnShowSmoke() {
    if (!runSmoke_ || DrivesSpiter()) return;
    // Switched on before Play, because particles on an inactive object don't play.
    runSmoke_->gameObject()->SetActive(true);
    runSmoke_->Play();
}

void Player::OnHideSmoke() {
    if (!runSmoke_ || DrivesSpiter()) return;
    runSmoke_->Stop();
    runSmoke_->gameObject()->SetActive(false);
}

void Player::OnRollEnd() { FSM->SetTrigger(PlayerFSMParam::SkillEnd, true); }

// The clip of a skill that was broken off may still run to its end.
void Player::OnSkillBulletEnd() {
    if (FSM->IsInState(PlayerState::SKILL)) unitSkillMngr->ShootSpecialBullet();
}

void Player::OnSkillEnd() {
    if (FSM->IsInState(PlayerState::SKILL) && unitSkillMngr->SkillEndAction) unitSkillMngr->SkillEndAction();
}

void Player::PlayRunClip() { AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::RunClip); }

// ---- showing and hiding

void Player::BreakOff() {
    // Takes him to IDLE at once and drops what was commanded. If he is dead but not in DIE yet, he
    // passes through it first, so that entering and leaving it still take place. Die is cleared
    // afterwards, else it could send him back there.
    auto* body = FSM->GetFSM(0);
    if (!IsAlive() && !body->IsInState(PlayerState::DIE))
        body->ChangeState(PlayerState::DIE); // the blow has fallen in this very frame
    body->ChangeState(PlayerState::IDLE);
    FSM->SetTrigger(PlayerFSMParam::Die, false);
    ForgetCommands();
}

// Triggers stay set until they are used, so those left over would act in a later frame, after what
// they belonged to was broken off. Die isn't among them; BreakOff clears it itself.
void Player::ForgetCommands() {
    for (int trigger : {PlayerFSMParam::Idle, PlayerFSMParam::Shift, PlayerFSMParam::AttackDown,
                        PlayerFSMParam::ChangeWeapon, PlayerFSMParam::SkillStart})
        FSM->SetTrigger(trigger, false);
    IsPringSkill = false;
}

void Player::HidePlayer(bool enableInput) {
    platform::tween::Kill(gameObject()); // he won't appear, or land in a vehicle, a moment later
    SetEnableInput(enableInput);
    UnitModel->SetActive(false);
    // A shake may have moved the model, so it returns to his origin while out of sight.
    UnitModel->transform()->SetLocalPosition(Vector3(0));
    UnitModel->transform()->SetLocalEulerAngles(Vector3(0));
    // The smoke hangs on the hero and not on his model, so hiding the model doesn't hide it.
    if (runSmoke_) runSmoke_->gameObject()->SetActive(false);
    buffMgr->HideBuffEffs();
    ShowPets(false);
}

namespace {

constexpr float DrillOpens = 2.7f; // seconds

// The drill stands for 4.4 seconds in all: 2.7 until it closes, and 1.7 for the closing.
platform::Routine OpenAndClose(Ref<platform::Animator> drill) {
    co_await platform::Seconds{DrillOpens};
    drill->Play("Close");
    co_await platform::Seconds{1.7f};
    drill->gameObject()->Destroy();
}

} // namespace

void Player::ShowPlayer(bool DelayShow) {
    if (!DelayShow) return ActiveHero();
    // Input stays off until ActiveHero turns it on. The portal lasts 0.8 seconds and he appears
    // after 0.5, so it is still there for 0.3 seconds around him.
    SetEnableInput(false);
    if (auto portal = ResourceManager::Instance().Instantiate("Prefabs/Effect/Portal_FX.prefab")) {
        portal->transform()->SetPosition(transform()->position());
        portal->DestroyAfter(0.8f);
    }
    // Bound to his object, so that HidePlayer can still call it off.
    platform::tween::Delay(gameObject(), 0.5f, {this, &Player::ActiveHero});
}

void Player::CityBornPlayer() {
    SetEnableInput(false);
    if (auto drill = PlaceDrill(transform()->position())) drill->StartRoutine(OpenAndClose(drill));
    // The same time as in OpenAndClose, so he appears just as the drill begins to close. He also
    // appears if there is no drill.
    platform::tween::Delay(gameObject(), DrillOpens, {this, &Player::ActiveHero});
}

void Player::ActiveHero() {
    if (!UnitModel->activeSelf()) _shootsOn = false; // a key held since another place means nothing here
    SetEnableInput(false);
    // Object and model are active before the parameters are restored, since an animator can lose
    // them while it is switched off.
    gameObject()->SetActive(true);
    UnitModel->SetActive(true);
    RestoreAnimParams();
    // The flag follows the state. If he has risen meanwhile, Idle is played directly, so that he
    // isn't seen lying dead first.
    if (FSM->IsInState(PlayerState::DIE)) { // he may have fallen or risen unseen
        SetAniBool("IsDead", true);
    } else if (GetAniBool("IsDead")) {
        SetAniBool("IsDead", false);
        PlayAnimByName("Idle", 0, 0);
    }
    // Comes once the model, its parameters and its pose agree again.
    SetEnableInput(true);
    buffMgr->ShowBuffEffs();
    ShowPets(true);
}

void Player::ShowPlayerLight() {
    // Made on first use and found by its name from then on. It hangs on the model, so a new model
    // needs its own.
    auto light = UnitModel->transform()->Find("NightLight");
    if (!light) {
        auto copy = ResourceManager::Instance().Instantiate("Prefabs/Char/PointLight.prefab", UnitModel->transform());
        if (!copy) return;
        copy->SetName("NightLight");
        light = copy->transform();
    }
    light->gameObject()->SetActive(true);
}

void Player::HidePlayerLight() {
    if (auto light = UnitModel->transform()->Find("NightLight")) light->gameObject()->SetActive(false);
}

void Player::ChangeCharModel(int index) {
    auto& current = GameContext::game->config.curPlayerIndex;
    if (index == current) return;
    // An index of 2 loads Char_02. The setting is changed only after the model was made, so a
    // missing prefab leaves both as they were.
    auto model = ResourceManager::Instance().Instantiate("Prefabs/Char/Char_0" + std::to_string(index) + ".prefab");
    if (!model) return;
    current = index;
    ChangeModel(model);
}

void Player::ChangeModel(Ref<SceneObject> model) {
    // Done while the old model is still in place. A dead hero is left out and so stays in DIE.
    if (IsAlive()) BreakOff(); // the new model knows nothing of a roll or an attack
    // The old model is hidden now but destroyed last, when nothing here needs it any more.
    auto old = UnitModel;
    old->SetActive(false);
    SetUnitModel(model);
    model->transform()->SetParent(transform(), false);
    model->transform()->SetLocalEulerAngles(Vector3(0));
    model->transform()->SetLocalPosition(Vector3(0));
    model->transform()->SetLocalScale(Vector3(1));
    playerConfig = ResourceManager::Instance().SyncLoad<PlayerConfig>("Prefabs/Config/Player/PlayerConfig1.asset");
    // The new model's animator has to be taken up before the parameters are restored, or they
    // would go to the old one.
    SetAnimator();
    RestoreAnimParams();
    FindModelParts();
    // Comes before the old model is destroyed, since the weapons may still hang on it.
    WeaponCtrl->UpdateWeaponTransform();
    MakeSkills();
    // The new ModelRenderCtrl starts without covering materials, so this has to follow
    // FindModelParts.
    UpdateInverseSpace();
    old->Destroy();
}

} // namespace Tessar
