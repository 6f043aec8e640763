/*
 * Checks skills that do more than hurt the enemy struck: they move damage to pets, give or drop
 * energy, clear bullets, lay circles and shoot emitters. Assets are written into the test world by
 * the constructor, and a single configuration is filled by the test and by Attach. Trigger then
 * raises one fixed moment, whatever the skill would answer to in the game, and its argument says
 * which hit and which units are involved. Results are read from the hero's stats and from the
 * managers of pets, drops, bullets and circles.
 */
#include <gmock/gmock.h>

#include "app/data/item_tables.h"
#include "app/data/pet_config.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/magic_circle.h"
#include "combat/skills/skill.h"
#include "dungeon/decorate.h"
#include "dungeon/drop_manager.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "platform/assets/template.h"
#include "services/item_vo.h"

#include "tests/support/fight.h"

namespace Tessar::Skill {
namespace {

using Buff::BuffType;
using testing::ElementsAre;
using testing::IsEmpty;

// Triggered skills that change the fight around a hit.
struct SupportSkillTest : Fight {
    // The assets refer to each other by number: the emitter shoots bullet group 1, and the skill
    // asset 1 is what the Cleaner test applies. Item 3003 must be in the table because critical
    // kills drop it.
    SupportSkillTest()
        : Fight({{"Assets/Res/Prefabs/Config/Skill/1.asset",
                  R"({"class": "SkillConfig", "id": 1, "type": "FireFlag", "paramStrings": ["50", "3", "0", "0", "0"],
                      "RelationBuffs": [{"buffs": [{"type": "ST_FireFlag"}]}]})"},
                 {"Assets/Res/Prefabs/Config/Weapon/1.asset",
                  R"({"class": "WeaponData", "weaponId": 1, "hasBulletCurve": false})"},
                 {"Assets/Res/Prefabs/Weapon/Weapon_1.prefab", R"({"name": "Weapon_1", "WeaponBase": {"gunId": 1}})"},
                 {"Assets/Res/Prefabs/Config/Pet/1.asset",
                  R"({"class": "PetConfig", "petId": 1, "petType": "WZT", "petHp": 20})"},
                 {"Assets/Res/Prefabs/Pet/1.prefab", R"({"name": "pet"})"},
                 {"Assets/Res/Prefabs/MagicCircle/MagicCircle_1.prefab", "{}"},
                 {"Assets/Res/Prefabs/BulletGroup/BulletGroup_1.prefab",
                  R"({"BulletGroup": {}, "children": [{"Bullet": {"bulletDieEffectId": -1}}]})"},
                 {"Assets/Res/Prefabs/BulletCurve/BulletCurve_1.prefab",
                  R"({"name": "Emitter", "BulletCurve": {"bulletCurveData_": {"bulletGroupId": 1, "bulletNum": 1,
                      "bulletGroupData": {"bulletLifeTime": 9, "bulletAtk": 5}}}})"}}) {
        world.WriteTable("Item", R"({"id": 3003})");
    }

    // Writes into the one shared configuration, so skills attached earlier see the new values too.
    // Tests that attach several in turn clear the hero's list first. Buffs are replaced only when
    // one is given; otherwise those already set stay. OnStart has to come after source, since a
    // skill may act on its owner at once: the scatter skill's buff is on the hero as soon as this
    // returns.
    Skill& Attach(SkillType type, std::vector<std::string> params, std::shared_ptr<BuffGroupConfig> buff = nullptr) {
        config->type = type;
        config->TriggerSkillType = TriggerSkillType::SwitchWeaponPost;
        config->paramStrings = std::move(params);
        if (buff) config->RelationBuffs = {std::shared_ptr<const BuffGroupConfig>(buff)};
        hero->Skills.push_back(SkillFactory::CreateSkill(config));
        auto& skill = *hero->Skills.back();
        skill.source = hero.get();
        skill.OnStart();
        return skill;
    }
    void Trigger(const SkillMoment& moment) { hero->TriggerSkill(TriggerSkillType::SwitchWeaponPost, moment); }

    // Returns the shared asset itself. Shoot makes a copy of it, and so must whoever wants to
    // change something.
    static std::shared_ptr<const platform::Template> Emitter() {
        return platform::assets::Load<platform::Template>("Assets/Res/Prefabs/BulletCurve/BulletCurve_1.prefab");
    }
    // Fires one bullet from a new emitter that serves as its own muzzle, so its position has to be
    // set before the bullet is created.
    void Shoot(bool isPlayer, platform::Vector3 from) {
        auto gun = Emitter()->Instantiate();
        gun->place().SetPosition(from);
        gun->GetComponent<BulletCurve>()->InitBulletCurve(gun->transform(), gun->transform(), isPlayer, 0, false);
        gun->GetComponent<BulletCurve>()->CreateBullet();
    }
    static std::vector<float> PlacesOfBullets() { // along x
        std::vector<float> places;
        for (auto& [id, groups] : BulletGroupManager::Instance().GetBulletGroupMap())
            for (auto& group : groups)
                for (auto& bullet : group->bulletList)
                    if (group->IsActive && bullet->gameObject()->activeInHierarchy())
                        places.push_back(bullet->transform()->position().x);
        return places;
    }

    // Kept by the fixture so that a test can set range, targets or related assets before Attach
    // hands it to the factory.
    std::shared_ptr<SkillConfig> config = std::make_shared<SkillConfig>();
    platform::Ref<Unit> self{hero.get()};
};

TEST_F(SupportSkillTest, ABuffStaysOnlyWithWeaponsThatShootBullets) {
    Attach(SkillType::ScatterSupport, {}, OneBuff(BuffType::Bullet_Number, {"2"}));
    EXPECT_EQ(hero->buffMgr->GetIntValueByType(BuffType::Bullet_Number), 2);
    // Weapon 1 is configured without a bullet curve, so the trigger after the switch must take
    // away the buff that Attach brought.
    hero->WeaponCtrl->GetWeapon(1);
    Trigger({.unit = self});
    EXPECT_FALSE(hero->buffMgr->HasBuffType(BuffType::Bullet_Number));
}

TEST_F(SupportSkillTest, AnUnhurtPetTakesTheHit) {
    for (int i = 0; i < 2; ++i) PetManager::Instance().CreatePet(1, 0, i, {}, nullptr);
    auto pets = PetManager::Instance().GetPetList();
    ASSERT_EQ(pets.size(), 2u);
    // One point below the 20 of the configuration makes this pet a hurt one, and the skill must
    // pass it over although it comes first.
    pets[0]->propertyMgr->UnitProperty.hp = 19;
    Attach(SkillType::PetProtect, {}, OneBuff(BuffType::ST_AtkNone, {"3"}));
    Battle::Damage hit;
    hit.AddOne(7, Battle::DamageAttr::Fire).AddStore(5, Battle::DamageAttr::Fire);
    Trigger({&hit, self});
    // The stored 5 goes to the pet along with the 7; the hero keeps nothing of the hit.
    EXPECT_EQ(hit.CalcTotalDamage(), 0);
    EXPECT_FALSE(pets[0]->buffMgr->HasBuffType(BuffType::ST_AtkNone));
    EXPECT_TRUE(pets[1]->buffMgr->HasBuffType(BuffType::ST_AtkNone));

    pets[1]->propertyMgr->UnitProperty.hp = 19;
    Battle::Damage second;
    second.AddOne(7, Battle::DamageAttr::Fire);
    Trigger({&second, self});
    EXPECT_EQ(second.CalcTotalDamage(), 7) << "nobody is left to take it";
}

TEST_F(SupportSkillTest, FixedDamageChoosesItsTargets) {
    auto near = AddTarget({0, 0, 3}), far = AddTarget({0, 0, 3.1f});
    // The range includes its end: the enemy at 3 is hit, the one at 3.1 is not.
    config->range = 3;
    config->targetType = SkillTargetType::RangeEnemy;
    Attach(SkillType::Damage, {"12"});
    // The moment is empty because the targets come from the configuration's range around the hero,
    // not from the hit.
    Trigger({});
    EXPECT_THAT(near->hits, ElementsAre(12));
    EXPECT_THAT(far->hits, IsEmpty());
    // Now both enemies are out of range, and a skill without targets has to say so in the log.
    near->transform()->SetPosition({0, 0, 9});
    Trigger({});
    EXPECT_TRUE(log.HasError("没有释放目标!"));
}

// The element's own chance doesn't count: its first stage always takes, and on all enemies.
TEST_F(SupportSkillTest, TheCleanerStrikesAllEnemies) {
    auto near = AddTarget({}), far = AddTarget({0, 0, 50});
    // The parameters are skill ids. The missing 404 is reported while the skill is being attached
    // and doesn't keep skill 1 from working.
    Attach(SkillType::Cleaner, {"1", "404"});
    EXPECT_TRUE(log.HasError("Prefabs/Config/Skill/404.asset资源不存在"));
    Trigger({.unit = self});
    for (auto& enemy : {near, far}) EXPECT_TRUE(enemy->buffMgr->HasBuffType(BuffType::ST_FireFlag));
}

// Energy is for the hero alone.
TEST_F(SupportSkillTest, HitsGiveEnergy) {
    platform::Ref<Unit> enemy = AddTarget({});
    Battle::Damage hit;
    struct Case {
        SkillType type;
        std::vector<std::string> params;
        SkillMoment moment;
        int gained;
    };
    // In a moment the struck unit comes second and the one who struck third. EpAbsorb pays when
    // the hero strikes, ShieldToEp when he is struck, and the latter needs an opponent: with the
    // hero alone it gives nothing.
    std::vector<Case> cases = {
        {SkillType::EpAbsorb, {"100", "7"}, {&hit, enemy, self}, 7},
        {SkillType::EpAbsorb, {"100", "7"}, {&hit, self, enemy}, 0},
        {SkillType::EpAbsorb, {"0", "7"}, {&hit, enemy, self}, 0},
        {SkillType::ShieldToEp, {"9"}, {&hit, self, enemy}, 9},
        {SkillType::ShieldToEp, {"9"}, {&hit, enemy, self}, 0},
        {SkillType::ShieldToEp, {"9"}, {.unit = self}, 0},
    };
    for (size_t i = 0; i < cases.size(); ++i) {
        Stats().ep = 10;
        // Without this the skills of earlier cases would answer as well, with the parameters of
        // the present one.
        hero->Skills.clear();
        Attach(cases[i].type, cases[i].params);
        Trigger(cases[i].moment);
        EXPECT_EQ(Stats().ep - 10, cases[i].gained) << i;
    }
    // front() would be undefined on an empty list, but the message is evaluated only if the check
    // fails, and then there is an error to show.
    EXPECT_TRUE(log.errors.empty()) << log.errors.front();
}

TEST_F(SupportSkillTest, KillsAndBrokenPropsDropEnergy) {
    platform::Ref<Unit> enemy = AddTarget({20, 0, 0});
    auto prop = platform::SceneObject::Create("crate")->AddComponent<Decorate>();
    prop->transform()->SetPosition({-20, 0, 0});
    Attach(SkillType::Crystal, {"100", "2", "4"});
    world.Write("Assets/Res/Prefabs/Effect/BlueCrystal.prefab", R"({"name": "Crystal"})");
    auto& drops = DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Energy)];
    GameContext::game->config.EnergyStackNumber = 10;
    // The hero as the unit is no kill to be paid for, so nothing drops.
    Trigger({.unit = self});
    EXPECT_TRUE(drops.empty());
    std::set<int> amounts;
    for (auto& [moment, place] : {std::pair{SkillMoment{.unit = enemy}, 20.0f}, {SkillMoment{.prop = prop}, -20.0f}})
        for (int i = 0; i < 40; ++i) {
            Trigger(moment);
            // back() is the newest drop. It may land a little off, but the two sources are 40
            // apart, so a tolerance of 2 still tells them apart.
            EXPECT_NEAR(drops.back()->transform()->position().x, place, 2);
            amounts.insert(drops.back()->itemNum);
        }
    // Both ends of the range 2 to 4 occur. If the three amounts are equally likely, 80 draws miss
    // one of them with a chance of about 3 * (2/3)^80, far below one in a billion.
    EXPECT_THAT(amounts, ElementsAre(2, 3, 4));
    EXPECT_EQ(drops.size(), 80u);
}

TEST_F(SupportSkillTest, CriticalKillsDropHitPointsNowAndThen) {
    platform::Ref<Unit> enemy = AddTarget({20, 0, 0}); // too far away for the hero to take what it leaves
    Attach(SkillType::KillDropHpRate, {"2.5"});
    auto& drops = DropManager::Instance().dropObjects;
    auto kill = [&](bool critical) {
        Battle::Damage hit;
        hit.is_crit_ice = critical;
        Trigger({&hit, enemy, self});
        return drops.size();
    };
    // Moves the clock past the skill's 2.5 seconds, so that the first kill can't fall into a
    // waiting time counted from zero.
    world.Frame(3);
    EXPECT_EQ(kill(true), 0u) << "without the buff that says how likely it is";
    Buff::BuffHelper::AddBuffGroup(OneBuff(BuffType::ST_KillDropHpRate, {"100"}), nullptr, {self});
    EXPECT_EQ(kill(false), 0u);
    // No time has passed since the two attempts that failed, so a kill that drops nothing doesn't
    // start the wait.
    EXPECT_EQ(kill(true), 1u);
    EXPECT_EQ(kill(true), 1u);
    // 2.4 seconds after the drop is still too early; 0.2 more make 2.6 and the next one falls.
    world.Frame(2.4f);
    EXPECT_EQ(kill(true), 1u);
    world.Frame(0.2f);
    EXPECT_EQ(kill(true), 2u);
    EXPECT_EQ(drops[0]->itemData->itemId, 3003);
}

// Those far away count, too, but stay.
TEST_F(SupportSkillTest, EnemyBulletsTurnIntoEnergy) {
    for (float x : {1.0f, 29.0f, 31.0f}) Shoot(false, {x, 0, 0});
    Shoot(true, {2, 0, 0});
    world.Frame();
    Stats().ep = 10;
    Attach(SkillType::CleanerEx, {"150"});
    Trigger({.unit = self});
    // All three enemy bullets count: 3 * 150 percent = 4.5. Without the one at 31 it would be 3.
    // The hero's own bullet neither counts nor disappears.
    EXPECT_EQ(Stats().ep, 10 + 5); // 4.5
    EXPECT_THAT(PlacesOfBullets(), ElementsAre(31, 2));
}

TEST_F(SupportSkillTest, TheShieldStrikesBack) {
    auto near = AddTarget({0, 0, 3}), far = AddTarget({0, 0, 3.1f});
    Attach(SkillType::ExplodeClearCloseBullet, {"3", "2001", "150"});
    for (auto& [value, force] : {std::pair{5, 8}, {0, 0}}) { // 7.5
        for (float x : {2.0f, 4.0f}) Shoot(false, {x, 0, 0});
        world.Frame();
        Battle::Damage hit;
        // Entries below zero are left out instead of subtracted: 5 * 1.5 = 7.5 gives 8, where 5 -
        // 3 would have given 3.
        hit.AddOne(value, Battle::DamageAttr::Fire).AddOne(-3, Battle::DamageAttr::Fire); // which doesn't count
        near->hits.clear();
        Trigger({.hit = &hit, .unit = self});
        // With nothing to return, the enemy must get no hit at all rather than one of 0.
        EXPECT_THAT(near->hits, testing::ElementsAreArray(std::vector<int>(force ? 1 : 0, force)));
        // The bullets at 2 are cleared in both rounds, even when no damage is returned. Those at 4
        // lie beyond the radius of 3 and stay.
        EXPECT_THAT(PlacesOfBullets(), testing::Each(4));
    }
    EXPECT_THAT(far->hits, IsEmpty());
}

TEST_F(SupportSkillTest, AMagicCircleLiesBelowTheUser) {
    auto circle = std::make_shared<MagicCircleConfig>();
    circle->id = 1;
    config->RelationMagicCircles = {std::shared_ptr<const MagicCircleConfig>(circle)};
    Attach(SkillType::GenMagicCircle, {});
    hero->transform()->SetPosition({3, 2, 5});
    Trigger({.unit = self});
    auto& circles = MagicCircleManager::Instance().magicCircles;
    ASSERT_EQ(circles.size(), 1u);
    // The circle takes x and z from the user, but lies on the ground and not at his height of 2.
    EXPECT_EQ(circles[0]->transform()->position(), platform::Vector3(3, 0, 5));
}

// Each use shoots once from a copy of the emitter, which then goes.
TEST_F(SupportSkillTest, AnEmitterShootsForItsUser) {
    config->RelationBulletCurves = {Emitter()};
    // An isolated emitter keeps the 5 of its asset; otherwise the hero's 10 is added. The two
    // spellings show that the case of the word doesn't matter. The attack doubles as the hero's x,
    // so each shot has a place of its own.
    for (auto& [isolated, atk] : {std::pair{"True", 5}, {"false", 15}}) {
        hero->Skills.clear();
        Attach(SkillType::GenBulletCurve, {isolated});
        hero->transform()->SetPosition({static_cast<float>(atk), 0, 0});
        Trigger({.unit = self});
        auto group = BulletGroupManager::Instance().GetBulletGroupMap().Find(1)->back();
        EXPECT_TRUE(group->IsPlayerBullet());
        EXPECT_EQ(group->source, self);
        EXPECT_EQ(group->transform()->position().x, atk);
        EXPECT_EQ(group->GetGroupData().damageProperty.atk_none, atk);
    }
    // The copies are given a few frames to go. The bullets they shot must outlive them.
    world.Frames(3);
    EXPECT_FALSE(hero->transform()->Find("Emitter"));
    EXPECT_EQ(PlacesOfBullets().size(), 2u);
    EXPECT_FALSE(Emitter()->object()->GetComponent<BulletCurve>()->source) << "the asset is for everybody";
}

} // namespace
} // namespace Tessar::Skill
