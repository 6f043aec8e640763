#pragma once
// What the elements do to an enemy that was hit. Rates and chances are fractions.

#include "combat/skills/skill.h"
#include "platform/core/math.h"

namespace Tessar::Skill {

// Marks an enemy with fire; a later hit makes the mark explode, which spreads it.
class Skill_FireFlag : public Skill {
public:
    float explodeDamageRate = 0, explodeRange = 0, fireFlagRate = 0, explodeDamageProbability = 0, explodeDamageCritRate = 0;
    std::shared_ptr<const platform::Template> explodePref;
    void Init() override;
    void Release() override;

private:
    void Explode(Battle::Damage& damage, Unit& target);
    void HitDecorates(platform::Vector3 centre, int force);
};

// Slows, then freezes, then shatters.
class Skill_Ice : public Skill {
public:
    float _freezeCrackRate = 0, _freezeCrit = 0, explodeRange = 0, spdDownRate = 0, _freezeRate = 0, damageCritRate = 0;
    std::shared_ptr<const platform::Template> explodePref;
    void Init() override;
    void Release() override;

private:
    void Freeze(Unit& target);
    void Shatter(Battle::Damage& damage, Unit& target);
};

// Stuns the enemy and those around it.
class Skill_Lightning : public Skill {
public:
    float _range = 0, stunRate = 0, _dmgRate = 0, _dmgCritRate = 0;
    void Init() override;
    void Release() override;
    static void CreateLightningLine(platform::Vector3 srcPos, platform::Vector3 dstPos);
};

// Hurts enemies more that are under an element already; once for each attack.
class Skill_ElementEasyHurt : public Skill {
public:
    float damageRate = 0;
    void Init() override;
    void Release() override;
};

// Leaves a poisonous trap below the enemy.
class Skill_Trap : public Skill {
public:
    int _trapId = 0, _trapDirectDamage = 0;
    float _trapScale = 0, _trapDmgRate = 0, _trapRate = 0;
    void Init() override;
    void Release() override;
};

} // namespace Tessar::Skill
