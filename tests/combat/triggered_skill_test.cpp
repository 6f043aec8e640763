// The triggered skills of the game's parts, in fights with real enemies.

#include "app/data/pet_config.h"
#include "combat/bullets/strike.h"
#include "combat/skills/skill.h"
#include "dungeon/decorate.h"
#include "dungeon/drop_manager.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "enemies/traps/trap_manager.h"
#include "tests/support/in_the_hall.h"

namespace Tessar {
namespace {

using Buff::BuffType;
using platform::Ref;
using platform::Vector3;

struct TriggeredSkillTest : InTheHall {
    // Builds the skill from the game's own configuration. The owner is set before OnStart, which
    // may already use it. Skills pile up until a test clears the list.
    void Learn(int skillId) {
        hero->Skills.push_back(Skill::SkillFactory::CreateSkill(skillId));
        hero->Skills.back()->source = hero;
        hero->Skills.back()->OnStart();
    }
    Ref<Enemy> Spawn(Vector3 offset) {
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, hero->transform()->position() + offset, nullptr,
                                                                 OpenCity::EnemyBorthType::Direct);
        Frame(); // it is there now
        // Set after the frame in which the enemy appears, so that its own start can't overwrite
        // it. It is meant to survive long series of shots.
        enemy->propertyMgr->UnitProperty.hp = 99999;
        return enemy;
    }
    // As a shot of his does.
    void Shoot(Ref<Enemy> enemy) {
        // Makes and delivers the damage directly, without a bullet that would have to fly and
        // could miss.
        auto hit = Strike::MakeDamage(hero->DamageProperty(), hero->NatureDamageProperty(), hero);
        Strike::HitUnit(hit, *enemy);
    }
    // For effects that come by chance. No frame passes between the shots, so buffs don't run out
    // and cooldowns don't end meanwhile. The 99999 points from Spawn last for 400 shots of up to
    // 249 each. The condition is asked once more at the end, so that the last shot counts, too.
    bool ShootUntil(Ref<Enemy> enemy, const std::function<bool()>& reached) {
        for (int shot = 0; shot < 400 && !reached(); ++shot) Shoot(enemy);
        return reached();
    }
    void Kill(Ref<Enemy> enemy) {
        // With one point left the next shot kills, and it still goes through the usual path with
        // all its triggers.
        enemy->propertyMgr->UnitProperty.hp = 1;
        Shoot(enemy);
    }
    bool Has(Ref<Unit> unit, BuffType type) { return unit->buffMgr->HasBuffType(type); }
};

TEST_F(TriggeredSkillTest, HitsCarryTheirElements) {
    // The stages stand in the order in which they come about: ice has to slow before it can
    // freeze.
    struct {
        int skill;
        std::vector<BuffType> stages;
    } elements[] = {{1001, {BuffType::ST_FireFlag}},
                    {1002, {BuffType::ST_IceSpdDown, BuffType::ST_IceFreeze}},
                    {1004, {BuffType::ST_LightningStun}}};
    for (auto& element : elements) {
        SCOPED_TRACE(element.skill);
        Learn(element.skill);
        auto enemy = Spawn({4, 0, 0}), neighbour = Spawn({5, 0, 0});
        for (auto stage : element.stages) EXPECT_TRUE(ShootUntil(enemy, [&] { return Has(enemy, stage); }));
        // The neighbour is never shot at itself, so whatever it loses came from the skill's
        // spreading.
        EXPECT_TRUE(ShootUntil(enemy, [&] { return Hp(*neighbour) < 99999; })) << "it spreads";
        // A skill or an enemy left over could hurt the next neighbour and make the next element
        // pass for the wrong reason.
        hero->Skills.clear();
        EnemyManager::Instance().ClearAllEnemies();
        Seconds(2.5f);
    }
}

TEST_F(TriggeredSkillTest, HitsLeavePoolsAndGiveEnergy) {
    Learn(1003);
    Learn(1009);
    auto enemy = Spawn({4, 0, 0});
    Stats().ep = 10;
    // Both effects depend on chance, so each gets its own series of shots at the same enemy.
    EXPECT_TRUE(ShootUntil(enemy, [&] { return !TrapManager::Instance().traps.empty(); }));
    EXPECT_TRUE(ShootUntil(enemy, [&] { return Stats().ep > 10; }));
    EXPECT_TRUE([&] {
        // Here time has to pass, since the pool works on what stands in it. The buff is looked for
        // before each frame, at most 90 times.
        for (int frame = 0; frame < 90; ++frame, Frame())
            if (Has(enemy, BuffType::ST_PoisonAmplifyDamage)) return true;
        return false;
    }()) << "the pool poisons it";
}

TEST_F(TriggeredSkillTest, EachKillCountsOnce) {
    struct Count : Skill::Skill {
        // Points to the test's counter, because the hero's list takes over the skills and both of
        // them add to the same sum.
        int* kills = nullptr;
        void Release() override { ++*kills; }
    };
    int kills = 0;
    // One counter for each of the two moments that a kill raises, so a kill adds exactly 2.
    for (auto moment : {TriggerSkillType::KillPost, TriggerSkillType::KillUnit}) {
        auto config = std::make_shared<SkillConfig>();
        config->TriggerSkillType = moment;
        auto count = platform::Make<Count>();
        count->skillCfg = config;
        count->kills = &kills;
        hero->Skills.push_back(std::move(count));
    }
    Learn(1001); // its blast hits again within the hit that sets it off
    Learn(1017);
    for (int enemies = 1; enemies <= 5; ++enemies) {
        auto enemy = Spawn({4, 0, 0});
        // The enemy must carry the mark first: then the killing shot sets off the blast, and the
        // enemy is hit again while it is dying.
        EXPECT_TRUE(ShootUntil(enemy, [&] { return Has(enemy, BuffType::ST_FireFlag); }));
        Kill(enemy);
        // A shot at the enemy already dead must not count as another kill.
        Shoot(enemy);
        EXPECT_EQ(kills, 2 * enemies);
    }
    struct Finish : Skill::Skill { // kills within the hit that has set it off
        Ref<Enemy> enemy;
        // Deals more than the 99999 points that Spawn gives. The outer hit of 1 then goes on with
        // an enemy that is already dead.
        void Release() override {
            enemy->TakeDamage(Battle::Damage().AddOne(999'999, Battle::DamageAttr::None).SetSource(GameContext::hero));
        }
    };
    auto finish = platform::Make<Finish>();
    auto config = std::make_shared<SkillConfig>();
    config->TriggerSkillType = TriggerSkillType::DmgPost;
    finish->skillCfg = config;
    finish->source = hero;
    finish->enemy = Spawn({4, 0, 0});
    // finish is moved into the hero's list below and can't be asked for its enemy afterwards.
    auto victim = finish->enemy;
    hero->Skills.push_back(std::move(finish));
    Strike(*victim, 1);
    // The 10 from the five enemies and 2 for this one. Counting the inner and the outer hit
    // separately would give 14.
    EXPECT_EQ(kills, 12);
    auto prop = platform::SceneObject::Create("prop")->AddComponent<Decorate>();
    for (int hit = 0; hit < 2; ++hit) Strike::HitDecorate(*prop, 5, hero);
    // A broken prop raises just one of the two moments, so it adds 1, and the second hit adds
    // nothing.
    EXPECT_EQ(kills, 13) << "nor does a prop break twice";
    EXPECT_TRUE(Has(hero, BuffType::ST_Protect));
}

TEST_F(TriggeredSkillTest, BeingHurtByAnEnemyIsAnswered) {
    Learn(1011);
    Learn(1012);
    Stats().ep = 10;
    Spawn({1, 0, 0});
    // Waits for the enemy's real attack and stops at the first gain, so the 45 points on top of
    // the 10 come from a single answer.
    FramesUntil(10, [&] { return Stats().ep > 10; });
    EXPECT_EQ(Stats().ep, 55);
    EXPECT_TRUE(Has(hero, BuffType::ST_CritNone));
}

TEST_F(TriggeredSkillTest, AnActiveSkillBringsABallAndElementsForAll) {
    auto enemy = Spawn({4, 0, 0}), far = Spawn({-8, 0, 0});
    Learn(1019);
    hero->TriggerSkill(TriggerSkillType::UseCharSkillPost, {.unit = hero});
    for (auto& each : {enemy, far}) EXPECT_TRUE(Buff::BuffHelper::HasElementBuff(*each->buffMgr));
    hero->Skills.clear();
    int before = Hp(*enemy);
    // The ball needs something in its way, so the enemy is put 3 ahead of the hero, wherever he
    // looks.
    enemy->transform()->SetPosition(hero->transform()->position() + hero->transform()->forward() * 3.0f);
    Learn(1014);
    hero->TriggerSkill(TriggerSkillType::UseCharSkillPost, {.unit = hero});
    EXPECT_TRUE(FramesUntil(5, [&] { return Hp(*enemy) < before; }));
}

TEST_F(TriggeredSkillTest, KillsLeaveCrystalsAndFirstAid) {
    Learn(1010);
    Learn(1112);
    Give(BuffType::ST_KillDropHpRate, {"100"});
    // First aid asks for a critical kill as well as for the buff above, so the hero gets both.
    Give(BuffType::ST_CritNone, {"100", "50"});
    auto& drops = DropManager::Instance();
    auto& crystals = drops.flyItemMap[static_cast<size_t>(FlyItemType::Energy)];
    auto& firstAid = drops.dropObjects;
    constexpr float Away = 7; // so far that he picks up nothing meanwhile
    // Drops are a matter of chance: up to ten enemies die, fewer if both kinds lie there sooner.
    for (int enemies = 0; enemies < 10 && (crystals.empty() || firstAid.empty()); ++enemies) Kill(Spawn({Away, 0, 0}));
    EXPECT_FALSE(crystals.empty());
    EXPECT_FALSE(firstAid.empty());
}

TEST_F(TriggeredSkillTest, TheShieldStrikesBack) {
    Learn(1022);
    Give(BuffType::ST_SuperShield, {});
    Seconds(0.5f);
    auto enemy = Spawn({2, 0, 0});
    int before = Hp(*enemy);
    Hit(3);
    // Read straight after the hit, without a frame between, so the loss is exactly the 3 returned.
    EXPECT_EQ(Hp(*enemy), before - 3);
}

TEST_F(TriggeredSkillTest, ACompanionTakesTheHit) {
    Learn(1024);
    PetManager::Instance().CreatePet(7002, 1, 1, hero->transform()->position() + Vector3(0, 0, -1), nullptr);
    auto pet = PetManager::Instance().GetPetList().at(0);
    Frame();
    int hp = Stats().hp, es = Stats().es;
    Hit(3);
    // Health and shield are added up because a hit may take from either.
    EXPECT_GE(Stats().hp + Stats().es, hp + es - 1) << "but for the point that a raised shield pays";
    EXPECT_EQ(Hp(*pet), pet->PetConfig->petHp - 3);
    EXPECT_TRUE(Has(pet, BuffType::ST_AtkNone));
}

// A pet's parts act at its attacks, as if it had an active skill.
TEST_F(TriggeredSkillTest, ACompanionsPartsAct) {
    PetManager::Instance().CreatePet(7002, 1, 1, hero->transform()->position() + Vector3(0, 0, -1), nullptr);
    auto pet = PetManager::Instance().GetPetList().at(0);
    pet->Skills.push_back(Skill::SkillFactory::CreateSkill(1016));
    pet->Skills.back()->source = pet;
    Spawn({4, 0, 0});
    bool unseen = false;
    // Stops soon after the pet loses its tag, so the 1.2 seconds below run from the start of its
    // hiding and not from its attack.
    for (int frame = 0; frame < 300 && !unseen; ++frame, Frame())
        unseen = pet->gameObject()->tag() == GameTag::Untagged;
    EXPECT_TRUE(unseen);
    Seconds(1.2f);
    EXPECT_EQ(pet->gameObject()->tag(), GameTag::Pet);
}

} // namespace
} // namespace Tessar
