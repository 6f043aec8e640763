#include <gmock/gmock.h>

#include "combat/skill.h"
#include "enemies/pet.h"
#include "enemies/pet_manager.h"

#include "tests/combat/fight.h"

namespace Tessar::Skill {
namespace {

using Buff::BuffType;
using testing::ElementsAre;
using testing::IsEmpty;

// Triggered skills that change the fight around a hit.
struct SupportSkillTest : Fight {
    SupportSkillTest()
        : Fight({{"Assets/Res/Prefabs/Config/Skill/1.asset",
                  R"({"class": "SkillConfig", "id": 1, "type": "FireFlag", "paramStrings": ["50", "3", "0", "0", "0"],
                      "RelationBuffs": [{"buffs": [{"type": "ST_FireFlag"}]}]})"},
                 {"Assets/Res/Prefabs/Config/Weapon/1.asset", R"({"class": "WeaponData", "weaponId": 1, "hasBulletCurve": false})"},
                 {"Assets/Res/Prefabs/Weapon/Weapon_1.prefab", R"({"name": "Weapon_1", "WeaponBase": {"gunId": 1}})"},
                 {"Assets/Res/Prefabs/Config/Pet/1.asset", R"({"class": "PetConfig", "petId": 1, "petHp": 20})"},
                 {"Assets/Res/Prefabs/Pet/1.prefab", R"({"name": "pet"})"}}) {}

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
    void Trigger(std::vector<std::any> params) { hero->TriggerSkill(TriggerSkillType::SwitchWeaponPost, params); }

    std::shared_ptr<SkillConfig> config = std::make_shared<SkillConfig>();
    platform::Ref<Unit> self{hero.get()};
};

TEST_F(SupportSkillTest, ABuffStaysOnlyWithWeaponsThatShootBullets) {
    Attach(SkillType::ScatterSupport, {}, OneBuff(BuffType::Bullet_Number, {"2"}));
    EXPECT_EQ(hero->buffMgr->GetIntValueByType(BuffType::Bullet_Number), 2);
    hero->WeaponCtrl->GetWeapon(1);
    Trigger({self});
    EXPECT_FALSE(hero->buffMgr->HasBuffType(BuffType::Bullet_Number));
}

TEST_F(SupportSkillTest, AnUnhurtPetTakesTheHit) {
    for (int i = 0; i < 2; ++i) PetManager::Instance().CreatePet(1, 0, i, {}, nullptr);
    auto pets = PetManager::Instance().GetPetList();
    ASSERT_EQ(pets.size(), 2u);
    pets[0]->propertyMgr->UnitProperty.hp = 19;
    Attach(SkillType::PetProtect, {}, OneBuff(BuffType::ST_AtkNone, {"3"}));
    Battle::Damage hit;
    hit.AddOne(7, Battle::DamageAttr::Fire).AddStore(5, Battle::DamageAttr::Fire);
    Trigger({&hit, self});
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
    config->range = 3;
    config->targetType = SkillTargetType::RangeEnemy;
    Attach(SkillType::Damage, {"12"});
    Trigger({});
    EXPECT_THAT(near->hits, ElementsAre(12));
    EXPECT_THAT(far->hits, IsEmpty());
    near->transform()->SetPosition({0, 0, 9});
    Trigger({});
    EXPECT_TRUE(log.HasError("没有释放目标!"));
}

// The element's own chance doesn't count: its first stage always takes, and on all enemies.
TEST_F(SupportSkillTest, TheCleanerStrikesAllEnemies) {
    auto near = AddTarget({}), far = AddTarget({0, 0, 50});
    Attach(SkillType::Cleaner, {"1", "404"});
    EXPECT_TRUE(log.HasError("Prefabs/Config/Skill/404.asset资源不存在"));
    Trigger({self});
    for (auto& enemy : {near, far}) EXPECT_TRUE(enemy->buffMgr->HasBuffType(BuffType::ST_FireFlag));
}

} // namespace
} // namespace Tessar::Skill
