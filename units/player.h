#pragma once

#include <map>
#include <optional>

#include "units/player_hurt_point.h"
#include "units/unit.h"

namespace platform {
class ParticleSystem;
struct AnimationClip;
struct AnimatorController;
} // namespace platform

namespace Tessar {

class PlayerGuideCtrl;
class PlayerSkillManager;
class WeaponCtrl;
struct PlayerConfig;
namespace Carrier {
class Carrier;
}

// The hero: the one unit that the person playing controls. Made once, and kept across scene loads.
// Some of it has no caller yet.
class Player : public Unit {
public:
    Player();
    ~Player() override;

    std::shared_ptr<const PlayerConfig> playerConfig;
    std::unique_ptr<Tessar::WeaponCtrl> WeaponCtrl;
    std::unique_ptr<Tessar::PlayerGuideCtrl> PlayerGuideCtrl;
    platform::Ref<Carrier::Carrier> PlayerCarrier; // the vehicle that he drives, or null
    platform::Vector3 hurtDir{0};                  // of the last hit that had a direction
    bool IsPringSkill = false;                     // can't walk
    int cameraFieldView = 30;                      // degrees, that the camera returns to after an attack
    std::shared_ptr<platform::AnimatorController> overrideController; // the animator's, so that clips can change

    using Unit::Init;
    void InitComponents() override;
    void InitFSM() override;
    virtual void DoStart(); // once, right after he was made
    void DoUpdate() override;
    void CheckMoveAnim() override;

    // ---- what he can do now

    bool CanWalk() const override;
    bool CanTurn() const override { return true; }
    bool CanAttack() const override;
    bool CanTurnImmdiately() const override;
    bool CanUseSkill(int index) const override; // `index` of the button, 0 or 1
    virtual bool CanSwitch() const;             // he has a second weapon
    bool EgEnough() const;                      // energy for an attack

    // ---- input

    bool EnableInput() const;     // he listens to the player, as nobody dead does
    void SetEnableInput(bool on); // false: until he appears or is told to. Who makes him wait takes Holds::controls
    void HeedControls();          // those were taken, or given back; so they are by death and a revival
    void InputAttackDown();
    void InputStoreForce();
    void InputAttackRelase();
    void InputSkill(int index);
    void InputSwitch();
    void CheckAttackCommand();

    // ---- moving and aiming

    virtual void SearchTarget();
    float GetViewRange() const;
    void SetPlayerMoveRate(float rate, float moveAniRate);
    void ResetPlayerMoveAniRate();
    void SetAtkAniLoopState(bool flag);
    void SetReserveTurn(float followTurnTime); // seconds until he turns with his movement again

    // ---- combos of melee attacks: the next one must begin within half a second

    bool IsInCombo = false;
    bool CountComboTimer = false;
    int ComboIndex = 0;
    static constexpr int ComboMaxNum = 2;
    void SetPlayerCombo();
    void ResetComboState();

    void OverrideAnimClip(const std::string& animName, std::shared_ptr<const platform::AnimationClip> clip);
    void EnterSkillState();
    void StaySkillState();
    void ExitSkillState();

    // ---- told by the model's clips

    void OnShootReady() override;
    void OnShoot() override;
    void OnShootEnd() override;
    void OnShowSmoke() override;
    void OnHideSmoke() override;
    void OnRollEnd() override;
    void OnSkillBulletEnd() override;
    void OnSkillEnd() override;
    void PlayRunClip() override;
    void DeathEnd() override;

    std::optional<int> RelivesLeft() const; // in this run; none where there is no limit

    // ---- showing and hiding

    void BreakOff();       // whatever he was doing is over, death too
    void ForgetCommands(); // nothing that was asked of him, or was to befall him, is due any more

    void HidePlayer(bool enableInput);
    void ShowPlayer(bool DelayShow); // by a portal, or at once
    void ActiveHero();
    void CityBornPlayer(); // comes up in a drill
    void ShowPlayerLight();
    void HidePlayerLight();
    void ChangeCharModel(int index);
    void ChangeModel(platform::Ref<platform::SceneObject> model);
    const std::shared_ptr<const PlayerConfig>& GetPlayerConfig() const { return playerConfig; }
    void StartShake(float time) { _shakeTime = time; }
    void SaveFirePos() {}

    // ---- bars. A negative cost gives back.

    void CostHealth(int cost);
    void CostEnergy(int cost);
    void CostShild(int cost);
    void FullHp();
    void FullEnergy();
    void FullShield();
    void RecoverHp(int heal) override;
    void RecoverEp(int value) override;
    void ShowFlash(bool show);
    void SetWeaponEnergy(int cost); // shown on the main screen

    // ---- hits

    void TakeDamage(Battle::Damage& damage) override;
    void HurtProtect(bool resetTime); // no hit counts for a moment
    void ChangeHurtMaterial(float duration);
    bool SuperShield() const override { return _superShield; }
    float GetSuperShieldCD() const; // seconds until the super shield can come back

    // ---- places around him from which enemies attack, for each enemy id

    std::optional<PlayerHurtPoint> GetPlayerHurtPoint(platform::Vector3 pos, int id); // takes the nearest free one
    void ResetPointState(int id, int index);                                          // gives it back; -1 for none
    void ResetAllPoint() { hurtPointDic.clear(); }

private:
    void MakeSkills();
    void FindModelParts();
    void HandleInput();
    void ListenAnew();
    bool IsSwept() const; // a roll or a hit moves him, not the stick
    bool Steer();         // walks where the stick points; false while he can't be steered
    void UpdateShake();
    void UpdateProtector();
    void UpdateAffixRecovery();
    void UpdateReserveTurn();
    void UpdateHurtProtection();
    void UpdateCombo();
    void UpdateSuperShield();
    void OnHpUpdate(const std::any& param);
    void OnBuffUpdate(const std::any& param);
    void UpdateInverseSpace();
    void TellAnalyticsOfDeath() const;
    bool DrivesSpiter() const;

    std::map<int, std::vector<PlayerHurtPoint>> hurtPointDic; // by enemy id
    bool canHurt = true;
    float hurtTimer = 0;        // seconds that the present protection has lasted
    bool shieldProtect = false; // which came from a protecting buff
    platform::Ref<platform::ParticleSystem> runSmoke_;
    platform::Ref<platform::ParticleSystem> _flashParticle;
    float _shakeTime = 0; // seconds left
    int _shakeDir = 1;
    float followTurnTime = 0;     // seconds until he turns with his movement again,
    bool needReserveTurn = false; // when that is due
    bool _enableInput = false;    // as far as he himself is concerned
    bool _shootsOn = false;       // the attack key went or was down while he waited; he fires unless it is let go
    bool _releaseKept = false;    // the attack key came up in the same sample in which it went down
    float ComboTimer = 0;         // seconds since the last attack that can go on
    float _hpRecoverTime = 0, _epRecoverTime = 0;
    bool _superShield = false;
    float _lastOffSuperShieldTime = 0; // game time; 0 for never
};

} // namespace Tessar
