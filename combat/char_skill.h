#pragma once
// The hero's active skills, on the two skill buttons.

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

class CharSkillBase : public platform::Tracked {
public:
    CharSkillBase(int id, UnitSkillManager& owner);

    int SkillId;
    int SkillIndex = 0; // its button, 0 or 1
    Tessar::CDTimer CDTimer{1};

    virtual void ResetSkill(); // ready at once
    virtual bool CanUse() const { return !CDTimer.IsCD(); }
    virtual void UseSkill();
    virtual void DoUpdate();   // once per frame
    std::shared_ptr<const platform::Sprite> GetSkillIcon() const;

protected:
    std::shared_ptr<const CharSkillConfigBase> _baseConfig;
    UnitSkillManager& _onwer; // which owns this skill
};

class CharSkillRoll : public CharSkillBase {
public:
    CharSkillRoll(int id, UnitSkillManager& owner);
    void UseSkill() override;
    void DoUpdate() override;

private:
    std::shared_ptr<const CharSkillConfigRoll> _skillRollCfg;
    float _preMoveSpeed = 0;
    float _rollTimer = 0; // seconds that a roll takes
    float _rollTime = 0;  // and since it began
    bool _forceQuite = false, _isInSkilling = false;
};

class CharSkillBullet : public CharSkillBase {
public:
    CharSkillBullet(int id, UnitSkillManager& owner);
    void UseSkill() override;

private:
    std::shared_ptr<const CharSkillConfigBullet> _skillbulletCfg;
    platform::Ref<BulletCurveBase> _skillBullet;
};

class CharSkillSummon : public CharSkillBase {
public:
    CharSkillSummon(int id, UnitSkillManager& owner);
    void UseSkill() override;

private:
    std::shared_ptr<const CharSkillConfigSummon> _skillSummonCfg;
    int _skillIndex = 1; // counts the casts
};

} // namespace Tessar
