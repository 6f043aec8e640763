#pragma once
// The hero's active skills. The unit's skill manager makes them by id, ticks them and runs the actions that they set.

#include <memory>

#include "foundation/cd_timer.h"
#include "platform/core/ref.h"

struct CharSkillConfigBase;
struct CharSkillConfigBullet;
struct CharSkillConfigRoll;

namespace platform {
struct Sprite;
}

namespace Tessar {

class BulletCurveBase;
class UnitSkillManager;
struct CharSkillConfigSummon;

// Some of it has no caller yet.
class CharSkillBase : public platform::Tracked {
public:
    CharSkillBase(int id, UnitSkillManager& owner, std::shared_ptr<const CharSkillConfigBase> config);

    int SkillId;
    int SkillIndex = 0; // of its button, 0 or 1
    Tessar::CDTimer CDTimer{1};

    bool HasConfig() const { return _baseConfig != nullptr; } // without one it can't be used
    virtual void ResetSkill();                                // ready at once
    virtual bool CanUse() const { return !CDTimer.IsCD(); }
    virtual void UseSkill();
    virtual void DoUpdate();
    std::shared_ptr<const platform::Sprite> GetSkillIcon() const;

protected:
    void Prepare(); // the unit stands still and winds up
    void WalkAgain();

    std::shared_ptr<const CharSkillConfigBase> _baseConfig;
    UnitSkillManager& _onwer; // owns this skill

private:
    float Cooldown() const;
    void ShowMask(bool show);
    bool _masked = true; // its button shows a cooldown, as far as known
};

// A dodge roll.
class CharSkillRoll : public CharSkillBase {
public:
    CharSkillRoll(int id, UnitSkillManager& owner);
    void UseSkill() override;
    void DoUpdate() override;

private:
    void Enter();
    void Exit();

    std::shared_ptr<const CharSkillConfigRoll> _skillRollCfg;
    float _preMoveSpeed = 0;  // the unit's speed before the roll
    float _rollTimer = 0;     // seconds that the roll takes
    float _rollTime = 0;      // and has taken
    bool _forceQuite = false; // ended by time, as its animation never did
    bool _isInSkilling = false;
};

// A special volley.
class CharSkillBullet : public CharSkillBase {
public:
    CharSkillBullet(int id, UnitSkillManager& owner);
    ~CharSkillBullet() override;
    void UseSkill() override;

private:
    void Shoot();

    std::shared_ptr<const CharSkillConfigBullet> _skillbulletCfg;
    platform::Ref<BulletCurveBase> _skillBullet;
};

// Pets, in place of those that it called before.
class CharSkillSummon : public CharSkillBase {
public:
    CharSkillSummon(int id, UnitSkillManager& owner);
    void UseSkill() override;

private:
    void Summon();

    std::shared_ptr<const CharSkillConfigSummon> _skillSummonCfg;
    int _skillIndex = 1; // counts the uses, which the pets are known by
};

} // namespace Tessar
