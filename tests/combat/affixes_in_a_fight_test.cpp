// Affixes of the game's content on a hero who fights real enemies.

#include "tests/support/in_the_hall.h"

#include "app/data/affix_config.h"
#include "app/data/carrier_co.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/affix_level.h"
#include "combat/effects/magic_circle.h"
#include "combat/weapons/part.h"
#include "platform/assets/template.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"

namespace Tessar {
namespace {

using Buff::BuffType;
using platform::Ref;
using platform::Vector3;

struct AffixesInAFight : InTheHall {
    static constexpr int Rifle = 41011, Biter = 1001, Shooter = 2021;

    // The main weapon is taken away first so that the rifle comes into the hero's hand, and all
    // figures below belong to the same gun.
    AffixesInAFight() {
        hero->WeaponCtrl->UninstallWeapon(WeaponCtrl::MainWeaponIndex, true);
        hero->WeaponCtrl->GetWeapon(Rifle);
        hero->FullEnergy();
    }
    void GiveAffix(int id) { Battle::Affix::AffixHelper::CreateAffix(id, 1, nullptr, hero); }

    // It takes all that comes, and stands where it is put.
    Ref<Enemy> Spawn(int id, float distance, bool harmless = true) {
        Vector3 place = hero->transform()->position() + hero->transform()->forward() * distance;
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(id, place, nullptr, OpenCity::EnemyBorthType::Direct);
        auto& stats = enemy->propertyMgr->UnitProperty;
        // Lost counts down from this same number, so the two must change together. It is also far
        // more than a burst takes, which keeps the enemy alive.
        stats.hp = stats.hpMax = 9999;
        stats.mvSpd = 0;
        enemy->ForceBanAtk = harmless;
        // An enemy that may attack is sent searching at once; a harmless one is left where it
        // stands.
        if (!harmless) enemy->EnterSearchState();
        return enemy;
    }
    static int Lost(const Enemy& enemy) { return 9999 - enemy.propertyMgr->UnitProperty.hp; }
    // The pause after the key is up gives bullets on their way time to land, so that the damage
    // read afterwards is complete.
    void Fire(float seconds) {
        Key(KeySpace, true);
        Seconds(seconds);
        Key(KeySpace, false);
        Seconds(0.6f);
    }
    void Roll() {
        Key(KeyE, true);
        Seconds(0.1f);
        Key(KeyE, false);
    }
    // Bullets stay in their group's list after they are gone, so only those active in the scene
    // are counted. The side is asked of the group, not of the single bullet.
    static int Bullets(bool ofPlayer) {
        int count = 0;
        for (auto& [id, groups] : BulletGroupManager::Instance().GetBulletGroupMap())
            for (auto& group : groups)
                if (group && group->IsActive && group->IsPlayerBullet() == ofPlayer)
                    for (auto& bullet : group->bulletList) count += bullet && bullet->gameObject()->activeInHierarchy();
        return count;
    }
    // The most that fly at once.
    int MostBullets(float seconds) {
        // Counts after each of 30 frames for a second and keeps the peak. The three seconds at the
        // end clear the air, so that a second call doesn't count the bullets of the first.
        int most = 0;
        Key(KeySpace, true);
        for (int frame = 0; frame < seconds * 30; ++frame) {
            Frame();
            most = std::max(most, Bullets(true));
        }
        Key(KeySpace, false);
        Seconds(3);
        return most;
    }
};

TEST_F(AffixesInAFight, AnElementMakesItsVictimsEasierToHurt) {
    GiveAffix(5);
    // Chance would make two bursts differ by itself, and the comparison below would mean little.
    Give(BuffType::ST_CritNone, {"-100", "0"}); // nothing by chance
    auto enemy = Spawn(Biter, 4);
    Fire(1);
    int usual = Lost(*enemy);
    ASSERT_GT(usual, 0);
    // Back to full health, so that Lost gives the damage of the second burst alone. Had the first
    // cost 100, the second must cost more than 140.
    enemy->propertyMgr->UnitProperty.hp = 9999;
    Buff::BuffHelper::AddBuffGroup(1, hero, {enemy});
    ASSERT_TRUE(Buff::BuffHelper::HasElementBuff(*enemy->buffMgr));
    Fire(1);
    EXPECT_GT(Lost(*enemy), usual * 1.4f);
}

TEST_F(AffixesInAFight, ScatterAddsABulletToEachShot) {
    int usual = MostBullets(1);
    ASSERT_GT(usual, 0);
    GiveAffix(7);
    EXPECT_EQ(MostBullets(1), usual + 1);
}

// All that a level may change: buffs, the skill's own figures and buffs, its circle or ball, and how long it rests.
std::string FiguresOf(const AffixConfig& affix) {
    // Each figure is followed by a blank, so the expected texts end with one. The bar parts the
    // buffs of the affix from its skill, and is missing if there is no skill.
    std::string text;
    auto add = [&](const std::vector<std::string>& params) {
        for (auto& param : params) text += param + " ";
    };
    auto addGroups = [&](auto& groups) {
        for (auto& group : groups)
            for (auto& buff : group->buffs) add(buff.params_value);
    };
    addGroups(affix.buffs);
    if (affix.skills.empty()) return text;
    auto& skill = *affix.skills[0];
    text += "| ";
    add(skill.paramStrings);
    // Of the skill's buff groups all parameters are listed, but a duration is told for the first
    // group alone, and just when it is above zero.
    addGroups(skill.RelationBuffs);
    if (!skill.RelationBuffs.empty() && skill.RelationBuffs[0]->duration > 0)
        text += fmt::format("for {:.3g} ", skill.RelationBuffs[0]->duration);
    // First how long the circle lasts, then the interval. Three significant digits keep the tails
    // of floats out of the text.
    if (!skill.RelationMagicCircles.empty())
        text += fmt::format("circle {:.3g} {:.3g} ", skill.RelationMagicCircles[0]->lifeTime,
                            skill.RelationMagicCircles[0]->interval);
    if (!skill.RelationBulletCurves.empty())
        text += fmt::format("ball {} ", skill.RelationBulletCurves[0]
                                            ->object()
                                            ->GetComponent<BulletCurve>()
                                            ->bulletCurveData_.bulletGroupData.bulletAtk);
    if (skill.skillCD > 0) text += fmt::format("rests {:.3g} ", skill.skillCD);
    return text;
}

TEST_F(AffixesInAFight, EachKindGrowsWithItsLevel) {
    // Some figures depend on the gun as well as on the level, so the rows share one fixed gun and
    // not the one in the hero's hand.
    constexpr PropParam gun{.atkInterval = 0.6f, .affixFix = 0.5f, .weaponCost = 4};
    // To read a row, take the eighth affix at level 3: "30 50" are its buff's parameters, "-16" is
    // its skill's. In the row of the ball, "true" is still a parameter and 15 the ball's attack.
    // Affixes listed at two levels show how the figures grow.
    struct {
        int affix, level;
        const char* figures;
    } rows[] = {
        {1, 3, "7 24 50 -4 4 | 90 2.5 37 44 50 for 6 "},          // fire
        {2, 3, "4 44 50 -3 4 | 100 450 2.5 56 19 100 40 for 4 "}, // ice
        {3, 3, "4 42 50 -3 4 | 1 1 0.90000004 25 4 "},            // poison
        {4, 3, "3 -3 4 54 50 | 4 16 70 100 for 1 "},              // lightning
        {5, 3, "| 120 100 "},                                     // more against victims of elements
        {6, 3, "1 "},                                             // bounces
        {7, 1, "| 1 0 "},                                         // scatters
        {7, 3, "| 3 2 "},
        {8, 1, "10 50 | -20 "}, // pierces
        {8, 3, "30 50 | -16 "},
        {9, 3, "| 35 9 "},           // energy of hits,
        {10, 3, "| 85 2 6 "},        // of kills
        {11, 3, "| 105 "},           // and of being hurt
        {12, 3, "| 18 50 5 for 5 "}, // strikes back
        {13, 3, "| circle 7 0.4 rests 8 "},
        {13, 7, "| circle 11 0.05 rests 4 "}, // more often would be each frame
        {14, 3, "| true ball 15 rests 6.8 "},
        {15, 3, "| for 3.2 rests 11 "},       // hides him, during a skill
        {16, 3, "| for 1.4 rests 5 "},        // and after it
        {17, 3, "| for 6 rests 6 "},          // protects
        {18, 5, ""},                          // throws bullets back
        {19, 3, "| 1001 1002 1004 rests 4 "}, // removes bullets, for elements
        {20, 3, "| 100 rests 11.5 "},         // or for energy
        {21, 3, "70 "},                       // lighter
        {22, 3, "| 4 2003 200 "},             // the shield strikes back
        {24, 3, "| 3 for 8 "},                // a pet protects him
    };
    for (auto& [id, level, figures] : rows) {
        // The shared configuration is fetched again for the second level of the same affix.
        // ConfigForLevel must therefore leave it as it was, or the later row would start from the
        // figures of the earlier one.
        auto affix = Battle::Affix::AffixHelper::GetAffixConfig(id);
        EXPECT_EQ(FiguresOf(*Battle::Affix::ConfigForLevel(*affix, level, gun)), figures)
            << id << " at level " << level;
    }
    // Range, damage and speed.
    for (auto& [part, figure] : {std::pair(2135, "1.20 0.3 0.3 "), {2147, "6 6 "}, {2153, "20 "}})
        EXPECT_EQ(FiguresOf(*PartHelper::GetPartConfig(part)->AffixConfig), figure) << part;
}

TEST_F(AffixesInAFight, PartsMakeVehiclesStronger) {
    constexpr int BetterFirePart = 2002, Tank = 1001;
    // The part goes in before he gets into the tank, whose added damage is then its own attack
    // plus the 6 of this part.
    hero->WeaponCtrl->GetCurWeapon()->InstallPart(0, PartHelper::CreatePart(BetterFirePart));
    Carrier::CarrierCtrl::Instance().EquipCarrier(Tank, -1);
    auto& tank = hero->PlayerCarrier->CarrierDate;
    EXPECT_EQ(tank.CarrierAddDamage, tank.OriginCfg->carrierAtk + 6);
}

TEST_F(AffixesInAFight, CriticalBulletsGoOnToThoseBehind) {
    auto first = Spawn(Biter, 3), second = Spawn(Biter, 5);
    // Place and direction are copied once, so the row stays where it is even if the hero is moved
    // or turned while he fires.
    Vector3 here = hero->transform()->position(), ahead = hero->transform()->forward();
    auto fireAtTheRow = [&] {
        Key(KeySpace, true);
        for (int frame = 0; frame < 30; ++frame) {
            first->transform()->SetPosition(here + ahead * 3.0f); // whatever pushes them
            second->transform()->SetPosition(here + ahead * 5.0f);
            Frame();
        }
        Key(KeySpace, false);
    };
    fireAtTheRow();
    ASSERT_GT(Lost(*first), 0);
    // The first volley proves that the one in front normally shields the one behind. Without that,
    // a hit on the second would say nothing about the affix.
    ASSERT_EQ(Lost(*second), 0);
    GiveAffix(8);
    // A chance of 100 makes the shots critical, and so ready to go on through the first enemy.
    Give(BuffType::ST_CritNone, {"100", "50"});
    fireAtTheRow();
    EXPECT_GT(Lost(*second), 0);
    EXPECT_LT(Lost(*second), Lost(*first));
}

TEST_F(AffixesInAFight, ASkillLaysACircleThatGivesEnergy) {
    GiveAffix(13);
    // Well below the maximum, so that a gain can be seen.
    Stats().ep = 20;
    Roll();
    ASSERT_EQ(MagicCircleManager::Instance().magicCircles.size(), 1u);
    auto& circle = *MagicCircleManager::Instance().magicCircles[0];
    // He lets the roll end before he is put onto the circle, or it would carry him off again.
    Seconds(0.8f);
    hero->transform()->SetPosition(circle.transform()->position());
    Seconds(2);
    EXPECT_GT(Stats().ep, 20);
    // By now the circle's time is over and it has left the list. The reference to it must not be
    // used from here on.
    Seconds(4);
    EXPECT_TRUE(MagicCircleManager::Instance().magicCircles.empty());
}

TEST_F(AffixesInAFight, ASkillHidesHimFromAllHits) {
    GiveAffix(15);
    Spawn(Biter, 1.2f, false);
    Roll();
    Seconds(0.1f);
    EXPECT_TRUE(hero->buffMgr->HasBuffType(BuffType::ST_InverseSpace));
    // While he is hidden he doesn't carry the player's tag. The tag has to come back together with
    // the end of the buff, which the lines after the pause check.
    EXPECT_NE(hero->gameObject()->tag(), GameTag::Player);
    Seconds(2.1f);
    EXPECT_EQ(hero->gameObject()->tag(), GameTag::Player);
    EXPECT_FALSE(hero->buffMgr->HasBuffType(BuffType::ST_InverseSpace));
}

// Who rolls whenever he can mustn't stay hidden for good.
TEST_F(AffixesInAFight, HidingAfterASkillHasItsPause) {
    // At level 6, not the level 1 that GiveAffix gives, as the pause is shorter the higher the
    // level.
    Battle::Affix::AffixHelper::CreateAffix(16, 6, nullptr, hero);
    int hidden = 0;
    for (int frame = 0; frame < 600; ++frame) {
        // The key goes down in one frame and up in the next, so there is a new press ready as soon
        // as a roll is possible.
        Key(KeyE, frame % 2 == 0);
        Frame();
        hidden += hero->gameObject()->tag() != GameTag::Player;
    }
    // Out of 600 frames he must be hidden for more than a quarter, so that the affix works at all,
    // and for less than half, so that the pause is kept.
    EXPECT_GT(hidden, 150);
    EXPECT_LT(hidden, 300);
}

TEST_F(AffixesInAFight, ABladeSweepsBulletsAwayAndAProtectionThrowsThemBack) {
    constexpr int Axe = 42011;
    hero->WeaponCtrl->UninstallWeapon(WeaponCtrl::MainWeaponIndex, true);
    hero->WeaponCtrl->GetWeapon(Axe);
    // He waits up to ten seconds for a bullet, twice, in front of an enemy that shoots at him.
    Give(BuffType::ST_Invincible, {});
    Spawn(Shooter, 7, false);
    auto place = hero->transform();
    // Puts the bullet at a chosen distance straight before him, raised by one unit from the ground
    // he stands on.
    auto hold = [&](Ref<Bullet> bullet, float distance) {
        bullet->transform()->SetPosition(place->position() + platform::Up + place->forward() * distance);
    };
    // Waits for a flying bullet that belongs to the enemy by its group and by its own data; one
    // that was thrown back would fail the second check. The result is null if none comes within
    // ten seconds.
    auto nextBullet = [&] {
        Ref<Bullet> found;
        auto flies = [](auto& bullet) { return bullet && bullet->gameObject()->activeSelf(); };
        FramesUntil(10, [&] {
            for (auto& group : BulletGroupManager::Instance().GetTmpBulletGroups())
                if (group && group->IsActive && !group->IsPlayerBullet())
                    for (auto& bullet : group->bulletList)
                        if (flies(bullet) && !bullet->data.isPlayerBullet) found = bullet;
            return found != nullptr;
        });
        return found;
    };
    auto swept = nextBullet();
    ASSERT_TRUE(swept);
    Key(KeySpace, true);
    // The bullet flies on by itself, so it is put back into the reach of the blade before every
    // check until a swing removes it.
    EXPECT_TRUE(FramesUntil(1, [&] {
        hold(swept, 2.2f);
        return !swept->gameObject()->activeSelf();
    }));
    Key(KeySpace, false);

    Seconds(1);
    Give(BuffType::ST_Protect, {});
    Give(BuffType::ST_CloseAtkRebound, {});
    auto thrown = nextBullet();
    ASSERT_TRUE(thrown);
    hold(thrown, 1);
    Frame();
    // Unlike a swept bullet, this one isn't judged by whether it is gone but by whose it is: it
    // now counts as the player's.
    EXPECT_TRUE(thrown->data.isPlayerBullet);
}

TEST_F(AffixesInAFight, ASkillTurnsTheEnemiesBulletsIntoEnergy) {
    GiveAffix(20);
    Give(BuffType::ST_Invincible, {});
    Spawn(Shooter, 7, false);
    // At least one bullet must be in the air before the roll, otherwise their number couldn't
    // fall.
    ASSERT_TRUE(FramesUntil(10, [&] { return Bullets(false) > 0; }));
    int flying = Bullets(false);
    Stats().ep = 20;
    Roll();
    EXPECT_GT(Stats().ep, 20);
    EXPECT_LT(Bullets(false), flying);
}

} // namespace
} // namespace Tessar
