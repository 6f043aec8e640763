#pragma once

#include "enemies/enemy.h"

namespace platform {
struct Template;
}

namespace Tessar {

struct BossConfig;
struct EnemyDieConfig;
enum class RotateAxis;

// What else a boss has for one life.
struct BossLife {
    bool backAction = false;            // he backs off
    platform::Vector3 backDirection{0}; // and that is where to
    bool Sensitize = false;             // his fight has begun: hits count

protected:
    bool _outRoom = false;   // he was found outside of his room, and will be put back
    float _outRoomTimer = 0; // seconds since then
    bool _ended = false;     // his death has led to its end
    bool _looted = false;    // he has left his loot
};

// What every boss does: nothing can hurt him before his fight begins, his hits fill the bar of the main screen, parts
// of him may turn to the hero by themselves, and his death ends the fight of his room, arena or training.
// He is never used again. His body stays, unless a death model takes its place.
class Boss_Common : public Enemy, public BossLife {
public:
    explicit Boss_Common(int id) : Enemy(id) {}

    bool hasDropEg = false; // he has dropped the energy that comes once in a fight

    // Only tests ask for it yet.
    const std::shared_ptr<const BossConfig>& GetBossData() const { return _bossCfg; }

    void InitComponents() override;
    void InitFSM() override;
    void OnSpwan() override;
    void OnDespwan() override;
    void EnterSearchState() override;

    const std::vector<ActionGroupWrapper>& ActionGroups() const override;
    std::optional<platform::Vector3> BackDirection() const override;
    void UpdateFreeMove() override;
    void RotateToTarget(platform::Vector3 position, float t) override;
    virtual void RandomAttackInterval(); // until the next attack

    void TakeDamage(Battle::Damage& damage) override;
    virtual void OnHpChange(float oldHp, float newHp); // at the end of each hit
    void OnDieStateEnter() override;
    void CalcDrop(platform::Vector3 position) override; // as he falls; see enemies/bosses/boss_drops.cpp
    platform::Routine DieDestroy() override;
    void OnDeathEnd() override;

    // The hero waits while a boss is announced. `fight` begins it, unless `place` is gone by then; null for anywhere.
    static void Announce(platform::Ref<platform::SceneObject> place, platform::Action fight);
    static void PlayMusicAfterFight(); // one has fallen: nothing while another fights on

protected:
    void ReadConfig() override;
    int StepHp() const;                                       // hit points at which his next phase begins
    virtual int LeastHp() const;                              // no hit leaves him less
    virtual int EnergyHp() const { return HpMax() / 2; }      // the energy comes when he has no more than this
    virtual platform::Ref<platform::Transform> Place() const; // what his remains belong to; null for the scene itself
    void EndWithModel(const platform::Template& model); // it takes his place, and the fight is over when it has played

private:
    struct BossRotateNode {
        float rotateOffset; // degrees
        Tessar::RotateAxis RotateAxis;
        std::vector<platform::Ref<platform::Transform>> nodes;
    };

    void StayInFight() override;
    void SwapModel(const EnemyDieConfig& config);
    void FinishModel();
    void Beaten(); // his fall is over
    void GoOn();   // with the story, or the way out of the arena

    std::shared_ptr<const BossConfig> _bossCfg; // never null once he was initialised
    std::vector<BossRotateNode> _rotateNodes;   // parts that turn to the target, instead of his whole body
};

} // namespace Tessar
