/*
 * Drives the roll, bullet and summon skills through use, end and exit without running the hero's
 * real animation states. Using a skill leads to the manager's EnterSkill, which performs the entry
 * action at once, and the test then calls the shoot, end or exit action by hand in the order
 * needed. What a skill asks of its owner is read back from a log of short words or from the hero's
 * own properties. Time passes only through world.Frame, followed by DoUpdate where a skill has to
 * notice it.
 */
#include "app/data/pet_config.h"
#include "combat/skills/char_skill.h"

#include <gmock/gmock.h>

#include "app/data/affix_config.h"
#include "app/scene_main.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/skills/skill.h"
#include "dungeon/dungeon.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "units/unit_skill_manager.h"

#include "tests/support/fight.h"

namespace Tessar {
namespace {

using testing::ElementsAre;

// Enters and leaves the skill state as the hero's machine does, and writes down what the skill asks for.
struct Manager : UnitSkillManager {
    using UnitSkillManager::UnitSkillManager;
    // Requests in the order they came. Tests compare the sequence exactly, so logging one more
    // kind of call here would change their expectations.
    std::vector<std::string> done;
    void AddSkill(platform::Own<CharSkillBase>) override {}
    void RemoveSkill(int) override {}
    void ClearSkill() override {}
    // Written to the hero rather than logged, so that tests can read the speed through Stats() and
    // overwrite it between entering and leaving.
    void SetUnitMoveSpeed(float speed) override { SkillOwner->propertyMgr->UnitProperty.mvSpd = speed; }
    void SetOwnerCanWalk(bool flag) override { done.push_back(flag ? "walk" : "stand"); }
    void ResetUnitBehave() override { done.push_back("idle"); }
    // The cast drops the fraction, which turns 9.0 into "forward 9".
    void MoveForward(float speed) override { done.push_back("forward " + std::to_string(static_cast<int>(speed))); }
    void StopMove() override { done.push_back("stop"); }
    void SetUnitAnimBool(const std::string&, bool) override {}
    void SetUnitAnimTrigger(const std::string& name) override { done.push_back(name); }
    // Logs the bare name just as the trigger does, so an entry such as "SkillPre" does not tell
    // which of the two calls made it.
    void OverrideAnim(const std::string& name, std::shared_ptr<const platform::AnimationClip>) override {
        done.push_back(name);
    }
    void EnterSkill() override { EnterSkillStateAction(); }
};

// Curve 2 has a prefab here and curve 1 has none; the volley tests depend on that difference.
struct CharSkillTest : Fight {
    CharSkillTest()
        : Fight({{"Assets/Res/Prefabs/Config/CharSkill/1001.asset",
                  R"({"class": "CharSkillConfigRoll", "skillCd": 10, "rollSpeed": 9,
                     "skillPreAnim": {"class": "AnimationClip", "length": 0.5}})"},
                 {"Assets/Res/Prefabs/Config/CharSkill/2001.asset",
                  R"({"class": "CharSkillConfigBullet", "curveId": 1})"},
                 {"Assets/Res/Prefabs/Config/CharSkill/2002.asset",
                  R"({"class": "CharSkillConfigBullet", "curveId": 2, "releasePoint": "hand"})"},
                 {"Assets/Res/Prefabs/Config/CharSkill/3001.asset",
                  R"({"class": "CharSkillConfigSummon", "skillId": 3001, "petId": 5, "petNum": 2})"},
                 {"Assets/Res/Prefabs/Config/Pet/5.asset",
                  R"({"class": "PetConfig", "petId": 5, "petType": "WZT", "petHp": 20})"},
                 {"Assets/Res/Prefabs/Pet/5.prefab", "{}"},
                 {"Assets/Res/Prefabs/BulletCurve/BulletCurve_2.prefab", R"({"BulletCurve": {}})"}}) {}
    // Built after the Fight base, since it needs the hero from there.
    Manager manager{hero.get()};
};

TEST_F(CharSkillTest, ARollEndsByItselfAndGivesTheSpeedBack) {
    Stats().mvSpd = 4;
    CharSkillRoll roll(1001, manager);
    ASSERT_TRUE(roll.CanUse());
    roll.UseSkill();
    EXPECT_FALSE(roll.CanUse());
    EXPECT_FLOAT_EQ(Stats().mvSpd, 9);
    EXPECT_THAT(manager.done, ElementsAre("dodge1", "SkillPre", "forward 9"));
    // With 20 in place, only a speed remembered from before the roll can bring back 4; neither
    // leaving the value alone nor subtracting the gain would.
    Stats().mvSpd = 20; // something else changed it meanwhile
    manager.ExitSkillStateAction();
    EXPECT_FLOAT_EQ(Stats().mvSpd, 4);
}

// The roll's animation says when it is over. Should it never do so, the hero must not stay in his roll.
TEST_F(CharSkillTest, ARollThatNeverEndsIsEndedOnce) {
    CharSkillRoll roll(1001, manager);
    auto* end = hero->FSM->MakeTrigger(FSM::Player::PlayerFSMParam::SkillEnd);
    // The second round shows that the one-time ending is armed again by a new use.
    for (int use = 0; use < 2; ++use) {
        roll.UseSkill();
        std::vector<bool> ended;
        // The clip lasts 0.5 s. At 0.55 s the roll is still left to the animation, at 0.65 s the
        // trigger is set, and at 0.75 s it must not be set again.
        for (float seconds : {0.55f, 0.1f, 0.1f}) {
            // Cleared before each frame, so that a true value can only come from this step.
            end->Value = false;
            world.Frame(seconds);
            roll.DoUpdate();
            ended.push_back(end->Value);
        }
        EXPECT_THAT(ended, ElementsAre(false, true, false));
        manager.ExitSkillStateAction();
    }
}

TEST_F(CharSkillTest, PetsAppearAroundWhoCallsThem) {
    CharSkillSummon summon(3001, manager);
    hero->transform()->SetPosition({50, 0, 80});
    std::set<std::pair<bool, bool>> sides;
    // Twenty uses with two pets each give forty positions, enough for random placement to reach
    // all four sides in practice.
    for (int use = 1; use <= 20; ++use) {
        summon.UseSkill();
        EXPECT_EQ(PetManager::Instance().GetPetList().size(), use == 1 ? 0u : 2u) << "not before the animation's end";
        manager.SkillEndAction();
        auto pets = PetManager::Instance().GetPetList();
        ASSERT_EQ(pets.size(), 2u) << "the earlier ones have gone";
        for (auto& pet : pets) {
            // The index counts the uses, which proves that these two pets are from the current
            // call and not left over from the one before.
            EXPECT_EQ(std::pair(pet->SkillId, pet->SkillIndex), std::pair(3001, use));
            auto way = pet->transform()->position() - platform::Vector3(50, 0, 80);
            EXPECT_LE(std::max(std::abs(way.x), std::abs(way.z)), 2);
            sides.emplace(way.x > 0, way.z > 0);
        }
    }
    EXPECT_EQ(sides.size(), 4u);
    manager.ExitSkillStateAction();
    // Keeps the first use and the start of the second. The fourth entry is "stand" because no exit
    // came between them to let the hero walk.
    manager.done.resize(4);
    EXPECT_THAT(manager.done, ElementsAre("stand", "SkillPre", "idle", "stand"));
}

TEST_F(CharSkillTest, TheRunsAffixesChangeTheCooldown) {
    auto config = std::make_shared<AffixConfig>();
    config->features.push_back({AffixFeatureType::CharSkillDurationChangePct, {"-20"}});
    auto dungeon = platform::Make<Dungeon>();
    dungeon->affixConfigs = {config};
    // The affix takes 20 percent off the configured 10 s, giving 8 s; without a dungeon it stays
    // 10 s. Each is probed 0.1 s before and 0.1 s after the expected moment.
    for (float cooldown : {8.0f, 10.0f}) {
        SceneMain::Instance().Dungeon = std::move(dungeon); // none the second time
        CharSkillRoll roll(1001, manager);
        roll.UseSkill();
        world.Frame(cooldown - 0.1f);
        roll.DoUpdate();
        EXPECT_FALSE(roll.CanUse()) << cooldown;
        world.Frame(0.2f);
        roll.DoUpdate();
        EXPECT_TRUE(roll.CanUse()) << cooldown;
    }
}

TEST_F(CharSkillTest, AVolleyWithoutEmitterStillEnds) {
    CharSkillBullet volley(2001, manager);
    // The error is already there after construction, before the skill is used.
    EXPECT_TRUE(log.HasError("BulletCurve_1.prefab"));
    volley.UseSkill();
    manager.ShootSpecialBulletAction();
    manager.ExitSkillStateAction();
    EXPECT_THAT(manager.done, ElementsAre("stand", "SkillPre", "idle", "walk"));
}

// A new model brings new skills, so the emitters of the old ones must not stay behind on the hero.
TEST_F(CharSkillTest, AVolleyLeavesFromItsBoneAndTakesItsEmitterAlong) {
    // The bone must exist before the skill is created, because the emitter's bulletPoint is
    // checked without any use in between.
    auto hand = platform::SceneObject::Create("hand", hero->transform()->Find("right"));
    hero->UnitModel = hero->gameObject();
    auto volley = manager.CreateSkillByIndex(2002);
    auto emitter = hero->gameObject()->GetComponentInChildren<BulletCurve>(true);
    ASSERT_TRUE(emitter);
    EXPECT_EQ(emitter->bulletPoint, hand->transform());
    volley.reset();
    world.Frame(0.1f);
    EXPECT_FALSE(emitter);
}

TEST_F(CharSkillTest, ThereIsNoSkillWithoutConfiguration) {
    // The ids lie in the same thousands as the roll, bullet and summon skills above, but have no
    // asset, so creation has to return null.
    for (int id : {1999, 2999, 3999}) EXPECT_FALSE(manager.CreateSkillByIndex(id)) << id;
}

} // namespace
} // namespace Tessar
