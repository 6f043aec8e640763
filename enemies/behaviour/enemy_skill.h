#pragma once
// Attacks of enemies that are more than a blow or a shot. An action of a plan names the kind (see ActionGroupConfig);
// each action has a skill object of its own, which is made at its first use and kept for all lives of the enemy.

#include <memory>
#include <vector>

#include "enemies/enemy_types.h"
#include "platform/core/ref.h"

namespace Tessar {
class Enemy;
struct SingleAction;
} // namespace Tessar

namespace Tessar::Skill::Enemy {

class EnemySkill : public platform::Tracked {
public:
    platform::Ref<Tessar::Enemy> Owner;
    std::shared_ptr<const SingleAction> Config;
    bool Running = false; // from its start to its stop within the attack

    virtual void Init() {}
    // During the warning.
    virtual void OnPreEnter() {}
    virtual void OnPreStay() {}
    virtual void OnPreExit() {}
    // During the attack.
    virtual void OnEnter() {}
    virtual void OnStay() {}
    virtual void OnExit() {}
    virtual void OnAllExit() {} // the attack has ended, maybe before this one began

    void Stop(); // unless it has stopped already

protected:
    // Whether a moment of the skill is reached in this frame, as its timer moves on.
    static bool Passes(float moment, float before, float now) { return before < moment && now >= moment; }
};

class SkillCtrl {
public:
    explicit SkillCtrl(platform::Ref<Tessar::Enemy> owner) : Owner(owner) {}

    platform::Ref<Tessar::Enemy> Owner;
    std::vector<platform::Own<EnemySkill>> Skills; // in the order of their making

    platform::Ref<EnemySkill> GetSkill(const SingleAction& skillActionConfig) const; // of that very action, or null
    platform::Ref<EnemySkill> AddSkill(std::shared_ptr<const SingleAction> skillActionConfig); // null: no such kind
    platform::Ref<EnemySkill> GetOrAddSkill(std::shared_ptr<const SingleAction> skillActionConfig);
    std::vector<platform::Ref<EnemySkill>> Snapshot() const;
    void EndAll(); // with the attack, or with the enemy
    void Clear() { Skills.clear(); }
};

} // namespace Tessar::Skill::Enemy
