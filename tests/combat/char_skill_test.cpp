#include "combat/char_skill.h"

#include <gmock/gmock.h>

#include "app/data/affix_config.h"
#include "app/scene_main.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/skill.h"
#include "dungeon/dungeon.h"
#include "units/unit_skill_manager.h"

#include "tests/combat/fight.h"

namespace Tessar {
namespace {

using testing::ElementsAre;

// Enters and leaves the skill state as the hero's machine does, and writes down what the skill asks for.
struct Manager : UnitSkillManager {
    using UnitSkillManager::UnitSkillManager;
    std::vector<std::string> done;
    void AddSkill(platform::Own<CharSkillBase>) override {}
    void RemoveSkill(int) override {}
    void ClearSkill() override {}
    void SetUnitMoveSpeed(float speed) override { SkillOwner->propertyMgr->UnitProperty.mvSpd = speed; }
    void SetOwnerCanWalk(bool flag) override { done.push_back(flag ? "walk" : "stand"); }
    void ResetUnitBehave() override { done.push_back("idle"); }
    void MoveForward(float speed) override { done.push_back("forward " + std::to_string(static_cast<int>(speed))); }
    void StopMove() override { done.push_back("stop"); }
    void SetUnitAnimBool(const std::string&, bool) override {}
    void SetUnitAnimTrigger(const std::string& name) override { done.push_back(name); }
    void OverrideAnim(const std::string& name, std::shared_ptr<const platform::AnimationClip>) override { done.push_back(name); }
    void EnterSkill() override { EnterSkillStateAction(); }
};

struct CharSkillTest : Fight {
    CharSkillTest()
        : Fight({{"Assets/Res/Prefabs/Config/CharSkill/1001.asset",
                  R"({"class": "CharSkillConfigRoll", "skillCd": 10, "rollSpeed": 9, "skillPreAnim": {"class": "AnimationClip", "length": 0.5}})"},
                 {"Assets/Res/Prefabs/Config/CharSkill/2001.asset", R"({"class": "CharSkillConfigBullet", "curveId": 1})"},
                 {"Assets/Res/Prefabs/Config/CharSkill/2002.asset",
                  R"({"class": "CharSkillConfigBullet", "curveId": 2, "releasePoint": "hand"})"},
                 {"Assets/Res/Prefabs/BulletCurve/BulletCurve_2.prefab", R"({"BulletCurve": {}})"}}) {}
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
    Stats().mvSpd = 20; // something else changed it meanwhile
    manager.ExitSkillStateAction();
    EXPECT_FLOAT_EQ(Stats().mvSpd, 4);
}

TEST_F(CharSkillTest, TheRunsAffixesChangeTheCooldown) {
    auto config = std::make_shared<AffixConfig>();
    config->features.push_back({AffixFeatureType::CharSkillDurationChangePct, {"-20"}});
    auto dungeon = platform::Make<Dungeon>();
    dungeon->affixConfigs = {config};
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
    EXPECT_TRUE(log.HasError("BulletCurve_1.prefab"));
    volley.UseSkill();
    manager.ShootSpecialBulletAction();
    manager.ExitSkillStateAction();
    EXPECT_THAT(manager.done, ElementsAre("stand", "SkillPre", "idle", "walk"));
}

// A new model brings new skills, so the emitters of the old ones must not stay behind on the hero.
TEST_F(CharSkillTest, AVolleyLeavesFromItsBoneAndTakesItsEmitterAlong) {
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
    for (int id : {1999, 2999, 3999}) EXPECT_FALSE(manager.CreateSkillByIndex(id)) << id;
}

} // namespace
} // namespace Tessar
