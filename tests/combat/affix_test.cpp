/*
 * Checks how affixes and resistances change a unit's figures, with a handful of assets written out
 * as text. A part carries an affix, and the affix brings buffs and a skill whose figures depend on
 * the level and the gun. Taking away the part, or the source of an affix, must bring the old
 * values back. Features are read across several affixes, as a sum or by a rule the caller hands
 * in. Resistances are buffs on a target, which is then asked about damage and about further buffs.
 * The expected numbers follow from the texts, so a change there moves them.
 */
#include <gmock/gmock.h>

#include "combat/bullets/bullet_curve.h"
#include "combat/effects/affix_helper.h"
#include "combat/params.h"
#include "combat/resist_helper.h"
#include "combat/skills/skill.h"
#include "combat/weapons/part.h"
#include "services/item_vo.h"
#include "ui/ui.h"

#include "tests/support/fight.h"

namespace Tessar::Battle::Affix {
namespace {

using testing::ElementsAre;

// The assets form a chain: part 2 names affix 1, which names skill 1, by paths without the leading
// "Assets/Res/". A "0" among the parameters is a place that the level fills in.
const std::map<std::string, std::string> files{
    {"Assets/Res/Prefabs/Config/Weapon/1.asset",
     R"({"class": "WeaponData", "weaponId": 1, "weaponGrade": "GREEN", "weaponAtk": 50.9, "critRate": 0.1,
         "critAtkRate": 0.5, "viewRange": 3, "attackInterval": 0.5, "attackEnCost": 4, "damageAttr": "Fire",
         "atkRange": 2, "checkAngel": 45})"},
    {"Assets/Res/Prefabs/Weapon/Weapon_1.prefab", R"({"name": "Weapon_1", "WeaponBase": {"gunId": 1}})"},
    {"Assets/Res/Prefabs/Config/Affix/1.asset",
     R"({"class": "AffixConfig", "id": 1, "type": "Fire", "AffectTarget": "Player",
         "skills": ["Prefabs/Config/Skill/1.asset"],
         "buffs": [{"timeType": "Permanent", "buffs": [
             {"type": "ST_AtkFire", "params_value": ["0"]}, {"type": "ST_CritFire", "params_value": ["0", "80"]},
             {"type": "ST_AtkNone", "params_value": ["0"]}, {"type": "ST_EpCost", "params_value": ["0"]}]}]})"},
    {"Assets/Res/Prefabs/Config/Skill/1.asset",
     R"({"class": "SkillConfig", "id": 1, "type": "FireFlag", "TriggerSkillType": "BulletHit",
         "paramStrings": ["0", "2.5", "0", "0", "0"]})"},
    {"Assets/Res/Prefabs/Config/Part/2.asset",
     R"({"class": "PartConfig", "id": 2, "level": 3, "AffixConfig": "Prefabs/Config/Affix/1.asset"})"},
};

// The row of the table has the same id as the part's asset. The name and the type 5 come from the
// row, the level 3 from the asset.
struct AffixTest : Fight {
    AffixTest() : Fight(files) {
        world.WriteTable("Item", R"({"id": 2, "name": "fire part", "pType": 5, "nextLvId": -1})");
    }
};

TEST_F(AffixTest, AFirePartOnAGun) {
    hero->WeaponCtrl->GetWeapon(1);
    auto weapon = hero->WeaponCtrl->GetCurWeapon();
    ASSERT_TRUE(weapon);
    auto before = hero->DamageProperty();
    // The gun's 50.9 counts as 50, and the hero's own 10 stay apart as damage without an element.
    EXPECT_EQ(before.atk_none, 10);
    EXPECT_EQ(before.atk_fire, 50);
    EXPECT_EQ(hero->NatureDamageProperty().atk_fire, 60);
    EXPECT_EQ(hero->EpCost(), 4);
    EXPECT_FLOAT_EQ(Stats().viewRg, 3);

    auto part = PartHelper::CreatePart(2);
    ASSERT_TRUE(part);
    EXPECT_EQ(part->CfgData->name, "fire part");
    weapon->InstallPart(1, std::move(part));
    EXPECT_TRUE(weapon->CheckContainMaxLevelPartType(5));
    auto offence = hero->DamageProperty();
    // The part at level 3 adds 7 to the 50 of the gun, 0.24 to its critical rate of 0.1, and 4 to
    // the cost of 4. Its -4 is listed as a debuff, so atk_none itself remains 10.
    EXPECT_EQ(offence.atk_fire, 57);
    EXPECT_EQ(offence.atk_none, 10);
    EXPECT_EQ(offence.atk_debuff_none, -4);
    EXPECT_FLOAT_EQ(offence.crit_fire, 0.34f);
    EXPECT_FLOAT_EQ(offence.crit_atk_fire, 0.8f);
    EXPECT_EQ(hero->EpCost(), 8);
    ASSERT_EQ(hero->Skills.size(), 1u);
    EXPECT_EQ(hero->Skills[0]->GetSourceUnit(), hero.get());
    // The four zeros of the skill's configuration are filled in, while the 2.5 between them is
    // left as configured.
    EXPECT_THAT(hero->Skills[0]->skillCfg->paramStrings, ElementsAre("90", "2.5", "34", "40", "50"));
    EXPECT_EQ(AffixHelper::GetAffixConfig(1)->buffs[0]->buffs[0].params_value[0], "0")
        << "the shared asset stays as it was";

    weapon->UninstallPart(1);
    // Buffs and skill go with the part, and the figures are again those measured before it was
    // installed.
    EXPECT_EQ(hero->DamageProperty().atk_fire, 50);
    EXPECT_EQ(hero->EpCost(), 4);
    EXPECT_TRUE(hero->Skills.empty());
    EXPECT_TRUE(log.errors.empty()) << log.errors.front();
}

TEST_F(AffixTest, OnOthersOnlyTheAttackIntervalCounts) {
    auto target = AddTarget({});
    auto source = platform::SceneObject::Create("layer");
    AffixHelper::CreateAffix(1, 2, source, target);
    AffixHelper::CreateAffix(1, 0, source, target);
    ASSERT_EQ(target->Skills.size(), 2u);
    EXPECT_EQ(target->Skills[0]->skillCfg->paramStrings[3], "40") << "two attacks a second";
    EXPECT_EQ(target->Skills[1]->skillCfg->paramStrings[3], "0") << "level 0 is as configured";
    // Level 2 accounts for the whole 5. The affix of level 0 keeps its configured zero and adds
    // nothing.
    EXPECT_EQ(target->DamageProperty().atk_fire, 5);
    // Both affixes have a source, so removing those of no source must leave them alone.
    target->AffixMgr->RemoveBySource(nullptr);
    EXPECT_EQ(target->AffixMgr->Affixs.size(), 2u);
    target->AffixMgr->RemoveBySource(source);
    EXPECT_TRUE(target->AffixMgr->Affixs.empty() && target->Skills.empty());
    EXPECT_EQ(target->DamageProperty().atk_fire, 0);
    // There is no affix 9 among the assets. That must end in an error in the log and not in a
    // crash.
    AffixHelper::CreateAffix(9, 0, source, target);
    EXPECT_TRUE(log.HasError("没有此词缀：9"));
}

TEST_F(AffixTest, FeaturesOfARun) {
    auto make = [](AffixFeatureType type, std::vector<std::string> values) {
        auto config = std::make_shared<AffixConfig>();
        for (auto& value : values) config->features.push_back({type, {value}});
        return config;
    };
    AffixHelper::Configs configs{make(AffixFeatureType::ShopPrice, {"3", "5"}),
                                 make(AffixFeatureType::GoldDropMultiply, {"-4", "-1"})};
    // Without a rule the values are summed: 3 + 5 = 8. The 10 is what comes back when no affix has
    // the feature, as with Shield, and is not added to the sum.
    EXPECT_EQ(AffixHelper::GetFeatureIntValue(configs, AffixFeatureType::ShopPrice, nullptr, 10), 8);
    EXPECT_EQ(AffixHelper::GetFeatureIntValue(configs, AffixFeatureType::Shield, nullptr, 10), 10);
    // With the maximum as the rule, the better of -4 and -1 is taken, and not their sum of -5.
    EXPECT_EQ(AffixHelper::GetFeatureIntValue(configs, AffixFeatureType::GoldDropMultiply, Buff::BuffUtil::IntMax), -1);
    EXPECT_TRUE(AffixHelper::HasFeature(configs, AffixFeatureType::ShopPrice));
    EXPECT_FALSE(AffixHelper::CountsOnce(*configs[0]));
    EXPECT_TRUE(AffixHelper::CountsOnce(*configs[1])) << "the best one counts";

    auto target = AddTarget({});
    AffixHelper::CreateAffix(make(AffixFeatureType::HpLimit, {"50"}), 0, target, target);
    // The 50 is a percentage: half of 400 is added, and it goes when the affix does.
    EXPECT_EQ(target->HpMax(), 600);
    target->AffixMgr->RemoveBySource(target);
    EXPECT_EQ(target->HpMax(), 400);
}

TEST_F(AffixTest, ResistedElementsDontCount) {
    auto target = AddTarget({});
    Damage damage;
    damage.AddOne(30, DamageAttr::Fire).AddOne(20, DamageAttr::Ice).AddOne(7, DamageAttr::None);
    damage.is_crit_ice = true;
    damage.DamageProperty.crit_atk_ice = 0.5f;
    Buff::BuffHelper::AddBuffGroup(OneBuff(Buff::BuffType::ST_ResistFire, {}), nullptr, {target});
    auto taken = ResistHelper::ResistDamageValue(damage, *target->buffMgr);
    // The 30 of fire are dropped. Ice is critical, so 20 becomes 20 * 1.5 = 30, and with the 7 of
    // no element that makes 37.
    EXPECT_EQ(taken.dmgValue, 37);
    EXPECT_EQ(taken.color, (platform::Color{0, 0, 1, 1}));
    EXPECT_FALSE(ResistHelper::CanDamageForSingleAttr(*target, DamageAttr::Fire));
    EXPECT_TRUE(ResistHelper::CanDamageForSingleAttr(*target, DamageAttr::Ice));

    auto puddle = OneBuff(Buff::BuffType::ST_PoisonAmplifyDamage, {"50"});
    // The resistance to fire from before doesn't help against poison. The same buff is refused
    // once the target resists poison.
    EXPECT_FALSE(ResistHelper::IsBuffResist(*target, puddle.get()));
    Buff::BuffHelper::AddBuffGroup(OneBuff(Buff::BuffType::ST_ResistPoison, {}), nullptr, {target});
    EXPECT_TRUE(ResistHelper::IsBuffResist(*target, puddle.get()));
}

} // namespace
} // namespace Tessar::Battle::Affix
