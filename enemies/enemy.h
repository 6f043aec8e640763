#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "combat/effects/buff_type.h"
#include "enemies/enemy_types.h"
#include "foundation/cd_timer.h"
#include "units/player_hurt_point.h"
#include "units/unit.h"

namespace platform {
struct AnimatorController;
struct Material;
class Renderer;
} // namespace platform

namespace Tessar {

class BulletCurveCtrl;
class EnemyManager;
class UIHUD;
struct ActionGroupConfig;
struct ActionGroupWrapper;
struct EnemyConfig;
struct EnemyDifficultyCo;
struct NormalEnemyClip;
namespace FSM {
class FSMBase;
}
namespace OpenCity {
class ICityBattleGrid;
}
namespace Skill::Enemy {
class SkillCtrl;
}

// What an enemy has for one life: the next one begins with a new record.
struct EnemyLife {
    std::shared_ptr<const ActionGroupConfig> ActionGroupPlan; // of the present attack; null between two
    int FixMoveType = 0;                                      // 1: it stands still between its attacks
    bool ForceBanAtk = false;                                 // it may not attack
    std::vector<platform::Vector3> FixedMovePoints; // a closed route that it walks instead of hunting; empty for none
    int FixedMovePointsIndex = 1;                   // the point that it walks to

protected:
    CDTimer _atkCdTimer{1};
    float shiftBackRate = 0;                     // units a second that the last hit pushes
    platform::Vector3 blow{0};                   // away from who hit it last
    std::optional<PlayerHurtPoint> targetPos;    // the place at the hero that it has taken
    int arrowIndex = -1;                         // of the arrow at the screen's edge, -1 for none
    bool deathClaimed = false;                   // somebody has been told that he killed it
    platform::Vector3 moveTarget{0}, moveDir{0}; // of the present step of its wandering
};

// Every hostile actor. EnemyManager makes, spawns, drives and parks them.
//
// Two layers of states decide (enemies/behaviour/): the behaviour layer when to search, attack, be hurt and die, the
// movement layer how to get about. They call the operations below, which say where to, how fast and whether.
//
// Spawned is not alive: a dying enemy is still spawned, and a parked one is neither. Some of it has no caller yet.
class Enemy : public Unit, public EnemyLife {
public:
    explicit Enemy(int id);
    explicit Enemy(std::shared_ptr<const EnemyConfig> enemyConfig); // shares the one of another enemy of its id
    ~Enemy() override;

    int id;                                        // of its configuration, and of its pool
    bool bIsActive = false;                        // spawned
    std::shared_ptr<const EnemyConfig> enemyData_; // never null once it was initialised
    std::unique_ptr<Tessar::BulletCurveCtrl> BulletCurveCtrl;
    std::unique_ptr<Skill::Enemy::SkillCtrl> SkillCtrl;
    platform::Ref<OpenCity::ICityBattleGrid> enemyArea; // the place in the city that it fights for, or null
    OpenCity::EnemyBorthType EnemyBorthType = OpenCity::EnemyBorthType::Immediately; // how it enters

    const std::shared_ptr<const EnemyConfig>& GetEnemyData() const { return enemyData_; }

    // ---- set-up and pool

    using Unit::Init;
    void Init() override { Init(TYPE_ENEMY); }
    void InitComponents() override;
    void InitFSM() override;
    void InitPoolStatus(platform::Ref<EnemyManager> owner, int poolIndex); // parked from now on
    virtual int GetEnemyConfigId() const { return id; }
    virtual void OnSpwan();
    virtual void OnDespwan();
    virtual void ResetProperty();    // fresh stats, as strong as the place demands
    virtual void EnterSearchState(); // the fight begins
    void Cry();                      // the hero meets it
    const std::shared_ptr<platform::AnimatorController>& OverrideAnimtor(); // its own, whose clips may be replaced

    // ---- each frame

    void DoUpdate() override;
    virtual void OnMove(); // turns its tracks

    // ---- what the behaviour asks

    virtual bool IsStepAlive() const { return IsAlive(); } // a boss with several lives: the present one
    virtual const std::vector<ActionGroupWrapper>& ActionGroups() const;
    virtual std::optional<platform::Vector3> BackDirection() const { return {}; } // a boss's way while it backs off
    bool CanWalk() const override;
    bool CanTurn() const override;
    bool CanAttack() const override;
    void SetCanBeFreezed(bool on) override;

    // ---- target

    virtual void CheckTarget(); // the nearest one in view; without any, the old one stays
    float ViewRange() const;    // units; in a closed fight all of it
    virtual void ResetTarget();
    void SetSelected(bool flag); // shows that the hero aims at it

    // ---- moving; see enemies/enemy_movement.cpp

    float BaseMoveSpeed() const;                                     // units a second
    void RestoreMoveSpeed();                                         // and stop
    void MoveAt(float speed, platform::Vector3 direction);           // below 0 it goes backwards
    void KeepApart(const std::vector<platform::Ref<Enemy>>& others); // softly, from who stands where it does
    platform::Vector3 InFight(platform::Vector3 place) const;        // or the nearest one within the walls of its fight
    void BackAway();                                                 // slowly, with its face to the target
    void StartNav();
    void StopNav();
    virtual void SetNavTarget();
    virtual void EnterFreeMove();                   // a new step of its wandering
    virtual void CheckFreeMoveTarget(float offset); // keeps the step inside the room, and so far from its walls
    virtual void UpdateFreeMove();
    virtual void ExitFreeMove();
    virtual void RotateToTarget(platform::Vector3 position, float t); // a share of the way; below 0: smoothly

    // ---- attacks

    virtual float GetAttackRange() const;
    virtual void EnterPreState() { SetAttackSignFlag(true); }
    void SetAttackSignFlag(bool flag);   // the warning above its head
    float GetEnemyPreAttackTime() const; // seconds of warning, unless its plan says another time,
    float GetExtraWarningTime() const;   // and what the place adds to it
    virtual void TryToAttack();          // without a plan: its clip begins and ends the attack
    void StartAttackCd();
    void OnAttackReady() override;
    void OnAttackEnd() override;

    // ---- hits and death; see enemies/enemy_damage.cpp

    void TakeDamage(Battle::Damage& damage) override;
    void RecoverHp(int heal) override;
    virtual void OnHurtStateEnter(); // it is pushed back
    void OnHurtReady() override;
    virtual void OnHurtDieState() {} // at the end of each hit
    virtual void OnDieStateEnter();
    virtual void CalcDrop(platform::Vector3 position); // see enemies/enemy_drops.cpp
    void DropInCity(platform::Vector3 position);       // what the city's tables say
    virtual platform::Routine DieDestroy();            // a ragdoll dissolves
    virtual void OnDeathEnd();

    platform::Ref<UIHUD> UIHud(); // null when there is none

protected:
    virtual void ReadConfig(); // all that comes from there; again when it is another one
    void SetLayers(platform::Own<FSM::FSMBase> behaviour, platform::Own<FSM::FSMBase> movement); // and starts them
    bool IsHeldByElement() const;                                                                // frozen or stunned
    void HideArrow();
    void SetBodyEnabled(bool on);      // whether it can be run into and hit
    void LoseHp(int value);            // its shield goes first
    void Vanish();                     // back to the pool
    void FlyBack();                    // the dead, away from who killed them
    virtual void StayInFight();        // its place opens only when all enemies there are gone
    virtual void WatchTarget(bool on); // it keeps its eyes on the target while it wanders

    platform::Ref<EnemyManager> _owner;
    int _mapIndex = -1;                         // its place in the pool when it was made
    const NormalEnemyClip* enemyClip = nullptr; // its sounds, or null
    float freeMoveRoomOffset = 1;               // from the room's walls

private:
    std::optional<std::pair<platform::Vector3, platform::Vector3>> FightBounds() const; // corners; none in the open
    void EndBehaviour();
    void ClearEarlierLife();
    void GiveAffixes();
    void ApplyDifficulty(const EnemyDifficultyCo& row);
    void ResetShield();
    void OnBuffUpdate(const std::any& param);
    void ShowElement(Buff::BuffType type);
    std::shared_ptr<const platform::Material> GetElementMaterial(Battle::DamageAttr attr) const;
    void TouchHero();
    void UpdateArrow();
    void ReleaseHurtPoint();
    int DamageValue(Battle::Damage& damage, platform::Color& color) const;

    platform::Ref<platform::SceneObject> attackSign, selected;       // children, or null
    platform::Ref<platform::Renderer> _track;                        // or null
    std::shared_ptr<platform::AnimatorController> _overrideAnimator; // null until it is asked for
    platform::Ref<UIHUD> _uiHud;
};

} // namespace Tessar
