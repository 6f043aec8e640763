#pragma once
// Triggered skills that change the fight around a hit. Rates and chances are fractions.

#include "combat/skills/skill.h"

namespace Tessar::Skill {

// A critical hit lets the bullet fly on through further enemies, who take less and less.
class Skill_ThroughSupport : public Skill {
public:
    int damageReducePct = 0; // for each enemy passed
    void Init() override;
    void Release() override;
};

// A buff for as long as the weapon in hand shoots bullets.
class Skill_ScatterSupport : public Skill {
public:
    void OnStart() override;
    void Release() override;
    void OnRemoved() override;

private:
    void Give(platform::Ref<Unit> unit);
};

// Energy from hits.
class Skill_EpAbsorb : public Skill {
public:
    float rate = 0;
    int ep = 0;
    std::shared_ptr<const platform::Template> effPref;
    void Init() override;
    void Release() override;
};

// Kills and broken props drop energy.
class Skill_Crystal : public Skill {
public:
    float rate = 0;
    int minEp = 0, maxEp = 0;
    void Init() override;
    void Release() override;
};

// Energy for hits that the shield took.
class Skill_ShieldToEp : public Skill {
public:
    int ep = 0;
    void Init() override;
    void Release() override;
};

// Critical kills may drop hit points.
class Skill_KillDropHpRate : public Skill {
public:
    float _extCd = 0, _lastSkillTimer = 0; // seconds between drops; game time of the last one
    void Init() override;
    void Release() override;
    bool CanUseSkill() const;
    void UseSkill();
};

// Removes the enemies' bullets and strikes all enemies with one of several elements.
class Skill_Cleaner : public Skill {
public:
    std::vector<platform::Own<Skill>> skills;
    void Init() override;
    void OnStart() override;
    void Release() override;
};

// Removes the enemies' bullets and turns them into energy.
class Skill_CleanerEx : public Skill {
public:
    float bulletEpRate = 0;
    void Init() override;
    void Release() override;
};

// The shield strikes back at all around it.
class Skill_ExplodeClearCloseBullet : public Skill {
public:
    float range = 0, damageRate = 0;
    int effectId = 0;
    void Init() override;
    void Release() override;
};

// An unhurt pet takes a hit in the hero's place.
class Skill_PetProtect : public Skill {
public:
    std::shared_ptr<const BuffGroupConfig> _buff;
    void Init() override;
    void Release() override;
};

class Skill_Damage : public Skill {
public:
    int dmgValue = 0;
    void Init() override;
    void Release() override;
};

class Skill_GenBuffGroup : public Skill {
public:
    void Release() override;
};

class Skill_GenMagicCircle : public Skill {
public:
    std::shared_ptr<const MagicCircleConfig> magicCircleCfg;
    void Init() override;
    void Release() override;
};

class Skill_GenBulletCurve : public Skill {
public:
    std::shared_ptr<const platform::Template> bulletCurve; // the affix's own, as its strength follows from the level
    bool isolated = false;
    void Init() override;
    void Release() override;
};

} // namespace Tessar::Skill
