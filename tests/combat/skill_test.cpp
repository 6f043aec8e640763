/*
 * Fires single skills of the hero at target units and checks the hits, buffs, traps and bullet
 * data that come of it. A test fills a configuration, has the factory build the skill and hang it
 * on the hero, then raises the bullet-hit trigger with the fixture's shared damage record and a
 * target. The trigger hurts nobody by itself, so whatever stands in a target's hits was dealt by a
 * skill. The last two tests go round parts of these helpers, to count releases and to follow one
 * bullet through several enemies.
 */
#include <gmock/gmock.h>

#include "combat/bullets/bullet.h"
#include "combat/skills/skill.h"
#include "enemies/traps/trap.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/event_dispatcher.h"
#include "platform/core/time.h"

#include "tests/support/fight.h"

namespace Tessar::Skill {
namespace {

using Buff::BuffType;
using testing::ElementsAre;

struct SkillTest : Fight {
    static std::shared_ptr<SkillConfig> Config(SkillType type, std::vector<std::string> params) {
        auto config = std::make_shared<SkillConfig>();
        config->id = 7;
        config->type = type;
        // Has to be the moment that Hit raises. A skill stays quiet at other moments, as the
        // cooldown test shows with KillUnit.
        config->TriggerSkillType = TriggerSkillType::BulletHit;
        config->paramStrings = std::move(params);
        return config;
    }
    static platform::AssetRef<BuffGroupConfig> Group(BuffType type, std::vector<std::string> params = {}) {
        return std::shared_ptr<const BuffGroupConfig>(OneBuff(type, std::move(params), 5));
    }
    // The factory leaves the skill without an owner, so source and level are set here, before the
    // first trigger.
    Skill& Attach(std::shared_ptr<SkillConfig> config) {
        hero->Skills.push_back(SkillFactory::CreateSkill(config));
        hero->Skills.back()->source = hero.get();
        hero->Skills.back()->level = 1;
        return *hero->Skills.back();
    }
    void Hit(platform::Ref<Target> target) {
        hero->TriggerSkill(TriggerSkillType::BulletHit, {.hit = &damage, .unit = target});
    }
    // One record serves all hits of a test. Fill it before calling Hit, which passes its address
    // and not a copy.
    Battle::Damage damage;
};

// The first hit marks, the second explodes, and that spreads the mark.
TEST_F(SkillTest, FireSpreads) {
    auto config = Config(SkillType::FireFlag, {"50", "3", "100", "100", "100"});
    config->RelationBuffs = {Group(BuffType::ST_FireFlag)};
    Attach(config);
    // The two neighbours stand on either side of the radius of 3: exactly 3 away still counts, 3.1
    // does not.
    auto hit = AddTarget({}), near = AddTarget({3, 0, 0}), far = AddTarget({3.1f, 0, 0});
    damage.AddOne(20, Battle::DamageAttr::None).AddStore(8, Battle::DamageAttr::None);
    Hit(hit);
    EXPECT_TRUE(hit->buffMgr->HasBuffType(BuffType::ST_FireFlag));
    EXPECT_TRUE(hit->hits.empty());
    Hit(hit);
    EXPECT_THAT(hit->hits, ElementsAre(12)); // half of 20 + 8 / 2
    EXPECT_THAT(near->hits, ElementsAre(12));
    EXPECT_TRUE(far->hits.empty());
    EXPECT_EQ(near->elements.at(0), Battle::DamageAttr::Fire);
    EXPECT_FALSE(hit->buffMgr->HasBuffType(BuffType::ST_FireFlag));
    EXPECT_TRUE(near->buffMgr->HasBuffType(BuffType::ST_FireFlag));

    // near carries the mark that has just spread to it, so this hit would set off a second
    // explosion if the resistance didn't stop it.
    Buff::BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_ResistFire, {}), nullptr, {near});
    Hit(near);
    EXPECT_EQ(near->hits.size(), 1u) << "it resists";
}

TEST_F(SkillTest, AMissingBuffGroupIsToldOf) {
    // RelationBuffs stays empty on purpose: the skill has no mark to give and must log that
    // instead of failing silently.
    Attach(Config(SkillType::FireFlag, {"50", "3", "100", "100", "100"}));
    Hit(AddTarget({}));
    EXPECT_TRUE(log.HasError("buff group"));
}

TEST_F(SkillTest, IceSlowsThenFreezesThenShatters) {
    auto config = Config(SkillType::Ice, {"100", "200", "3", "100", "100", "0"});
    config->RelationBuffs = {Group(BuffType::ST_IceSpdDown, {"40"}), Group(BuffType::ST_IceFreeze)};
    Attach(config);
    auto hit = AddTarget({}), near = AddTarget({0, 0, 2}), warm = AddTarget({0, 0, 9});
    warm->SetCanBeFreezed(false);
    damage.AddOne(10, Battle::DamageAttr::Ice);
    Hit(hit);
    EXPECT_TRUE(hit->buffMgr->HasBuffType(BuffType::ST_IceSpdDown));
    Hit(hit);
    EXPECT_FALSE(hit->buffMgr->HasBuffType(BuffType::ST_IceSpdDown));
    EXPECT_TRUE(hit->buffMgr->HasBuffType(BuffType::ST_IceFreeze));
    bool isTold = false;
    // Listening starts only once the target is frozen. An update from the slowing or the freezing
    // can't set the flag, so it has to come from the third hit.
    hit->eventDispatcher->Add(Event::EventType::BuffUpdate, [&](const std::any&) { isTold = true; });
    Hit(hit);
    EXPECT_FALSE(hit->buffMgr->HasBuffType(BuffType::ST_IceFreeze));
    EXPECT_TRUE(isTold) << "its animator stands still until then";
    // The shattering deals 200 percent of the 10 to the frozen target and 100 percent to its
    // neighbour.
    EXPECT_THAT(hit->hits, ElementsAre(20));
    EXPECT_THAT(near->hits, ElementsAre(10));
    // Five hits and not three: slow, freeze, shatter, slow, freeze would leave an ordinary enemy
    // frozen at the end, while after three it would be free again anyway.
    for (int i = 0; i < 5; ++i) Hit(warm);
    EXPECT_FALSE(warm->buffMgr->HasBuffType(BuffType::ST_IceFreeze));
}

TEST_F(SkillTest, LightningReachesAllAround) {
    auto config = Config(SkillType::Lightning, {"2", "100", "50", "0"});
    config->RelationBuffs = {Group(BuffType::ST_LightningStun)};
    Attach(config);
    auto hit = AddTarget({}), near = AddTarget({2, 0, 0}), far = AddTarget({2.1f, 0, 0});
    // This keeps off the stun as well as the freezing, but not the damage: near is hit for 6 like
    // the struck enemy.
    near->SetCanBeFreezed(false);
    damage.AddOne(11, Battle::DamageAttr::None);
    Hit(hit);
    EXPECT_THAT(hit->hits, ElementsAre(6)); // 5.5
    EXPECT_THAT(near->hits, ElementsAre(6));
    EXPECT_TRUE(far->hits.empty());
    EXPECT_TRUE(hit->buffMgr->HasBuffType(BuffType::ST_LightningStun));
    EXPECT_FALSE(near->buffMgr->HasBuffType(BuffType::ST_LightningStun));
}

// Each trap has its own strength, whatever the configuration that they share says.
TEST_F(SkillTest, PoisonLaysATrapBelowTheEnemy) {
    world.Write("Assets/Res/Prefabs/Trap/Trap_1.prefab", R"({"scale": [2, 1, 2], "TrapDef": {"trapId": 1}})");
    world.Write("Assets/Res/Prefabs/Config/Trap/1.asset", R"({"class": "TrapConfig", "trapId": 1, "attack": 1,
        "buffGroup": {"buffs": [{"type": "ST_PoisonAmplifyDamage", "params_value": ["5"]}]}})");
    Attach(Config(SkillType::PoisonTrap, {"1", "1.5", "0.3", "100", "7"}));
    Attach(Config(SkillType::PoisonTrap, {"1", "1", "0.456", "100", "8"}));
    // Differs from the two above in the 0 in fourth place, and lays no trap. That is why two traps
    // are expected from three skills.
    Attach(Config(SkillType::PoisonTrap, {"1", "1", "1", "0", "9"}));
    Hit(AddTarget({4, 0, 6}));
    auto& traps = TrapManager::Instance().traps;
    ASSERT_EQ(traps.size(), 2u);
    EXPECT_EQ(traps[0]->transform()->position(), platform::Vector3(4, 0, 6));
    // The prefab's own scale is multiplied, not replaced: (2, 1, 2) times 1.5.
    EXPECT_EQ(traps[0]->transform()->localScale(), platform::Vector3(3, 1.5f, 3));
    std::vector<std::pair<int, std::string>> strengths;
    for (auto& trap : traps)
        strengths.emplace_back(trap->propertyMgr->UnitProperty.atk, trap->cfgData->buffGroup->buffs[0].params_value[0]);
    // The attack comes from the last parameter and the poison from the third, as a whole
    // percentage: 0.3 gives 30, and 0.456 gives 45.6, rounded to 46. The asset's own 1 and 5 must
    // not show through, nor may the second trap change the first.
    EXPECT_THAT(strengths, ElementsAre(std::pair(7, "30"), std::pair(8, "46")));
}

TEST_F(SkillTest, ElementsHurtMoreOnceForEachAttack) {
    Attach(Config(SkillType::ElementEasyHurt, {"150"}));
    auto target = AddTarget({});
    // Both hits below carry this id and so count as one attack, which hurts once.
    damage.attackId = 3;
    damage.NatureDamageProperty.atk_fire = 10;
    damage.NatureDamageProperty.crit_fire = 0.2f;
    damage.NatureDamageProperty.atk_ice = 5;
    damage.DamageProperty.readyTime = 0.5f;
    Buff::BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_FireFlag, {}), nullptr, {target});
    Hit(target);
    Hit(target);
    // Fire is 10 * 1.2 for its critical chance * 1.5 for the ready time = 18; ice is 5 * 1.5 =
    // 7.5. Rounding comes before the sum: (18 + 8) * 1.5 = 39.
    EXPECT_THAT(target->hits, ElementsAre(39)); // 18 for fire and 8 (7.5) for ice, one and a half times
    // After this long the attack id is no longer remembered, and the same id hurts again.
    world.Frame(31);
    Hit(target);
    EXPECT_EQ(target->hits.size(), 2u);
}

TEST_F(SkillTest, CooldownsAreTheHerosOnlyAndSharedByEqualSkills) {
    struct Counting : Skill {
        int releases = 0;
        void Release() override {
            ++releases;
            // Thrown after counting, to show that a failing skill still starts its cooldown,
            // doesn't keep the other units' skills from running, and is logged with its
            // configuration's id, 7.
            throw std::runtime_error("trouble");
        }
    };
    auto config = Config(SkillType::None, {});
    config->skillCD = 10;
    auto target = AddTarget({});
    std::vector<Counting*> skills;
    // The casts give the list a single element type. The hero gets two skills with the same
    // configuration, the target one.
    for (Unit* unit :
         {static_cast<Unit*>(hero.get()), static_cast<Unit*>(hero.get()), static_cast<Unit*>(target.get())}) {
        auto skill = platform::Make<Counting>();
        skill->skillCfg = config;
        skills.push_back(skill.get());
        unit->Skills.push_back(std::move(skill));
    }
    // The triggers fall at 0, 9.9 and 10.1 against a cooldown of 10. The hero's first skill runs
    // at the first and last of them, his second finds the shared cooldown taken, and the target's
    // runs all three times.
    for (float wait : {0.0f, 9.9f, 0.2f}) {
        if (wait > 0) world.Frame(wait);
        hero->TriggerSkill(TriggerSkillType::BulletHit, {});
        target->TriggerSkill(TriggerSkillType::BulletHit, {});
        target->TriggerSkill(TriggerSkillType::KillUnit, {});
    }
    EXPECT_EQ(skills[0]->releases, 2);
    EXPECT_EQ(skills[1]->releases, 0);
    EXPECT_EQ(skills[2]->releases, 3);
    EXPECT_TRUE(log.HasError("7组件使用过程中发生错误"));
}

// The hit that lets the bullet pass counts in full; then each further enemy takes less. A worse part changes nothing.
TEST_F(SkillTest, CriticalBulletsPassAndWeaken) {
    Attach(Config(SkillType::ThroughSupport, {"-60"}));
    Attach(Config(SkillType::ThroughSupport, {"-40"}));
    auto bullet = platform::SceneObject::Create("bullet")->AddComponent<Bullet>();
    std::vector<int> values;
    for (bool critical : {false, true, false, false, false}) {
        // A fresh record for each enemy, so the weakening has to be remembered outside the damage
        // itself.
        Battle::Damage hit;
        hit.AddOne(10, Battle::DamageAttr::None).AddStore(20, Battle::DamageAttr::None);
        hit.is_crit_fire = critical;
        hero->TriggerSkill(TriggerSkillType::BulletHit, {.hit = &hit, .bullet = bullet});
        values.push_back(hit.damages[0].value);
        EXPECT_EQ(hit.damages[1].store_value, 2 * values.back());
        EXPECT_EQ(bullet->data.isThroughChar, values.size() > 1) << "from the critical hit on";
    }
    EXPECT_TRUE(bullet->data.isThroughChar);
    // Of the two parts -40 wins. From the critical hit on, the share falls by 40 points per enemy:
    // 100, 60, 20 percent, and then 0 instead of -20. With -60 the third value would be 4.
    EXPECT_THAT(values, ElementsAre(10, 10, 6, 2, 0));
}

} // namespace
} // namespace Tessar::Skill
