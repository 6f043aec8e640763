/*
 * Handles what triggered skills share: whom they act for, whom they aim at, how they are set off
 * and how their effect is shown. ReleaseAt stores the moment and calls the virtual Release, where
 * the kinds read it. Targets and effects both start from GetSourceUnit, so without a source unit
 * no new targets are found and nothing is shown. Building a skill assigns its configuration before
 * Init, and SkillLimitManager remembers when an attack first set off a kind of skill.
 */
#include "combat/skills/skill.h"

#include "app/data/affix_config.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/effects/affix.h"
#include "combat/skills/skill_parts.h"
#include "combat/weapons/part.h"
#include "combat/weapons/weapon_base.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/debugger.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "units/player.h"

namespace Tessar::Skill {

namespace {

bool WithinRange(const Unit& from, const Unit& to, float range) {
    return platform::Distance(from.transform()->position(), to.transform()->position()) <= range;
}

} // namespace

// An affix acts for its target and a part for the owner of its weapon. Any other source must
// itself be a unit; a skill as source gives null.
platform::Ref<Unit> Skill::GetSourceUnit() const {
    if (auto affix = platform::RefCast<Battle::Affix::Affix>(source)) return affix->target;
    if (auto part = platform::RefCast<Part>(source)) return part->Owner ? part->Owner->owner : nullptr;
    return platform::RefCast<Unit>(source);
}

// Skills of an affix leave before the list is cleared, so their targets stay as they were.
void Skill::SelectTargets() {
    if (platform::RefCast<Battle::Affix::Affix>(source)) return;
    auto owner = GetSourceUnit();
    if (!owner) return;
    targets.clear();
    auto hero = GameContext::hero;
    bool ownerIsHero = hero == owner;
    auto addEnemies = [&] {
        if (!EnemyManager::Exist()) return;
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemies())
            if (WithinRange(*owner, *enemy, skillCfg->range)) targets.emplace_back(enemy);
    };
    auto addHero = [&] {
        if (hero && WithinRange(*owner, *hero, skillCfg->range)) targets.emplace_back(hero);
    };
    switch (skillCfg->targetType) {
    case SkillTargetType::None: break;
    case SkillTargetType::Self: targets.push_back(owner); break;
    case SkillTargetType::RangeAll:
        addEnemies();
        addHero();
        break;
    // Sides are seen from the owner: the hero's enemies are those of EnemyManager, while for any
    // other owner the hero is the enemy.
    case SkillTargetType::RangeEnemy: ownerIsHero ? addEnemies() : addHero(); break;
    case SkillTargetType::RangeFriend: ownerIsHero ? addHero() : addEnemies(); break;
    }
}

void Skill::Release() { ShowEffect(skillCfg->skillEffect); }

void Skill::ReleaseAt(const SkillMoment& at) {
    struct Restore { // a skill may set itself off again
        SkillMoment& moment;
        // Holds the outer moment while a nested call runs. If moment A sets off B, A is back once
        // B's Release ends, even by an exception.
        SkillMoment before;
        ~Restore() { moment = before; }
    } restore{moment, std::exchange(moment, at)};
    Release();
}

void Skill::ShowEffect(const std::shared_ptr<const platform::Template>& effPref) {
    auto unit = GetSourceUnit();
    if (!unit || !unit->transform()) return;
    auto effect = ShowBriefly(effPref, unit->transform()->position() + platform::Up * 0.5f);
    if (effect && skillCfg->isFollowing) effect->place().SetParent(unit->transform());
}

platform::Own<Skill> SkillFactory::CreateSkill(std::shared_ptr<const SkillConfig> config) {
    if (!config) return nullptr;
    auto skill = MakeElementSkill(config->type);
    if (!skill) skill = MakeSupportSkill(config->type);
    if (!skill) skill = platform::Make<Skill>();
    skill->skillCfg = std::move(config);
    skill->Init();
    return skill;
}

platform::Own<Skill> SkillFactory::CreateSkill(int skillId) {
    auto path = fmt::format("Prefabs/Config/Skill/{}.asset", skillId);
    auto config = ResourceManager::Instance().SyncLoad<SkillConfig>(path, 0, true);
    if (!config) utils::Debugger::LogError("{0}资源不存在", path);
    return CreateSkill(config);
}

// emplace doesn't overwrite, so repeats fail and don't prolong the memory. An attack first seen at
// 10 s is refused at 12 s, but counts as new at 41 s, since 10 + 30 < 41.
bool SkillLimitManager::Check(SkillType type, uint32_t attackId) {
    float now = platform::time::SinceStart();
    ClearOld(now);
    return _times[type].emplace(attackId, now).second;
}

void SkillLimitManager::ClearOld(float time) {
    for (auto& [type, uses] : _times) std::erase_if(uses, [&](auto& use) { return use.second + Memory < time; });
}

} // namespace Tessar::Skill
