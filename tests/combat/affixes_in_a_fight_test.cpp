// Affixes of the game's content on a hero who fights real enemies.

#include "tests/support/in_the_hall.h"

#include "app/data/carrier_co.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/affix_level.h"
#include "combat/effects/magic_circle.h"
#include "combat/weapons/part.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"

namespace Tessar {
namespace {

using Buff::BuffType;
using platform::Ref;
using platform::Vector3;

struct AffixesInAFight : InTheHall {
    static constexpr int Rifle = 41011, Biter = 1001, Shooter = 2021;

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
        stats.hp = stats.hpMax = 9999;
        stats.mvSpd = 0;
        enemy->ForceBanAtk = harmless;
        if (!harmless) enemy->EnterSearchState();
        return enemy;
    }
    static int Lost(const Enemy& enemy) { return 9999 - enemy.propertyMgr->UnitProperty.hp; }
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
    auto enemy = Spawn(Biter, 4);
    Fire(1);
    int usual = Lost(*enemy);
    ASSERT_GT(usual, 0);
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

TEST_F(AffixesInAFight, HigherGradesCostMoreOrLoseLess) {
    auto grade = [](int id, int level) {
        return Battle::Affix::ConfigForLevel(*Battle::Affix::AffixHelper::GetAffixConfig(id), level, {})->skills[0];
    };
    auto cost = [&](int level) {
        auto scatter = grade(7, level);
        for (auto& buff : scatter->RelationBuffs[0]->buffs)
            if (buff.type == BuffType::ST_EpCost) return buff.params_value[0];
        return std::string();
    };
    EXPECT_EQ(cost(1), "0");
    EXPECT_EQ(cost(3), "2");
    EXPECT_EQ(grade(8, 1)->paramStrings[0], "-20");
    EXPECT_EQ(grade(8, 3)->paramStrings[0], "-16");
}

TEST_F(AffixesInAFight, PartsMakeVehiclesStronger) {
    constexpr int BetterFirePart = 2002, Tank = 1001;
    hero->WeaponCtrl->GetCurWeapon()->InstallPart(0, PartHelper::CreatePart(BetterFirePart));
    Carrier::CarrierCtrl::Instance().EquipCarrier(Tank, -1);
    auto& tank = hero->PlayerCarrier->CarrierDate;
    EXPECT_EQ(tank.CarrierAddDamage, tank.OriginCfg->carrierAtk + 6);
}

TEST_F(AffixesInAFight, CriticalBulletsGoOnToThoseBehind) {
    auto first = Spawn(Biter, 3), second = Spawn(Biter, 5);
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
    ASSERT_EQ(Lost(*second), 0);
    GiveAffix(8);
    Give(BuffType::ST_CritNone, {"100", "50"});
    fireAtTheRow();
    EXPECT_GT(Lost(*second), 0);
    EXPECT_LT(Lost(*second), Lost(*first));
}

TEST_F(AffixesInAFight, ASkillLaysACircleThatGivesEnergy) {
    GiveAffix(13);
    Stats().ep = 20;
    Roll();
    ASSERT_EQ(MagicCircleManager::Instance().magicCircles.size(), 1u);
    auto& circle = *MagicCircleManager::Instance().magicCircles[0];
    Seconds(0.8f);
    hero->transform()->SetPosition(circle.transform()->position());
    Seconds(2);
    EXPECT_GT(Stats().ep, 20);
    Seconds(4);
    EXPECT_TRUE(MagicCircleManager::Instance().magicCircles.empty());
}

TEST_F(AffixesInAFight, ASkillHidesHimFromAllHits) {
    GiveAffix(15);
    Spawn(Biter, 1.2f, false);
    Roll();
    Seconds(0.1f);
    EXPECT_TRUE(hero->buffMgr->HasBuffType(BuffType::ST_InverseSpace));
    EXPECT_NE(hero->gameObject()->tag(), GameTag::Player);
    Seconds(2.1f);
    EXPECT_EQ(hero->gameObject()->tag(), GameTag::Player);
    EXPECT_FALSE(hero->buffMgr->HasBuffType(BuffType::ST_InverseSpace));
}

TEST_F(AffixesInAFight, ASkillTurnsTheEnemiesBulletsIntoEnergy) {
    GiveAffix(20);
    Give(BuffType::ST_Invincible, {});
    Spawn(Shooter, 7, false);
    ASSERT_TRUE(FramesUntil(10, [&] { return Bullets(false) > 0; }));
    int flying = Bullets(false);
    Stats().ep = 20;
    Roll();
    EXPECT_GT(Stats().ep, 20);
    EXPECT_LT(Bullets(false), flying);
}

} // namespace
} // namespace Tessar
